#include "game/views/MainView.h"

#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {

void MainView::Describe(ClassTable& table) { ViewController::Describe(table); }

std::vector<std::string> MainView::GetBundleDependencies() const {
  std::vector<std::string> bundles = ViewController::GetBundleDependencies();
  bundles.emplace_back(BlackJackConfig::BUNDLE_MAIN);
  bundles.push_back(BlackJackConfig::GetBundleForStore(BlackJackConfig::BUNDLE_STORE_VENDING_DEFAULT));
  return bundles;
}

void MainView::OnViewDidAppear() {
  ViewController::OnViewDidAppear();
  EventManager::OnTransitionToHome();
}

void MainView::Update() {
  ViewController::Update();
  if (The<Touches>().Take(Key::Back)) DialogManager::HandleBackKey();
}

}  // namespace Velmora
