/*
 * Shows one of several faces at a place on a reel. SetSymbol and SetFakeSymbol both go through
 * Show, which switches the old face off and the new one on; the first then records a row and the
 * second clears it. That row is how the reel tells the server's faces from those that fly by. The
 * blur is kept here and passed to each new face, because every face has renderers of its own.
 */
#include "game/slots/reels/SlotSymbolController.h"

#include <algorithm>

#include "engine/draw/sprites/Sprite.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/progressive/BlackjackProgressiveController.h"

namespace Velmora {
namespace {

/// One of so many faces that fly by has a mark.
constexpr int FACES_FOR_A_MARK = 25;

}  // namespace

void SlotSymbolController::Initialize(std::span<const std::string> indexedSymbols) {
  const std::vector<Ref<SceneObject>> children = Object()->Children();
  for (const Ref<SceneObject>& child : children) child->SetActive(false);
  for (const std::string& name : indexedSymbols) {
    // A name without a child still gets its entry, so that the positions go on matching the
    // server's numbers.
    Face& face = faces.emplace_back(Face{name});
    const auto child =
        std::ranges::find(children, name, [](Ref<SceneObject> object) { return object->name; });
    if (child == children.end()) {
      KQLog::LogError("Symbol " + name + " Not Found!");
      continue;
    }
    face.object = *child;
    // The children were all switched off above, so inactive ones must be included.
    face.renderers = face.object->AllBelow<Renderer>(Inactive::Include);
  }
}

void SlotSymbolController::Show(std::size_t index) {
  // The old face must go off before the index changes, because GetActiveSymbol depends on it. An
  // index past the end leaves nothing shown.
  hideInsertSymbol();
  SetActive(progressiveSymbol, false);
  SetActive(GetActiveSymbol(), false);
  shown = index < faces.size() ? std::optional(index) : std::nullopt;
  SetActive(GetActiveSymbol(), true);
  SetBlur(blur);
}

void SlotSymbolController::SetSymbol(int symbolIndex, int newRow, std::optional<int> reelIndex) {
  // A negative number becomes a very large one here, so Show treats it as no face.
  Show(std::size_t(symbolIndex));
  row = newRow;
  // CreateReel passes no reel, so the faces a page opens with neither carry the mark nor raise the
  // event.
  if (!progressiveSymbol || !reelIndex) return;
  if (!BlackjackProgressiveController::GetInstance()->shouldShowSymbolAtIndex(*reelIndex, newRow)) return;
  progressiveSymbol->SetActive(true);
  ProgressiveSymbolLanded.Raise(*reelIndex);
}

void SlotSymbolController::SetFakeSymbol(std::span<const std::string> availableReelSymbols,
                                         bool reelFinished) {
  Random& random = The<Random>();
  const std::string& name = availableReelSymbols[random.Whole(int(availableReelSymbols.size()))];
  // The list must have at least one name. One that is no face here gives the index past the end,
  // so nothing is shown and the error is logged.
  Show(std::ranges::find(faces, name, &Face::name) - faces.begin());
  row.reset();
  if (!shown) KQLog::LogError("randSymbol " + name + " is missing!");
  // Show has already switched the mark off, so it stays off unless this draw hits and the jackpot
  // is open to the player.
  if (progressiveSymbol && !reelFinished && random.Whole(FACES_FOR_A_MARK) == 0)
    progressiveSymbol->SetActive(BlackjackProgressiveController::GetInstance()->progressiveIsQualified());
}

void SlotSymbolController::SetBlur(float value) {
  // Stored even when no face shows, so that the next one starts with it.
  blur = value;
  if (!shown) return;
  for (const Ref<Renderer>& renderer : faces[*shown].renderers) renderer->overrides.Set("_SpinFactor", blur);
}

Ref<Sprite> SlotSymbolController::GetSpriteByIndex(int index) const {
  const Ref<SceneObject> face = std::size_t(index) < faces.size() ? faces[index].object : nullptr;
  return face ? face->FirstBelow<Sprite>(Inactive::Include) : nullptr;
}

void SlotSymbolController::UpdateInsertSymbol(Ref<SceneObject> newInsertSymbol) {
  // Whatever lay over the face before is destroyed, so this owns the object it is given.
  Destroy(std::exchange(insertSymbol, newInsertSymbol));
  hideInsertSymbol();
}

void SlotSymbolController::showInsertSymbol() { SetActive(insertSymbol, true); }

void SlotSymbolController::hideInsertSymbol() { SetActive(insertSymbol, false); }

}  // namespace Velmora
