/*
 * Paints a promotion's colours onto a store's object tree, and reads them back from one. Two
 * tables pair a place in the tree with the colour members that belong to it, so `apply` and
 * `build` walk the same rows in opposite directions, and a new row serves both. Both reach the
 * renderers through `PartsOf`, which goes by object names alone, so renaming an object in the
 * store cuts it off without an error. Decorations are the children of one placement object, which
 * `apply` replaces and `build` measures.
 */
#include "game/store/PromoStoreGroup.h"

#include "engine/scene/ClassTable.h"
#include "engine/value/Text.h"
#include "game/fx/meshes/GradientController.h"

namespace Velmora {
namespace {

using Group = PromoStoreGroup;

/// A part of all objects that have `owner` in their names.
struct Paint {
  // `owner` is matched anywhere in a name, so "StoreDialog" also finds a "VendingStoreDialog".
  // `part` is a path below that object.
  std::string_view owner, part;
  // A pointer to the member rather than a colour, so that one row can be read by `apply` and
  // written by `build`.
  Color Group::* color;
};
// The order matters to `build`: where rows share a colour, the upper one wins.
constexpr Paint PAINTS[] = {
    {"StoreDialog", "Base", &Group::BaseColor},
    {"BasicContainer", "Body", &Group::ContinerBaseColor},
    {"BasicContainer", "Burst", &Group::ContinerBaseColor},
    {"BasicContainer", "PercentHighlight", &Group::ContinerHighlightColor},
    {"BestValueContainer", "Body", &Group::BestValueBaseColor},
    {"BestValueContainer", "Burst", &Group::BestValueBaseColor},
    {"BestValueContainer", "PercentHighlight", &Group::BestValueHighlightColor},
    {"BestValueContainer", "Burst/BestText", &Group::BestValueTextColor},
    {"BestValueContainer", "Burst/ValueText", &Group::BestValueTextColor},
    {"MostPopularContainer", "Body", &Group::MostPopularBaseColor},
    {"MostPopularContainer", "Burst", &Group::MostPopularBaseColor},
    {"MostPopularContainer", "PercentHighlight", &Group::MostPopularHighlightColor},
    {"MostPopularContainer", "Burst/MostText", &Group::MostPopularTextColor},
    {"MostPopularContainer", "Burst/PopularText", &Group::MostPopularTextColor},
    {"StoreItem", "BaseCredits", &Group::TextColor},
    {"StoreItem", "CreditsTotal", &Group::TextColor},
    {"StoreItem", "BonusCreditsPercent", &Group::HighlightTextColor},
};

struct Background {
  // Looked up below the "StoreDialog" only. A flat background uses just `start`.
  std::string_view part;
  Color Group::* start;
  Color Group::* end;
};
constexpr Background BACKGROUNDS[] = {
    {"NP-backgroundTop", &Group::TopStartBackgroundColor, &Group::TopEndBackgroundColor},
    {"NP-backgroundBottom", &Group::BottomStartBackgroundColor, &Group::BottomEndBackgroundColor},
};

/// On and below the root, in the order of the tree.
std::vector<Ref<SceneObject>> AllCalled(Ref<SceneObject> root, std::string_view partOfName) {
  // Depth first, a parent before its children. The search goes on below a match, so nested objects
  // can both be found.
  std::vector<Ref<SceneObject>> found;
  if (Contains(root->name, partOfName)) found.push_back(root);
  for (const Ref<SceneObject>& child : root->Children())
    std::ranges::copy(AllCalled(child, partOfName), std::back_inserter(found));
  return found;
}

std::vector<Ref<Renderer>> PartsOf(Ref<SceneObject> root, std::string_view owner, std::string_view part) {
  std::vector<Ref<Renderer>> parts;
  for (const Ref<SceneObject>& object : AllCalled(root, owner)) {
    // A dialog may keep its parts in a "Body": for "Base" it tries "Body/Base" and then "Base".
    Ref<Renderer> found =
        owner == "StoreDialog" ? object->Find<Renderer>("Body/" + std::string(part)) : nullptr;
    // An owner without the part adds nothing, so the result can be shorter than the list of
    // owners, or empty.
    if (found || (found = object->Find<Renderer>(part))) parts.push_back(found);
  }
  return parts;
}

// The first in tree order, or null if there is none.
Ref<SceneObject> EffectPlacement(Ref<SceneObject> root) {
  const std::vector<Ref<SceneObject>> found = AllCalled(root, "StoreEffectPlacement");
  return found.empty() ? nullptr : found.front();
}

}  // namespace

void Group::KeyValuePair::Describe(ClassTable& table) {
  table.Fields<&KeyValuePair::Key, &KeyValuePair::Value>();
}

void Group::EffectsGroup::Describe(ClassTable& table) {
  table.Fields<&EffectsGroup::Effect, &EffectsGroup::Position, &EffectsGroup::Scale>();
}

void Group::Describe(ClassTable& table) {
  table.Fields<&Group::KeyValueStore, &Group::id, &Group::SubTitleText, &Group::Effects, &Group::Gradiant,
               &Group::TopStartBackgroundColor, &Group::TopEndBackgroundColor,
               &Group::BottomStartBackgroundColor, &Group::BottomEndBackgroundColor, &Group::BaseColor,
               &Group::ContinerBaseColor, &Group::ContinerHighlightColor, &Group::BestValueBaseColor,
               &Group::BestValueHighlightColor, &Group::BestValueTextColor, &Group::MostPopularBaseColor,
               &Group::MostPopularHighlightColor, &Group::MostPopularTextColor, &Group::TextColor,
               &Group::HighlightTextColor>();
}

void PromoStoreData::Describe(ClassTable& table) { table.Fields<&PromoStoreData::groups>(); }

void Group::apply(Ref<SceneObject> root) const {
  if (!root) return;
  // Paints all matches of a row, so several items in the list get the same colour.
  for (const auto& [owner, part, color] : PAINTS) {
    for (const Ref<Renderer>& painted : PartsOf(root, owner, part)) painted->color = this->*color;
  }

  // A copy, because the joined gradient needs other middle colours and the group itself must stay
  // as it is.
  Group shades = *this;
  if (Gradiant) {
    const Color top = TopStartBackgroundColor, bottom = BottomEndBackgroundColor;
    // The upper half ends and the lower half starts on the average of the outermost colours, so no
    // seam shows: a red of 1 at the top and 0 at the bottom meet at 0.5. Alpha is set to 1 there,
    // whatever the two had.
    shades.TopEndBackgroundColor = shades.BottomStartBackgroundColor = {
        (top.r + bottom.r) / 2, (top.g + bottom.g) / 2, (top.b + bottom.b) / 2, 1};
  }
  for (const auto& [part, start, end] : BACKGROUNDS) {
    for (const Ref<Renderer>& background : PartsOf(root, "StoreDialog", part)) {
      // A gradient is multiplied by the colour, so it is one or the other.
      const Ref<GradientController> gradient = background->Object()->Get<GradientController>();
      // The flat colour comes from the group and not from `shades`, so the averaged middle doesn't
      // reach a background without a gradient.
      background->color = gradient ? Color() : this->*start;
      if (gradient)
        gradient->SetGradient(GradientController::Direction::TopToBottom, shades.*start, shades.*end, true);
    }
  }

  const Ref<SceneObject> placement = EffectPlacement(root);
  if (!placement) return;
  // The store's own decorations go before the new ones are added, or those would be destroyed too.
  // They go even when `Effects` is empty.
  for (const Ref<SceneObject>& own : placement->Children()) Destroy(own);
  for (const EffectsGroup& effect : Effects) {
    // Entries without an object are passed over; `build` can leave such entries behind.
    if (effect.Effect)
      Copy(effect.Effect, {.parent = placement, .position = effect.Position})->SetLocalScale(effect.Scale);
  }
}

void Group::build(Ref<SceneObject> root) {
  if (!root) return;
  // Starts from the top of the tree, so it doesn't matter which object of the store is given.
  root = root->Root();
  // Backwards: of the parts that share a colour the first one counts.
  for (auto paint = std::rbegin(PAINTS); paint != std::rend(PAINTS); ++paint) {
    const auto& [owner, part, color] = *paint;
    // A part that isn't found leaves the colour as it was. So "Burst" decides `ContinerBaseColor`
    // only if no "BasicContainer" has a "Body".
    if (const auto parts = PartsOf(root, owner, part); !parts.empty()) this->*color = parts.front()->color;
  }
  for (const auto& [part, start, end] : BACKGROUNDS) {
    const auto parts = PartsOf(root, "StoreDialog", part);
    if (parts.empty()) continue;
    const Ref<GradientController> gradient = parts.front()->Object()->Get<GradientController>();
    // Without a gradient both ends take the one flat colour.
    this->*start = gradient ? gradient->startColor : parts.front()->color;
    this->*end = gradient ? gradient->endColor : parts.front()->color;
    // All four colours are now taken as they were seen. Left on, the flag would make `apply`
    // replace the two middle ones by an average.
    Gradiant = false;
  }

  const Ref<SceneObject> placement = EffectPlacement(root);
  if (!placement) return;
  const std::vector<Ref<SceneObject>> placed = placement->Children();
  // Entries and placed objects are matched by index. Surplus entries are dropped, and added ones
  // have no `Effect` until someone assigns it.
  Effects.resize(placed.size());
  for (std::size_t i = 0; i < placed.size(); ++i)
    Effects[i] = {Effects[i].Effect, placed[i]->LocalPosition(), placed[i]->LocalScale()};
}

std::optional<std::string> Group::getValueForKey(StoreHookKey key) const {
  std::optional<std::string> value;
  // Doesn't stop at a match, so a later duplicate overwrites an earlier one. No match gives no
  // value, which differs from an entry whose text is empty.
  for (const KeyValuePair& entry : KeyValueStore) {
    if (entry.Key == key) value = entry.Value;
  }
  return value;
}

}  // namespace Velmora
