#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"

namespace Velmora {

class RichText;
class Sprite;

/// What a stand-in shows where a phone would show another maker's screen:
///
///     StandInSheet::Show("Location", "May the game know where you are?", {{"Allow", allow}, {"Deny",
///     deny}});
///
/// Like that screen it is no dialog: it lies above all, and works while the game is paused or takes no input.
/// Tests press its buttons by `Tap("StandInSheet/Allow")`.
class StandInSheet : public Component {
 public:
  static void Describe(ClassTable& table);

  /// A button. It closes the sheet, and then acts.
  struct Choice {
    std::string label;
    Callback<> act;
  };
  /// Texts are shown as they stand, without markup. A newer sheet lies upon an older one.
  static Ref<StandInSheet> Show(std::string_view service, std::string_view text, std::vector<Choice> choices);
  void SetText(std::string_view text);
  /// Without a choice.
  void Close() { Destroy(Object()); }

  void Update() override;

 private:
  void AddButtons();
  Ref<SceneObject> ButtonAt(Vector2 point) const;

  Ref<Sprite> paper, inset;
  Ref<SceneObject> head;
  Ref<RichText> title, message;
  Ref<SceneObject> buttonTemplate, buttonRows;
  std::vector<Choice> choices;
  Ref<SceneObject> held;
};

}  // namespace Velmora
