/*
 * Shows the hints and short effects at a seat: the waiting sign, the side-bet hint, prompts,
 * bursts and the lock. LateUpdate compares the state of seat and table in each frame and switches
 * the lasting hints; the others are played on call, as copies laid onto the seat. Init must run
 * before InitializeSideBets, which colours the side-bet spot and starts loading its hint. Colours
 * follow the current room, with a room takeover's colour put before the usual one.
 */
#include "game/table/hands/SeatEffects.h"

#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"
#include "game/remoteconfig/RoomTakeOverController.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/OverTable.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/hands/BlackjackPlayer.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

// WORDS_LIGHT is how far Tint moves from the print's colour towards the default one; at 0 the
// words would look just like the print.
constexpr float SIDE_BET_FADE_SECONDS = 0.75f, WORDS_LIGHT = 0.65f;
constexpr std::string_view BONK_SOUND = "bettingUI_bonk_V3_loud";

std::string Room() { return ToLower(BlackjackGameManager::GetInstance()->roomName); }

/// In the colour of what is printed on this room's felt, but lit.
void Tint(Ref<Renderer> words, float alpha) {
  // Callers pass on what a search by name or type found, which may be nothing.
  if (!words) return;
  const Color print = RoomTakeOverController::GetInstance()->GetTableFontColorForRoomTakeOverIfExists(
      Room(), BlackJackConfig::GetRoomColors(Room()).font);
  words->color = Lerp(print, Color(), WORDS_LIGHT);
  // Set last, because the mix above replaces the whole colour, alpha included.
  words->color.a = alpha;
}

/// A part of the side-bet hint comes or goes, with an animation of its own if it has one.
void FadePart(Ref<SceneObject> part, bool in, const std::string& state) {
  if (!part) return;
  FadeTo(part->Get<Renderer>(), in ? 1 : 0, SIDE_BET_FADE_SECONDS);
  // The fade runs either way; the animation is an extra for parts that have an animator.
  if (const Ref<Animator> animator = part->Get<Animator>()) animator->Play(state);
}

}  // namespace

void SeatEffects::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SeatEffects::burst, &SeatEffects::maxBurst, &SeatEffects::lockedWords,
               &SeatEffects::lockBreak, &SeatEffects::tapToBet, &SeatEffects::dragToBet,
               &SeatEffects::sideBetLost, &SeatEffects::helpButton>();
}

// LateUpdate takes a set seat as the sign that the two children looked up here are there as well.
void SeatEffects::Init(Ref<BlackjackPlayer> player) {
  seat = player;
  betHint = Object()->Find("WaitingForBet");
  sideBetText = Object()->Find("SideBet/SideBetText");
}

void SeatEffects::InitializeSideBets(std::string hintPath, bool showHelp) {
  // Hidden parts are coloured too, so that they match when they appear. A part's present colour is
  // the fallback where the room has no takeover.
  for (const Ref<Renderer>& part : sideBetText->AllBelow<Renderer>(Inactive::Include)) {
    part->color = RoomTakeOverController::GetInstance()->GetSideBetFeltColorForRoomTakeOverIfExists(
        Room(), part->color);
  }
  // Loading goes on by itself; until it is done the calls that switch the hint do nothing.
  StartTask(coLoadSideBetHint(std::move(hintPath)));
  if (showHelp) sideBetHelpIcon = Copy(helpButton, {.parent = seat->table->Object()});
  if (!sideBetHelpIcon) return;
  sideBetHelpIcon->name = "SideBetHelp";
  // It belongs to the table's object, not the seat's, and is pinned over the side-bet spot.
  OverTable::Pin(sideBetHelpIcon, seat->table, Object()->Find("SideBet"));
  sideBetHelpIcon->Get<ScalingButton>()->ButtonPressedEvent.Subscribe(
      *this, [this] { seat->table->uiController->LaunchSidebetRulesDialog(); });
}

FrameTask SeatEffects::coLoadSideBetHint(std::string path) {
  const Ref<SceneObject> loaded = co_await coLoadTableTemplate(path);
  sideBetHint = CopyOnto(loaded, Object()->Find("SideBet"));
  if (!sideBetHint) co_return;
  // Both start at alpha 0, so that nothing shows until FadePart brings one in.
  for (const char* part : {"Words", "Winner"}) Tint(sideBetHint->Find<Renderer>(part), 0);
}

void SeatEffects::LateUpdate() {
  Component::LateUpdate();
  if (!seat) return;
  // This needs a bet of 0 and the side-bet hint one above 0, so the two are never asked for
  // together.
  const bool waitsForBet = seat->isEnabled && seat->table->isGameEnded && seat->betAmount == 0;
  betHint->SetActive(waitsForBet);
  SetActive(sideBetHelpIcon, waitsForBet);
  // Asked for in each frame; EnableSideBetHint itself sees to it that only a change has an effect.
  EnableSideBetHint(seat->isEnabled && seat->table->isBetMode && seat->betAmount > 0 &&
                    seat->sideBetAmount == 0);
}

void SeatEffects::EnableSideBetHint(bool enable) {
  // While the hint isn't loaded the wish isn't recorded either, so the call from a later frame
  // still counts as a change and brings it in.
  if (!sideBetHint || enable == sideBetHintEnabled) return;
  sideBetHintEnabled = enable;
  FadePart(sideBetHint->Find("Words"), enable, enable ? "SideBetJackpot" : "SideBetJackpotReverse");
  if (const Ref<SceneObject> pulse = sideBetHint->Find("Pulse")) pulse->SetActive(enable);
  // Written at each switch, so the text shows the table's limit as it is at that moment.
  sideBetText->FirstBelow<RichText>()->text = Util::formatNumber(seat->table->maxSideBetLimit);
  ScaleTo(sideBetText, enable ? 1 : 0, seat->table->BET_CIRCLE_EFFECT_WORD_FADE_INTERVAL(),
          enable ? Ease::BackOut : Ease::BackIn);
}

void SeatEffects::EnableSideBetWinnerEffect(bool enable) {
  // Has a flag of its own, so the winner's part can come and go independently of the words.
  if (!sideBetHint || enable == sideBetWinnerEnabled) return;
  sideBetWinnerEnabled = enable;
  FadePart(sideBetHint->Find("Winner"), enable, enable ? "SideBetWinnerIntro" : "SideBetWinnerOutro");
}

void SeatEffects::ShowSideBetLost() { CopyOnto(sideBetLost, Object()->Find("SideBet")); }

void SeatEffects::PlayChipBetEffect() {
  // Each call gets its own copy with its own end, so bets in quick succession overlap and don't
  // cut each other off.
  DestroyAfter(CopyOnto(burst, Object()), seat->table->BET_EFFECT_ANIMATE_INTERVAL());
}

void SeatEffects::PlayChipMaxBetEffect() {
  PlayTableSound(BONK_SOUND);
  DestroyAfter(CopyOnto(maxBurst, Object()), seat->table->BET_EFFECT_ANIMATE_INTERVAL());
}

void SeatEffects::ShowBetCircleLockedEffect() {
  PlayTableSound(BONK_SOUND);
  // The sound answers each call, but words that are still showing aren't started again, and the
  // middle seat has none.
  if (lockedEffect.IsRunning() || seat->anchor == BlackjackHand::PlayerAnchor::MIDDLE) return;
  const Ref<BlackjackGameManager> game = BlackjackGameManager::GetInstance();
  const bool isRight = seat->anchor == BlackjackHand::PlayerAnchor::RIGHT;
  const int level = isRight ? game->GetSeatRightUnlockLevel() : game->GetSeatLeftUnlockLevel();
  // A level of 0 or less gives the words nothing to announce, so only the sound is heard.
  if (level > 0) lockedEffect = StartTask(coShowLockedWords(level));
}

FrameTask SeatEffects::coShowLockedWords(int level) {
  const Ref<SceneObject> effect = CopyOnto(lockedWords, Object());
  if (!effect) co_return;
  const Ref<RichText> words = effect->Find<RichText>("WordsRoot/Words");
  words->text = Localized("BET_SEAT_OPENS", level);
  Tint(words, 0);
  const float fadeSeconds = seat->table->BET_CIRCLE_EFFECT_WORD_FADE_INTERVAL();
  FadeTo(words, 1, fadeSeconds);
  // The fade-in isn't waited for, so this time includes it. The words last this interval plus one
  // fade, and until then lockedEffect counts as running.
  co_await GameSeconds(seat->table->BET_CIRCLE_LOCKED_EFFECT_REVERSE_INTERVAL());
  co_await FadeTo(words, 0, fadeSeconds);
  Destroy(effect);
}

void SeatEffects::ShowBetCircleUnlockEffect() {
  // One break at a time: while the copy is there, further calls do nothing, the sound included.
  if (seatUnlockEffect) return;
  seatUnlockEffect = CopyOnto(lockBreak, Object());
  DestroyAfter(seatUnlockEffect, seat->table->BET_CIRCLE_UNLOCK_EFFECT_INTERVAL());
  Object()->Find("Lock")->SetActive(false);
  PlayTableSound("seat_unlock_explode");
}

void SeatEffects::ShowBetCircleTapToBetEffect() {
  // Only for the middle seat and outside bet mode; the prompt to drag has neither limit.
  if (seat->anchor == BlackjackHand::PlayerAnchor::MIDDLE && !seat->table->isBetMode) ShowPrompt(tapToBet);
}

void SeatEffects::ShowBetCircleDragToBetEffect() { ShowPrompt(dragToBet); }

void SeatEffects::ShowPrompt(Ref<SceneObject> prompt) {
  // Both prompts share one field, so whichever came first stays and the other is turned away. A
  // closed seat or one with a bet gets none.
  if (shownPrompt || !seat->isEnabled || seat->betAmount > 0) return;
  shownPrompt = CopyOnto(prompt, Object());
  // At full alpha from the start, unlike the words of a locked seat, which fade in.
  if (shownPrompt) Tint(shownPrompt->FirstBelow<RichText>(), 1);
}

// Takes down whichever of the two prompts is up.
void SeatEffects::DestroyPrompts() { Destroy(shownPrompt); }

}  // namespace Velmora
