/*
 * Brings a blackjack table's page up, and takes it down when the player leaves. `PrepareView`
 * loads the table and its controllers, then asks the server what was left there and has that shown
 * before the base class finishes the view. The controllers are components beside the page and are
 * reached through its fields, so nothing that uses them may run before `coSetUp` has created them;
 * `isSetUp` records that this succeeded. Input opens when the view has appeared and closes when it
 * is about to go. `isGameEnded` tells whether a swing is under way, and it is also borrowed to
 * hold off a deal while news is on screen.
 */
#include "game/table/BlackjackSubView.h"

#include <stdexcept>

#include "engine/device/DeviceFacts.h"
#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/collectibles/CardDeckManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/remoteconfig/RoomTakeOverController.h"
#include "game/table/TableTemplates.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCardAnimationController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJDialogController.h"
#include "game/table/controllers/BJEventController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/hands/CardList.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

constexpr float MUSIC_VOLUME = 0.25f, MUSIC_FADE_SECONDS = 2, SECONDS_BEFORE_NEWS = 2;
/// So much of a screen's hidden edge is in the table's margins already.
constexpr float SAFE_AREA_PADDING_REMOVAL_OFFSET = 75;

/// The analysts are told the hand's whole bet with these.
constexpr TrackingBlackjack EVENTS_WITH_BET[] = {TrackingBlackjack::Hit, TrackingBlackjack::Stand,
                                                 TrackingBlackjack::Split, TrackingBlackjack::DoubleDown,
                                                 TrackingBlackjack::Winnings};

Ref<BlackjackGameManager> Games() { return BlackjackGameManager::GetInstance(); }

/// One that the page's template has brought along is kept.
template <class Controller>
Ref<Controller> SetUpController(Ref<BlackjackSubView> page) {
  // `Init` runs before the caller has stored the result, so inside it the page's field for this
  // controller isn't filled yet.
  const Ref<Controller> controller = page->Object()->GetOrAdd<Controller>();
  controller->Init(page);
  return controller;
}

}  // namespace

void BlackjackSubView::Describe(ClassTable& table) {
  BJSubviewConfig::Describe(table);
  using Self = BlackjackSubView;
  table.Operations<&Self::Deal, &Self::Bet2x, &Self::Hit, &Self::Stand, &Self::Split, &Self::DoubleDown,
                   &Self::InsureDone, &Self::Clear, &Self::ClearBets, &Self::Speed, &Self::Help>();
}

void BlackjackSubView::Awake() {
  BJSubviewConfig::Awake();
  visit = RoomTakeOverController::GetInstance()->Visit(ToLower(Games()->roomName));
}

std::string BlackjackSubView::GetSubviewName() const { return Games()->GetLocationForAnalytics(); }

/// After a swing the seats only remember their bets.
std::int64_t BlackjackSubView::ChipsAtStake() const {
  // Three cases: in bet mode the chips on the felt count, during a swing the bets count, and
  // between a finished swing and the next bet mode the answer is 0, although the seats still hold
  // figures.
  return isGameEnded && !isBetMode ? 0 : handController->GetTotalWager();
}

std::string BlackjackSubView::RoomAndGame() { return Games()->roomName + '_' + Games()->gameID; }

std::vector<std::string> BlackjackSubView::GetBundleDependencies() const {
  const std::string &game = Games()->gameID, &room = Games()->roomName;
  return {std::string(Config::BUNDLE_MAIN),
          std::string(Config::BUNDLE_GAME_BLACKJACK_GENERIC),
          std::string(Config::BUNDLE_CHIPS),
          std::string(Config::BUNDLE_ROOM_COMMON),
          Config::GetBundleForGame(game),
          Config::GetBundleForRoom(room),
          CardDeckManager::GetBundleForCardFront(room),
          CardDeckManager::GetBundleForCardBack(game, room)};
}

std::vector<std::string> BlackjackSubView::GetAccessories() const {
  const std::string &game = Games()->gameID, &room = Games()->roomName;
  std::vector<std::string> bundles = BJSubviewConfig::GetAccessories();
  bundles.insert(
      bundles.end(),
      {std::string(Config::BUNDLE_STRIP_COMMON), std::string(Config::BUNDLE_HELP_RULES),
       std::string(Config::BUNDLE_BONUS_GAMES_BALL_CUP), Config::GetBundleForCollectibleBackground(room),
       Config::GetBundleForCollectibleItem(game, room), VoiceManager::GetInstance()->Bundle(),
       GetSidebetRulesBundleName(game, room)});
  return bundles;
}

std::vector<std::string> BlackjackSubView::GetHelpBundles() const {
  return {std::string(Config::BUNDLE_HELP_RULES)};
}

// The order matters: `GetState` ends in `ProcessState`, which uses `uiController` and
// `handController`, so the question may go out only after `coSetUp` has made them.
FrameTask BlackjackSubView::PrepareView() {
  isSetUp = co_await coSetUp();
  // Throwing here leaves `isSetUp` false, and `OnViewWillDisappear` then keeps away from
  // controllers that may not exist.
  if (!isSetUp)
    throw std::runtime_error("The table " + GetSubviewName() + " lacks something that play needs");
  PlayTheme();
  isRecovering = true;
  // Without an accepted answer there is nothing to recover, and the session is about to be
  // restarted, so the rest of the preparation is skipped.
  if (!co_await GetState()) co_return;
  ChoreographyManager::GetInstance()->SuppressChoreographyByPriority();
  co_await coTakeGetStateAction();
  co_await BJSubviewConfig::PrepareView();
}

// Answers false at the first required load that fails. The steps after it are then left out, so
// some fields may still be empty.
Task<bool> BlackjackSubView::coSetUp() {
  roomId = Games()->roomId;
  TakeBetLimits();
  // With 90 hidden at the top and 60 at the bottom, 150 is hidden; 75 of that is in the margins
  // already, so bet mode lowers the camera by another 75. Screens that hide nothing keep the plain
  // offset.
  if (const SafeArea& hidden = The<DeviceFacts>().safeArea; hidden.top + hidden.bottom > 0)
    BET_MODE_CAMERA_OFFSET += hidden.top + hidden.bottom - SAFE_AREA_PADDING_REMOVAL_OFFSET;

  if (!co_await coLoadMPF()) co_return false;
  cameraController = SetUpController<BJCameraController>(this);
  handController = SetUpController<BJHandController>(this);
  chipsController = SetUpController<BJChipsController>(this);
  collectibleController = SetUpController<BJCollectibleController>(this);
  bonusController = SetUpController<BJBonusController>(this);
  dialogController = SetUpController<BJDialogController>(this);
  themeController = SetUpController<BJThemeController>(this);
  cardAnimationController = SetUpController<BJCardAnimationController>(this);
  uiController = SetUpController<BJUIController>(this);

  if (!co_await uiController->coCreateButtons()) co_return false;
  if (!co_await coLoadTable()) co_return false;
  if (!co_await cardAnimationController->coLoadCards()) co_return false;
  co_await chipsController->coCreateChipsUI();
  co_await uiController->coCreateAccumulators();
  AssetBundleManager::GetInstance()->StartBundleDownloadsIfRequired(GetHelpBundles(), {});

  // These three work through `uiController`, `themeController` and `handController`, and the speed
  // button must exist to take its text, so they come after the controllers and the buttons.
  SetPlaySpeed(StoredPlaySpeed());
  ConfigureTable();
  ProcessPlayers();
  // No field keeps this one: it lives on as a component of the page's object.
  SetUpController<BJEventController>(this);
  co_return true;
}

Task<bool> BlackjackSubView::coLoadMPF() {
  const Ref<SceneObject> source = co_await coLoadTableTemplate("Prefabs/MPF/BJMPF");
  if (!source) co_return false;
  mpf = Copy(source, {.parent = Object(), .position = Vector3()});
  mpf->name = "BJMPF";
  // The parts are looked up in the copy. Those of the loaded source are not the ones on this page.
  shoe = mpf->FindBelow("Shoe");
  discardPile = mpf->FindBelow("DiscardPile");
  handMarker = mpf->FindBelow("HandMarker");
  co_return true;
}

Task<bool> BlackjackSubView::coLoadTable() { return themeController->CoLoadTable(); }

void BlackjackSubView::ConfigureTable() { themeController->ConfigureTable(GameID); }

void BlackjackSubView::ProcessPlayers() { handController->ProcessPlayers(); }

Ref<BlackjackPlayingCard> BlackjackSubView::CreateCard(int number) {
  return cardAnimationController->NewCard(number);
}

void BlackjackSubView::TakeBetLimits() {
  const Ref<CollectibleManager> rooms = CollectibleManager::GetInstance();
  minBetLimit = rooms->GetRoomMinBet();
  maxBetLimit = rooms->GetRoomMaxBet();
  // One figure serves as both limits, so there is no range between them.
  minSideBetLimit = maxSideBetLimit = rooms->GetRoomSideBet();
}

void BlackjackSubView::PlayTheme() const {
  SoundManager::GetInstance()->switchMusic(Config::GetBundleForRoom(Games()->roomName), "Audio/Theme",
                                           {.volume = MUSIC_VOLUME});
}

void BlackjackSubView::SetPlaySpeed(PlaySpeed speed) {
  playSpeed = speed;
  using Mode = VoiceManager::VoiceMode;
  // Every speed other than `Casual` uses the fast voice.
  VoiceManager::GetInstance()->SetMode(speed == PlaySpeed::Casual ? Mode::Casual : Mode::Fast);
  uiController->buttonSpeed->SetButtonText(ToUpper(NameOf(speed)));
  // The speed is saved as its number in the enum. Changing the order of `PlaySpeed` would give
  // stored numbers another meaning.
  The<KeyValueStore>().SetInteger(PLAY_SPEED_KEY, int(speed));
  The<KeyValueStore>().Save();
}

void BlackjackSubView::OnViewWillAppear() {
  BJSubviewConfig::OnViewWillAppear();
  HearFailedLogins();
}

FrameTask BlackjackSubView::ShowSubViewHUDItems() {
  if (!isBetMode) co_await BJSubviewConfig::ShowSubViewHUDItems();
}

void BlackjackSubView::OnViewDidAppear() {
  BJSubviewConfig::OnViewDidAppear();
  inputEnabled = true;
  // `state` is still empty if the server's answer was not accepted.
  if (state) collectibleController->QueueRecoveryDialog();
  // Started but not awaited: the welcome doesn't wait for the news.
  StartTask(coCatchUpOnNews());
  VoiceManager::GetInstance()->SayWelcome(Games()->roomName);
}

/// The player may have left a table, or been elsewhere, before he could be told. He sees first where he is.
FrameTask BlackjackSubView::coCatchUpOnNews() {
  co_await GameSeconds(SECONDS_BEFORE_NEWS);
  // The delay alone isn't enough, as a swing may have begun meanwhile. If none is under way, this
  // passes without further waiting.
  co_await Until([this] { return isGameEnded; });
  // Both are called before either result is tested, so having unlocks to show doesn't keep the
  // strip from being presented.
  const bool hasUnlocks = dialogController->QueueUnlocks(), hasStrip = uiController->PresentStrip();
  if (!hasUnlocks && !hasStrip) co_return;
  // `Deal`, `Bet2x` and `ClearBets` refuse while this is false. It must be set back after the
  // queue has drained, or the player could not start another swing.
  isGameEnded = false;  // no deal comes between
  co_await DrainSuppressionQueue();
  isGameEnded = true;
}

FrameTask BlackjackSubView::PlayOpeningAnimation() {
  EventManager::OnGameEntered(GameID);
  co_await coVisit(RoomAndGame() + "Load");
  co_await coVisit(EventTriggerLocation::BlackjackViewLoad);
  co_await DrainSuppressionQueue();
  co_await BJSubviewConfig::PlayOpeningAnimation();
}

void BlackjackSubView::OnViewWillDisappear() {
  BJSubviewConfig::OnViewWillDisappear();
  inputEnabled = false;
  // Auto-bet ends with the visit. This needs no controller, so it stands before the check below.
  AutoBetCount = 0;
  if (!isSetUp) return;
  VoiceManager::GetInstance()->Say(VoiceLine::Exit);
  chipsController->StopPromptPlayerToBet();
  bonusController->Leave();
  SoundManager::GetInstance()->fadeMusic(0, MUSIC_FADE_SECONDS);
}

FrameTask BlackjackSubView::PlayClosingAnimation() {
  co_await coVisit("Leaving_" + RoomAndGame());
  co_await coVisit(EventTriggerLocation::LeavingBlackjackView);
  co_await DrainSuppressionQueue();
  co_await BJSubviewConfig::PlayClosingAnimation();
}

void BlackjackSubView::DestroyView() {
  BJSubviewConfig::DestroyView();
  // The counterpart of `OnGameEntered` in `PlayOpeningAnimation`.
  EventManager::OnGameExit(GameID);
}

// `TakeAnswer` calls this right after it has filled `state`, which is why `state` is used here
// without a check.
void BlackjackSubView::ProcessState() {
  shouldShowEvenMoney = state->commonBlock->isEvenMoneyActive;
  uiController->UpdateBoldPlayMeter();
  handController->ProcessJackPot();
}

// Despite the name this is no mere question: when it answers true, the chips have left the
// player's credits and lie in `stake`, to go with the next paying request. Call it once for a bet
// or move, and only when that will follow.
bool BlackjackSubView::HasSufficientCredits(Decimal amount) {
  return PlayerProgressManager::GetInstance()->SpendCredits(
      amount, stake, {.rollupDisplay = false, .playRollUpSound = false});
}

std::optional<Blackjack::Card> BlackjackSubView::GetJustHitCard(int handIndex) const {
  const Seat* seat = state ? state->SeatAt(activeIndex) : nullptr;
  // With two hands the indexes 0 and 1 pass, while 2 answers nothing, as does a table without a
  // state or without such a seat. The hand found must hold at least one card.
  if (!seat || handIndex >= std::ssize(seat->hands)) return std::nullopt;
  return seat->hands[handIndex].cards.back();
}

// The figures come from what lies on the table at this moment, not from `state`, so the time of
// the call decides which cards are reported. `split` picks the seat's second hand for the cards
// and the bet, and marks the position with a "2".
void BlackjackSubView::LogForSeat(TrackingBlackjack id, int seatIndex, bool split,
                                  std::optional<Decimal> value) const {
  const Ref<BlackjackPlayer> seat = handController->players.at(seatIndex);
  TrackingEvent event(id);
  event.Set("st2", GetSubviewName());
  event.Set("st3", NameOf(HandPositionOf(seatIndex)) + (split ? "2" : ""));
  if (value) event.Set("v", value->Text());
  if (std::ranges::count(EVENTS_WITH_BET, id))
    event.Set("bet_amt", std::to_string(seat->GetTotalBetAmount(split)));
  event.Set("DH", std::to_string(handController->dealer->cardListController->value.low));
  // The cards' places are the keys, counted from 1: a hand of three fills "1", "2" and "3".
  int place = 0;
  for (const Ref<BlackjackPlayingCard>& card : seat->Cards(split)->cardList)
    event.Set(std::to_string(++place), std::to_string(card->HighValue()));
  UniversalAnalyticsManager::LogEvent(event);
}

}  // namespace Velmora
