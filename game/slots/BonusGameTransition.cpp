/*
 * Stages the passage into a bonus game and back: background pieces pop up, a character slides in
 * and a speech bubble grows. PrepareToLoad plays the sound, fills in the texts and runs the
 * entrance; PrepareToExit runs the departure, or leaves it to the share button. IsReturning picks
 * the words, the look and the sound for the direction. The derived transitions replace WordsToSay,
 * PlaySound and at times Prepare, while the movement stays in the base.
 */
#include "game/slots/BonusGameTransition.h"

#include "engine/draw/ScreenSize.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/config/GameDataManager.h"
#include "game/framework/text/Util.h"
#include "game/framework/time/TimeManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

constexpr float BACKGROUND_ITEM_SCALE_MIN = 0.01f, BACKGROUND_ITEM_SCALE_INTERVAL = 0.25f;
constexpr float CHARACTER_VISIBLE_XPOS = -600, CHARACTER_POSITION_INTERVAL = 0.4f;
constexpr Vector3 DIALOG_BUBBLE_SCALE_MAX{0.75f, 0.75f, 1};
constexpr float DIALOG_BUBBLE_SCALE_INTERVAL = 0.4f, TRANSITION_PAUSE_INTERVAL = 0.25f;
constexpr Vector3 ALPHA_MASK_POS{0, 0, -29};

// Size and colour gradient of the bubble's message, one set for each direction.
struct MessageLook {
  Vector3 scale;
  Color top, bottom;
};
constexpr MessageLook MESSAGE_IN{{0.5f, 0.5f, 1}, Color::Hex(0x807367), Color::Hex(0x000000)},
    MESSAGE_OUT{{0.6f, 0.6f, 1}, Color::Hex(0x9764e0), Color::Hex(0x792db0)};

std::string LastWinnings() {
  return Util::formatNumber(BlackjackGameManager::GetInstance()->lastBonusGameWinnings);
}

void Play(std::string_view gameName, SoundList sound, float volume = 1) {
  SoundManager::GetInstance()->playSoundEffect(Config::GetBundleForGame(gameName), sound, {.volume = volume});
}

// Finds the game's theme by its name, ignoring case, and builds the key from the kind of bonus.
// "TarnholdPick" with "TITLE" gives BONUS_PICK_TITLE filled with TARNHOLD; a themed name without
// "PICK" counts as a wheel. A name with none of the themes falls back to BONUS_DEFAULT_TITLE.
std::string ThemeText(std::string_view gameName, const std::string& line) {
  const std::string name = ToUpper(gameName);
  for (const char* theme : {"TARNHOLD", "PORTENNA", "DUNECREST", "OMBREA"}) {
    if (Contains(name, theme))
      return Localized((Contains(name, "PICK") ? "BONUS_PICK_" : "BONUS_WHEEL_") + line, theme);
  }
  return Localized("BONUS_DEFAULT_" + line);
}

// Relative to where the text stands, so a second call adds to the first; a negative amount lowers
// it.
void Raise(Ref<RichText> text, float by) {
  text->Object()->SetLocalY(text->Object()->LocalPosition().y + by);
}

}  // namespace

void BonusGameTransition::Describe(ClassTable& table) {
  ViewTransition::Describe(table);
  table.Fields<&BonusGameTransition::shouldShowShareButton>();
  table.Operations<&BonusGameTransition::Share, &BonusGameTransition::CancelShare>();
}

void BonusGameTransition::Awake() {
  ViewTransition::Awake();
  // A restarted session ends the transition at once, wherever it has got to.
  NetworkManager::OnRestartSession.Subscribe(*this, [this] { EndTransition(true); });
  backgroundItems = Object()->Find("BackgroundItems");
  character = Object()->Find("Character");
  // Puts the character's origin on the lower edge, half the world's height below the centre. The
  // edge moves with the screen's size, so this runs again at each change.
  const auto standOnTheEdge = [this] { character->SetLocalY(-ScreenUtils::WorldHeight() / 2); };
  standOnTheEdge();
  The<ScreenSize>().Changed.Subscribe(*this, standOnTheEdge);
  dialogBubble = Object()->Find("DialogBubble");
  dialogBubbleGameText = dialogBubble->Find<RichText>("gameText");
  dialogBubbleBonusText = dialogBubble->Find<RichText>("bonusText");
  dialogBubbleMessageText = dialogBubble->Find<RichText>("messageText");
}

FrameTask BonusGameTransition::PrepareToLoad() {
  PlaySound();
  // Out of sight until coShowTransition lets it grow, by which time Prepare has filled in its
  // texts.
  dialogBubble->SetLocalScale(0);
  // On the way back a template may have its own.
  if (IsReturning()) blockingPanel = Object()->Find("BlockingPanelTransition");
  // Going in, or where the template has no panel of its own, one is created from the shared
  // prefab.
  if (!blockingPanel) {
    blockingPanel = EffectsManager::GetInstance()->CreateAndAttachEffects(
        "Prefabs/Effects/BlockingPanelTransition", Object());
  }
  blockingPanel->SetLocalPosition(ALPHA_MASK_POS);
  Prepare();
  co_await coShowTransition();
}

FrameTask BonusGameTransition::coShowTransition() {
  std::vector<std::pair<Ref<SceneObject>, Vector3>> items;
  for (const Ref<SceneObject>& item : backgroundItems->Children()) {
    // The template's scale is noted before the piece is shrunk, since it is the size to grow back
    // to.
    items.emplace_back(item, item->LocalScale());
    item->SetLocalScale(BACKGROUND_ITEM_SCALE_MIN);
  }
  for (std::size_t index = 0; index < items.size(); ++index) {
    // A frame passes before each even index, so the pieces start in pairs: of five, 0 and 1, then
    // 2 and 3, then 4. Their growth isn't awaited and overlaps.
    if (index % 2 == 0) co_await NextFrame();
    ScaleTo(items[index].first, items[index].second, Config::DIALOG_SCALE_INTERVAL, Ease::BackOut);
  }
  // Only x is replaced; y stays on the lower edge where Awake put it.
  Vector3 place = character->LocalPosition();
  place.x = CHARACTER_VISIBLE_XPOS;
  co_await MoveTo(character, place, CHARACTER_POSITION_INTERVAL, Ease::Linear);
  co_await ScaleTo(dialogBubble, DIALOG_BUBBLE_SCALE_MAX, DIALOG_BUBBLE_SCALE_INTERVAL, Ease::BackOut);
}

// With a share button the scene stays up, and readyToExit merely lets CoShare go on to hide it.
// Without one it is hidden here, and the flag follows when that is done.
FrameTask BonusGameTransition::PrepareToExit() {
  co_await GameSeconds(TRANSITION_PAUSE_INTERVAL);
  if (!shouldShowShareButton) co_await coHideTransition();
  readyToExit = true;
}

// Goes in two steps: character and bubble shrink together over the same time, so awaiting one
// covers both; then the pieces shrink while the panel fades.
FrameTask BonusGameTransition::coHideTransition() {
  ScaleTo(character, 0, DIALOG_BUBBLE_SCALE_INTERVAL, Ease::BackIn);
  co_await ScaleTo(dialogBubble, 0, DIALOG_BUBBLE_SCALE_INTERVAL, Ease::BackIn);
  for (const Ref<SceneObject>& item : backgroundItems->Children())
    ScaleTo(item, 0, BACKGROUND_ITEM_SCALE_INTERVAL, Ease::BackIn);
  FadeTo(blockingPanel->Get<Sprite>(), 0, BACKGROUND_ITEM_SCALE_INTERVAL);
  co_await GameSeconds(BACKGROUND_ITEM_SCALE_INTERVAL);
  // Not at once: its owner is still to hear that it is over.
  DestroyAfter(Object()->Parent(), 0.01f);
}

void BonusGameTransition::Share() {
  // Only the first press starts the task, so the scene can't be hidden twice.
  if (!std::exchange(HasPressed, true)) StartTask(CoShare());
}

FrameTask BonusGameTransition::CoShare() {
  // The pauses in PrepareToExit and coHideTransition count game time, so it has to be running
  // before they are waited for.
  TimeManager::PauseGameTime(false);
  co_await Until([this] { return readyToExit; });
  co_await coHideTransition();
}

// WordsToSay is virtual, so a derived transition can change the words and keep this layout.
void BonusGameTransition::Prepare() {
  const Words words = WordsToSay();
  dialogBubbleGameText->text = words.game;
  dialogBubbleBonusText->text = words.bonus;
  dialogBubbleMessageText->text = words.message;
  dialogBubbleMessageText->Object()->SetLocalScale((IsReturning() ? MESSAGE_OUT : MESSAGE_IN).scale);
  ColorMessage(IsReturning());
  if (!IsReturning()) return;
  // On the way back the line above it is empty in these words, so the bonus text moves up towards
  // it.
  Raise(dialogBubbleBonusText, 170);
  if (hasWinPose) character->Get<Sprite>()->sprite = "Win";
}

void BonusGameTransition::ColorMessage(bool asReturning) {
  const MessageLook& look = asReturning ? MESSAGE_OUT : MESSAGE_IN;
  dialogBubbleMessageText->top = look.top;
  dialogBubbleMessageText->bottom = look.bottom;
}

BonusGameTransition::Words BonusGameTransition::WordsToSay() const {
  if (IsReturning()) return {"", Localized("BONUS_COMPLETE"), Localized("BONUS_YOU_WON", LastWinnings())};
  return {Localized("BONUS_UNNAMED"), Localized("BONUS_BONUS"), ""};
}

std::string BonusText::GetTitleText(std::string_view gameName) { return ThemeText(gameName, "TITLE"); }

std::string BonusText::GetHintText(std::string_view gameName) { return ThemeText(gameName, "HINT"); }

// Only the way in has words for the theme; the way back uses the base's.
BonusGameTransition::Words GenericBonusGameTransition::WordsToSay() const {
  if (IsReturning()) return BonusGameTransition::WordsToSay();
  return {BonusText::GetTitleText(gameName), Localized("BONUS_BONUS"), BonusText::GetHintText(gameName)};
}

void GenericBonusGameTransition::PlaySound() const {
  using enum SoundList;
  // Sounds and data are looked up by the base game and not by the name of its bonus.
  const std::string_view game = Config::GetBaseGameName(gameName);
  const SoundList oneWay = IsReturning() ? bonus_game_out : bonus_game_in;
  // Games with separate sounds get one for each direction, the others share one for both.
  Play(game, GameDataManager::Of(game).transitionSoundSeparated ? oneWay : bonus_game_inout, 0.5f);
}

BonusGameTransition::Words RurezozuBonusGameTransition::WordsToSay() const {
  using enum Config::CommonGameTypes;
  if (IsReturning()) return {"", Localized("BONUS_COMPLETE"), Localized("BONUS_YOU_WIN", LastWinnings())};
  // Compares the full name with the one that the base game would have for that kind of bonus.
  // Kinds other than the two below get no title or hint.
  const auto is = [&](auto game) {
    return gameName == Config::GetGameName(Config::GetBaseGameName(gameName), game);
  };
  const std::string bonus = Localized("BONUS_BONUS");
  if (is(PickBonus)) return {Localized("MATCH_TITLE"), bonus, Localized("MATCH_HINT")};
  if (is(HiLoBonus)) return {Localized("HILO_TITLE"), bonus, Localized("HILO_HINT")};
  return {"", bonus, ""};
}

void RurezozuBonusGameTransition::PlaySound() const {
  Play(Config::GAME_RUREZOZU, SoundList::SFX_rurezozu_bonus_transition_in);
}

// Must follow the base's Prepare, which colours by direction: this puts the inward colours back
// for both ways. The message's size still depends on the direction.
void RurezozuBonusGameTransition::Prepare() {
  BonusGameTransition::Prepare();
  ColorMessage(false);
}

// Speaks of free spins: their number on the way in, and on the way back their own total instead of
// the last bonus winnings.
BonusGameTransition::Words RizazedBonusGameTransition::WordsToSay() const {
  if (IsReturning())
    return {Localized("BONUS_COMPLETE"), "",
            Localized("BONUS_DINO_WIN", Util::formatNumber(freeSpinWinTotal))};
  return {Localized("BONUS_DINO_TITLE"), Localized("BONUS_BONUS"),
          Localized("BONUS_DINO_SPINS", numberOfFreeSpins)};
}

void RizazedBonusGameTransition::PlaySound() const {
  Play(Config::GAME_RIZAZED, SoundList::rizazed_mpf_to_freespin_transition);
}

void RizazedBonusGameTransition::Prepare() {
  BonusGameTransition::Prepare();
  // Here "complete" stands in the game's line and the bonus line is empty, so it is the upper text
  // that moves, down by 140.
  if (IsReturning()) Raise(dialogBubbleGameText, -140);
}

}  // namespace Velmora
