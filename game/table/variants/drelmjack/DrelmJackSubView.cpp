/*
 * Runs a table where the dealer's discarded hands are dealt and swept away before the one that
 * stands, and supplies its sounds, help and bonus settings. `coDealOutCards` calls `coSlapAway`
 * between two hands; that starts `coShowArmAnimation` beside itself and keeps pace with it by
 * fixed waits alone. Lines go through `DrelmSays`, while idle asides have their own path and a
 * single task, `idleTalk`, which is replaced at each restart. `bandColor`, settled in
 * `ConfigureTable`, colours the arm both here and in the ball game.
 */
#include "game/table/variants/drelmjack/DrelmJackSubView.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/variants/drelmjack/BallGame.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

constexpr std::string_view BUNDLE = Config::BUNDLE_GAME_BLACKJACK_DRELMJACK;
constexpr float IDLE_SECONDS = 8;
/// From the dealer's first card to the middle of both.
constexpr Vector3 SLAP_OFFSET{35, 0, 0};
constexpr Vector3 ARM_WAY_OUT{-900, -2500, 0};
constexpr float VOICE_VOLUME = 0.45f;

// With 4 takes, "bust" becomes one of "audio/bust0" to "audio/bust3"; with 0 the name stays
// without a number.
std::string TakeOf(const std::string& line, int takes) {
  return "audio/" + line + (takes > 0 ? std::to_string(The<Random>().Whole(takes)) : "");
}

}  // namespace

void PlayDrelmSound(const std::string& name) {
  SoundManager::GetInstance()->playSoundEffect(BUNDLE, "audio/" + name, {.volume = 0.75f});
}

void DrelmSays(const std::string& line, int takes) {
  if (SoundManager::IsSoundEnabled())
    VoiceManager::GetInstance()->Speak(std::string(BUNDLE), TakeOf(line, takes), VOICE_VOLUME);
}

BJSubviewNetworkHandler::TableEndpoint DrelmJackSubView::Endpoint() const {
  return &GameServer::GetInstance()->GetDrelmJackController();
}

void DrelmJackSubView::ConfigureTable() {
  BlackjackSubView::ConfigureTable();
  // A room's table without this component leaves the default colour in place.
  if (const auto config = themeController->roomTable->Get<DrelmjackColorConfig>())
    bandColor = config->bandColor;
}

std::vector<std::string> DrelmJackSubView::GetHelpBundles() const {
  return {std::string(Config::BUNDLE_HELP_RULES), std::string(Config::BUNDLE_HELP_DRELMJACK)};
}

void DrelmJackSubView::LaunchRulesDialog() {
  const std::string help(Config::BUNDLE_HELP_DRELMJACK);
  uiController->LaunchRulesDialog("DrelmJackRulesDialog", help, "DrelmJackHelpCollectionRef", help);
}

/// The dealer gets each hand that the server has thrown away, before the one that stands.
FrameTask DrelmJackSubView::coDealOutCards() {
  // A copy, so that cutting and adding hands leaves the table's state as it is.
  std::vector<Blackjack::Hand> hands = state->state.discardedDealerHands;
  // Cuts the list at the first hand with fewer than two cards, along with whatever follows it,
  // because `coSlapAway` reads the second card of each hand it gets. The standing hand is added
  // after this check, so the list is never empty.
  hands.erase(std::ranges::find_if(hands, [](const auto& hand) { return hand.cards.size() < 2; }),
              hands.end());
  hands.push_back(state->state.dealerHand);

  co_await handController->coDealOutCards(hands[0].cards[0]);
  co_await coDealHoleCard();
  // With two discarded hands there are three in the list: the first is dealt with the players'
  // cards, and the loop runs twice, each time sweeping one hand away and dealing the next. The
  // last hand is never swept away.
  for (std::size_t next = 1; next < hands.size(); ++next) {
    co_await coSlapAway(hands[next - 1]);
    handController->dealer->DrawCard(GetValueFromCard(hands[next].cards[0]));
    co_await GameSeconds(DEAL_ANIMATE_INTERVAL() / 2);
    co_await coDealHoleCard();
  }
}

// Shows the second card first, so that the player sees the whole hand before it goes. The arm runs
// as a task of its own, and if it can't be loaded, the dealing still goes on.
FrameTask DrelmJackSubView::coSlapAway(Blackjack::Hand hand) {
  const Ref<CardList> cards = handController->dealer->cardListController;
  co_await cards->coRevealCard(GetValueFromCard(hand.cards[1]));
  StartTask(coShowArmAnimation());
  co_await GameSeconds(0.3f);
  cards->marker->HideHandMarker();
  for (const Ref<BlackjackPlayer> seat : handController->players)
    seat->cardListController->marker->HideHandMarker();
  // Together with the 0.3 seconds above this makes 3, the same as the arm's own waits of 0.6, 0.9
  // and 1.5. Change them together, or the cards go before or after the arm does.
  co_await GameSeconds(2.7f);
  cards->Clear();
  co_await GameSeconds(DEAL_ANIMATE_INTERVAL());
  for (const Ref<BlackjackPlayer> seat : handController->players) {
    // Seats without a bet had their markers hidden too, but don't get them back.
    if (seat->betAmount > 0) seat->cardListController->marker->ShowHandMarker();
  }
}

FrameTask DrelmJackSubView::coShowArmAnimation() {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  // Taken before the first wait, because `coSlapAway` clears the dealer's list on its own clock,
  // however long the loading takes.
  const std::vector<Ref<BlackjackPlayingCard>> cards = handController->dealer->AllCards();
  const Vector3 seen = cameraController->GetUIPosFromWorldPos(
      handController->dealer->Object()->WorldPosition() + SLAP_OFFSET, 0);
  const CopyOptions overCards{.parent = Object(), .position = Vector3(Object()->ToLocal(seen).XY(), -4)};
  // Fetched before the arm appears, so that the slap can be copied 0.6 seconds later without
  // waiting for a load.
  const Ref<SceneObject> slapSource =
      co_await bundles->GetTemplate(std::string(BUNDLE), "ball/Effects/SlapDrelm");
  const Ref<SceneObject> arm =
      Copy(co_await bundles->GetTemplate(std::string(BUNDLE), "ball/Arm"), overCards);
  if (!arm) co_return;
  arm->Get<DrelmBandColorSetter>()->SetColor(bandColor);
  DrelmSays("bust", 4);
  PlayDrelmSound("bustFX");
  co_await GameSeconds(0.6f);

  const Ref<SceneObject> slap = Copy(slapSource, overCards);
  for (const auto& card : cards) {
    // A card may be gone by now, so each one is checked.
    if (card) card->Object()->SetLayerBelow(CommonConfig::LAYER_INDEX_TRANSPARENT);
  }
  StartTask(cameraController->coShakeCamera());
  co_await GameSeconds(0.9f);
  co_await MoveBy(arm, ARM_WAY_OUT, 1.5f, Ease::QuadInOut);
  Destroy(arm);
  Destroy(slap);
}

// Runs at each request to the server and after a collectible's line. Replacing the task starts the
// 8 seconds afresh and keeps two waits from running at once.
void DrelmJackSubView::RestartIdleTalk() {
  VoiceManager::GetInstance()->BreakOffAside();
  ReplaceTask(idleTalk, coWaitToPlayIdleSound());
}

// Speaks at most once for each restart. If input is off or a bonus game is running when the 8
// seconds are over, he stays silent until the next restart.
FrameTask DrelmJackSubView::coWaitToPlayIdleSound() {
  co_await GameSeconds(IDLE_SECONDS);
  if (inputEnabled && !bonusController->IsBonusGameInProgress() && SoundManager::IsSoundEnabled())
    VoiceManager::GetInstance()->SpeakAside(std::string(BUNDLE), TakeOf("drelmIdle", 5), VOICE_VOLUME);
}

void DrelmJackSubView::PlayCollectibleSound() {
  const std::string& id = collectibleController->collectibleID;
  // An empty id counts as a complete set, which also keeps `id.back()` from reading an empty
  // string. Otherwise the last character picks the line: an id ending in 3 gives "collectible3".
  const bool isSetComplete = CollectibleManager::GetInstance()->newRoom || id.empty();
  DrelmSays(isSetComplete ? "collectibleAll" : std::string("collectible") + id.back(), 0);
  RestartIdleTalk();
}

void DrelmJackSubView::PlayPlayerSweepSound() {
  if (!collectibleController->HasCard()) DrelmSays("drelm_win", 8);
}

// The caller can't wait here, so the line runs as a task and its pause of 1.5 seconds delays
// nobody.
void DrelmJackSubView::PlayDealerSweepSound() { StartTask(coPlayPlayerBustSound()); }

FrameTask DrelmJackSubView::coPlayPlayerBustSound() {
  DrelmSays("drelmjack_Lose", 5);
  co_await GameSeconds(1.5f);
}

void DrelmJackSubView::PlayDealerBustSound() {
  if (!collectibleController->HasCard()) DrelmSays("drelm_dealer_bust", 4);
}

// The pause holds up a caller that awaits this, which gives the line time to be heard.
FrameTask DrelmJackSubView::coPlayerBJSound() {
  DrelmSays("drelm_playerbj", 4);
  co_await GameSeconds(2);
}

BJBonusController::GameAssets DrelmJackBonusController::Assets() const {
  return {BUNDLE, "ball/Bonusbtn", "audio/drelmjack_doubleUp", "ball/BallGame"};
}

// Uses the same sum as the game's price table, without needing a running game: a price of 100 is
// told as 50, 150 and 200.
std::string DrelmJackBonusController::TellPrizes(std::int64_t price) const {
  return Localized("BONUS_BALLS_PRIZES", BallGame::PrizeFor(1, price), BallGame::PrizeFor(2, price),
                   BallGame::PrizeFor(3, price));
}

void DrelmJackBonusController::PlayLaunchSound() {
  SoundManager::GetInstance()->StopSoundEffect(Assets().offerSound);
  SoundManager::GetInstance()->switchMusic(BUNDLE, "audio/drelmjack_bonus_start", {.volume = 0.3f});
}

void DrelmBandColorSetter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DrelmBandColorSetter::ObjToSet>();
}

void DrelmBandColorSetter::SetColor(Color color) {
  // An arm without a renderer set here simply keeps its colour.
  if (ObjToSet) ObjToSet->color = color;
}

void DrelmjackColorConfig::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DrelmjackColorConfig::bandColor>();
}

}  // namespace Velmora
