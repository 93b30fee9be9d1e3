/*
 * Lays out a grid of pick cards and carries a tap from a card's button to the view. The view
 * copies its template once for each place and gives each copy a callback, which leads to the
 * virtual OnCardSelected. A card keeps two flags: `interactive`, which the view switches for all
 * cards together, and `revealed`, which the card sets itself as it is picked. Each pick also
 * restarts the wait for a hint.
 */
#include "game/slots/bonus/PickBonusSubView.h"

#include "engine/scene/ClassTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/fx/celebrations/flights/ResourceFlyOffManager.h"
#include "game/localization/Language.h"
#include "game/slots/bonus/wheel/WheelGameEffectsController.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {
namespace {

constexpr float SPACING = 10, IDLE_SECONDS = 6;

}  // namespace

void PickBonusCard::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PickBonusCard::cardWidth, &PickBonusCard::cardHeight>();
}

void PickBonusCard::Initialize(Callback<Ref<PickBonusCard>> onCardSelected, int index) {
  CardIndex = index;
  interactive = true;
  const Ref<BaseButton> button = Object()->Get<BaseButton>();
  button->ButtonDownEvent.Subscribe(*this, [this] {
    if (interactive && !revealed) CardDown();
  });
  button->ButtonPressedEvent.Subscribe(*this, [this, onCardSelected] {
    // The card counts as revealed before the callback runs, so a second press does nothing, even
    // if it comes while the first is being handled.
    if (!interactive || std::exchange(revealed, true)) return;
    onCardSelected(this);
    RevealCard(true);
  });
}

void PickBonusCard::Deactivate() {
  // A card that was picked already is left alone; the others turn without a click and can't be
  // picked afterwards.
  if (!std::exchange(revealed, true)) RevealCard(false);
}

void PickBonusCard::PositionOnParent(Ref<SceneObject> object, Ref<SceneObject> target) {
  object->SetParent(target);
  object->SetLocalPosition({});
}

void PickBonusSubView::Describe(ClassTable& table) {
  BonusSubView::Describe(table);
  table.Fields<&PickBonusSubView::GameBackgroundTemplate, &PickBonusSubView::CardBackTemplate>();
}

FrameTask PickBonusSubView::PrepareView() {
  constexpr auto MIDDLE = NinePointAnchor::Location::MiddleCenter;
  InstantiateAndAnchorTemplate(GameBackgroundTemplate, MIDDLE);
  playField = NewObject("PickBonusMPF", viewAnchors->At(MIDDLE));
  LayoutCards();
  co_await BonusSubView::PrepareView();
}

void PickBonusSubView::LayoutCards() {
  const float width = CardBackTemplate->cardWidth, height = CardBackTemplate->cardHeight;
  // Half the grid's span to the left: a width of 307 and no offset give -4 * 317 / 2 = -634, so
  // the columns stand at -634, -317, 0, 317 and 634.
  const float left = leftXOffset - (COLUMNS - 1) * (width + SPACING) / 2;
  const float top = (ROWS * height + (ROWS - 1) * SPACING) / 2 - width / 2 - headerYOffset;
  for (int index = 0; index < CARDS; ++index) {
    const float column = float(index % COLUMNS), row = float(index / COLUMNS);
    const Vector3 place(left + column * (width + SPACING), top - row * (height + SPACING), -1 - row);
    cards.push_back(Copy(CardBackTemplate, {.parent = playField, .position = place}));
    cards.back()->Object()->name = "Card" + std::to_string(index);
    cards.back()->Initialize({*this, [this](Ref<PickBonusCard> card) { OnCardSelected(card); }}, index);
  }
}

void PickBonusSubView::SetCardsInteractive(bool interactive) {
  for (const Ref<PickBonusCard>& card : cards) card->SetInteractive(interactive);
}

void PickBonusSubView::OnCardSelected(Ref<PickBonusCard>) {
  WheelGameEffectsController::Get()->ClearWheelEffects();
  // Replacing the task drops the earlier wait, so the six seconds count from the latest pick.
  ReplaceTask(hinting, coShowHint());
  UniversalAnalyticsManager::LogEvent(TrackingCommon::PickBonusPick, {{"st2", GameName()}, {"st3", "Pick"}});
}

FrameTask PickBonusSubView::coShowHint() {
  co_await GameSeconds(IDLE_SECONDS);
  if (!isGameOver())
    WheelGameEffectsController::Get()->DisplayHintText(Localized("BONUS_KEEP_PICKING"), false);
}

void PickBonusSubView::dooberManyChips(Ref<SceneObject> start, int count) {
  StartTask(ResourceFlyOffManager::GetInstance()->ResourceFlyoffMultiples(
      start, ResourceFlyOffManager::ResourceFlyOffType::Chip, count));
}

FrameTask PickBonusSubView::WaitAndLoadNextView() {
  co_await GameSeconds(2);
  ReturnToMachine();
}

}  // namespace Velmora
