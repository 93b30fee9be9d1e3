/*
 * Places a ribbon on a card and fills it according to its type: a fixed text, a running jackpot
 * value, or a button back to the last game. The button's game is read from the stored notes and
 * checked against the player's progress, both when the ribbon is set up and again when it is
 * pressed. The jackpot keeps its coroutine running to refresh the value frame by frame.
 */
#include "game/menus/decorators/SnipeDecoratorController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/framework/text/Util.h"
#include "game/menus/GameLaunch.h"
#include "game/menus/MenuCard.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

void SnipeDecoratorController::Describe(ClassTable& table) {
  DecoratorBuilder::Describe(table);
  // The button finds this method by its name as text, so the name given in SetUpLastPlay must
  // match the one registered here.
  table.Operations<&SnipeDecoratorController::HandleLastPlayPressed>();
}

void SnipeDecoratorController::Build() {
  SetState(DecoratorState::Ready);
  StartLoading(coLoad());
}

FrameTask SnipeDecoratorController::coLoad() {
  const SnipeDecorator& snipe = DecoratorAs<SnipeDecorator>();
  // Checked before anything is placed, so a ribbon for a game already played never appears, not
  // even briefly.
  if (snipe.HasTrait("UNTIL_PLAYED") && GameLaunch::HasPlayed(card->GetDataString("GameId"))) co_return;
  made = co_await coPlaceCardPart(NameOf(snipe.snipeType), parent, snipe.label);
  if (!made) co_return;
  snipe.decoTransform.SetTransform(made);
  if (snipe.snipeType == SnipeDecoratorType::TextSnipe) {
    made->FirstBelow<RichText>(Inactive::Include)->text = snipe.text;
  }
  if (snipe.snipeType == SnipeDecoratorType::PlayLastGameSnipe) SetUpLastPlay();
  // This stays last because it doesn't return while the text exists.
  if (snipe.snipeType == SnipeDecoratorType::JackpotSnipe) co_await coShowJackpot();
}

FrameTask SnipeDecoratorController::coShowJackpot() {
  const Ref<BlackjackProgressiveController> jackpots = BlackjackProgressiveController::GetInstance();
  const std::string own = card->GetDataString("GameId");
  const Ref<RichText> value = made->Find<RichText>("Value");
  // A template without a "Value" text never enters the loop, and the loop ends when the text is
  // gone.
  while (value) {
    // Despite its name, getMaximumProgressiveValue yields a key here, not an amount. It is asked
    // for every frame, so the card can move to another jackpot; an empty key leaves the old text
    // standing.
    const std::string key =
        jackpots->getGameHasProgressive(own) ? own : jackpots->getMaximumProgressiveValue();
    if (!key.empty()) value->text = Util::formatNumber(jackpots->getProgressiveValue(key));
    co_await NextFrame();
  }
}

void SnipeDecoratorController::SetUpLastPlay() {
  const Ref<ScalingButton> button = made->FirstBelow<ScalingButton>(Inactive::Include);
  button->targetObject = Object();
  button->messageName = "HandleLastPlayPressed";
  const std::string game = LastGame();
  button->Object()->SetActive(!game.empty());
  // The sprite is looked up by the game's name in lower case, so "ABC" needs a sprite called
  // "abc".
  if (!game.empty()) button->Object()->Get<Sprite>()->sprite = ToLower(game);
}

std::string SnipeDecoratorController::LastGame() const {
  const std::string& kind = DecoratorAs<SnipeDecorator>().text;
  const KeyValueStore& notes = The<KeyValueStore>();
  const std::string game = notes.GetText(kind), room = notes.GetText(GameLaunch::LAST_ROOM_KEY);
  // The room counts only for a table. A kind that is neither of the two keys yields an empty name,
  // which hides the button.
  const bool isOpen =
      kind == GameLaunch::LAST_MACHINE_KEY ? PlayerProgressManager::GetInstance()->HasPlayerUnlockedGame(game)
      : kind == GameLaunch::LAST_TABLE_KEY ? CollectibleManager::GetInstance()->IsRoomUnlocked(game, room)
                                           : false;
  return isOpen ? game : "";
}

void SnipeDecoratorController::HandleLastPlayPressed() {
  const std::string game = LastGame();
  // The game may have ceased to be open since the button was set up; setting it up again then
  // hides it.
  if (game.empty()) return SetUpLastPlay();
  if (DecoratorAs<SnipeDecorator>().text == GameLaunch::LAST_MACHINE_KEY)
    return GameLaunch::OpenMachine(game);
  // The sound depends on the room having really opened.
  if (GameLaunch::OpenRoom(game, The<KeyValueStore>().GetText(GameLaunch::LAST_ROOM_KEY))) {
    GameLaunch::PlaySpinSound();
  }
}

}  // namespace Velmora
