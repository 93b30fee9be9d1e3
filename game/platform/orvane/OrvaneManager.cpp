/*
 * Runs the game's side of the Orvane SDK: activation, login, attribution and deep links. The
 * constructor registers the listeners, and Init asks for the push token whose arrival activates
 * the SDK. A login needs an activated SDK, so a token that comes earlier waits in waitingToken
 * until HandleActivation uses it. After a login the player's figures go to the SDK, while coupons
 * go to OrvaneCouponManager and links to NativeBridgeManager. OrvaneAuthController is a small
 * front that lets a login through only when Orvane is enabled.
 */
#include "game/platform/orvane/OrvaneManager.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "game/framework/DummyLogger.h"
#include "game/framework/config/AppConfig.h"
#include "game/framework/config/ConfigManager.h"
#include "game/framework/ioc/InjectionBinder.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/platform/orvane/OrvaneCouponManager.h"
#include "game/platform/orvane/sdk/OrvaneSDK.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

using namespace Orvane;

/// Of the service that tells campaigns apart.
constexpr std::string_view CAMPAIGN_KIT_ID = "68";

// Empty text when there are no credentials, so that the logs can use it without a test.
std::string KindsOf(const std::optional<KQUserIdentityCredentials>& credentials) {
  return credentials ? credentials->Kinds() : "";
}

std::string PlayerIds() {
  return fmt::format("PlayerNetworkId = {}\nCustomerGuestId = {}", OrvaneSDK::Customer().GetPlayerNetworkId(),
                     OrvaneSDK::Customer().GetCustomerGuestId());
}

}  // namespace

OrvaneManager::OrvaneManager(const InjectionBinder& services)
    : logger(services.GetInstance<DummyLogger>(LoggerName::ORVANE)),
      configManager(services.GetInstance<Utils::Config::ConfigManager>()),
      couponManager(services.GetInstance<OrvaneCouponManager>()) {
  logger->Debug("OrvaneManager Binding Native");
  // Done here and not in Init, so the listeners are in place before anything can activate the SDK.
  Listen();
  logger->Debug("OrvaneManager Add listener");
}

void OrvaneManager::Listen() {
  const auto logFailure = [this](const KQAttributionError& error) {
    logger->Error(fmt::format("Attribution is failure! {} {}", error.kitId, error.attributionErrorMessage));
  };
  OrvaneSDK::SetActivationListener({{*this, [this] { HandleActivation(); }},
                                    {*this, [this](const auto& error) { HandleActivationFailure(error); }}});
  OrvaneSDK::SetAttributionListener(
      {{*this, [this](const auto& result) { HandleAttribution(result); }}, {*this, logFailure}});
  OrvaneSDK::SetDeeplinkListener({{*this, [this](TextMap payload) { HandleDeeplink(std::move(payload)); }}});
}

void OrvaneManager::Init() {
  logger->Debug("OrvaneManager Init");
  // When Orvane is off no push token is requested, so Init never activates the SDK.
  if (!configManager->Config().orvaneEnabled) return;
  // Runs when the token arrives, and reads the sender id from the configuration as it is then.
  const auto activate = [this](const std::string& token) {
    logger->Debug("The push token has arrived");
    OrvaneSDK::Notifications().Activate(configManager->Config().orvaneSenderId, token);
  };
  // The activation hangs on this: if no token can be had, the failure is logged and Activate is
  // not called.
  pushMessagingHelper.RetrieveToken(
      {{*this, activate}, {*this, [this] { logger->Error("The push token could not be retrieved"); }}});
  // Says that the token has been asked for; the activation itself is reported by HandleActivation.
  logger->Debug("OrvaneManager Initialized");
}

bool OrvaneManager::IsInitialized() const { return OrvaneSDK::IsInitialized(); }
bool OrvaneManager::IsNewInstall() const { return logger->Debug("IsNewInstall"), false; }
std::int64_t OrvaneManager::NewInstallDate() const { return logger->Debug("NewInstallDate"), 0; }

void OrvaneManager::HandleActivation() {
  logger->Info(
      fmt::format("Activation is success!\nVersion: {}\nEnvironment: {}\nLogLevel: {}\nIsInitialized: {}\n"
                  "CurrentUserIdentities: {}\nAttributionDeviceId = {}\nAttributionNetworkId = {}\n{}",
                  OrvaneSDK::Version(), NameOf(OrvaneSDK::Environment()), NameOf(OrvaneSDK::LogLevel()),
                  FlagText(IsInitialized()), KindsOf(OrvaneSDK::CurrentUserCredentials()),
                  OrvaneSDK::Attribution().AttributionDeviceIdentifier(),
                  OrvaneSDK::Attribution().AttributionNetworkID(), PlayerIds()));
  // The exchange moves the token into a local and empties the field. LoginWithJwt takes it by
  // reference and resets waitingToken, so passing the field's own text would leave that reference
  // dangling.
  if (const auto token = std::exchange(waitingToken, std::nullopt)) LoginWithJwt(*token);
}

// Only logs. A waiting login token is left alone, so a later activation can still use it.
void OrvaneManager::HandleActivationFailure(const KQAuthenticationError& error) const {
  // "NULL" stands for a failure without a third party's error; otherwise there is one line of
  // "code:message" for each cause.
  std::string causes = error.thirdPartyError ? "" : "NULL";
  if (error.thirdPartyError) {
    for (const auto& [code, message] : error.thirdPartyError->errorInfos)
      causes += code + ':' + message + '\n';
  }
  logger->Error(fmt::format("Activation is failure! {} {}", error.errorCode, causes));
}

void OrvaneManager::LoginWithJwt(const std::string& token) {
  if (!IsInitialized()) {
    logger->Debug("LoginWithJwt IsInitialized=False");
    // Holds one token: a second call before the activation replaces the first.
    waitingToken = token;
    return;
  }
  // This login supersedes a token still held from before, which must not be used by a later
  // activation.
  waitingToken.reset();
  logger->Debug("LoginWithJwt begins");
  const auto passOn = [this](const auto& data, const auto& error) {
    couponManager->DidReceiveCoupon(data, error);
  };
  const auto fail = [this](const KQError& error) {
    logger->Debug("Login: failure! " + error.message);
    // LoginState changes only with the result, so during a new attempt it still shows the outcome
    // of the last one.
    LoginState = OrvaneLoginState::Failure;
  };
  // Set before the login starts, so that a coupon reported as soon as the player is known finds
  // its listener.
  OrvaneSDK::Coupon().SetListener({{*this, passOn}});
  OrvaneSDK::Auth().LoginWithJwt(token,
                                 {{*this, [this](const auto& who) { HandleLogin(who); }}, {*this, fail}});
}

void OrvaneManager::HandleLogin(const std::optional<KQUserIdentityCredentials>& credentials) {
  logger->Info(fmt::format("Login: success!\n{}\n{}", KindsOf(credentials), PlayerIds()));
  // Success is recorded even if the SDK hands over no credentials.
  LoginState = OrvaneLoginState::Success;
  const ICustomer& customer = OrvaneSDK::Customer();
  // The player's manager must exist by the time a login succeeds. Its figures are sent as they
  // stand at this moment; later changes of balance or level are not passed on from here.
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  customer.SetAppVersion(ConfigManager::GetClientVersion());
  customer.SetKQSupportCode(player->accountSupportCode);
  customer.SetMainCurrencyBalance(double(player->CreditsBalance()));
  customer.SetLpBalance(double(player->LoyaltyBalance()));
  customer.SetLevel(player->currentLevel);
  customer.SetTotalPurchaseAmount(double(player->lifeTimeSpend), "USD");
}

void OrvaneManager::HandleAttribution(const std::optional<KQAttributionResult>& result) {
  if (!result) return;
  logger->Info(fmt::format("Attribution is success! link={}, kitId={}, params={}", result->link,
                           result->kitId, result->parametersJsonStr));
  // Other kits are logged and go no further. Their parameters are not parsed, so the listeners of
  // the signal hear of campaigns alone.
  if (result->kitId == CAMPAIGN_KIT_ID)
    AttributionChangedSignal.Raise(ParseJsonString(result->parametersJsonStr));
}

// Takes the payload by value because the lookup of "url" below uses the [] of a map that isn't
// const.
void OrvaneManager::HandleDeeplink(TextMap payload) const {
  std::string entries;
  for (const auto& [key, value] : payload) entries += fmt::format("\n{}={}", key, value);
  logger->Info("OnDeeplinkResponse Payload:" + entries);
  // By way of the bridge, which holds it until the start is over.
  NativeBridgeManager::GetInstance()->OnAppLaunchByDeepLink(payload["url"]);
}

OrvaneAuthController::OrvaneAuthController(const InjectionBinder& services)
    : configManager(services.GetInstance<Utils::Config::ConfigManager>()),
      orvane(services.GetInstance<OrvaneManager>()) {}

void OrvaneAuthController::LoginWithJwt(const std::string& token) const {
  // With Orvane off the token is dropped here and not kept; handed on, it would wait for an
  // activation that Init doesn't start.
  if (configManager->Config().orvaneEnabled) orvane->LoginWithJwt(token);
}

}  // namespace Velmora
