/*
 * Builds the columns of one room's set, zooms a tapped card over the dialog, and shows the set
 * again as a strip of small icons. SetGroup must come first, because FillContent uses its names;
 * the icons are made last, from the finished cards. A zoomed card leaves the slider for the dialog
 * and returns on the next tap, with zoomed and zooming guarding against overlaps. The strip
 * follows page changes through CollectionCardPageSlide.
 */
#include "game/collectibles/views/book/CollectibleSlider.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/CollectibleCards.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {
namespace {

constexpr int SET_COUNT = 10, AWARD_COLUMNS = 2;
constexpr float CARD_Y = 99, CARD_Z = -2;

// Before the dialog's body.
constexpr Vector3 ZOOMED_POSITION{0, 90, -41}, MASK_POSITION{0, 0, -40};
constexpr float ZOOM_SECONDS = 0.3f, SETTLE_SECONDS = 0.1f, MASK_SECONDS = 0.15f;
constexpr float OVERSHOT_SCALE = 2.2f, ZOOMED_SCALE = 1.7f;

constexpr int GROUP_SIZE = 3;
// The push equals what growth adds at a group's edge: its outer icon moves from 150 to 187.5, the
// neighbour's nearest from 300 to 337.5, and the gap stays 150.
constexpr float ICON_SCALE = 0.4f, ICON_SPACING = 150, GROWTH_FACTOR = 1.25f, PUSH_DISTANCE = 37.5f;
constexpr float FLOW_SECONDS = 0.35f;

}  // namespace

void CollectibleSlider::SetGroup(std::string game, std::string room) {
  gameName = std::move(game);
  roomName = std::move(room);
}

FrameTask CollectibleSlider::FillContent(std::vector<CollectionItem> models) {
  alphaMaskTemplate =
      co_await AssetBundleManager::GetInstance()->GetTemplate("main", "prefabs/Dialogs/DialogAlphaMask");
  const Ref<SceneObject> awardTemplate = co_await coGetCollectionTemplate("CollectibleAwardCard");
  const Ref<SceneObject> cardTemplate = co_await coGetCollectionTemplate("CollectionCard");
  if (!awardTemplate || !cardTemplate) co_return;
  // Hands back a copy of the Ref, not a reference into collectionItems, so it stays valid when the
  // vector grows.
  const auto place = [this](Ref<SceneObject> source, float column) {
    return collectionItems.emplace_back(
        Copy(source, {.parent = uiObject, .position = Vector3(COLUMN_WIDTH * column, CARD_Y, CARD_Z)}));
  };
  // Column 0.5 is the middle of columns 0 and 1, which the award card fills together.
  co_await place(awardTemplate, 0.5f)->Get<CollectibleAwardCard>()->Init(gameName, roomName);
  // Stands for the award's second column, so that entries and columns stay in step and the card of
  // slot 0 comes at column 2.
  collectionItems.push_back(NewObject("Empty", uiObject));

  const auto room = CollectibleManager::GetInstance()->GetRoomStats(gameName, roomName);
  for (int slot = 0; slot < SET_COUNT; ++slot) {
    // Matches by displayOrder, counted from 0, not by place in the list. A slot without a model
    // still gets a card, one without an item; of two models with the same order, the first is
    // taken.
    const auto item =
        std::ranges::find(models, slot, [](const auto& one) { return one.display.displayOrder; });
    const Ref<SceneObject> card = place(cardTemplate, AWARD_COLUMNS + slot);
    co_await card->Add<CollectibleCard>()->coInitialize(
        item == models.end() ? std::nullopt : std::optional(*item), room);
    if (const Ref<BaseButton> button = card->Get<BaseButton>())
      button->ButtonPressedEvent.Subscribe(*this, [this, card] { CardPressed(card); });
  }
  co_await coGenerateCollectibleIcons();
}

FrameTask CollectibleSlider::coGenerateCollectibleIcons() {
  const Ref<SceneObject> lockedIcon = co_await coGetCollectionTemplate("ItemLockedIcon");
  std::vector<Ref<SceneObject>> icons;
  for (const Ref<SceneObject>& column : collectionItems) {
    const Ref<CollectibleCard> card = column->Get<CollectibleCard>();
    // The award card and the empty column have no CollectibleCard and yield null, which Initialize
    // turns into gaps.
    icons.push_back(card ? Copy(card->item ? card->item->Object() : lockedIcon) : nullptr);
    if (card && card->item) icons.back()->SetLocalScale(ICON_SCALE);
  }
  Object()->Find("CoverFlowSelector")->Add<CoverFlowSelector>()->Initialize(icons);
}

FrameTask CollectibleSlider::coTransitionIn() {
  // This is no coroutine, so the icons show at the call itself, before the returned task is
  // awaited.
  Object()->Find("CoverFlowSelector")->SetActive(true);
  return CollectionSlider::coTransitionIn();
}

void CollectibleSlider::CardPressed(Ref<SceneObject> card) {
  if (card == zoomed) return PutCardBack();
  // While a card is zoomed, or still on its way back, taps on other cards do nothing.
  if (zoomed || !IsOnCurrentPage(card)) return;
  zoomed = card;
  SetDraggable(false);
  PlayMainSound(SoundList::SFX_bet_increase);
  zooming = DialogManager::GetInstance()->StartTask(coCardZoomed());
}

void CollectibleSlider::PutCardBack() {
  // zoomed is set during the flight as well, so the running task has to be checked too: a tap in
  // mid-flight is ignored.
  if (!zoomed || zooming.IsRunning()) return;
  PlayMainSound(SoundList::SFX_bet_decrease);
  zooming = DialogManager::GetInstance()->StartTask(coCardMinimized());
}

/// The mask keeps all touches from the dialog.
FrameTask CollectibleSlider::coCardZoomed() {
  const Ref<SceneObject> dialog = Object()->Above<Dialog>()->Object();
  // Must be read before SetParent, as it is a place within uiObject, to which coCardMinimized
  // returns the card.
  minimizedPosition = zoomed->LocalPosition();
  // The card's title comes to lie where the icons are.
  Object()->Find("CoverFlowSelector")->SetActive(false);
  zoomed->SetParent(dialog);
  // Jumps to its final depth at once, so that the card flies at -41, in front of the mask at -40.
  zoomed->SetLocalZ(ZOOMED_POSITION.z);
  alphaMaskInstance = Copy(alphaMaskTemplate, {.parent = dialog, .position = MASK_POSITION});
  if (alphaMaskInstance) {
    alphaMaskInstance->Get<Renderer>()->color.a = 0;
    FadeTo(alphaMaskInstance->Get<Renderer>(), 1, MASK_SECONDS);
  }
  // Not awaited: it runs beside the scaling, which takes as long. The card swells to 2.2 and then
  // settles at 1.7.
  MoveTo(zoomed, ZOOMED_POSITION, ZOOM_SECONDS);
  co_await ScaleTo(zoomed, {OVERSHOT_SCALE, OVERSHOT_SCALE, 1}, ZOOM_SECONDS);
  co_await ScaleTo(zoomed, {ZOOMED_SCALE, ZOOMED_SCALE, 1}, SETTLE_SECONDS);
}

FrameTask CollectibleSlider::coCardMinimized() {
  if (alphaMaskInstance) FadeTo(alphaMaskInstance->Get<Renderer>(), 0, MASK_SECONDS);
  const Vector3 home = uiObject->ToWorld(minimizedPosition);
  // Keeps the card's depth during the flight, so it stays in front of the fading mask. Its old
  // depth comes back with minimizedPosition below.
  MoveWorldTo(zoomed, {home.x, home.y, zoomed->WorldPosition().z}, ZOOM_SECONDS);
  co_await ScaleTo(zoomed, 1, ZOOM_SECONDS);
  zoomed->SetParent(uiObject, Keep::Local);
  zoomed->SetLocalPosition(minimizedPosition);
  zoomed = nullptr;
  Destroy(alphaMaskInstance);
  Object()->Find("CoverFlowSelector")->SetActive(true);
  SetDraggable(true);
}

void CollectibleSlider::OnDestroy() {
  // A zoomed card and its mask hang on the dialog, not on the slider, and would outlive it there.
  Destroy(zoomed);
  Destroy(alphaMaskInstance);
  CollectionSlider::OnDestroy();
}

void CoverFlowSelector::Initialize(const std::vector<Ref<SceneObject>>& icons) {
  for (int i = 0; i < std::ssize(icons); ++i) {
    if (i % GROUP_SIZE == 0) {
      groups.push_back(NewObject("SelectorGroup_" + std::to_string(groups.size()), Object()));
      groups.back()->SetLocalX(i * ICON_SPACING);
    }
    if (!icons[i]) continue;
    icons[i]->SetParent(groups.back(), Keep::Local);
    icons[i]->SetLocalPosition({(i % GROUP_SIZE - (GROUP_SIZE - 1) / 2.f) * ICON_SPACING, 0, 0});
  }
  Object()->SetLayerBelow(Object()->layer);
  // The gaps at its beginning don't count for its middle.
  Object()->SetLocalX(-(std::ssize(icons) - 1) * ICON_SPACING / 2);
  TransitionToNewActiveGroup(0);
  BlackjackEventManager::CollectionCardPageSlide.Subscribe(
      *this, [this](int pageDelta) { TransitionToNewActiveGroup(activeId + pageDelta); });
}

void CoverFlowSelector::TransitionToNewActiveGroup(int newActiveId) {
  // A page step beyond either end is dropped and leaves activeId as it was.
  if (newActiveId < 0 || newActiveId >= std::ssize(groups)) return;
  activeId = newActiveId;
  for (int id = 0; id < std::ssize(groups); ++id) {
    const float pushed = std::clamp(id - activeId, -1, 1) * PUSH_DISTANCE;
    MoveTo(groups[id], {id * GROUP_SIZE * ICON_SPACING + pushed, 0, 0}, FLOW_SECONDS).OnRealTime();
    ScaleTo(groups[id], id == activeId ? GROWTH_FACTOR : 1, FLOW_SECONDS).OnRealTime();
  }
}

}  // namespace Velmora
