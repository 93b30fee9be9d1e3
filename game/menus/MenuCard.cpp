/*
 * Takes a card from its definition to the tap. Its builders are added first; InitMenuCard then
 * subscribes to them and starts the watch on their loads, the status climbs as they report, and
 * the pictures show once no load is running. The card keeps little state of its own: whether it is
 * locked, busy or loaded, it asks its builders each time. A press of the button goes through
 * HandlePress to OnClick, where the click decorator listens.
 */
#include "game/menus/MenuCard.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "game/audio/SoundManager.h"
#include "game/menus/decorators/PictureBuilders.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/ui/layout/Parallaxer.h"

namespace Velmora {
namespace {

constexpr float HALF_FLIP_SECONDS = 0.125f;
constexpr Color LOCKED_TINT = Color::Hex(0xa79fb8);
constexpr std::string_view DOWNLOAD_BACKERS[] = {"Download_Background", "VelmoraShieldIcon"};

// Keeps the builders that are also a Kind, in their order, without those in leftOut. For a builder
// of another kind the cast gives none, and the test drops it.
template <class Kind>
std::vector<Ref<Kind>> OfKind(const MenuCard::Builders& builders, const MenuCard::Builders& leftOut = {}) {
  std::vector<Ref<Kind>> found;
  for (const Ref<IDecoratorBuilder>& builder : builders) {
    if (builder.As<Kind>() && !std::ranges::count(leftOut, builder)) found.push_back(builder.As<Kind>());
  }
  return found;
}

// A load that is over counts as 1 even when it failed, so a picture that never came doesn't hold
// the average down. One loader that is over and one at 0.5 give (1 + 0.5) / 2 = 0.75. No loaders
// give 1, not a division by zero.
float AverageOf(const auto& loaders) {
  float sum = 0;
  for (const auto& loader : loaders) sum += loader->IsLoadOver() ? 1 : loader->AssetLoadingPercentage();
  return loaders.empty() ? 1 : sum / float(loaders.size());
}

}  // namespace

void MenuCard::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&MenuCard::topAnchorObject, &MenuCard::bottomAnchorObject, &MenuCard::associatedButton,
               &MenuCard::downloadBGSprite, &MenuCard::reflectionSprite, &MenuCard::lockableSpriteList>();
}

// Has to come before anything that reads Definition() or CardId(), which follow the pointer
// untested.
void MenuCard::SetMenuData(MenuData::Card definition) {
  associatedMCData = std::move(definition);
  data = associatedMCData->data;
}

// Main is the card's own object. Whatever is neither Main nor TopFrame gets the bottom anchor.
Ref<SceneObject> MenuCard::GetTransformForAnchor(DecoratorAnchor anchor) const {
  if (anchor == DecoratorAnchor::Main) return Object();
  return anchor == DecoratorAnchor::TopFrame ? topAnchorObject : bottomAnchorObject;
}

bool MenuCard::LeadsNowhere() const {
  // With a game but no subscriber to OnClick, a tap would do nothing. The click decorator
  // subscribes in its Build, so this can only be asked after the decorators have been built.
  if (!GetDataString("GameId").empty() && !OnClick.HasSubscribers()) return true;
  return std::ranges::any_of(decoratorBuilders, [](const auto& builder) { return builder->LeadsNowhere(); });
}

void MenuCard::InitMenuCard(Ref<Parallaxer> cardParallaxer) {
  parallaxer = cardParallaxer;
  // Only the builders that are in the list by now are heard; one added later would change the
  // status without a CheckStatus of its own.
  for (const Ref<IDecoratorBuilder>& builder : decoratorBuilders) {
    builder->DecoratorInitialized.Subscribe(*this, &MenuCard::CheckStatus);
    builder->DecoratorReady.Subscribe(*this, &MenuCard::CheckStatus);
  }
  const std::string backer = GetDataString("DownloadBacker");
  // Only a name from the list replaces the sprite. An empty or unknown one leaves what the
  // template brought.
  if (downloadBGSprite && std::ranges::count(DOWNLOAD_BACKERS, backer)) downloadBGSprite->sprite = backer;
  // Builders may have got ready before anyone subscribed, as the click decorator does within its
  // Build. This call catches up with them.
  CheckStatus();
  // Nobody is told the progress here; it is started for what follows the loads, the showing of the
  // pictures.
  MonitorSpriteDownloads({});
}

void MenuCard::Start() {
  if (associatedButton) associatedButton->ButtonPressedEvent.Subscribe(*this, &MenuCard::HandlePress);
}

std::optional<int> MenuCard::GetDataInt(std::string_view key) const { return ParseWhole(data[key].Text()); }

bool MenuCard::AddData(std::string_view key, Json value) {
  if (!data[key].Is(Json::Kind::None)) return false;
  data.Set(key, std::move(value));
  return true;
}

bool MenuCard::HasBuilderIn(DecoratorState state) const {
  return std::ranges::any_of(decoratorBuilders,
                             [state](const auto& builder) { return builder->State() == state; });
}

std::vector<Ref<IDecoratorBuilder>> MenuCard::GetDecoratorsWithTrait(std::string_view trait) const {
  std::vector<Ref<IDecoratorBuilder>> found = decoratorBuilders;
  std::erase_if(found,
                [trait](const auto& builder) { return !builder->AssociatedDecorator().HasTrait(trait); });
  return found;
}

// Moves the status on by as many steps as are due: if all builders are Ready at the first call,
// both events come in one go, Initialized first. The status is set before its event is raised, so
// a subscriber sees the new one, and a nested call doesn't raise it again. A builder in the state
// Locked isn't Ready and holds the card at INITIALIZED.
void MenuCard::CheckStatus() {
  if (status == MenuCardStatus::UNINITIALIZED && !HasBuilderIn(DecoratorState::Uninitialized)) {
    status = MenuCardStatus::INITIALIZED;
    CardStatusInitialized.Raise(this);
  }
  const auto isReady = [](const auto& builder) { return builder->State() == DecoratorState::Ready; };
  if (status == MenuCardStatus::INITIALIZED && std::ranges::all_of(decoratorBuilders, isReady)) {
    status = MenuCardStatus::READY;
    CardStatusReady.Raise(this);
  }
}

// Both halves are needed for a tap: the button raises the press, and the click decorator listens
// only once it is activated.
void MenuCard::ActivateCard() {
  if (associatedButton) associatedButton->SetButtonEnabled(true);
  for (const Ref<IDecoratorBuilder>& builder : decoratorBuilders) builder->DecoratorActivated();
}

void MenuCard::DeactivateCard() {
  if (associatedButton) associatedButton->SetButtonEnabled(false);
  for (const Ref<IDecoratorBuilder>& builder : decoratorBuilders) builder->DecoratorDeactivated();
}

void MenuCard::HandlePress() {
  // While a builder is still busy with an earlier tap, say with a download, another one is
  // dropped, and without a sound.
  if (HasBuilderIn(DecoratorState::HandlingClick)) return;
  const bool isReward = Definition().cardTemplateType == MenuCardTemplateType::Reward;
  PlayMainSound(isReward ? SoundList::SFX_rewards_card_click : SoundList::SFX_card_click_generic);
  OnClick.Raise(this);
}

void MenuCard::EnableReflection(bool enable) { SetActive(reflectionSprite, enable); }

void MenuCard::ShowAsLocked(bool locked) {
  // Unlocked means white, so a lockable sprite doesn't get back another colour it had before.
  const Color tint = locked ? LOCKED_TINT : Color::White();
  for (const Ref<Sprite>& sprite : lockableSpriteList) sprite->color = tint;
  for (const auto& picture : GetMenuCardLockableSprites()) picture->SetColor(tint);
}

std::vector<Ref<SpriteDecoratorController>> MenuCard::GetMenuCardLockableSprites() const {
  // Filtered twice, by trait and by kind: a decorator that has the trait but is no picture is left
  // out.
  return OfKind<SpriteDecoratorController>(GetDecoratorsWithTrait("LOCKABLE"));
}

bool MenuCard::IsThereRemainingSpriteDownloads(const Builders& leftOut) const {
  // Asks the loaders of every kind, not just those of pictures.
  return std::ranges::any_of(OfKind<DecoratorLoader>(decoratorBuilders, leftOut),
                             [](const auto& loader) { return !loader->IsLoadOver(); });
}

float MenuCard::GetRemainingDownloadAverage(const Builders& leftOut) const {
  return AverageOf(OfKind<DecoratorLoader>(decoratorBuilders, leftOut));
}

float MenuCard::GetRemainingSpriteDownloadAverage(const Builders& leftOut) const {
  // Pictures only, so this can be at 1 while IsThereRemainingSpriteDownloads still waits for a
  // loader of another kind.
  return AverageOf(OfKind<SpriteDecoratorController>(decoratorBuilders, leftOut));
}

TaskHandle MenuCard::MonitorSpriteDownloads(std::function<void(float)> progress) {
  return StartLoading(coShowWhenDownloaded(std::move(progress)));
}

TaskHandle MenuCard::MonitorDownloads(std::function<void(float)> progress) {
  return StartLoading(coMonitorDownloads(std::move(progress)));
}

FrameTask MenuCard::coMonitorDownloads(std::function<void(float)> progress) {
  // Looks once in every frame. When nothing is loading at the start, progress is never called, so
  // a caller mustn't wait for a last 1.
  while (IsThereRemainingSpriteDownloads()) {
    if (progress) progress(GetRemainingDownloadAverage());
    co_await NextFrame();
  }
}

FrameTask MenuCard::coShowWhenDownloaded(std::function<void(float)> progress) {
  // The average of all loads that comes in is ignored, and that of the pictures is told in its
  // place.
  co_await coMonitorDownloads([this, progress](float) {
    if (progress) progress(GetRemainingSpriteDownloadAverage());
  });
  // Raised before ShowAssets, and also when some loads have failed; it tells that the loads are
  // over, not that all the pictures came.
  CardAssetsDownloaded.Raise(this);
  ShowAssets();
  // What has failed may still come, and shows by itself; the backer goes with the last.
  co_await Until([this] { return AreAssetsLoaded(); });
  ShowAssets();
}

void MenuCard::ShowAssets() {
  for (const Ref<DecoratorLoader>& loader : OfKind<DecoratorLoader>(decoratorBuilders)) loader->ShowAsset();
  // A picture that never came would leave a hole.
  if (downloadBGSprite) downloadBGSprite->Object()->SetActive(!AreAssetsLoaded());
}

bool MenuCard::AreAssetsLoaded() const {
  return std::ranges::all_of(OfKind<DecoratorLoader>(decoratorBuilders),
                             [](const auto& loader) { return loader->AreAssetsLoaded(); });
}

// The width goes to 0 and back in twice 0.125 seconds, and the pictures change while the card is
// edgewise and can't be seen. The full scale is read at the start, so a flip has to begin with a
// card at rest.
FrameTask MenuCard::coFlipToShowAssets() {
  const Vector3 scale = Object()->LocalScale();
  co_await ScaleTo(Object(), {0, scale.y, scale.z}, HALF_FLIP_SECONDS, Ease::SineIn);
  ShowAssets();
  co_await ScaleTo(Object(), scale, HALF_FLIP_SECONDS, Ease::SineInOut);
}

}  // namespace Velmora
