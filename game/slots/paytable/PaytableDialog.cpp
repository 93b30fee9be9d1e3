/*
 * Fills the paytable dialog with a machine's prizes, symbols and payline pages. Two paths meet
 * here: SetSpriteCollection brings the game's name and symbol template, while Start sets off the
 * loading of the payline cards. Both end in ShowSymbols, so the symbols appear whichever path
 * finishes first.
 */
#include "game/slots/paytable/PaytableDialog.h"

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/paytable/PaytableJackpotCard.h"
#include "game/slots/paytable/PaytablePaylines.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {

void PaytableSymbol::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PaytableSymbol::face>();
}

// Before this the slider has no place for them.
void PaytableDialog::Start() {
  SliderDialog::Start();
  DialogManager::GetInstance()->StartTask(coAddPaylinePages());
}

void PaytableDialog::SetSpriteCollection(std::string_view gameName, Ref<SlotsSubView> page) {
  // Prizes go first, because the cards also name the face of each symbol place, which ShowSymbols
  // then reads. Hidden cards are included.
  for (const auto& card : Object()->AllBelow<PaytableJackpotCard>(Inactive::Include)) card->SetGame(gameName);
  if (page) symbolTemplate = page->symbolTemplate;
  ShowSymbols();
}

void PaytableDialog::ShowSymbols() {
  if (!symbolTemplate) return;
  for (const Ref<PaytableSymbol>& place : Object()->AllBelow<PaytableSymbol>(Inactive::Include)) {
    // A place that has a child is already filled; skipping it lets this run again without stacking
    // copies.
    if (place->Object()->ChildCount() > 0) continue;
    CopyOnto(symbolTemplate->Find(place->face), place->Object());
  }
}

FrameTask PaytableDialog::coAddPaylinePages() {
  const std::string bundle(BlackJackConfig::BUNDLE_GAME_BLACKJACK_SLOTS_GENERIC);
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const Ref<SceneObject> card = co_await bundles->GetTemplate(bundle, "prefabs/Paytable/PaylineCard");
  const Ref<SceneObject> grid = co_await bundles->GetTemplate(bundle, "prefabs/Paytable/PaylineDisplay");
  const auto metaData = The<CurrentMachine>().metaData;
  if (!card || !grid || !metaData) co_return;

  const GameModels::PaylineDisplayConfig& config = metaData->machine->paylineDisplayConfig;
  // One card for each group of lines: 25 lines at 10 a page start at 0, 10 and 20. The number per
  // page must be above zero for the loop to end.
  for (int first = 0; first < config.totalPaylines; first += config.paylinesPerPage) {
    // The count of cards includes those already there, so with three pages the next stands at
    // three offsets.
    const Vector3 place(CARD_OFFSET * float(cards.size()), 0, 0);
    cards.push_back(Copy(card, {.parent = slider->GetUITransform(), .position = place}));
    cards.back()->FirstBelow<PaytablePaylines>(Inactive::Include)->Build(*metaData->machine, first, grid);
    cards.back()->SetLayerBelow(bodyTransform->layer);
  }
  // The new cards may hold symbol places too, and the slider has to learn of its added pages.
  ShowSymbols();
  UpdateSlider();
}

}  // namespace Velmora
