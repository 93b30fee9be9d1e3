/*
 * Runs the pages of table games and of slot machines on top of LobbyView. Both name their menu and
 * trigger locations in GetSetup, and both visit the entry locations after the base animation; one
 * drains the suppression queue before that, the other after it.
 */
#include "game/lobby/GamesView.h"

#include "engine/scene/ClassTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/localization/Language.h"

namespace Velmora {

using enum EventTriggerLocation;

void GamesView::Describe(ClassTable& table) {
  LobbyView::Describe(table);
  table.Fields<&GamesView::ShouldSpinCard>();
}

LobbyView::Setup GamesView::GetSetup() const {
  return {"BlackjackMenu",
          HUDElementType::XP,
          {BlackjackMenuEntry},
          {GamesMenuNewPageSlideIn},
          {LeavingBlackjackMenu}};
}

std::string GamesView::GetDisplayName() const { return Localized("VIEW_GAMES_NAME"); }

void GamesView::OnViewWillAppear() {
  RefreshJackpots();
  LobbyView::OnViewWillAppear();
  // The qualified call isn't virtual: SlotsView inherits this method and logs the event too,
  // though its own PageChanged is empty.
  GamesView::PageChanged();
}

void GamesView::PageChanged() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::GamesLobbyView,
                                      {{"st2", std::to_string(CurrentPage())}});
}

FrameTask GamesView::PlayOpeningAnimation() {
  co_await LobbyView::PlayOpeningAnimation();
  co_await DrainSuppressionQueue();
  co_await coVisitAll(GetSetup().entry);
}

FrameTask GamesView::PlayClosingAnimation() {
  co_await NextFrame();
  // The flip replaces the whole usual closing, so the leaving locations aren't visited on this
  // path.
  if (launchCard && ShouldSpinCard) co_return FlipCard(launchCard);
  co_await LobbyView::PlayClosingAnimation();
}

LobbyView::Setup SlotsView::GetSetup() const {
  return {"SlotsMenu", HUDElementType::XP, {SlotsMenuEntry}, {SlotsMenuNewPageSlideIn}, {LeavingSlotsMenu}};
}

FrameTask SlotsView::PlayOpeningAnimation() {
  co_await LobbyView::PlayOpeningAnimation();
  co_await coVisitAll(GetSetup().entry);
  co_await DrainSuppressionQueue();
}

}  // namespace Velmora
