// Rewards of invented partners, for loyalty points.
#include <algorithm>

#include "engine/value/Format.h"
#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

// UNLIMITED needs no case of its own in the checks of a purchase: they compare a count with the
// limit for equality, and no count is ever -1.
constexpr int UNLIMITED = -1, DURATION_DAYS = 30, COOLDOWN_DAYS = 7;
/// So long after its purchase a reward meets its fate.
constexpr double FATE_MINUTES = 2;
// Begins with a space because it is put after a finished sentence.
constexpr const char* NOT_REAL = " This is a sample: the reward is not real.";
// These are the states of a purchase, the keys under which the answer reports them and the texts
// kept in the wallet, so a new spelling would touch all three.
constexpr const char *RESERVED = "IsReserved", *CANCELED = "IsCanceled", *REFUNDED = "IsRefunded",
                     *EXPIRED = "IsExpired";

struct Partner {
  int id;
  const char* name;
  int slots;
};
constexpr Partner QUILLMERE{1, "Quillmere Resorts", 2}, BRINDLEWICK{2, "Brindlewick Goods", UNLIMITED};

struct Property {
  int id;
  const char *name, *picture;
  const Partner* partner;
  bool isOnlyForLocals = false;
};
constexpr Property HOTEL{1, "The Quillmere", "quillmere", &QUILLMERE};
constexpr Property PLAYHOUSE{2, "Tessary Playhouse", "playhouse", &QUILLMERE, true};
constexpr Property MARKET{3, "Brindlewick Market", "market", &BRINDLEWICK};

// One entry of the catalogue. `value` is the price in loyalty points, and also what a refund or a
// cancellation gives back. `stock` and `playerLimit` are both counted against the player's own
// wallet, so purchases by others don't use up his stock.
struct Reward {
  int id, type, value;
  const Property* property;
  const char *name, *outlet, *picture, *description;
  // The state a purchase takes after FATE_MINUTES. Without one it stays reserved until it is
  // cancelled or its deadline passes.
  const char* fate = nullptr;
  int stock = UNLIMITED, daysLeft = 365, unlockLevel = 0, playerLimit = 0;
  bool isFeatured = false, isStockDaily = false, isShipped = false, isRefundable = true;
};
// Ids must stay as they are, since wallets refer to them, and must not be 0, which stands for an
// id that couldn't be read.
constexpr Reward REWARDS[] = {
    {.id = 1,
     .type = 2,
     .value = 50,
     .property = &HOTEL,
     .name = "Coffee for two",
     .outlet = "The Copper Pot",
     .picture = "coffee",
     .description = "Two cups of the house roast.",
     .isFeatured = true},
    {.id = 2,
     .type = 4,
     .value = 150,
     .property = &PLAYHOUSE,
     .name = "Cabaret seat",
     .outlet = "Main Stage",
     .picture = "cabaret",
     .description = "A front-row seat at the evening show.",
     .fate = "IsRedeemed",
     .stock = 3},
    {.id = 3,
     .type = 5,
     .value = 200,
     .property = &HOTEL,
     .name = "Roof garden pass",
     .outlet = "Roof Garden",
     .picture = "garden",
     .description = "A day among palms, high over the harbour.",
     .fate = EXPIRED,
     .stock = 5,
     .daysLeft = 5,
     .isStockDaily = true},
    {.id = 4,
     .type = 10,
     .value = 250,
     .property = &MARKET,
     .name = "Deck of cards",
     .outlet = "",
     .picture = "deck",
     .description = "The cards of our tables, sent to your door.",
     .isShipped = true},
    {.id = 5,
     .type = 3,
     .value = 12'000,
     .property = &PLAYHOUSE,
     .name = "Midnight table",
     .outlet = "Moon Bar",
     .picture = "midnight",
     .description = "A table of your own when the show is over.",
     .stock = 0},
    {.id = 6,
     .type = 1,
     .value = 25'000,
     .property = &HOTEL,
     .name = "Night in a suite",
     .outlet = "Front Desk",
     .picture = "suite",
     .description = "One night for two on the top floor.",
     .unlockLevel = 20,
     .playerLimit = 1,
     .isRefundable = false},
    {.id = 7,
     .type = 7,
     .value = 50'000,
     .property = &MARKET,
     .name = "Balloon ride",
     .outlet = "",
     .picture = "balloon",
     .description = "An hour over the bay at sunrise.",
     .fate = REFUNDED},
};

struct Bought {
  int transactionId = 0, rewardId = 0;
  DateTime time;
  /// The one flag of the answer that is true.
  std::string state = RESERVED;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, transactionId, rewardId, time, state); }
};

struct Wallet {
  static constexpr const char* NAME = "Wallet";
  std::vector<Bought> bought;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, bought); }
};

[[noreturn]] void Refuse(std::string why) {
  throw Refusal{.status = BAD_REQUEST, .message = std::move(why), .isForThePlayer = true};
}

// A missing id becomes 0, which no reward has, and is refused like an unknown one. The result
// refers into REWARDS, so it stays valid.
const Reward& RewardOf(std::optional<int> id) {
  const Reward* reward = std::ranges::find(REWARDS, id.value_or(0), &Reward::id);
  if (reward == std::end(REWARDS)) Refuse("There is no such reward.");
  return *reward;
}

// Counts from the purchase and takes the shorter time: 5 days for the roof garden pass, 30 for the
// coffee, whose own limit is the default of 365.
DateTime DeadlineOf(const Bought& bought) {
  return bought.time + TimeSpan::FromDays(std::min(RewardOf(bought.rewardId).daysLeft, DURATION_DAYS));
}

/// As they are by now.
std::vector<Bought>& Purchases(Call& call) {
  // Nothing runs in the background: fates and deadlines are applied when somebody asks, so the
  // wallet must be read through here. Only states change and no entry is added or removed, so
  // callers can loop over the result while `Described` comes back here through `Owned`.
  std::vector<Bought>& all = call.player.State<Wallet>().bought;
  for (Bought& bought : all) {
    const Reward& reward = RewardOf(bought.rewardId);
    // Any other state is final here, which is also why a refund is paid just once.
    if (bought.state != RESERVED) continue;
    // Fate goes before the deadline: the roof garden pass expires after 2 minutes, long before its
    // 5 days are over. The balloon ride is refunded at that moment, and its 50,000 points go back.
    if (reward.fate && (call.now - bought.time).TotalMinutes() >= FATE_MINUTES) {
      bought.state = reward.fate;
      if (bought.state == REFUNDED) call.player.loyalty += reward.value;
    } else if (call.now >= DeadlineOf(bought)) {
      bought.state = EXPIRED;
    }
  }
  return all;
}

// Counts used and expired purchases too; only cancelled and refunded ones give their piece back.
// Three cabaret seats, all redeemed, still leave a stock of 3 sold out.
int Owned(Call& call, const Reward& reward) {
  return int(std::ranges::count_if(Purchases(call), [&](const Bought& bought) {
    return bought.rewardId == reward.id && bought.state != CANCELED && bought.state != REFUNDED;
  }));
}

// A purchase takes a slot while it is reserved and younger than 7 days. Two coffees fill both
// slots of QUILLMERE, but a cabaret seat frees its slot after 2 minutes, when it is redeemed.
// Partners are compared by address, so properties must point to the shared constants and not to
// copies.
int OccupiedSlots(Call& call, const Partner* partner) {
  return int(std::ranges::count_if(Purchases(call), [&](const Bought& bought) {
    return bought.state == RESERVED && (call.now - bought.time).TotalDays() < COOLDOWN_DAYS &&
           RewardOf(bought.rewardId).property->partner == partner;
  }));
}

// Any text in `lat` will do; the position itself is not looked at.
bool IsOffered(const Call& call, const Property& property) {
  return !property.isOnlyForLocals || !call.Query("lat").empty();
}

std::string PictureUrl(const Call& call, const std::string& name) {
  return call.address + "/content/rewards/" + name + ".png";
}

/// All that the list, the details and the wallet tell of it.
Json Described(Call& call, const Reward& reward) {
  const std::string instructions = std::string("Show your code at ") + reward.property->name + "." + NOT_REAL;
  Json json = Json::Object({
      {"Id", reward.id},
      {"TypeId", reward.type},
      {"Name", reward.name},
      {"NameShort", reward.name},
      {"Value", reward.value},
      {"Featured", reward.isFeatured},
      {"PropertyId", reward.property->id},
      {"PropertyName", reward.property->name},
      {"PartnerName", reward.property->partner->name},
      {"OutletName", reward.outlet},
      {"LocationName", "Port Avelune"},
      {"ImageThumbUrl", PictureUrl(call, reward.picture)},
      {"Description", std::string(reward.description) + NOT_REAL},
      {"Details", std::string(reward.description) + " Our hosts look forward to your visit." + NOT_REAL},
      {"RedemptionInstructionsSummary", instructions},
      {"RedemptionInstructionsExtended", instructions},
      {"TermsAndConditionsExtended",
       std::string("For guests of 21 and over. It has no cash value.") + NOT_REAL},
      {"RedemptionEndDate", ToJson(call.now + TimeSpan::FromDays(reward.daysLeft))},
      {"DurationDays", DURATION_DAYS},
      {"NonRefundable", !reward.isRefundable},
      {"PlayerLimit", reward.playerLimit},
      {"IsQuantityLimitedByDailyLimit", reward.isStockDaily},
      {"RequiresAddressToCollect", reward.isShipped},
      {"RequiredAddressToCollect", reward.isShipped},
  });
  // Left out for an unlimited stock. Of 3 cabaret seats, 2 remain once one is bought.
  if (reward.stock != UNLIMITED) json.Set("QuantityRemaining", reward.stock - Owned(call, reward));
  if (reward.unlockLevel > 0) json.Set("UnlockLevel", reward.unlockLevel);
  if (reward.isFeatured) {
    json.Set("LinkUrl", call.address + "/support");
    json.Set("LinkLabel", "See the menu");
    json.Set("LinkDescription", "The page opens in your browser.");
  }
  return json;
}

// Starts from the entry of the reward and adds what belongs to the purchase. The cost is read from
// REWARDS, as the wallet keeps no price.
Json Described(Call& call, const Bought& bought) {
  const Reward& reward = RewardOf(bought.rewardId);
  Json json = Described(call, reward);
  json.Set("TransactionId", bought.transactionId);
  json.Set("Cost", reward.value);
  json.Set("RedemptionCode", Format("DEMO {0:00} {1:0000}", reward.id, bought.transactionId));
  json.Set("Expires", ToJson(DeadlineOf(bought)));
  json.Set("UserCanCancel", reward.isRefundable && bought.state == RESERVED);
  json.Set("RedemptionPhone", "555-0100");
  json.Set("RedemptionHours", "Every day from 10 to 10");
  json.Set("RefundPolicy", reward.isRefundable ? "Until it is used." : "None.");
  // The state is itself the key, so the other flags are absent rather than false.
  json.Set(bought.state, true);
  return json;
}

Json Properties(Call& call) {
  Json list = Json::List();
  for (const Property& property : {HOTEL, PLAYHOUSE, MARKET}) {
    if (!IsOffered(call, property)) continue;
    const std::string picture = property.picture;
    // A property needs two files in the content folder, such as quillmere.png and
    // quillmere_logo.png.
    list.Add(Json::Object({{"Id", property.id},
                           {"PropertyImageUrl", PictureUrl(call, picture)},
                           {"LogoImageUrl", PictureUrl(call, picture + "_logo")}}));
  }
  return list;
}

Json Available(Call& call) {
  Json list = Json::List();
  for (const Reward& reward : REWARDS) {
    if (IsOffered(call, *reward.property)) list.Add(Described(call, reward));
  }
  return list;
}

Json Restrictions(Call& call) {
  Json list = Json::List();
  // The total of a partner without a limit goes out as -1.
  for (const Partner* partner : {&QUILLMERE, &BRINDLEWICK}) {
    list.Add(Json::Object({{"PartnerId", partner->id},
                           {"PartnerName", partner->name},
                           {"CooldownDurationDays", COOLDOWN_DAYS},
                           {"SlotTotalCount", partner->slots},
                           {"SlotOccupiedCount", OccupiedSlots(call, partner)}}));
  }
  return list;
}

Json Purchased(Call& call) {
  Json list = Json::List();
  for (const Bought& bought : Purchases(call)) list.Add(Described(call, bought));
  return list;
}

// All checks come before the points are taken, so a refused purchase costs nothing.
Json Purchase(Call& call) {
  const Reward& reward = RewardOf(As<int>(call.body["RewardId"]));
  const Partner* partner = reward.property->partner;
  const auto lacks = [&](const char* key) { return call.body[key].Text().empty(); };
  // Must come before the points are checked: it brings the wallet up to date, and if a balloon
  // ride is refunded by that, its 50,000 points can already be spent here.
  const int owned = Owned(call, reward);
  if (lacks("FirstName") || lacks("LastName") || lacks("Email"))
    Refuse("We need your name and e-mail address.");
  if (reward.isShipped && lacks("Address")) Refuse("We need an address to send it to.");
  if (call.player.loyalty < reward.value) Refuse("You don't have enough loyalty points.");
  if (call.player.level < reward.unlockLevel) Refuse("This reward is for players of a higher level.");
  // Equality is enough because the count grows by one purchase at a time. The midnight table, with
  // a stock of 0, is sold out from the start.
  if (owned == reward.stock) Refuse("This reward is sold out.");
  if (reward.playerLimit > 0 && owned >= reward.playerLimit) Refuse("You have had this reward already.");
  if (OccupiedSlots(call, partner) == partner->slots)
    Refuse(std::string("Please use one of your rewards from ") + partner->name + " first.");

  call.player.loyalty -= reward.value;
  std::vector<Bought>& all = Purchases(call);
  // Numbers start at 1 and stay unique only as long as no entry is erased; the third purchase gets
  // 3. The state keeps its default, reserved.
  all.push_back({int(all.size()) + 1, reward.id, call.now});
  return Described(call, all.back());
}

/// A repeat succeeds and pays nothing.
Json Cancel(Call& call) {
  // Brings the states up to date first: a balloon ride older than 2 minutes is refunded by now, so
  // it is refused below instead of being paid back twice.
  std::vector<Bought>& all = Purchases(call);
  // An id that can't be read becomes 0, which no purchase has.
  const auto bought =
      std::ranges::find(all, ParseWhole(call.parameters["id"]).value_or(0), &Bought::transactionId);
  if (bought == all.end()) Refuse("There is no such purchase.");
  const Reward& reward = RewardOf(bought->rewardId);
  if (bought->state != CANCELED) {
    if (bought->state != RESERVED || !reward.isRefundable) Refuse("This reward can't be cancelled.");
    bought->state = CANCELED;
    call.player.loyalty += reward.value;
  }
  // The points of the purchase, for a repeat as well.
  return reward.value;
}

}  // namespace

void AddRewards(Casino& casino) {
  casino.Route("GET", "rewards/properties", Properties);
  casino.Route("GET", "rewards/available", Available);
  casino.Route("GET", "rewards/available/{id}",
               [](Call& call) { return Described(call, RewardOf(ParseWhole(call.parameters["id"]))); });
  casino.Route("GET", "rewards/restrictions", Restrictions);
  casino.Route("GET", "rewards/purchased", Purchased);
  casino.Route("POST", "rewards/purchase", Purchase);
  // Shares its handler with the route above, because the reward decides whether an address is
  // needed, not the route.
  casino.Route("POST", "rewards/addresspurchase", Purchase);
  casino.Route("DELETE", "rewards/purchased/{id}", Cancel);
}

}  // namespace Velmora::ServerSide
