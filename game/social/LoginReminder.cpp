/*
 * Decides whether a guest may be invited to log in again, and queues the invitation. Two stored
 * values carry the state between runs: how often he has cancelled the dialog, and when he last
 * did. `Queue` doesn't check them itself, so `OkToShowFacebookConnectBlocker` has to be asked
 * first.
 */
#include "game/social/LoginReminder.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/value/DateTime.h"
#include "engine/value/Text.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/Dialog.h"
#include "game/framework/time/ServerTime.h"
#include "game/social/AuthManager.h"
#include "game/social/LoginButtons.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {
namespace {

constexpr std::string_view TIME_KEY = "Last_CONNECTFBB_TimeStamp";

// Count and time are written together, as the count picks the next pause and the time is where it
// starts.
void CountDismissal(Ref<Dialog>) {
  KeyValueStore& store = The<KeyValueStore>();
  store.SetInteger(LoginReminder::COUNT_KEY, store.GetInteger(LoginReminder::COUNT_KEY) + 1);
  store.SetText(TIME_KEY, std::to_string(UtcNow().ToLocal().Ticks()));
  store.Save();
}

}  // namespace

bool LoginReminder::OkToShowFacebookConnectBlocker() {
  // A negative count is raised to 0 before the cast, which would otherwise make it huge. The count
  // is also the index of the pause: after 4 dismissals it is entry 4, 5 days; at 5 the table is
  // exhausted and the answer is no.
  const auto dismissals = std::size_t(std::max(0, The<KeyValueStore>().GetInteger(COUNT_KEY)));
  if (dismissals >= std::size(FACEBOOK_CONNECT_REMIND_DAYS) ||
      AuthManager::GetInstance()->IsAnyAuthLoggedIn())
    return false;
  // A time that is missing or unreadable becomes tick 0.
  const std::int64_t lastTicks = ParseLongWhole(The<KeyValueStore>().GetText(TIME_KEY)).value_or(0);
  return IsPauseOver(DateTime(lastTicks), TimeSpan::FromDays(FACEBOOK_CONNECT_REMIND_DAYS[dismissals]));
}

void LoginReminder::Queue(Callback<> shown) {
  FacebookManager::GetInstance()->lastFacebookConnectLocation = "";
  ChoreographyManager::GetInstance()->AddDialogSequence("main", LOGIN_BENEFITS_DIALOG,
                                                        [shown](Ref<Dialog> dialog) {
                                                          // Attached when the dialog is there, so an
                                                          // invitation that is still queued doesn't count as
                                                          // dismissed.
                                                          dialog->cancelCallback = CountDismissal;
                                                          shown();
                                                        },
                                                        {.priority = PriorityConfig::MUST_SHOW_DIALOG});
}

}  // namespace Velmora
