/*
 * Passes the Orvane channel of an event on to the Orvane SDK. HandleEvent picks out the events
 * that have this channel, and OrvaneEvent checks that sending is possible, finds the name in the
 * EVENTS table and calls the function of that row. The row reads its parameters through Given,
 * which throws when one is missing. Such an exception ends in a warning in the log and doesn't
 * reach the caller.
 */
#include "game/platform/orvane/OrvaneLogger.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "game/framework/DummyLogger.h"
#include "game/framework/config/AppConfig.h"
#include "game/framework/ioc/InjectionBinder.h"
#include "game/platform/orvane/OrvaneManager.h"
#include "game/platform/orvane/sdk/OrvaneSDK.h"

namespace Velmora {
namespace {

using Orvane::OrvaneSDK;

/// An event's parameters. Asking for one that is missing, or of another kind, throws.
struct Given {
  // Only a reference, so a Given must not outlive the event; it is used within a single send.
  const Json& parameters;

  template <class T>
  T Get(std::string_view key) const {
    // Tested apart from the conversion, so that the warning names the missing key.
    if (parameters[key].Is(Json::Kind::None))
      throw std::invalid_argument(fmt::format("There is no parameter {}.", key));
    return As<T>(parameters[key]);
  }
  std::string Text(std::string_view key) const { return Get<std::string>(key); }
  double Number(std::string_view key) const { return Get<double>(key); }
  std::int64_t Whole(std::string_view key) const { return Get<std::int64_t>(key); }
  // Reads four parameters, and a purchase event that lacks one of them is not sent. The order must
  // match the members of KQPurchase.
  Orvane::KQPurchase Purchase() const {
    return {Text("sku"), Text("bundleName"), Text("currencyType"), Number("purchaseAmount")};
  }
};

// Wraps a call of the SDK in a lambda that captures nothing, which therefore converts to the plain
// function pointer of the table. The rows depend on the parameter being named "given".
#define SENDS(call) [](Given given) { OrvaneSDK::call; }
// From the name of an event to the call it makes. The arguments are read before the SDK's function
// is entered, so an event with a missing parameter is never half sent. To support another event,
// add a row.
constexpr struct {
  std::string_view name;
  void (*send)(Given);
} EVENTS[] = {
    {"Game.Play", SENDS(Game().Play(given.Text("gameName"), given.Text("actionName")))},
    {"Game.Won", SENDS(Game().Won(given.Text("gameName"), given.Number("winAmount")))},
    {"Game.LevelUp", SENDS(Game().LevelUp(given.Whole("level")))},
    {"Game.Startup", SENDS(Game().Startup(given.Text("screenName")))},
    {"Game.NoBalance", SENDS(Game().NoBalance(given.Text("gameName"), given.Text("actionName")))},
    {"Game.FinishedGuide", SENDS(Game().FinishedGuide())},
    {"Game.CollectDailyBonus", SENDS(Game().CollectDailyBonus(given.Number("amount")))},
    {"Game.CollectTimeReward", SENDS(Game().CollectTimeReward(given.Number("amount")))},
    {"Game.MilestoneComplete",
     SENDS(Game().MilestoneComplete(given.Text("milestoneName"), given.Text("actionName"),
                                    given.Whole("goal"), given.Whole("value")))},
    {"ECommerce.Attempt", SENDS(ECommerce().Attempt(given.Purchase()))},
    {"ECommerce.Complete", SENDS(ECommerce().Complete(given.Purchase()))},
    {"ECommerce.StoreView", SENDS(ECommerce().StoreView(given.Text("storeName")))},
    {"Ads.ViewAttempt", SENDS(Ads().ViewAttempt())},
    {"Ads.ViewComplete", SENDS(Ads().ViewComplete())},
    {"Rewards.PortalView", SENDS(Rewards().PortalView())},
    {"Rewards.Purchase", SENDS(Rewards().Purchase(given.Text("partnerName"), given.Number("lpCost"),
                                                  given.Number("lpBalance"), given.Text("rewardId")))},
    {"Aurelle.TierUp", SENDS(Aurelle().TierUp(given.Whole("tier"), given.Get<DateTime>("expireDate")))},
    {"Aurelle.TierDown", SENDS(Aurelle().TierDown(given.Whole("tier"), given.Get<DateTime>("expireDate")))},
};
#undef SENDS

/// "[level, 12], [gameName, Slots]"
std::string Listed(const Json& parameters) {
  std::vector<std::string> entries;
  for (const auto [key, value] : parameters.Members())
    entries.push_back(fmt::format("[{}, {}]", key, value.Text()));
  return Join(entries, ", ");
}

}  // namespace

OrvaneLogger::OrvaneLogger(const InjectionBinder& services)
    : logger(services.GetInstance<DummyLogger>(LoggerName::ANALYTICS)),
      configManager(services.GetInstance<Utils::Config::ConfigManager>()),
      orvane(services.GetInstance<OrvaneManager>()) {}

bool OrvaneLogger::HandleEvent(const BIEvent& event, const Callback<>& onEventSent, const Callback<>&) {
  // Called before the channel is even looked at, so the sender hears "sent" for events that this
  // sink doesn't serve and for those dropped later. The failure callback has no name because it
  // isn't used.
  onEventSent();
  if (event.UsesOrvane()) OrvaneEvent(*event.OrvaneEventName, event.OrvaneParameters);
  // Tells that the event has the Orvane channel, not that it was delivered.
  return event.UsesOrvane();
}

void OrvaneLogger::OrvaneEvent(const std::string& name, const Json& parameters) const {
  const Utils::Config::AppConfig& config = configManager->Config();
  // Either switch being off ends it without a log, unlike the tests below, which each leave a
  // warning.
  if (!config.orvaneEnabled || !config.orvaneLoggerEnabled) return;
  // Events are not queued: one that comes before the activation or the login is lost.
  if (!orvane->IsInitialized())
    return logger->Warn("SENDING ORVANE FAILED: " + name + " REASONS: Not Initialized");
  if (!orvane->IsLoggedIn())
    return logger->Warn("SENDING ORVANE FAILED: " + name + " REASONS: Not Logged In");
  if (name.empty()) return logger->Warn("Orvane: Missing event name to track.");
  // For Game.LevelUp with a level of 12 this reads "SENDING ORVANE EVENT: Game.LevelUp = [level,
  // 12]".
  logger->Info("SENDING ORVANE EVENT: " + name + (parameters.HasValue() ? " = " + Listed(parameters) : ""));
  try {
    const auto found = std::ranges::find(EVENTS, name, [](const auto& row) { return row.name; });
    // Thrown inside the try, so an unknown name gets the same warning as a bad parameter. Names
    // must match exactly, case included.
    if (found == std::end(EVENTS)) throw std::invalid_argument("Event Name not found.");
    found->send({parameters});
    // Reached when the call came back without an exception; it says nothing about the service
    // having received the event.
    logger->Info("SENDING ORVANE EVENT SUCCEED: " + name);
  } catch (const std::exception& error) {
    logger->Warn(fmt::format("SENDING ORVANE EVENT FAILED: {} EXCEPTION: {}", name, error.what()));
  }
}

}  // namespace Velmora
