#include "game/platform/orvane/OrvaneManager.h"

#include <fmt/format.h>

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

std::string KindsOf(const std::optional<KQUserIdentityCredentials>& credentials) {
  return credentials ? credentials->Kinds() : "";
}

}  // namespace

OrvaneManager::OrvaneManager(const InjectionBinder& services)
    : logger(services.GetInstance<DummyLogger>(LoggerName::ORVANE)),
      configManager(services.GetInstance<Utils::Config::ConfigManager>()),
      couponManager(services.GetInstance<OrvaneCouponManager>()) {}

bool OrvaneManager::IsInitialized() const { return The<OrvaneSDK>().IsInitialized(); }

void OrvaneManager::Init() {
  Listen();
  if (!configManager->Config().orvaneEnabled) return;
  PushMessagingHelper::RetrieveToken({*this, [this](const std::string& token) {
                                        if (token.empty())
                                          return logger->Error("The push token could not be retrieved");
                                        The<OrvaneSDK>().Notifications.Activate(
                                            configManager->Config().orvaneSenderId, token);
                                      }});
  logger->Debug("OrvaneManager Initialized");
}

void OrvaneManager::Listen() {
  OrvaneSDK::Listeners listeners;
  listeners.activation.OnSuccess = {*this, [this] { HandleActivation(); }};
  listeners.activation.OnFailure = {*this, [this](const KQAuthenticationError& error) {
                                      logger->Error("Activation is failure! " + error.Text());
                                    }};
  listeners.attribution.OnSuccess = {*this, [this](const std::optional<KQAttributionResult>& result) {
                                       if (result) HandleAttribution(*result);
                                     }};
  listeners.attribution.OnFailure = {*this, [this](const KQAttributionError& error) {
                                       logger->Error(fmt::format("Attribution is failure! {} {}", error.kitId,
                                                                 error.attributionErrorMessage));
                                     }};
  listeners.deeplink = {*this, [this](TextMap payload) { HandleDeeplink(std::move(payload)); }};
  The<OrvaneSDK>().SetListeners(std::move(listeners));
}

void OrvaneManager::HandleActivation() {
  const OrvaneSDK& sdk = The<OrvaneSDK>();
  logger->Info(fmt::format(
      "Activation is success!\nVersion: {}\nEnvironment: {}\nLogLevel: {}\nCurrentUserIdentities: {}",
      sdk.Version(), NameOf(sdk.Environment()), NameOf(sdk.LogLevel()),
      KindsOf(sdk.CurrentUserCredentials())));
  if (const auto token = std::exchange(waitingToken, std::nullopt)) LoginWithJwt(*token);
}

void OrvaneManager::LoginWithJwt(const std::string& token) {
  if (!configManager->Config().orvaneEnabled) return;
  if (!IsInitialized()) {
    logger->Debug("LoginWithJwt IsInitialized=False");
    waitingToken = token;
    return;
  }
  waitingToken.reset();
  const OrvaneSDK& sdk = The<OrvaneSDK>();
  sdk.Coupon.SetListener({*this, [this](const ICoupon::Data& data, const ICoupon::Error& error) {
                            couponManager->DidReceiveCoupon(data, error);
                          }});
  sdk.Auth.LoginWithJwt(
      token,
      {.OnSuccess = {*this,
                     [this](const std::optional<KQUserIdentityCredentials>& who) { HandleLogin(who); }},
       .OnFailure = {*this, [this](const KQError& error) {
                       logger->Debug("Login: failure! " + error.message);
                       LoginState = OrvaneLoginState::Failure;
                     }}});
}

void OrvaneManager::HandleLogin(const std::optional<KQUserIdentityCredentials>& credentials) {
  logger->Info("Login: success!\n" + KindsOf(credentials));
  LoginState = OrvaneLoginState::Success;
  const ICustomer& customer = The<OrvaneSDK>().Customer;
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  customer.SetAppVersion(ConfigManager::GetClientVersion());
  customer.SetKQSupportCode(player->accountSupportCode);
  customer.SetMainCurrencyBalance(double(player->CreditsBalance()));
  customer.SetLpBalance(double(player->LoyaltyBalance()));
  customer.SetLevel(player->currentLevel);
  customer.SetTotalPurchaseAmount(double(player->lifeTimeSpend), "USD");
}

void OrvaneManager::HandleAttribution(const KQAttributionResult& result) {
  logger->Info(fmt::format("Attribution is success! link={}, kitId={}, params={}", result.link, result.kitId,
                           result.parametersJsonStr));
  if (result.kitId != CAMPAIGN_KIT_ID) return;
  const Json parameters = Json::ParseOrNone(result.parametersJsonStr);
  AttributionChangedSignal.Raise(parameters.Is(Json::Kind::Object) ? parameters : Json());
}

void OrvaneManager::HandleDeeplink(TextMap payload) const {
  std::string entries;
  for (const auto& [key, value] : payload) entries += fmt::format("\n{}={}", key, value);
  logger->Info("OnDeeplinkResponse Payload:" + entries);
  // By way of the bridge, which holds it until the start is over.
  NativeBridgeManager::GetInstance()->OnAppLaunchByDeepLink(payload["url"]);
}

}  // namespace Velmora
