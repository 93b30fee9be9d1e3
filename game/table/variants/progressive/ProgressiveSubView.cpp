/*
 * Builds the progressive table on top of the common one and keeps its jackpot meter up to date.
 * coLoadTable swaps in the room's side bet circles, loads the templates and sets up meter, logo
 * and counter. When the view appears, AnimateProgressiveCounter carries the counter from the logo
 * into the meter, where it becomes a child of meterWindow and follows its glides. ProcessState
 * feeds each answer of the server to the counter.
 */
#include "game/table/variants/progressive/ProgressiveSubView.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/net/GameServer.h"
#include "game/player/BlackjackGameManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/variants/progressive/ProgressiveJackpotCounter.h"
#include "game/table/variants/progressive/ProgressivePlayer.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

// The only room for which a marker template is loaded.
constexpr std::string_view ROOM_WITH_MARKERS = "corvel";
constexpr Vector3 LOGO_POSITION{0, 230, 0};
constexpr float INTRO_TIME_IN = 2, INTRO_TIME_OUT = 0.7f, BOUNCE_UP = 0.4f, METER_GLIDE_SECONDS = 0.3f;
/// In parts of the counter's first scale.
constexpr float INTRO_SWELL = 1.1f, INTRO_BOUNCE = 1.4f;

const std::string& Room() { return BlackjackGameManager::GetInstance()->roomName; }

Task<Ref<SceneObject>> coLoadOfGame(std::string path) {
  return AssetBundleManager::GetInstance()->GetTemplate(
      std::string(Config::BUNDLE_GAME_BLACKJACK_PROGRESSIVE), std::move(path));
}

Task<Ref<SceneObject>> coLoadOfRoom(std::string path) {
  return AssetBundleManager::GetInstance()->GetTemplate(Config::GetBundleForRoom(Room()), std::move(path));
}

/// Without a template, the old one stays.
void Replace(Ref<SceneObject> old, Ref<SceneObject> source) {
  if (!old || !source) return;
  // The copy takes over the name as well, because coLoadMeter looks up "ChipTray/Meter" by name
  // right after the swap.
  CopyOnto(source, old->Parent(), old->LocalPosition())->name = old->name;
  Destroy(old);
}

}  // namespace

void ProgressiveSubView::Describe(ClassTable& table) {
  BlackjackSubView::Describe(table);
  table.Fields<&ProgressiveSubView::JACKPOT_COUNTER_UI_POS, &ProgressiveSubView::JACKPOT_COUNTER_UI_SCALE>();
}

ProgressiveSubView::TableEndpoint ProgressiveSubView::Endpoint() const {
  return &GameServer::GetInstance()->GetProgressiveController();
}

Task<bool> ProgressiveSubView::coLoadTable() {
  // The base class must have loaded its table first, since the steps below change its circles and
  // trays.
  if (!co_await BlackjackSubView::coLoadTable()) co_return false;
  co_await coLoadSideBets();
  progressiveSwipeHitTemplate = co_await coLoadOfGame("prefabs/Effects/ProgressiveNumberHitSwipe");
  aceTemplate = co_await coLoadOfGame("Prefabs/Effects/ProgressiveAce");
  if (Room() == ROOM_WITH_MARKERS) markerTemplate = co_await coLoadOfRoom("Prefabs/Marker");
  // Only the meter decides whether the table counts as loaded. The results for the effects, aces
  // and markers aren't checked here.
  co_return co_await coLoadMeter();
}

FrameTask ProgressiveSubView::coLoadSideBets() {
  const Ref<SceneObject> circle = co_await coLoadOfRoom("Prefabs/SideBet");
  for (const auto& seat : handController->players)
    Replace(themeController->SideBetCircle(seat->anchor), circle);
}

Task<bool> ProgressiveSubView::coLoadMeter() {
  const Ref<SceneObject> tray = co_await coLoadOfGame("prefabs/ProgressiveChipTray");
  const Ref<SceneObject> frame = co_await coLoadOfRoom("Prefabs/MeterFrame");
  const Ref<SceneObject> counter = co_await coLoadOfGame("prefabs/ProgressiveCounter");
  const Ref<SceneObject> logo = co_await coLoadOfGame("prefabs/ProgressiveJackpotLogo");
  const Ref<SceneObject> trays = themeController->trays;
  // Checked before anything is changed, so a failed load leaves the old chip tray in place. A
  // missing frame doesn't count as failure.
  if (!trays || !tray || !counter || !logo) co_return false;

  Replace(trays->Find("ChipTray"), tray);
  meterWindow = trays->Find("ChipTray/Meter");
  CopyOnto(frame, meterWindow);
  // The task reads meterWindow at once, so it may start only after that has been found in the new
  // tray.
  StartTask(coKeepMeterInSight());
  JackpotLogo = Copy(logo, {.parent = Object(), .position = LOGO_POSITION})->Add<ProgressiveJackpotLogo>();
  // The counter begins as a child of the view, in front of the logo's place, and moves into the
  // meter only at the end of the intro.
  JackpotCounter = Copy(counter, {.parent = Object(), .position = JACKPOT_COUNTER_UI_POS})
                       ->Add<ProgressiveJackpotCounter>();
  JackpotCounter->Object()->SetLocalScale(JACKPOT_COUNTER_UI_SCALE);
  co_return true;
}

void ProgressiveSubView::ProcessPlayers() {
  // The seats are replaced before the base class processes them, so that it works on the new ones.
  // The cast below relies on it too.
  handController->ReplaceSeats<ProgressivePlayer>();
  BlackjackSubView::ProcessPlayers();
  for (const auto& seat : handController->players)
    seat.As<ProgressivePlayer>()->markerTemplate = markerTemplate;
}

Ref<BlackjackPlayingCard> ProgressiveSubView::CreateCard(int number) {
  const Ref<BlackjackPlayingCard> card = BlackjackSubView::CreateCard(number);
  // Each ace gets the jackpot ornament on its front. The base class may return no card, which is
  // passed on as it is.
  if (card && card->IsAce()) CopyOnto(aceTemplate, card->Front());
  return card;
}

void ProgressiveSubView::LaunchRulesDialog() { uiController->LaunchSidebetRulesDialog(); }

void ProgressiveSubView::ProcessState() {
  BlackjackSubView::ProcessState();
  // This comes before SetCounterStartValue: the other way round, a difference between the two
  // figures would be announced as news.
  JackpotCounter->UpdateCounter(state->jackpot);
  // Only the first answer sets the start value; later ones would throw the number back.
  if (std::exchange(hasHadAnswer, true)) return;

  // It goes on from the figure on the room's card.
  const Ref<BlackjackProgressiveController> jackpots = BlackjackProgressiveController::GetInstance();
  const std::string key = std::string(Config::GAME_BLACKJACK_PROGRESSIVE) + '_' + roomId;
  // A room without a known jackpot keeps the random start that UpdateCounter has chosen.
  if (!jackpots->getGameHasProgressive(key)) return;
  JackpotCounter->SetCounterStartValue(jackpots->getProgressiveValue(key),
                                       jackpots->getProgressiveActualValue(key));
}

/// The middle of the felt is the meter's only until the cards need it.
FrameTask ProgressiveSubView::coKeepMeterInSight() {
  while (true) {
    // The mode is read once per round. If it flips during the glide, the comparison with this copy
    // notices it at the end, and the next round starts at once.
    const bool isBetting = isBetMode;
    const Ref<SceneObject> place = meterWindow->Parent()->Find(isBetting ? "WhileBetting" : "WhilePlaying");
    MoveTo(meterWindow, place->LocalPosition(), METER_GLIDE_SECONDS);
    TurnTo(meterWindow, place->LocalAngles(), METER_GLIDE_SECONDS);
    // All three motions take 0.3 seconds, so awaiting the last one covers the others.
    co_await ScaleTo(meterWindow, place->LocalScale(), METER_GLIDE_SECONDS);
    co_await Until([&] { return isBetMode != isBetting; });
  }
}

void ProgressiveSubView::OnViewDidAppear() {
  BlackjackSubView::OnViewDidAppear();
  // coLoadMeter sets logo and counter without a wait between them, so the logo's presence vouches
  // for the counter.
  if (JackpotLogo) StartTask(AnimateProgressiveCounter());
}

/// It swells on its sign, leaps off, and comes down in the meter on the felt.
FrameTask ProgressiveSubView::AnimateProgressiveCounter() {
  const Ref<SceneObject> counter = JackpotCounter->Object();
  JackpotLogo->RevealLogo(INTRO_TIME_IN);
  // The scale goes from 2.5 to 2.75 in 2 seconds, then to 3.5 in 0.4, and down to 1 in the
  // remaining 0.3. The last two steps together last the 0.7 seconds of the logo's fade.
  co_await ScaleTo(counter, JACKPOT_COUNTER_UI_SCALE * INTRO_SWELL, INTRO_TIME_IN);

  JackpotLogo->HideLogo(INTRO_TIME_OUT);
  co_await ScaleTo(counter, JACKPOT_COUNTER_UI_SCALE * INTRO_BOUNCE, BOUNCE_UP, Ease::BounceInOut);

  // The meter lies in the world and the counter in the interface, so the target must be converted.
  // The counter keeps its own depth on the way.
  const Vector2 overMeter = cameraController->GetUIPosFromWorldPos(meterWindow->WorldPosition(), 0).XY();
  MoveWorldTo(counter, {overMeter, counter->WorldPosition().z}, INTRO_TIME_OUT - BOUNCE_UP);
  co_await ScaleTo(counter, 1, INTRO_TIME_OUT - BOUNCE_UP);

  // From here on the counter moves with the meter. Zeroing its local position also makes up for
  // any glide of the meter during the flight.
  counter->SetParent(meterWindow, Keep::Local);
  counter->SetLocalPosition({});
  counter->SetLayerBelow(Config::LAYER_INDEX_3D_WORLD_MASK);
  CopyOnto(progressiveSwipeHitTemplate, counter);
  // The logo goes last, when its glow has had time to fade.
  Destroy(JackpotLogo->Object());
}

}  // namespace Velmora
