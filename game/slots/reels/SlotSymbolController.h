#pragma once
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/tasks/Event.h"

namespace Velmora {

class Renderer;
class Sprite;

/// One place on a reel. It has a child for each face, named like it, and shows one of them.
class SlotSymbolController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// The faces' names, by the numbers that the server has for them. One without a child shows nothing.
  void Initialize(std::span<const std::string> indexedSymbols);

  /// A face of the server's. With a reel it has just been spun, and may carry the jackpot's mark.
  void SetSymbol(int symbolIndex, int row, std::optional<int> reelIndex);
  /// Any of these. While the reel runs freely, a mark flies by now and then.
  void SetFakeSymbol(std::span<const std::string> availableReelSymbols, bool reelFinished);
  /// From 0 to 1; it holds for the faces that follow, too.
  void SetBlur(float value);

  /// From the top; none for a face that isn't the server's.
  std::optional<int> Row() const { return row; }
  /// Empty while it shows none.
  std::string_view Name() const { return shown ? std::string_view(faces[*shown].name) : ""; }
  Ref<SceneObject> GetActiveSymbol() const { return shown ? faces[*shown].object : nullptr; }
  Ref<Sprite> GetSpriteByIndex(int index) const;

  /// The jackpot's mark, put below it by whoever shows the jackpot; it is switched on and off here.
  Ref<SceneObject> progressiveSymbol;
  Event<int /*reelIndex*/> ProgressiveSymbolLanded;

  /// Something that lies over the face until the next one comes. It starts hidden.
  void UpdateInsertSymbol(Ref<SceneObject> newInsertSymbol);
  void showInsertSymbol();
  void hideInsertSymbol();

 private:
  struct Face {
    std::string name;
    Ref<SceneObject> object;
    std::vector<Ref<Renderer>> renderers;
  };
  void Show(std::size_t index);

  std::vector<Face> faces;
  std::optional<std::size_t> shown;
  std::optional<int> row;
  float blur = 0;
  Ref<SceneObject> insertSymbol;
};

}  // namespace Velmora
