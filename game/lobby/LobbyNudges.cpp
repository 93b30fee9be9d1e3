/*
 * Points a lingering player to a card or button by laying a shroud around it. Each card page that
 * loads starts coNudge in place of the task before, and that asks NudgeFor what is due, both
 * before and after its wait. Until the first game is complete, Home, Games and Rooms each have a
 * card to point at; afterwards only the hourly bonus on Home is left.
 */
#include "game/lobby/LobbyNudges.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "game/menus/CardSliderView.h"
#include "game/menus/MenuCard.h"
#include "game/player/TimedBonusManager.h"
#include "game/views/HUDElementController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

/// Stored when he has taken his first hourly bonus.
constexpr std::string_view KNOWS_HOURLY_BONUS = "KnowsHourlyBonus";

TutorialManager::ShroudData OnCard(Ref<CardSliderView> page,
                                   const std::function<bool(Ref<MenuCard>)>& isMeant) {
  // Only the cards of the slider's active page are searched. One that is elsewhere gives a null
  // target, on which coNudge waits for another round.
  const std::vector<Ref<MenuCard>> cards = page->GetActivePageCards();
  const auto card = std::ranges::find_if(cards, isMeant);
  return {.target = card == cards.end() ? nullptr : (*card)->Object(),
          .scale = 6,
          .effect = "TutorialCardEffect"};
}

auto WithData(const char* key, const char* value) {
  // The lambda keeps the bare pointers, so both strings must outlive it; the callers pass
  // literals.
  return [=](Ref<MenuCard> card) { return EqualIgnoringCase(card->GetDataString(key), value); };
}

TutorialManager::ShroudData OnHourlyBonus() {
  const auto button = ViewManager::GetInstance()->GetMainView()->GetHUDElement(HUDElementType::HourlyBonus);
  return {.target = button ? button->Object() : nullptr,
          .scale = 3,
          .effect = "TutorialBackEffect",
          .effectPosition = {-6.6f, 24.3f, 25},
          .effectRotation = {0, 20, 0}};
}

}  // namespace

void LobbyNudges::Awake() {
  Component::Awake();
  EventManager::SubViewLoaded.Subscribe(*this, [this](Ref<SubViewController> page) {
    // A page that isn't a card slider leaves the running task alone.
    if (const auto menu = page.As<CardSliderView>()) ReplaceTask(nudging, coNudge(menu));
  });
  EventManager::HourlyBonusComplete.Subscribe(*this,
                                              [] { The<KeyValueStore>().SetInteger(KNOWS_HOURLY_BONUS, 1); });
}

std::optional<LobbyNudges::Nudge> LobbyNudges::NudgeFor(Ref<CardSliderView> page) {
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  const std::string name = page->GetSubviewName();
  if (!tutorials->IsFirstGameComplete()) {
    if (name == "Home")
      return Nudge{OnCard(page, [](Ref<MenuCard> card) { return card->CardId() == "BlackjackMenu"; })};
    if (name == "Games") return Nudge{OnCard(page, WithData("GameId", "SingleDeck"))};
    if (name == "Rooms") return Nudge{OnCard(page, WithData("RoomId", "Corvel"))};
  } else if (name == "Home" && tutorials->IsTutorialPending(TutorialStep::HourlyBonus) &&
             The<KeyValueStore>().GetInteger(KNOWS_HOURLY_BONUS) == 0 &&
             TimedBonusManager::GetInstance()->CanShowHourlyBonus()) {
    return Nudge{OnHourlyBonus(), TutorialStep::HourlyBonus};
  }
  // Nothing is due on this page, which ends coNudge, or keeps it from waiting at all.
  return {};
}

FrameTask LobbyNudges::coNudge(Ref<CardSliderView> page) {
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  while (page && NudgeFor(page)) {
    const bool isIdle = co_await tutorials->coWaitThenNudge();
    // The wait can be long enough for the page to go or the bonus to be taken, so both are looked
    // at afresh instead of using the answer from before it.
    const std::optional<Nudge> nudge = isIdle && page ? NudgeFor(page) : std::nullopt;
    if (!nudge) co_return;
    // The nudge is still due, but its target isn't on the screen, for instance because the player
    // has paged on.
    if (!nudge->shroud.target) continue;
    // Set before the shroud is awaited, so the step counts as complete even if this task is
    // replaced meanwhile.
    if (nudge->step) tutorials->SetTutorialStepState(*nudge->step, TutorialStepState::COMPLETE);
    co_await tutorials->coActivateShrouding(nudge->shroud);
    co_return;
  }
}

}  // namespace Velmora
