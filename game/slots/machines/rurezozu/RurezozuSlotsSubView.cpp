/*
 * Runs the frontier machine's page: it builds the scenery and meters, names the symbols of each
 * reel and plays the sounds of a spin. Opening settles a finished hi-lo game with the server, then
 * brings in the scenery and the base page. During a spin the counter heralds links the reels:
 * OnSpinStart clears it, and OnIndexedReelStopped raises it for each "Bonus" in sequence, which
 * decides whether a sign on a later reel is heard.
 */
#include "game/slots/machines/rurezozu/RurezozuSlotsSubView.h"

#include <algorithm>

#include "engine/draw/Material.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/hud/accumulators/LoyaltyBarAccumulator.h"
#include "game/hud/accumulators/TextIconAccumulator.h"
#include "game/net/GameServer.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/slots/machines/rurezozu/RurezozuFreeSpinController.h"
#include "game/slots/spin/SlotsSpinController.h"
#include "game/slots/spin/SpinCompleteHandler.h"

namespace Velmora {
namespace {

using enum SoundList;

constexpr float OPENING_ANIMATION_DELAY = 0.5f;
constexpr Color METER_BAR = Color::Hex(0x1677c4), METER_WEDGE = Color::Hex(0x62cbff);
constexpr Vector3 METER_ICON_OFFSET{-10, 22, 0};

constexpr SoundList REEL_STOPS[] = {SFX_rurezozu_index00, SFX_rurezozu_index01, SFX_rurezozu_index02,
                                    SFX_rurezozu_index03, SFX_rurezozu_index04};
constexpr SoundList AWARDS[] = {SFX_rurezozu_award_00, SFX_rurezozu_award_01, SFX_rurezozu_award_02,
                                SFX_rurezozu_award_03, SFX_rurezozu_award_04};
// Indexed by heralds: the first is for reel 1, the second for reel 2.
constexpr SoundList HERALDS[] = {SFX_rurezozu_symbol_anybonus_reel2, SFX_rurezozu_symbol_anybonus_reel3};
constexpr SoundList SIGNS[] = {SFX_rurezozu_symbol_pick, SFX_rurezozu_symbol_hilo, SFX_rurezozu_symbol_bonus,
                               SFX_rurezozu_hilo_meter_tickup, SFX_rurezozu_freeSpin_fifth_accum};

}  // namespace

std::string RurezozuSlotsSubView::GameName() const { return std::string(CommonConfig::GAME_RUREZOZU); }

Ref<SpinCompleteHandler> RurezozuSlotsSubView::InitializeSpinControllers() {
  Object()->Add<SlotsSpinController>();
  Object()->Add<RurezozuFreeSpinController>();
  return Object()->Add<SpinCompleteHandler>();
}

FrameTask RurezozuSlotsSubView::BuildMPF() {
  co_await coPlaceBackdrop("prefabs/Slots/MPF/RurezozuFortuneMPFBG");
  // Without a backdrop there is nothing to hang the ambient effects on.
  if (!mpf) co_return;
  const Ref<SceneObject> ambient =
      co_await AssetBundleManager::GetInstance()->GetTemplate(Bundle(), "prefabs/Slots/MPF/AmbientFF");
  Copy(ambient, {.parent = mpf, .position = Vector3()});
}

FrameTask RurezozuSlotsSubView::BuildGameView() {
  co_await SlotsSubView::BuildGameView();
  paylineMaterial = The<TemplateLibrary>().Asset<Material>("Materials/TarnholdPayLineMaterial");

  // Either meter may fail to come, so each is tested before it is set up; the page is built
  // without it.
  const auto meter =
      co_await SlotsAccumulatorFactory::CreateFreeSpinAccumulator(GameName(), sidebarController);
  if (meter) {
    meter->SetColor(METER_BAR, METER_WEDGE);
    meter->SetOffset(METER_ICON_OFFSET);
  }
  loyaltyAccumulator = co_await AccumulatorFactory::CreateLoyaltyAccumulator(sidebarController);
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  if (loyaltyAccumulator)
    loyaltyAccumulator->Setup(player->loyaltyAccumulatorBalance, player->loyaltyIsAvailable);
}

// Reels count from 0, so "Bonus" can stand on the second and third, and the three signs only on
// the fourth. The other names are shared by all reels.
std::vector<std::string> RurezozuSlotsSubView::AvailableSymbols(int reel) const {
  std::vector<std::string> names{"Minor1", "Minor2", "Minor3", "Minor4", "Major1",
                                 "Major2", "Major3", "Major4", "Wild"};
  if (reel == 1 || reel == 2) names.emplace_back("Bonus");
  if (reel == 3) names.insert(names.end(), {"HiLoBonus", "PickBonus", "FreeSpinBonus"});
  return names;
}

std::vector<std::string> RurezozuSlotsSubView::GetAdditionalGenericMessages() const {
  // The message comes from the free spin controller, so InitializeSpinControllers must have added
  // it before.
  return {GetSpinController<FreeSpinController>()->GetFreeSpinMessage()};
}

FrameTask RurezozuSlotsSubView::PlayOpeningAnimation() {
  // A hi-lo game that is over but still in the machine's data is acknowledged with its total win.
  // The opening goes on without waiting for an answer.
  if (const auto& hiLo = metaData->hiloGameOverState)
    GameServer::GetInstance()->Rurezozu_Hilo_Acknowledge_Gameover(hiLo->TotalWon()).Send();
  PlayTune(SFX_rurezozu_music_intro, 0.5f);
  // The scenery starts to scale after half a second, and the base opening follows another half
  // second later. The visit is reported only once that has ended.
  co_await GameSeconds(OPENING_ANIMATION_DELAY);
  AnimateMPFToProperScale();
  co_await GameSeconds(OPENING_ANIMATION_DELAY);
  co_await SlotsSubView::PlayOpeningAnimation();
  co_await coVisit(EventTriggerLocation::rurezozuLoad);
}

FrameTask RurezozuSlotsSubView::PlayClosingAnimation() {
  // The visit comes first, while the page is still open.
  co_await coVisit(EventTriggerLocation::Leaving_rurezozu);
  co_await SlotsSubView::PlayClosingAnimation();
}

void RurezozuSlotsSubView::preloadSoundFiles() {
  Preload(REEL_STOPS);
  Preload(HERALDS);
  Preload(SIGNS);
}

void RurezozuSlotsSubView::OnSpinStart() {
  heralds = 0;
  PlaySound(SFX_rurezozu_reelspin, {.volume = 0.5f, .loop = true});
}

void RurezozuSlotsSubView::OnIndexedReelStopped(int index, const std::vector<std::string>& symbols) {
  PlayOneOf(REEL_STOPS);
  // The loop ends with the last reel, not with the completion of the spin.
  if (index == NUMBER_OF_REELS - 1)
    SoundManager::GetInstance()->stopLoopingSoundEffect(SFX_rurezozu_reelspin);

  const auto shows = [&](std::string_view name) { return std::ranges::count(symbols, name) > 0; };
  // This sign is passed over here; handleFreeSpinInstantSound and handleFreeSpinAccumulatedSound
  // have the sounds for free spins.
  if (shows("FreeSpinBonus")) return;
  // A "Bonus" is heard only in unbroken order. On reel 1 it plays HERALDS[0] and makes the count
  // 1, so that reel 2 may play HERALDS[1] and make it 2; only then can a pick or hi-lo sign sound.
  // If reel 1 has none, a "Bonus" on reel 2 fails the test 2 == 0 + 1, and the signs stay silent
  // too. This relies on reels stopping from left to right.
  if (heralds < std::ssize(HERALDS)) {
    if (index == heralds + 1 && shows("Bonus")) PlaySound(HERALDS[heralds++]);
  } else if (shows("PickBonus")) {
    PlaySound(SFX_rurezozu_symbol_pick);
  } else if (shows("HiLoBonus")) {
    PlaySound(SFX_rurezozu_symbol_hilo);
  }
}

FrameTask RurezozuSlotsSubView::ShowAllPaylineWin(SpinOutcome result) {
  PlayOneOf(AWARDS, 1);
  co_await SlotsSubView::ShowAllPaylineWin(result);
}

void RurezozuSlotsSubView::PlayWinSound(std::string_view level) {
  if (level == "MEDIUM") PlaySound(SFX_rurezozu_award_med);
  if (level == "HUGE") PlaySound(SFX_rurezozu_award_large);
}

void RurezozuSlotsSubView::handleFreeSpinInstantSound() { PlaySound(SFX_rurezozu_hilo_meter_tickup); }

void RurezozuSlotsSubView::handleFreeSpinAccumulatedSound() {
  // Call this only after a result that carries the accumulated free spins. The symbol that
  // completes the collection gets a sound of its own, the others the common one.
  const auto collected = metaData->slotsState.lastSpinResult->GetComponent<AccumulatedFreeSpinsSpinResult>();
  PlaySound(collected->freeSpinsTriggerFromAccumulated ? SFX_rurezozu_freeSpin_fifth_accum
                                                       : SFX_rurezozu_symbol_bonus);
}

}  // namespace Velmora
