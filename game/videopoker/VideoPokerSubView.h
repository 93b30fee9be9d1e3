#pragma once
#include "engine/tasks/Event.h"
#include "game/views/SubViewController.h"

namespace Velmora {

class VPCardFactory;
class VPGamePlayController;
class VPSpeedController;
class VPWidgetLayout;

namespace VideoPoker {
enum class PlaySpeed { Slow, Normal, Fast };
constexpr int CARDS_IN_HAND = 5, MAX_COINS = 5;
}  // namespace VideoPoker

/// What the big button does next.
enum class VideoPokerPlayState { Deal, Hold };

/// The page of video poker. Its widgets and controllers talk through its events; the widgets hear them first.
/// A round is told in `VPGamePlayController`.
///
/// A hand count is that of the hands beside the main one; a bet is a number of coins, each worth a chip
/// amount.
class VideoPokerSubView : public SubViewController {
 public:
  static void Describe(ClassTable& table) { SubViewController::Describe(table); }

  Event<int /*bet*/, int /*chip*/> DealButtonPressed, WagerRecovered;
  Event<> HoldButtonPressed, SpeedButtonPressed, MultiHandButtonPressed, PaysButtonPressed;
  Event<VideoPokerPlayState> PlayStateChanged;
  Event<VideoPoker::PlaySpeed> SpeedChanged;
  Event<int> BetAmountChanged, MultiHandCountChanged;
  Event<std::vector<int>> ChipRangeChanged;

  VideoPokerPlayState currentPlayState = VideoPokerPlayState::Deal;
  void ChangePlayState(VideoPokerPlayState state);

  /// The play field.
  Ref<SceneObject> mpf;
  Ref<VPWidgetLayout> widgetLayout;
  Ref<VPSpeedController> speedController;
  Ref<VPCardFactory> cardFactory;
  Ref<VPGamePlayController> gameplayController;

  /// One of "Prefabs/" in the game's bundle. Throws when it is missing, which leads back to the page before.
  static Task<Ref<SceneObject>> coLoadTemplate(std::string path);
  /// A copy of that, at the parent's place.
  static Task<Ref<SceneObject>> coPlace(std::string path, Ref<SceneObject> parent);
  /// One of "Audio/" in the game's bundle.
  static void PlaySound(std::string_view name);

  std::string GetSubviewName() const override { return "VideoPoker"; }
  bool IsMainViewHUDItemVisible(HUDElementType type) const override;
  std::vector<std::string> GetBundleDependencies() const override;
  FrameTask PrepareView() override;
  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override;

 private:
  FrameTask coLoadMPF();
  FrameTask coInitializeControllers();
};

}  // namespace Velmora
