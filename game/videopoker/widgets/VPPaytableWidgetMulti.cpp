/*
 * Tallies the wins of a draw with several hands, one counter for each kind of win. All counters
 * are made at the start, and the size of activeWinPayCounters tells how many are taken. A held
 * hand either raises the counter its win type already has or claims the next free one. A deal or a
 * new hand count hides them all and empties the map, which frees them for the next draw.
 */
#include "game/videopoker/widgets/VPPaytableWidgetMulti.h"

#include "engine/text/RichText.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/text/Util.h"
#include "game/videopoker/VPPaytableEvaluator.h"

namespace Velmora {
namespace {

/// Of their right ends. Further kinds of win in one draw aren't counted.
constexpr Vector3 COUNTER_PLACES[] = {{-675, 704, -20}, {-675, 606, -20}, {-675, 508, -20}, {-675, 410, -20},
                                      {1000, 704, -20}, {1000, 606, -20}, {1000, 508, -20}};

}  // namespace

void WinPayCounter::SetPayType(const std::string& payTitle, Decimal payAmount, Color payColor) {
  Object()->Find<RichText>("TitleText")->text = payTitle;
  Object()->Find<RichText>("PayText")->text = Util::formatNumber(payAmount);
  Object()->Find<Renderer>("Frame")->color = payColor;
  // Counters are used again from draw to draw, so the old count has to go before the first hand is
  // added.
  payCount = 0;
  AddToCount();
}

void WinPayCounter::AddToCount() {
  Object()->Find<RichText>("PayCountText")->text = std::to_string(++payCount);
}

FrameTask VPPaytableWidgetMulti::Initialize() {
  const Ref<SceneObject> source = co_await subView->coLoadTemplate("Widgets/PokerPayRowMulti");
  for (const Vector3& place : COUNTER_PLACES)
    WinPayCounters.push_back(Copy(source, {.parent = Object(), .position = place})->Get<WinPayCounter>());

  subView->MultiHandCountChanged.Subscribe(*this, [this](int handCount) {
    singleHandMode = handCount == 0;
    HideCounters();
  });
  BlackjackEventManager::PokerHandDealt.Subscribe(*this, [this] { HideCounters(); });
  BlackjackEventManager::PokerHandHeld.Subscribe(*this, &VPPaytableWidgetMulti::OnHandHeld);
}

void VPPaytableWidgetMulti::HideCounters() {
  // Emptying the map is what frees the counters; hiding them alone would leave the next draw
  // adding to old counts.
  activeWinPayCounters.clear();
  for (const Ref<WinPayCounter>& counter : WinPayCounters) counter->Object()->SetActive(false);
}

void VPPaytableWidgetMulti::OnHandHeld(const std::shared_ptr<const VideoPoker::Hand>& hand) {
  if (singleHandMode || hand->winType == HandWinType::None) return;
  if (const auto active = activeWinPayCounters.find(hand->winType); active != activeWinPayCounters.end())
    return active->second->AddToCount();
  if (activeWinPayCounters.size() == WinPayCounters.size()) return;

  // Taken in the order in which the kinds turn up: the third kind finds two entries in the map and
  // gets index 2, at {-675, 508, -20}. The check above keeps the index inside the vector.
  const Ref<WinPayCounter> counter = WinPayCounters[activeWinPayCounters.size()];
  const PokerHandDescription description = PokerHandDescription::Of(hand->winType);
  counter->Object()->SetActive(true);
  // The amount is that of the first such hand; later ones only raise the count. A hand without an
  // amount shows 0.
  counter->SetPayType(description.label, hand->winAmount.value_or(0), description.color);
  activeWinPayCounters[hand->winType] = counter;
}

}  // namespace Velmora
