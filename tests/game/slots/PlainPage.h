#pragma once
#include "game/views/MainView.h"
#include "game/views/ScreenUtils.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {

/// Starts the game, and opens a page that has no template in the place of what the lobby shows. `setUp` gives
/// it what a template would.
template <class Page>
Ref<Page> OpenPlainPage(GameTest& test, const std::function<void(Ref<Page>)>& setUp) {
  test.Start();
  const Ref<SceneObject> lobby = ScreenUtils::GetSubview();
  ViewManager::GetInstance()->GetMainView()->HideMainViewHUDItems();
  for (const Ref<SceneObject>& part : lobby->Children()) part->SetActive(false);
  const Ref<Page> page = NewObject("Game", lobby)->Add<Page>();
  setUp(page);
  page->StartTask(page->PrepareView());
  test.Until([&] { return page->IsInitialized(); });
  page->StartTask(page->PlayOpeningAnimation());
  return page;
}

}  // namespace Velmora
