#include "game/table/controllers/TableProp.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/bonus/BJBonusController.h"

namespace Velmora {
namespace {

constexpr Vector3 TO_THE_DEALER{0, 1000, 0}, TO_THE_PLAYER{0, -175, 0};
/// A tall screen still shows what has gone to the dealer.
constexpr Vector3 OUT_OF_SIGHT{0, 20'000, 0};
/// It leaves slowly at first, while the last cards are still on their way to the discards.
constexpr float LEAVING_SECONDS = 0.5f, COMING_SECONDS = 0.25f;

}  // namespace

void TableProp::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&TableProp::isForBets>();
}

void TableProp::Start() {
  Component::Start();
  table = Object()->Above<BlackjackSubView>();
  place = Object()->LocalPosition();
}

bool TableProp::IsNeeded() const {
  if (isForBets) return table->isBetMode;
  return !table->isBetMode && !table->bonusController->IsBonusGameInProgress();
}

void TableProp::Update() {
  Component::Update();
  if (!table || !table->bonusController || isInPlace == IsNeeded()) return;
  isInPlace = !isInPlace;
  const Vector3 away = place + (isForBets ? TO_THE_PLAYER : TO_THE_DEALER);
  const Vector3 kept = isForBets ? away : place + OUT_OF_SIGHT;
  const Tween slide =
      isInPlace
          ? InSequence({MoveTo(Object(), away, 0), MoveTo(Object(), place, COMING_SECONDS, Ease::CubicOut)})
          : InSequence({MoveTo(Object(), away, LEAVING_SECONDS, Ease::CubicIn), MoveTo(Object(), kept, 0)});
  if (!table->inputEnabled) slide.Complete();
}

}  // namespace Velmora
