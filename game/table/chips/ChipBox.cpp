/*
 * Loads one hidden template for each chip value and each prop, then hands out copies with no
 * further wait. coFill has to finish first: it makes the inactive shelf, loads the templates one
 * after another and keeps them in two maps, where NewChip and New look them up. ChipsFor turns an
 * amount into values that serve as keys there. ChipShadow stands apart and corrects its own place
 * late in each frame.
 */
#include "game/table/chips/ChipBox.h"

#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/text/Util.h"

namespace Velmora {
namespace {

constexpr std::pair<ChipBox::Prop, const char*> PROP_PATHS[] = {
    {ChipBox::Prop::Shadow, "Prefabs/Betting/ChipShadow"},
    {ChipBox::Prop::Arrow, "Prefabs/Betting/BetArrow"},
    {ChipBox::Prop::SelectedEffect, "Prefabs/Effects/SelectedStationaryChip"},
    {ChipBox::Prop::DragEffect, "Prefabs/Effects/SelectedMovableChip"},
    {ChipBox::Prop::SnapEffect, "Prefabs/Effects/LockedInChip"},
    {ChipBox::Prop::WinningsText, "Prefabs/Effects/BetWinningsText"},
};
constexpr Vector3 SHADOW_OFFSET{20, -14, 0};

// 500 gives "Chips/Chip500" and 10000 gives "Plaques/Plaque10000"; the half chip goes by its value
// 0, as "Chips/Chip0".
std::string PathOf(int value) {
  return (value < SMALLEST_PLAQUE ? "Chips/Chip" : "Plaques/Plaque") + std::to_string(value);
}

template <class Key>
Ref<SceneObject> CopyOf(const std::map<Key, Ref<SceneObject>>& kept, Key key, Ref<SceneObject> parent) {
  const auto found = kept.find(key);
  return found == kept.end() ? nullptr : CopyOnto(found->second, parent);
}

}  // namespace

std::vector<int> ChipsFor(Decimal amount) {
  std::vector<int> values = ChipUtility::GetChipValuesFromAmount(amount.ToInt64());
  // 12.5 leaves a rest of 0.5 and gets the half chip last, on top; a rest of 0.25 adds nothing.
  if (amount - amount.Truncate() == 0.5_dec) values.push_back(HALF_CHIP);
  return values;
}

FrameTask ChipBox::coFill() {
  shelf = NewObject("Shelf", Object());
  shelf->SetActive(false);
  const std::string chipsBundle(BlackJackConfig::BUNDLE_CHIPS);
  chips[HALF_CHIP] = co_await coKeep(chipsBundle, PathOf(HALF_CHIP));
  for (const int value : ChipUtility::ALL_CHIP_VALUES)
    chips[value] = co_await coKeep(chipsBundle, PathOf(value));
  for (const auto& [prop, path] : PROP_PATHS) {
    props[prop] = co_await coKeep(std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC), path);
  }
}

Task<Ref<SceneObject>> ChipBox::coKeep(std::string bundle, std::string path) {
  const Ref<SceneObject> loaded =
      co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, path, {.forceBundleLoad = true});
  co_return Copy(loaded, {.parent = shelf});
}

Ref<SceneObject> ChipBox::NewChip(int value, Ref<SceneObject> parent) const {
  return CopyOf(chips, value, parent);
}

Ref<SceneObject> ChipBox::New(Prop prop, Ref<SceneObject> parent) const {
  return CopyOf(props, prop, parent);
}

void ChipShadow::LateUpdate() {
  Component::LateUpdate();
  // Undoing the parent's rotation beforehand cancels it out, so the shadow keeps its direction
  // while the chip turns.
  Object()->SetLocalPosition(Object()->Parent()->LocalRotation().Inverse() * SHADOW_OFFSET);
}

}  // namespace Velmora
