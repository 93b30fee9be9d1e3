#pragma once
#include "game/views/SubViewController.h"

namespace Velmora {

/// The page of a machine's bonus game. There is no way out but to play it to its end.
class BonusSubView : public SubViewController {
 public:
  static void Describe(ClassTable& table) { SubViewController::Describe(table); }

  /// The machine's.
  virtual std::string GameName() const = 0;
  /// A dialog that shows a win to be proud of; the game waits meanwhile.
  static void ShowFacebookShareDialog(std::int64_t winTotal, std::optional<std::string> title = {});

  std::vector<std::string> GetBundleDependencies() const override;
  std::vector<std::string> GetAccessories() const override;
  bool IsMainViewHUDItemVisible(HUDElementType type) const override;
  void OnViewWillAppear() override;
  FrameTask PlayOpeningAnimation() override;
  bool OnAndroidBackButtonPressed() override { return true; }
  void Update() override;
  void DestroyView() override;

 protected:
  /// While set, a tap anywhere calls `Exit`, once.
  bool isReadyToExit = false;
  virtual void Exit() {}
  void ReturnToMachine();
};

}  // namespace Velmora
