/*
 * Turns requests for the daily bonus into a dialog under the view's anchor, and makes such a
 * request itself when the bonus is fully ready. Awake wires up the events that show, hide or reset
 * it. PopUp goes through TimedBonusManager instead of building directly; the DailyBonusViewShow
 * event starts coBuildDailyBonus, which loads the template and checks once more that the bonus is
 * due before copying it.
 */
#include "game/player/bonuses/daily/DailyBonusOverlay.h"

#include "game/assets/AssetBundleManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/EventTriggerLocation.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/net/NetworkManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/popups/PopupManager.h"
#include "game/views/NetworkEventHandler.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr const char* DIALOG = "UIRefresh/Feature/DailyBonus/BJ_FT__DBO_Dialog";
/// A popup that asks this comes only while the bonus can be collected.
constexpr std::string_view DAILYBONUS_DATA_RESPONDER_INTRO = "DailyBonus_Intro";

Ref<TimedBonusManager> Bonuses() { return TimedBonusManager::GetInstance(); }
constexpr KQLog::Category Trace{KQLog::LogFilter::DAILYBONUS};

}  // namespace

void DailyBonusOverlay::Awake() {
  Manager::Awake();
  TimedBonusManager::DailyBonusViewShow.Subscribe(*this, [this](bool shown) {
    // A false calls off a build that is still under way; a finished dialog listens to
    // DailyBonusViewHide for itself.
    if (!shown) return building.Stop();
    if (!Bonuses()->IsShowingDailyBonusOverlay()) building = StartTask(coBuildDailyBonus());
  });
  // The answer that it may be waiting for doesn't come any more.
  const auto hide = [] {
    if (Bonuses()->IsShowingDailyBonusOverlay()) Bonuses()->HideDailyBonusOverlay();
  };
  NetworkManager::OnFatalFailure.Subscribe(*this, hide);
  NetworkEventHandler::OnClearPageStack.Subscribe(*this, hide);
  // Another account has a bonus of its own.
  EventManager::AccountChange.Subscribe(*this, [this, hide] {
    hide();
    // Lets the new account's bonus pop up even if the last account's already has.
    dailyBonusHasPoppedUp = false;
  });
  ChoreographyManager::GetInstance()->AddTriggerLocationEventResponder(
      {NameOf(EventTriggerLocation::SubViewLoad), NameOf(EventTriggerLocation::PostHand)},
      {*this, [this] { PopUp(); }});
  EventManager::DailyBonusComplete.Subscribe(*this, [this] { dailyBonusHasPoppedUp = false; });
  PopupManager::GetInstance()->AddCustomDataQueryResponder(
      *this, [](const std::string& query, const std::string&) {
        // Other queries get a yes, so this responder holds back just the popup that asks for the
        // intro.
        return query != DAILYBONUS_DATA_RESPONDER_INTRO || Bonuses()->GetSecondsUntilDailyBonusIsReady() == 0;
      });
}

void DailyBonusOverlay::PopUp() {
  if (dailyBonusHasPoppedUp || !Bonuses()->DailyBonusController().IsDailyBonusFullyReady()) return;
  Trace("DailyBonus overlay has AutoPopped!");
  // Stays set when the player closes the overlay unpaid, so it doesn't pop up again after the next
  // hand. A completed bonus or a change of account clears it.
  dailyBonusHasPoppedUp = true;
  Bonuses()->ShowDailyBonusOverlay();
}

FrameTask DailyBonusOverlay::coBuildDailyBonus() {
  Trace("ShowOverlay Called!");
  // The same lock that the dialog takes for itself in its Awake; here it covers the time of
  // loading.
  const CountedLock loading(Bonuses()->dailyBonusOverlay);
  const Ref<SceneObject> found = co_await AssetBundleManager::GetInstance()->GetTemplate("main", DIALOG);
  // The bonus may have been collected since the overlay was asked for, or be on its way.
  co_await TaskHandle(Bonuses()->DailyBonusController().confirming);
  // Time left means that this bonus has been collected meanwhile, so no dialog is made.
  if (Bonuses()->GetSecondsUntilDailyBonusIsReady() > 0) co_return;
  Copy(found, {.parent = ViewManager::GetInstance()->dialogAnchor, .position = Vector3()});
}

}  // namespace Velmora
