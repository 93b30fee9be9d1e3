/*
 * Builds the visible parts of a card: pictures, template copies, countdowns and texts. Each Build
 * starts a coroutine that makes its object later, so calls arriving before then are remembered in
 * fields and applied once the object exists. A picture, a countdown and a text report Ready
 * without waiting for that, whereas a plain template copy reports it only after loading.
 */
#include "game/menus/decorators/PictureBuilders.h"

#include <fmt/format.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/text/RichText.h"
#include "engine/web/HttpClient.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/assets/WWWImageGet.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/framework/text/Util.h"
#include "game/framework/time/ServerTime.h"

namespace Velmora {

using enum DecoratorState;

namespace {

// The label is captured as a pointer, which is sound because both choices are string literals that
// outlive the download.
Task<std::shared_ptr<Texture>> Download(const AssetLoadInfo& source) {
  const char* who = source.type == AssetLoaderType::LiteConfig ? "SpriteDecorator" : "SpriteMCDecorator";
  return WWWImageGet::coDownload(source.Url(), [who, url = source.Url()](const std::string& reason) {
    if (url.empty()) return;  // whoever had no picture to name has said so
    KQLog::LogError(
        fmt::format("{} Error Downloading Sprite Image with path {} with error: {}", who, url, reason));
  });
}

}  // namespace

void SpriteDecoratorController::Build() {
  StartLoading(coLoad());
  SetState(Ready);
}

FrameTask SpriteDecoratorController::coLoad() {
  BeginLoad();
  const AssetLoadInfo source = DecoratorAs<SpriteDecorator>().assetLoad;
  const bool isInBundle = source.type == AssetLoaderType::AssetBundle;
  const std::shared_ptr<Texture> texture =
      co_await (isInBundle ? coLoadFromBundle(source) : coLoadFromWeb(source));
  // The parent is tested after the wait, since it may have gone in the meantime; either lack ends
  // the load with no object.
  if (!texture || !parent) co_return EndLoad({});
  sprite = DynamicSpriteManager::CreateSpriteFromTexture(
      texture, {.name = AssociatedDecorator().label, .parent = parent});
  Place();
  EndLoad(sprite->Object());
}

Task<std::shared_ptr<Texture>> SpriteDecoratorController::coLoadFromBundle(AssetLoadInfo source) {
  if (!co_await coFetchBundle(source.bundle)) co_return nullptr;
  co_return co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<Texture>(
      source.bundle, source.path, {.forceBundleLoad = true});
}

Task<std::shared_ptr<Texture>> SpriteDecoratorController::coLoadFromWeb(AssetLoadInfo source) {
  std::shared_ptr<Texture> texture = co_await Download(source);
  // The order of the conditions matters: an address that may not be requested ends the loop
  // without a wait, and each further attempt comes only after coWaitToTryAgain has agreed.
  while (!texture && MayRequest(source.Url()) && co_await coWaitToTryAgain())
    texture = co_await Download(source);
  co_return texture;
}

void SpriteDecoratorController::Place() {
  const SpriteDecorator& decorator = DecoratorAs<SpriteDecorator>();
  DecoratorTransform place = decorator.decoTransform;
  // With this trait the configured scale is read as the wanted size: 200 for a sprite 400 wide
  // becomes a scale of 0.5. It needs the sprite's real size, so it can't be worked out before the
  // download.
  if (decorator.HasTrait("SCALE_TO_FIT")) {
    place.scale = {place.scale.x / sprite->Size().x, place.scale.y / sprite->Size().y, 1};
  }
  place.SetTransform(sprite->Object());
  sprite->color = tint;
}

// The colour is kept even without a sprite, and Place applies it when the picture arrives.
void SpriteDecoratorController::SetColor(Color color) {
  tint = color;
  if (sprite) sprite->color = color;
}

void SceneObjectDecoratorController::Build() {
  SetState(Initialized);
  StartLoading(coLoad());
}

FrameTask SceneObjectDecoratorController::coLoad() {
  BeginLoad();
  EndLoad(co_await coLoadTemplate());
  SetState(Ready);
}

void TimerDecoratorController::Build() {
  StartLoading(coLoad());
  SetState(Ready);
}

FrameTask TimerDecoratorController::coLoad() {
  BeginLoad();
  EndLoad(co_await coLoadTemplate());
  if (!made) co_return;
  for (const Ref<RichText>& line : made->AllBelow<RichText>(Inactive::Include)) {
    if (line->text.empty() || line->text == "00:00:00" || line->text == "TIMER") clocks.push_back(line);
  }
}

void TimerDecoratorController::Update() {
  for (const Ref<RichText>& clock : clocks) {
    if (!clock) continue;
    const TimerDecorator& timer = DecoratorAs<TimerDecorator>();
    // The remaining time is worked out anew from the deadline on each update, so a skipped frame
    // or a wrong device clock doesn't add up to an error.
    clock->text =
        Util::GetTimerString(timer.deadline - The<ServerTime>().GetServerTime(), timer.timerFormatString);
  }
}

void TextMCDecoratorController::Build() {
  SetState(Ready);
  StartLoading(coLoad());
}

FrameTask TextMCDecoratorController::coLoad() {
  const TextDecorator& text = DecoratorAs<TextDecorator>();
  const DecoratorTransform& place = text.decoTransform;
  // A text anchored at Main counts as a title whatever its font. Such a text gets
  // "BottomFrameTitleBox", since only TopFrame selects the top boxes; a TopFrame text in another
  // font gets "TopFrameMessageBox".
  const bool isTitle = text.font == UIFont::Title || place.anchor == DecoratorAnchor::Main;
  const std::string box =
      fmt::format("{}Frame{}Box", place.anchor == DecoratorAnchor::TopFrame ? "Top" : "Bottom",
                  isTitle ? "Title" : "Message");
  made = co_await coPlaceCardPart(box, parent, text.label);
  if (!made) co_return;
  made->SetLocalPosition(place.anchorOffset);
  made->SetLocalAngles(place.rotation);
  RichTextHelper::SetTextWithUnderlay(made->FirstBelow<RichText>(Inactive::Include), text.text);
  // ShowText may have been called while the box was loading; its last wish takes effect here.
  made->SetActive(isShown);
}

void TextMCDecoratorController::ShowText(bool show) {
  isShown = show;
  SetActive(made, show);
}

}  // namespace Velmora
