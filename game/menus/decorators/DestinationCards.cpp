/*
 * Makes the cards that lead to a game, a room or the strip. The base class holds their common
 * course: it places the panels, works out the state in Evaluate from the lock and the bundles, and
 * answers a tap with a tip, a download or the way in. The classes derived from it say what unlocks
 * the place, which bundles it needs, what its panels show and how it opens. The two download
 * flags, set in coDownload, choose what an unlocked card shows while it isn't ready.
 */
#include "game/menus/decorators/DestinationCards.h"

#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/DealerVoice.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/menus/GameLaunch.h"
#include "game/menus/MenuCard.h"
#include "game/menus/decorators/CardPanels.h"
#include "game/menus/decorators/PictureBuilders.h"
#include "game/net/models/Collectibles.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/RoomInformation.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/ui/text/Tooltip.h"

namespace Velmora {
namespace {

constexpr float TIP_SECONDS = 2, TIP_SIZE = 38;
constexpr Vector3 BEFORE_THE_ART{0, 0, -10}, BEFORE_THE_PANELS{0, 0, -30};

}  // namespace

void DestinationCardBuilder::Build() {
  // Without a card it subscribes to nothing and starts nothing, so it stays Uninitialized. For a
  // room this is only a warning.
  if (!card) {
    const std::string& type = AssociatedDecorator().type;
    const std::string text = (type == "StripCard" ? "Strip" : type) +
                             " MC Decorator Failed to build because Associated Menu card was not set!";
    return type == "RoomCard" ? KQLog::LogWarning(text) : KQLog::LogError(text);
  }
  card->OnClick.Subscribe(*this, &DestinationCardBuilder::HandleTap);
  // Evaluate also looks at the card's own status, so it has to run again whenever that moves on.
  card->CardStatusInitialized.Subscribe(*this, &DestinationCardBuilder::Evaluate);
  card->CardStatusReady.Subscribe(*this, &DestinationCardBuilder::Evaluate);
  StartLoading(coBuild());
}

FrameTask DestinationCardBuilder::coBuild() {
  // The panels come first because Evaluate writes on them. If a template is missing its panel
  // stays empty, and the card works without it.
  co_await coPlacePanels();
  SetState(DecoratorState::Initialized);
  Evaluate();
  // All that is missing is on its way: the player has asked for it, or for what needs the same.
  const auto comesByItself = [assets = AssetBundleManager::GetInstance()](const std::string& bundle) {
    return assets->IsBundleCached(bundle) || assets->IsBundleDownloading(bundle);
  };
  // With five of six bundles cached and the sixth on its way, the card joins that download and
  // shows its progress. If one is neither, it waits for a tap. Locked and ready cards have left
  // Initialized by now.
  if (State() == DecoratorState::Initialized && std::ranges::all_of(Bundles(), comesByItself))
    co_await coDownload();
}

FrameTask DestinationCardBuilder::coPlaceBottomPanel(std::string templateName, std::string name) {
  const Ref<SceneObject> panel = co_await coPlaceCardPart(templateName, card->bottomAnchorObject, name);
  if (panel) bottomPanel = panel->Get<MCPanelController>();
}

// Works everything out anew, so it can be called after any change without saying what has changed.
void DestinationCardBuilder::Evaluate() {
  const bool isUnlocked = IsUnlocked();
  if (!isUnlocked) {
    SetState(DecoratorState::Locked);
  } else if (AssetBundleManager::GetInstance()->AreBundlesCached(Bundles())) {
    SetState(DecoratorState::Ready);
  } else {
    SetState(DecoratorState::Initialized);
  }
  // The bundles may be there before the card itself is READY, and HandleTap opens the place only
  // when both are.
  const bool isReady = State() == DecoratorState::Ready && card->CurrentCardStatus() == MenuCardStatus::READY;
  card->ShowAsLocked(!isUnlocked);
  // Stands before the check of the bottom panel, so that the rest is kept up to date even without
  // one.
  ShowRest(isUnlocked, isReady);

  if (!bottomPanel) return;
  // The order decides: the lock outranks all, and a ready card no longer mentions an earlier
  // failure. A running download must be asked about before a failed one, since the flag of the
  // last failure stays set during the next try.
  if (!isUnlocked) return ShowLocked();
  if (isReady) return ShowReady();
  if (isDownloading) return bottomPanel->ConfigureDownloading(UsesIcons());
  if (hasDownloadFailed) return bottomPanel->ConfigureDownloadFailed();
  bottomPanel->ConfigureDownloadRequired(Localized(AvailableText()));
}

void DestinationCardBuilder::ShowReady() { bottomPanel->ConfigureReady(Localized("CARD_READY"), true); }

void DestinationCardBuilder::HandleTap() {
  // Nothing happens before the panels are placed, and a second tap doesn't start a second
  // download.
  if (State() == DecoratorState::Uninitialized || isDownloading) return;
  // The player may have unlocked it, or fetched its bundles by another card, since it was last looked at.
  Evaluate();
  if (State() == DecoratorState::Locked) return ShowTip();
  // The cast drops the task's handle, so that the call can stand in the return of a void method.
  if (State() != DecoratorState::Ready) return void(StartLoading(coDownload()));
  if (card->CurrentCardStatus() == MenuCardStatus::READY) Open();
}

FrameTask DestinationCardBuilder::coDownload() {
  // Set before Evaluate, which shows the downloading panel because of it.
  isDownloading = true;
  Evaluate();
  constexpr BundleFetch AT_ONCE{.loadAfterDownload = false, .bypassLoadQueue = true};
  const Ref<AssetBundleManager> assets = AssetBundleManager::GetInstance();
  // These are started but not waited for: a missing voice or background neither delays the way in
  // nor counts as a failure.
  assets->StartBundleDownloadsIfRequired(Accessories(), AT_ONCE);
  const bool hasCome = co_await assets->WaitForBundles(
      Bundles(), AT_ONCE, AssetBundleManager::DEFAULT_BUNDLE_LOAD_TIMEOUT, [this](int percent) {
        // At 0 percent the standby text stays. The first real progress replaces it.
        if (bottomPanel && percent > 0) bottomPanel->ConfigureProgressMeter(percent);
      });
  isDownloading = false;
  // After a failure the state is still Initialized, so the next tap comes back here and tries
  // again.
  hasDownloadFailed = !hasCome;
  Evaluate();
}

void DestinationCardBuilder::ShowTip() {
  if (LockedTip().empty()) return;
  // The bubble is made at the first tap on a locked card and used again for later ones.
  if (!tooltip) {
    const Ref<SceneObject> bubble = Copy(The<TemplateLibrary>().Template("Prefabs/Widgets/Tooltip"),
                                         {.parent = card->topAnchorObject, .position = BEFORE_THE_PANELS});
    bubble->SetLayerBelow(Object()->layer);
    tooltip = bubble->Get<Tooltip>();
    tooltip->text->width = 0;  // its lines are broken by hand
    tooltip->text->size = TIP_SIZE;
  }
  // It is wider than the card, and must lie on the neighbours.
  const Ref<SortingGroup> group = Object()->Get<SortingGroup>();
  // Raised only while the tip is up: the callback given to Show puts it back to 0.
  group->sortingOrder = 1;
  tooltip->Show(LockedTip(), 0, TIP_SECONDS, [group] { group->sortingOrder = 0; }, true);
}

bool DestinationCardBuilder::LeadsNowhere() const {
  // Only the first bundle is asked about. So Bundles must not be empty, and must begin with the
  // one that tells whether the place exists.
  return !AssetBundleManager::GetInstance()->DoesBundleExist(Bundles().front());
}

std::string DestinationCardBuilder::GameId() const { return card->GetDataString("GameId"); }
// A card that names no level gets 0.
int DestinationCardBuilder::UnlockLevel() const { return card->GetDataInt("UnlockLevel").value_or(0); }

bool GameCardDecoratorController::IsUnlocked() const {
  // The level itself is enough: with 12 asked for, level 11 is locked and level 12 open. A card
  // without a level is open from the start.
  return PlayerProgressManager::GetInstance()->currentLevel >= UnlockLevel();
}

std::vector<std::string> GameCardDecoratorController::Bundles() const {
  return BlackJackConfig::GetBundlesToPlay(GameId());
}

void GameCardDecoratorController::ShowLocked() {
  bottomPanel->ConfigureLocked(Localized("CARD_LOCKED"), UnlockLevel());
}

void GameCardDecoratorController::Open() {
  // Set before the switch, since the transition to the rooms names no game, while OpenMachine is
  // given its id.
  BlackjackGameManager::GetInstance()->gameID = GameId();
  switch (BlackJackConfig::GetGameTypeForGameName(GameId())) {
    case BlackJackConfig::GameType::Slots:
      GameLaunch::PlaySpinSound();
      return GameLaunch::OpenMachine(GameId());
    case BlackJackConfig::GameType::Table:
      return EventManager::OnTransitionToMenu(std::string(BlackJackConfig::VIEW_ROOMS), false);
    case BlackJackConfig::GameType::VideoPoker:
      return;  // its card has a click action for that
  }
}

bool RoomCardDecoratorController::LeadsNowhere() const {
  // Positions count from 1, and a card without one gives 0. The card's own data is checked first,
  // before any bundle names are made from it.
  return GameId().empty() || RoomPosition() < 1 || DestinationCardBuilder::LeadsNowhere();
}

FrameTask RoomCardDecoratorController::coPlacePanels() {
  co_await coPlaceBottomPanel("RoomCardBottomPanel", "RoomCardBottomPanel");
  const Ref<SceneObject> top =
      co_await coPlaceCardPart("RoomCardTopPanel", card->topAnchorObject, "RoomCardTopPanel");
  // Without the top panel ShowRest has nothing to do, and the card goes on with the bottom one.
  if (!top) co_return;
  top->SetLocalPosition(BEFORE_THE_ART);
  topPanel = top->Get<RoomMCTopPanelController>();
}

bool RoomCardDecoratorController::IsUnlocked() const {
  const bool isOpen = HasPreviousRoomOpenedIt();
  KQLog::LogWithFilter(KQLog::LogFilter::PLAYER, fmt::format("GameName[{}]: ID={} ISLOCKED={}", GameId(),
                                                             RoomPosition(), isOpen ? "False" : "True"));
  return isOpen;
}

bool RoomCardDecoratorController::HasPreviousRoomOpenedIt() const {
  const int position = RoomPosition();
  // The first room has none before it, so it is open even when the game's stats are missing.
  if (position == 1) return true;
  const auto game = CollectibleManager::GetInstance()->GetGameStats(GameId());
  // Missing stats, or a missing entry for the room before, are logged and leave the room locked.
  if (!game) {
    KQLog::LogError(fmt::format("Unable to find CollectibleStatRoot for game[{}]!", GameId()));
    return false;
  }
  // The lock is noted at the room before: for room 3 the node with id 2 is looked up, and it says
  // whether the next one is open.
  const auto previous = std::ranges::find(game->nodes, position - 1, &CollectibleStatNode::id);
  if (previous != game->nodes.end()) return previous->isNextRoomUnlocked;
  KQLog::LogError(fmt::format("Unable to find CollectibleStatNode for previous roomId[{}]!", position - 1));
  return false;
}

std::vector<std::string> RoomCardDecoratorController::Bundles() const {
  using Config = BlackJackConfig;
  const std::string game = GameId(), room = RoomId();
  // The room's own bundle has to stay first, because LeadsNowhere looks at that one alone. The
  // card is ready only when all six are cached.
  return {Config::GetBundleForRoom(room),      std::string(Config::BUNDLE_GAME_BLACKJACK_GENERIC),
          std::string(Config::BUNDLE_CHIPS),   std::string(Config::BUNDLE_ROOM_COMMON),
          Config::GetBundleForCardFront(room), Config::GetBundleForCardBack(game, room)};
}

// What a room can be entered without: coDownload starts these and doesn't wait for them.
std::vector<std::string> RoomCardDecoratorController::Accessories() const {
  using Config = BlackJackConfig;
  std::vector<std::string> bundles{std::string(Config::BUNDLE_STRIP_COMMON),
                                   Config::GetBundleForCollectibleBackground(RoomId()),
                                   Config::GetBundleForCollectibleItem(GameId(), RoomId())};
  const std::string voice = The<KeyValueStore>().GetText(DEALER_VOICE_KEY);
  // "None" adds no voice, "Female" adds that one, and any other stored value counts as "Male".
  if (voice != "None") bundles.push_back(Config::GetBundleForDealerVoice(voice == "Female" ? voice : "Male"));
  return bundles;
}

void RoomCardDecoratorController::Open() {
  // What the table of rooms has may be from another day.
  The<RoomInformation>().SetRoomId(GameId(), RoomId(), RoomPosition());
  GameLaunch::OpenRoom(GameId(), RoomId());
}

void RoomCardDecoratorController::ShowLocked() {
  // The room's panel has its own ConfigureLocked with other arguments, not an override, so it must
  // be called through its own type. The template of the bottom panel therefore has to carry that
  // class.
  bottomPanel.As<RoomMCBottomPanelController>()->ConfigureLocked(GameId(), RoomPosition());
}

void RoomCardDecoratorController::ShowReady() {
  bottomPanel.As<RoomMCBottomPanelController>()->ConfigureReady(GameId());
}

void RoomCardDecoratorController::ShowRest(bool isUnlocked, bool isReady) {
  // Runs at each Evaluate, so the collection and the jackpot follow the lock as soon as it
  // changes.
  if (topPanel) topPanel->ConfigureTopPanelController(isUnlocked, GameId(), RoomId(), RoomPosition());
}

std::string RoomCardDecoratorController::LockedTip() const { return Localized("CARD_ROOM_LOCKED_TIP"); }
std::string RoomCardDecoratorController::RoomId() const { return card->GetDataString("RoomId"); }
// 0 stands for a missing position, which LeadsNowhere turns down.
int RoomCardDecoratorController::RoomPosition() const { return card->GetDataInt("RoomPosition").value_or(0); }

bool StripMCDecoratorController::IsUnlocked() const {
  return BlackjackGameManager::GetInstance()->IsStripUnlocked();
}

std::vector<std::string> StripMCDecoratorController::Bundles() const {
  return BlackJackConfig::GetBundlesForStrip();
}

void StripMCDecoratorController::Open() {
  // From the card of a new level he goes there before it has begun.
  BlackjackTutorialManager::GetInstance()->SetTutorialStepState(TutorialStep::Strip,
                                                                TutorialStepState::COMPLETE);
  EventManager::OnTransitionToStrip();
  UniversalAnalyticsManager::LogEvent(TrackingCommon::StripCardClick);
}

// The empty header hides its line, so a locked strip shows only its level, if it has one.
void StripMCDecoratorController::ShowLocked() { bottomPanel->ConfigureLocked("", UnlockLevel()); }
// Without icons the panel's state is None, and with the empty header nothing of it is left to see.
void StripMCDecoratorController::ShowReady() { bottomPanel->ConfigureReady("", UsesIcons()); }

void StripMCDecoratorController::ShowRest(bool isUnlocked, bool isReady) {
  // The card's own text is there while it is locked or ready, and makes way while a download is
  // needed, running or failed. Builders with the trait that aren't texts are passed over.
  for (const Ref<IDecoratorBuilder>& builder : card->GetDecoratorsWithTrait("STRIP_CARD_TEXT")) {
    if (const auto text = builder.As<TextMCDecoratorController>()) text->ShowText(!isUnlocked || isReady);
  }
}

std::string StripMCDecoratorController::LockedTip() const { return Localized("CARD_STRIP_LOCKED_TIP"); }

}  // namespace Velmora
