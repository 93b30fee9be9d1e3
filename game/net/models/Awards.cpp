/*
 * Builds awards, changes them and adds them up. An award is a tree: the AwardInfo holds a box, the
 * box holds items, and an item may hold more. The functions that build and change work on the
 * first box, while the totals flatten the trees through ToEnumerable and sum the amounts that meet
 * a condition.
 */
#include "game/net/models/Awards.h"

#include <algorithm>

#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"

namespace Velmora {
namespace {

// Visits the given items themselves as well as what lies below them, so a condition has to turn
// down boxes that shouldn't count.
template <class Visit>
void ForAll(const std::vector<AwardItemInfo>& items, const Visit& visit) {
  for (const AwardItemInfo& parent : items) {
    for (const AwardItemInfo* item : ToEnumerable(parent)) visit(*item);
  }
}

template <class Condition>
Decimal TotalWhere(const std::vector<AwardItemInfo>& items, const Condition& condition) {
  Decimal total;
  ForAll(items, [&](const AwardItemInfo& item) {
    if (condition(item)) total += item.amount;
  });
  return total;
}

}  // namespace

void AwardItemInfo::Describe(ModelTable& table) {
  MODEL_FIELDS(table, id, type, subtype, amount, rarity, status, items, nextItems, currencyId, currencyType);
}

void AwardInfo::Describe(ModelTable& table) { MODEL_FIELDS(table, sourceType, items); }

void CollectibleState::Describe(ModelTable& table) { MODEL_FIELDS(table, collectibleId); }

void CollectionState::Describe(ModelTable& table) {
  MODEL_FIELDS(table, collectionId, numCompletions, collectibles);
}

AwardItemInfo CreateAwardItemInfoCurrency(MetaCurrencyTypes subtype, Decimal amount) {
  return {.type = "Currency", .subtype = NameOf(subtype), .amount = amount};
}

AwardInfo CreateAwardInfo(std::vector<AwardItemInfo> items) {
  // The size is read before the items are moved away, since braces evaluate their parts from left
  // to right. Two items make a "Giftbox"; one or none makes a "None" box.
  AwardItemInfo box{.type = items.size() > 1 ? "Giftbox" : "None", .items = std::move(items)};
  return {.sourceType = "Gacha", .items = {std::move(box)}};
}

void AddedAwardToAwardInfo(AwardInfo& award, AwardItemInfo item) {
  // An award without a box gets one first, so that front() below has something to return.
  if (award.items.empty()) award.items.push_back({.type = "None"});
  award.items.front().items.push_back(std::move(item));
}

void UpdateAwardItemValue(AwardInfo& award, MetaCurrencyTypes subtype, Decimal amount) {
  if (award.items.empty()) return;
  auto& items = award.items.front().items;
  // Looks at the box's direct items and not at what is nested in them; of two with the same
  // subtype the first is changed.
  const auto found = std::ranges::find(items, NameOf(subtype), &AwardItemInfo::subtype);
  if (found != items.end()) found->amount = amount;
}

std::vector<const AwardItemInfo*> ToEnumerable(const AwardItemInfo& parent) {
  // A stack in place of recursion. The pointers lead into the parent's own tree, so they hold as
  // long as that lives and its vectors don't change. For A with the children B and C, where B has
  // D, the result is A, C, B, D. What is in nextItems is not walked.
  std::vector<const AwardItemInfo*> walked, waiting{&parent};
  while (!waiting.empty()) {
    walked.push_back(waiting.back());
    waiting.pop_back();
    for (const AwardItemInfo& item : walked.back()->items) waiting.push_back(&item);
  }
  return walked;
}

Decimal TotalAmount(const std::vector<AwardItemInfo>& items, std::string_view subtype) {
  return TotalWhere(items, [&](const AwardItemInfo& item) {
    // An item that matches by both fields still counts once.
    return item.subtype == subtype || item.currencyType == subtype;
  });
}

Decimal TotalAmount(const std::vector<AwardItemInfo>& items, std::string_view currencyType,
                    std::string_view currencyIdPart) {
  return TotalWhere(items, [&](const AwardItemInfo& item) {
    return item.currencyType == currencyType && Contains(item.currencyId, currencyIdPart);
  });
}

std::map<std::string, Decimal> AllBoosterDict(const std::vector<AwardItemInfo>& items) {
  std::map<std::string, Decimal> boosters;
  ForAll(items, [&](const AwardItemInfo& item) {
    // Several stacks of the same consumable add up under one id: 2 and 3 give 5.
    if (item.type == "Consumable" && !item.id.empty()) boosters[item.id] += item.amount;
  });
  return boosters;
}

}  // namespace Velmora
