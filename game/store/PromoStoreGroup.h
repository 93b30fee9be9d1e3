#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

NAMED_ENUM(StoreHookKey, eHelpButtonDialog, ePostPurchaseDialog, eNone);

/// How a promotion dresses the store: colours for the parts that it finds by their names, and its own
/// decorations in the place of the store's. What it doesn't find it skips.
struct PromoStoreGroup {
  struct KeyValuePair {
    StoreHookKey Key = StoreHookKey::eNone;
    std::string Value;
    static void Describe(ClassTable& table);
  };
  struct EffectsGroup {
    Ref<SceneObject> Effect;
    Vector3 Position, Scale = Vector3::One();
    static void Describe(ClassTable& table);
  };
  static void Describe(ClassTable& table);

  std::vector<KeyValuePair> KeyValueStore;
  std::string id, SubTitleText;
  std::vector<EffectsGroup> Effects;
  /// The two backgrounds read as one gradient.
  bool Gradiant = false;
  Color TopStartBackgroundColor, TopEndBackgroundColor, BottomStartBackgroundColor, BottomEndBackgroundColor;
  Color BaseColor, ContinerBaseColor, ContinerHighlightColor;
  Color BestValueBaseColor, BestValueHighlightColor, BestValueTextColor;
  Color MostPopularBaseColor, MostPopularHighlightColor, MostPopularTextColor;
  Color TextColor, HighlightTextColor;

  void apply(Ref<SceneObject> root) const;
  /// The other way round, for who makes a promotion: takes the colours, and the places of the decorations
  /// that it has, from a store that was laid out by hand.
  void build(Ref<SceneObject> root);
  /// Of the last entry with that key.
  std::optional<std::string> getValueForKey(StoreHookKey key) const;
};

/// Its first group counts.
struct PromoStoreData {
  static void Describe(ClassTable& table);
  std::vector<std::shared_ptr<PromoStoreGroup>> groups;
};

}  // namespace Velmora
