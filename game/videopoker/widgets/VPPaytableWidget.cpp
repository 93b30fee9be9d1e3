/*
 * Builds the paytable from a row template and keeps it in step with the bet and the hands.
 * Decorate places the table, copies in a heading and a row for each win, and stores the rows by
 * win type; both widgets await it first, because the rest of their set-up reads paytableView, body
 * or those rows. After that, events drive everything: a bet picks the pays to show, a dealt hand
 * makes its row blink, and a held hand leaves its row lit. The wide widget also slides away while
 * further hands are in play, with handCount and isVisible as its state.
 */
#include "game/videopoker/widgets/VPPaytableWidget.h"

#include <ranges>

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/text/RichText.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/videopoker/VPPaytableEvaluator.h"

namespace Velmora {
namespace {

using VideoPoker::MAX_COINS;
using HandModel = std::shared_ptr<const VideoPoker::Hand>;

constexpr Vector3 PAYTABLE_VISIBLE_POS{0, 0, -50}, PAYTABLE_HIDDEN_POS{0, 450, -50};
constexpr float FIRST_ROW_DEPTH = 35, ROW_HEIGHT = 42;
constexpr float SLIDE_SECONDS = 0.2f, BLINK_SECONDS = 0.8f;
constexpr Color LIT = Color::Hex(0x00ff00), HEADING = Color::Hex(0xffd45e);
constexpr float LIT_SCALE = 0.9f, PLAIN_SCALE = 0.7f;

// Colour and scale are set outright, not multiplied, so a row can be switched to the same state
// twice without drifting. A null row is accepted, which lets callers pass a win that has no row.
void SetRowHighlight(Ref<SceneObject> row, bool on) {
  if (!row) return;
  for (const Ref<RichText>& text : row->AllBelow<RichText>()) {
    text->color = on ? LIT : Color::White();
    text->Object()->SetLocalScale(on ? LIT_SCALE : PLAIN_SCALE);
  }
}

}  // namespace

FrameTask VPPaytableRows::Decorate(std::string tablePath, std::string rowPath, Paytable paytable) {
  paytableView = co_await subView->coPlace(tablePath, Object());
  body = paytableView->Find("Body");
  const Ref<SceneObject> rowTemplate = co_await subView->coLoadTemplate(rowPath);
  // The heading stays out of WinRowMap, which is why Height() adds one row for it.
  PlaceHeading(Copy(rowTemplate, {.parent = body, .position = Vector3(0, -FIRST_ROW_DEPTH, -5)}));

  // Walked backwards, so the last entry of winPays becomes the top row.
  for (const WinPayInfo& win : paytable.winPays | std::views::reverse) {
    // Height() grows with the map, so each row must be stored before the next is placed: the first
    // lies at 35 + 42 * 1 = 77, the second at 35 + 42 * 2 = 119.
    const Ref<SceneObject> row = Copy(rowTemplate, {.parent = body, .position = Vector3(0, -Height(), -5)});
    row->name = NameOf(win.winType);
    row->Find("PayBackground")->SetActive(WinRowMap.size() % 2 == 0);
    const PokerHandDescription hand = PokerHandDescription::Of(win.winType);
    row->Find<RichText>("TitleText")->text = hand.label;
    if (const auto meaning = row->Find<RichText>("Meaning")) meaning->text = hand.meaning;
    for (std::size_t i = 0; i < win.pays.size(); ++i) {
      // The texts are numbered from 1 and the pays from 0. A template with fewer columns just
      // leaves the other pays out.
      if (const auto pay = row->Find<RichText>("PayText" + std::to_string(i + 1)))
        pay->text = Util::formatNumber(win.pays[i]);
    }
    WinRowMap[win.winType] = row;
  }
}

/// The pays are coins, as many of them as the bet has: what a coin is worth, the chip tells.
void VPPaytableRows::PlaceHeading(Ref<SceneObject> row) {
  // VPPaytableWidgetSingle finds its heading text by this name.
  row->name = "Heading";
  row->Find("PayBackground")->SetActive(false);
  row->Find<RichText>("TitleText")->text = Localized("POKER_PAYS_COINS");
  for (int coins = 1; coins <= MAX_COINS; ++coins) {
    if (const auto column = row->Find<RichText>("PayText" + std::to_string(coins)))
      column->text = coins == 1 ? Localized("POKER_COIN") : Localized("POKER_MANY_COINS", coins);
  }
  for (const Ref<RichText>& text : row->AllBelow<RichText>()) text->color = HEADING;
}

float VPPaytableRows::Height() const { return FIRST_ROW_DEPTH + ROW_HEIGHT * (1 + WinRowMap.size()); }

Ref<SceneObject> VPPaytableRows::RowOf(HandWinType winType) const {
  const auto found = WinRowMap.find(winType);
  return found == WinRowMap.end() ? nullptr : found->second;
}

FrameTask VPPaytableWidget::Initialize(Paytable paytable) {
  co_await Decorate("Widgets/PokerPaytableFull", "Widgets/PaytableRowFull", paytable);
  paytableView->SetLocalPosition(PAYTABLE_VISIBLE_POS);
  body->Find<Sprite>("Frame")->size.y = Height() + 43;
  body->Find<Sprite>("PaytableBg")->size.y = Height() - 36;
  for (int bet = 1; bet <= MAX_COINS; ++bet) PayColumn(bet)->Get<Sprite>()->size.y = Height() * 0.917f;

  subView->BetAmountChanged.Subscribe(*this, &VPPaytableWidget::HighlightPayColumn);
  // A count of 0 stands for the main hand alone, and only then does the table stay in view by
  // default.
  subView->MultiHandCountChanged.Subscribe(*this, [this](int count) {
    handCount = count;
    TogglePaytable(handCount == 0);
  });
  // With several hands the button flips the table. With one hand the condition is always true, so
  // the table can't be sent away.
  subView->PaysButtonPressed.Subscribe(*this, [this] { TogglePaytable(!isVisible || handCount == 0); });
  BlackjackEventManager::PokerHandDealt.Subscribe(*this, [this](const HandModel& hand) {
    // A new deal undoes what the button did: with several hands, a table left open slides out
    // again.
    TogglePaytable(handCount == 0);
    BlinkPayRow(hand->winType);
  });
  BlackjackEventManager::PokerHandHeld.Subscribe(
      *this, [this](const HandModel& hand) { HighlightPayRow(hand->winType); });
}

void VPPaytableWidget::HighlightPayColumn(int bet) {
  for (int column = 1; column <= MAX_COINS; ++column) PayColumn(column)->SetActive(column == bet);
}

void VPPaytableWidget::TogglePaytable(bool show) {
  // The exchange stores the new state and yields the old one, so a repeated request doesn't start
  // the slide again.
  if (std::exchange(isVisible, show) == show) return;
  MoveTo(paytableView, show ? PAYTABLE_VISIBLE_POS : PAYTABLE_HIDDEN_POS, SLIDE_SECONDS);
}

void VPPaytableWidget::HighlightPayRow(HandWinType winType) {
  // The routine looks up the current row at every step, so left running it would go on blinking
  // the newly chosen one.
  payRowBlinkRoutine.Stop();
  SetRowHighlight(currentHighlightedPayRow, false);
  currentHighlightedPayRow = RowOf(winType);
  SetRowHighlight(currentHighlightedPayRow, true);
}

void VPPaytableWidget::BlinkPayRow(HandWinType winType) {
  HighlightPayRow(winType);
  if (currentHighlightedPayRow) payRowBlinkRoutine = StartTask(BlinkingPayRowRoutine());
}

FrameTask VPPaytableWidget::BlinkingPayRowRoutine() {
  // Starts dark, because BlinkPayRow has just lit the row, and changes every 0.8 seconds. The loop
  // has no end of its own; HighlightPayRow stops it.
  for (bool isLit = false;; isLit = !isLit) {
    SetRowHighlight(currentHighlightedPayRow, isLit);
    co_await GameSeconds(BLINK_SECONDS);
  }
}

FrameTask VPPaytableWidgetSingle::Initialize(Paytable paytable) {
  co_await Decorate("Widgets/PokerPaytableSingle", "Widgets/PaytableRowSingle", paytable);
  body->Find<Sprite>("Frame")->size.y = Height() - 10;
  body->Find<RichText>("Heading/PayText1")->text = "";

  // The paytable is captured by value, since the handler outlives this call. Bets count from 1, so
  // a bet of 3 reads pays[2]. RowOf needs no check here: Decorate made a row for every win of this
  // same paytable.
  subView->BetAmountChanged.Subscribe(*this, [this, paytable](int bet) {
    for (const WinPayInfo& win : paytable.winPays)
      RowOf(win.winType)->Find<RichText>("PayText1")->text = Util::formatNumber(win.pays.at(bet - 1));
  });
  BlackjackEventManager::PokerHandHeld.Subscribe(*this, [this](const HandModel& hand) {
    const Ref<SceneObject> row = RowOf(hand->winType);
    if (!row) return;
    for (const Ref<RichText>& text : row->AllBelow<RichText>()) text->color = LIT;
  });
}

}  // namespace Velmora
