/*
 * Keeps the player informed while the connection is down, driven by two network events. OK
 * disables the button, shows that a check is running and starts the retry; an error event offers
 * the button again, and the restored event closes the dialog. The time from waking to recovery
 * goes to analytics.
 */
#include "game/dialogs/ConnectionErrorDialog.h"

#include "engine/world/World.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/net/NetworkManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

/// So long at least the player sees that it is being tried.
constexpr float MIN_CHECK_TIME = 1;

}  // namespace

void ConnectionErrorDialog::Awake() {
  Dialog::Awake();
  NetworkManager::OnNetworkError.Subscribe(*this, [this] { OnNetworkError(); });
  NetworkManager::OnNetworkRestored.Subscribe(*this, &ConnectionErrorDialog::OnNetworkRestored);
  connectionErrorTimer = RealTime();
  UniversalAnalyticsManager::LogEvent(TrackingCommon::ConnectionErrorBegin);
}

// Unlike the base function, this neither closes the dialog nor runs okCallback. A pending offer is
// stopped first, or it would enable the button in the middle of the new try. The time is noted
// before the retry, because coOfferRetry measures from it.
void ConnectionErrorDialog::OnOk() {
  if (!GuiWidgetManager::GetInstance()->IsInputEnabled()) return;
  offering.Stop();
  if (okButton) okButton->SetButtonEnabled(false);
  SetMessage(true, "ALERT_CONNECTIONERROR_CHECKING");
  retryTime = RealTime();
  retryAction();
}

// The task runs on the manager, so it goes on even if this dialog is hidden. A newer error
// replaces the older offer.
void ConnectionErrorDialog::OnNetworkError() { GetManager()->ReplaceTask(offering, coOfferRetry()); }

FrameTask ConnectionErrorDialog::coOfferRetry() {
  // If the error comes 0.3 seconds after the press, 0.7 seconds are left to wait. After a second
  // or more the button returns at once.
  const float missing = float(retryTime + MIN_CHECK_TIME - RealTime());
  if (missing > 0) co_await RealSeconds(missing);
  if (okButton) okButton->SetButtonEnabled(true);
  SetMessage(true, "ALERT_CONNECTIONERROR_MESSAGE");
}

void ConnectionErrorDialog::OnNetworkRestored() {
  UniversalAnalyticsManager::LogEvent(
      TrackingCommon::ConnectionErrorEnd,
      {{"v", AnalyticsConfig::GetAnalyticsTime(float(RealTime() - connectionErrorTimer))}});
  GetManager()->RemoveDialogFromList(this);
}

}  // namespace Velmora
