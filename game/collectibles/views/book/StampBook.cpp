/*
 * Shows the rooms of one blackjack game at a time as stamps, with tabs to switch between games.
 * StampBookContent waits for the logos, then selects a game; each selection runs coSelectGame,
 * which slides the old section out, destroys it, and fills and slides in a new one. The section
 * creates a StampIcon for each room in the game's menu, and an unlocked icon raises an event with
 * its game and room when tapped. The `changing` task guards the sequence: while it runs, other
 * selections are dropped.
 */
#include "game/collectibles/views/book/StampBook.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/player/BlackjackGameManager.h"
#include "game/progressive/ProgressiveArt.h"
#include "game/remoteconfig/LiteConfigDataController.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

// The game's name is compared exactly with the menu cards' "GameId" and also forms the menu's
// name, as in "FreeBetRoomMenu", so its spelling matters. The first entry is the fallback when the
// current game has no tab.
constexpr struct {
  const char *game, *path;
} TABS[] = {{"SingleDeck", "Content/SingleDeckTab"},
            {"Progressive", "Content/ProgressiveTab"},
            {"FreeBet", "Content/FreeBetTab"},
            {"DrelmJack", "Content/DrelmjackTab"}};

constexpr float BUNDLE_LOAD_TIME = 30, BUILD_SECONDS = 0.3f;

constexpr int STAMPS_A_ROW = 5;
// The stamp with index 7 is in the second row, third column: x = -632 + 2 * 322 = 12, y = 170 -
// 460 = -290.
constexpr Vector2 FIRST_STAMP{-632, 170}, STAMP_OFFSET{322, -460};
/// So few stand larger, in the middle of the page.
constexpr int FEW_STAMPS = 3;
constexpr float FEW_STAMPS_SCALE = 1.62f, FEW_STAMPS_Y = -60;

constexpr float BACKGROUND_WIDTH = 262, LOGO_WIDTH = 262;
constexpr Color LOCKED_TINT{0.42f, 0.38f, 0.5f};

void ActivateTab(Ref<SceneObject> tab, bool activate) {
  for (const char* part : {"Background", "Logo"}) {
    tab->Find(part)->Find("Active")->SetActive(activate);
    tab->Find(part)->Find("Inactive")->SetActive(!activate);
  }
}

// Keeps the menu's order, which becomes the order of the stamps. Cards without a room are passed
// over.
std::vector<std::string> RoomsOf(const std::string& game, const MenuData& menu) {
  std::vector<std::string> rooms;
  for (const MenuData::Card& card : menu.Cards()) {
    if (card->data["GameId"].Text() == game && card->data["RoomId"].HasValue())
      rooms.emplace_back(card->data["RoomId"].Text());
  }
  return rooms;
}

}  // namespace

FrameTask StampBookContent::coInitialize(Ref<CollectionDialog> dialog) {
  // Comes before any stamp is made, as a stamp whose bundle isn't loaded by then stays without its
  // picture.
  co_await coFetchLogos(dialog);
  std::string first = TABS[0].game;
  for (const auto& tab : TABS) {
    if (EqualIgnoringCase(tab.game, BlackjackGameManager::GetInstance()->gameID)) first = tab.game;
    Object()->Find<BaseButton>(tab.path)->ButtonPressedEvent.Subscribe(*this, [this, tab] {
      // Asked before SelectGame, which would itself set the task running and so silence the sound.
      if (!changing.IsRunning()) PlayMainSound(SoundList::SFX_message_window_open);
      SelectGame(tab.game);
    });
  }
  SelectGame(first);
  co_await changing;
}

FrameTask StampBookContent::coFetchLogos(Ref<CollectionDialog> dialog) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  std::vector<std::string> logos;
  for (const auto room : AllOf<BlackJackConfig::RoomId>()) {
    const std::string bundle = BlackJackConfig::GetBundleForRoomCard(NameOf(room));
    // Not every room need have a logo bundle; only those that exist are waited for.
    if (bundles->DoesBundleExist(bundle)) logos.push_back(bundle);
  }
  if (!bundles->AreBundlesCached(logos)) co_await dialog->coShowLoadingAlert();
  // A failure or timeout is only logged, so missing logos don't keep the book shut and the alert
  // is still taken down.
  if (!co_await bundles->WaitForBundles(logos, {.bypassLoadQueue = true}, BUNDLE_LOAD_TIME))
    KQLog::LogWarning("The stamp book opens without some of the rooms' logos");
  co_await dialog->coHideLoadingAlert();
}

void StampBookContent::SelectGame(std::string game) {
  if (game == activeGame || changing.IsRunning()) return;
  // Set before the task starts, which reads it for the section's name and contents. It can't
  // change under the task, as selections are refused until that ends.
  activeGame = std::move(game);
  UniversalAnalyticsManager::LogEvent(TrackingBlackjack::CollectionMainMenu, {{"st2", activeGame}});
  for (const auto& tab : TABS) ActivateTab(Object()->Find(tab.path), tab.game == activeGame);
  changing = DialogManager::GetInstance()->StartTask(coSelectGame());
}

FrameTask StampBookContent::coSelectGame() {
  if (section) {
    co_await section->coTransitionOut();
    Destroy(section->Object());
  }
  section = NewObject("StampContainer" + activeGame, Object()->Find("Window"))->Add<StampBookSection>();
  co_await section->coInitialize(activeGame);
  // The stamps set themselves up in tasks that coInitialize doesn't wait for; this gives them 0.3
  // seconds before the rows move.
  co_await RealSeconds(BUILD_SECONDS);
  co_await section->coTransitionIn();
}

FrameTask StampBookSection::coInitialize(std::string game) {
  const Ref<SceneObject> stampTemplate = co_await coGetCollectionTemplate("Stamp");
  const auto menu = co_await LiteConfigDataController::Get()->GetMenuDataForMenu(game + "RoomMenu");
  // Leaves a section without rows, for which the transitions have nothing to move.
  if (!stampTemplate || !menu) co_return;
  const std::vector<std::string> rooms = RoomsOf(game, *menu);
  const int count = int(rooms.size());
  const bool areFew = count <= FEW_STAMPS;
  // Centres a short row around 0: three stamps stand at -322, 0 and 322, two at -161 and 161.
  // These are positions inside the row, so its scale widens the gaps too.
  const float firstX = areFew ? -(count - 1) * STAMP_OFFSET.x / 2 : FIRST_STAMP.x;
  Ref<SceneObject> row;
  for (int i = 0; i < count; ++i) {
    if (i % STAMPS_A_ROW == 0) {
      row = NewObject("StampRow" + std::to_string(i / STAMPS_A_ROW), Object());
      // The division is between integers and drops the remainder, so indices 5 to 9 all get one
      // step of -460.
      const float y = areFew ? FEW_STAMPS_Y : FIRST_STAMP.y + i / STAMPS_A_ROW * STAMP_OFFSET.y;
      // coTransitionIn takes off this same width, which brings the row to rest at x = 0.
      row->SetLocalPosition({CameraUtils::GetScaledResolution().x, y, -1});
      if (areFew) row->SetLocalScale({FEW_STAMPS_SCALE, FEW_STAMPS_SCALE, 1});
    }
    const Ref<SceneObject> stamp =
        Copy(stampTemplate,
             {.parent = row, .position = Vector3(firstX + i % STAMPS_A_ROW * STAMP_OFFSET.x, 0, 0)});
    stamp->name = "Stamp_" + rooms[i];
    // Not awaited, so one stamp's logo doesn't hold up the next.
    DialogManager::GetInstance()->StartTask(stamp->Add<StampIcon>()->coInitialize(game, rooms[i]));
  }
}

FrameTask StampBookSection::coTransitionIn() {
  for (const Ref<SceneObject>& row : Object()->Children()) {
    // Reckoned from where the row is now, which lets one method serve both ways: from one width to
    // 0, then from 0 to minus one width.
    BounceTo(row, row->LocalPosition() - Vector3(CameraUtils::GetScaledResolution().x, 0, 0));
    co_await RealSeconds(CARD_SLIDE_INTERVAL);
  }
}

FrameTask StampIcon::coInitialize(std::string gameName, std::string roomName) {
  const Ref<CollectibleManager> collections = CollectibleManager::GetInstance();
  const bool isUnlocked = collections->IsRoomUnlocked(gameName, roomName);
  // A locked room has no stats looked up; its sets count as 0, which also hides the star.
  const auto room = isUnlocked ? collections->GetRoomStats(gameName, roomName) : std::nullopt;
  const int sets = room ? room->collectionsCount.value_or(0) : 0;

  const Ref<SceneObject> content = Object()->Find("Content");
  content->Find("Lock")->SetActive(!isUnlocked);
  content->Find<RichText>("CounterText")->text = SetProgressOf(room);
  content->Find("CounterText")->SetActive(isUnlocked);
  content->Find<RichText>("StarPipText")->text = std::to_string(sets);
  content->Find("StarPipText")->SetActive(sets > 0);
  if (isUnlocked) {
    // Only an unlocked stamp gets a button. The names are captured by value because the tap comes
    // long after this coroutine's parameters are gone.
    Object()->Add<ScalingButton>()->ButtonPressedEvent.Subscribe(*this, [=] {
      PlayMainSound(SoundList::SFX_message_click_vanish_generic_V2_flourish);
      BlackjackEventManager::OnSwapToCollectionContent(gameName, roomName);
    });
  }
  co_await coShowLogo(roomName, isUnlocked);
}

FrameTask StampIcon::coShowLogo(std::string roomName, bool isUnlocked) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string bundle = BlackJackConfig::GetBundleForRoomCard(roomName);
  if (!bundles->IsBundleLoaded(bundle)) co_return;
  const auto logo = co_await bundles->GetAssetFromBundle<BlackjackGameRoomLogoData>(bundle, "roomcarddata");
  // A page that has come meanwhile has put the bundle away.
  if (!logo || !bundles->IsBundleLoaded(bundle)) co_return;
  std::shared_ptr<Texture> background = logo->backgroundTexture;
  // The room's own "scene" texture stands in when the logo data has no background. It may be
  // missing too, hence no error in the log.
  if (!background)
    background =
        co_await bundles->GetAssetFromBundle<Texture>(bundle, "scene", {.logMissingAssetError = false});

  for (const auto& [name, texture, width] : {std::tuple("Background", background, BACKGROUND_WIDTH),
                                             std::tuple("Foreground", logo->foregroundTexture, LOGO_WIDTH)}) {
    const Ref<SceneObject> place = Object()->Find("Content")->Find(name);
    const Ref<Sprite> picture = DynamicSpriteManager::CreateSpriteFromTexture(texture, {"Picture", place});
    if (!picture) continue;
    picture->Object()->layer = Object()->layer;
    // Fits the picture to its width whatever the texture's size: one 524 wide is scaled by 0.5 to
    // 262, and its height follows.
    picture->Object()->SetLocalScale(width / picture->Size().x);
    if (!isUnlocked) picture->color = LOCKED_TINT;
  }
}

}  // namespace Velmora
