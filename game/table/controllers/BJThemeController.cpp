/*
 * Builds the table of a room and keeps its printed parts up to date. CoLoadTable copies the room's
 * own prefab first, because the felt, trays, bet mask and carpet shared by the rooms are hung onto
 * that copy and then tinted with the room's colours. The other methods find their parts by name
 * below roomTable, or use betMask, and pass over what isn't there. The blackjack totals live in
 * the key-value store, so they outlast the table.
 */
#include "game/table/controllers/BJThemeController.h"

#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/menus/decorators/DecoratorFactory.h"
#include "game/player/BlackjackGameManager.h"
#include "game/remoteconfig/RoomTakeOverController.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/controllers/BJCameraController.h"

namespace Velmora {
namespace {

/// By a seat's anchor.
const std::string SEAT_NAMES[] = {"Left", "Middle", "Right"};
constexpr float BET_MASK_FADE_SECONDS = 0.3f;
/// How dark the felt is at its edge, and all that a tall screen shows beyond it.
constexpr Color DUSK = Color::Hex(0x262626);

// The shuffle's word comes down on the shoe.
constexpr float SHUFFLE_SECONDS = 1, SHUFFLE_START_SCALE = 3, SHUFFLE_END_SCALE = 0.68f;
constexpr Vector3 SHUFFLE_TEXT_OFFSET{0, 0, 250};

// Passes over a null object and names it can't find, so what coAddCommon answers can be handed in
// unchecked.
void Tint(Ref<SceneObject> object, std::initializer_list<std::string_view> parts, Color color) {
  for (const std::string_view name : parts) {
    if (const Ref<Renderer> part = object ? object->Find<Renderer>(name) : nullptr) part->color = color;
  }
}

}  // namespace

void BJThemeController::Describe(ClassTable& table) { Component::Describe(table); }

Task<bool> BJThemeController::CoLoadTable() {
  const std::string room = ToLower(BlackjackGameManager::GetInstance()->roomName);
  const Ref<RoomTakeOverController> takeOvers = RoomTakeOverController::GetInstance();
  BlackJackConfig::RoomColors colors = BlackJackConfig::GetRoomColors(room);
  // The configured colour goes in and the answer replaces it. This has to come before the first
  // use of the colours, as nothing is tinted a second time.
  colors.felt = takeOvers->GetFeltColorForRoomTakeOverIfExists(room, colors.felt);
  colors.font = takeOvers->GetTableFontColorForRoomTakeOverIfExists(room, colors.font);
  const Ref<SceneObject> source =
      co_await coFetchTemplate(BlackJackConfig::GetBundleForRoom(room), "Prefabs/Table");
  roomTable = Copy(source, {.parent = table->Object()->FindBelow("TableContainer")});
  // The one failure that the caller hears of. A shared part that doesn't load comes back as null,
  // and the loading goes on without it.
  if (!roomTable) co_return false;
  ConfigureTable("");
  for (const std::string_view score : {"Stats/DealerScore", "Stats/PlayerScore"}) {
    if (const auto text = roomTable->Find<RichText>(score)) text->top = text->bottom = colors.font;
  }
  // Adding zero writes nothing to the store and just prints the totals kept so far.
  UpdateBJCounterText(0, 0);

  const Ref<SceneObject> felt = co_await coAddCommon("Felt", roomTable);
  Tint(felt, {"Left", "Right"}, colors.felt);
  trays = co_await coAddCommon("Trays", roomTable);
  betMask = co_await coAddCommon("BolsterBetMask", roomTable);
  Tint(betMask, {"Left", "Right"}, Color().WithAlpha(BET_MASK_ALPHA_ENABLED));
  const Ref<SceneObject> carpet = co_await coAddCommon("Carpet", roomTable);
  Tint(carpet, {"CarpetLeft", "CarpetRight", "CarpetLeft_upper", "CarpetRight_upper"}, colors.felt);
  // The bolster may be missing from a room's prefab; coAddCommon then gets a null parent and adds
  // nothing.
  co_await coAddCommon("Drink", roomTable->Find("Bolster"));
  // Each channel of DUSK is 38 / 255, about 0.15, so a felt channel of 0.8 gives about 0.12 behind
  // the table.
  table->cameraController->sceneCameraBG->background = colors.felt * DUSK;
  // Started but not awaited, so the table counts as loaded while its decorators are still on their
  // way.
  StartLoading(coDecorate(takeOvers->GetRoomTakeOverButtonInformation(room)));
  co_return true;
}

// Takes the list by value, because the task runs on after CoLoadTable has returned. Each decorator
// is waited for in turn, so a slow one holds back those behind it.
FrameTask BJThemeController::coDecorate(Decorators decorators) {
  for (const auto& decorator : decorators) {
    // Measured from the middle, a place is on the cards of wide screens or beyond the edge of narrow ones.
    const Ref<SceneObject> place = decorator->HasTrait("LEFT_EDGE")
                                       ? table->viewAnchors->At(NinePointAnchor::Location::MiddleLeft)
                                       : Object();
    const Ref<IDecoratorBuilder> builder =
        The<DecoratorFactory>().CreateAndAddDecoratorBuilderToSceneObject(decorator, place);
    if (!builder) continue;
    const Ref<DecoratorLoader> loader = builder.As<DecoratorLoader>();
    // A builder that is also a loader is finished when its load is over, however that went; any
    // other has to reach the Ready state.
    co_await Until([=] { return loader ? loader->IsLoadOver() : builder->State() == DecoratorState::Ready; });
    if (loader) loader->ShowAsset();
    builder->DecoratorActivated();
  }
}

// The name is taken by value, as it must last across the wait. A null parent is noticed only after
// the fetch, and the answer is then null.
Task<Ref<SceneObject>> BJThemeController::coAddCommon(std::string name, Ref<SceneObject> parent) {
  const Ref<SceneObject> source =
      co_await coFetchTemplate(BlackJackConfig::BUNDLE_ROOM_COMMON, "Prefabs/" + name);
  if (!source || !parent) co_return nullptr;
  co_return CopyOnto(source, parent);
}

// The seat's value is the index into SEAT_NAMES, so it must be 0, 1 or 2: 1 gives
// "BetCircleMiddle". Callers have to expect null when the table or the circle is missing.
Ref<SceneObject> BJThemeController::BetCircle(BlackjackHand::PlayerAnchor seat) const {
  return roomTable ? roomTable->Find("BetCircle" + SEAT_NAMES[int(seat)]) : nullptr;
}

Ref<SceneObject> BJThemeController::SideBetCircle(BlackjackHand::PlayerAnchor seat) const {
  return roomTable ? roomTable->Find("SideBet" + SEAT_NAMES[int(seat)]) : nullptr;
}

// Shows the plate whose name matches exactly, case included, and hides its siblings. A name
// without a plate hides them all.
void BJThemeController::ConfigureTable(std::string_view gameName) {
  const Ref<SceneObject> rules = roomTable ? roomTable->Find("Rules") : nullptr;
  if (!rules) return;
  for (const auto& plate : rules->Children()) plate->SetActive(plate->name == gameName);
}

// With 12 in the store and playerBJ at 1, 13 is stored and printed. The store is written even when
// there is no table to print on.
void BJThemeController::UpdateBJCounterText(int playerBJ, int dealerBJ) {
  const auto count = [this](std::string_view key, std::string_view score, int more) {
    KeyValueStore& store = The<KeyValueStore>();
    const int total = store.GetInteger(key) + more;
    if (more != 0) store.SetInteger(key, total);
    if (const auto text = roomTable ? roomTable->Find<RichText>(score) : nullptr)
      text->text = std::to_string(total);
  };
  count(BlackjackGameManager::PLAYER_BLACKJACKS_KEY, "Stats/PlayerScore", playerBJ);
  count(BlackjackGameManager::DEALER_BLACKJACKS_KEY, "Stats/DealerScore", dealerBJ);
}

void BJThemeController::FadeBetMask(float alpha) {
  if (!betMask) return;
  FadeAllTo(betMask, alpha, BET_MASK_FADE_SECONDS);
}

FrameTask BJThemeController::coPlayShuffleTextEffect() {
  const std::string_view bundle = BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC;
  // One length serves the whole effect, so the shrinking, the fading and the clean-up end together
  // at whatever pace the table runs.
  const float seconds = table->GetAnimateInterval(SHUFFLE_SECONDS);
  const Ref<SceneObject> poofSource = co_await coFetchTemplate(bundle, "Prefabs/Effects/ShufflePoof");
  DestroyAfter(Copy(poofSource, {.parent = table->shoe}), seconds);
  const Ref<SceneObject> textSource = co_await coFetchTemplate(bundle, "Prefabs/Effects/ShuffleText");
  const Ref<SceneObject> text = Copy(textSource, {.parent = table->mpf});
  // Without the text there is neither sound nor wait, and the caller goes on at once.
  if (!text) co_return;
  DestroyAfter(text, seconds);
  // The text hangs below mpf and not below the shoe, so its place is worked out from the shoe's
  // world position through the scene camera.
  CameraPositionUtility::PositionUIAtPosition(table->cameraController->sceneCamera, text,
                                              table->shoe->WorldPosition(), SHUFFLE_TEXT_OFFSET);
  text->SetLocalScale(SHUFFLE_START_SCALE);
  ScaleTo(text, SHUFFLE_END_SCALE, seconds, Ease::CubicOut);
  // The text stays at full strength for the first half: with a length of 1 second it shrinks from
  // 3 to 0.68 throughout and fades from 0.5 on.
  FadeTo(text->Get<Renderer>(), 0, seconds / 2).After(seconds / 2);
  PlayTableSound("card_shuffle");
  co_await GameSeconds(seconds);
}

}  // namespace Velmora
