#pragma once
#include "game/views/ViewController.h"

namespace Velmora {

/// The one view of the game, in which its controller shows one page after the other.
class MainView : public ViewController {
 public:
  static void Describe(ClassTable& table);

  std::vector<std::string> GetBundleDependencies() const override;
  /// Leads to the first page.
  void OnViewDidAppear() override;
};

}  // namespace Velmora
