#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class Slider;

/// A column of headings, paragraphs and links in a slider, each added below the last. Texts are shown as they
/// stand; an empty one takes no room.
class ScrollableTextfield : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<Slider> slider;
  /// Has a text of each kind: "Heading", "Body", "Code" and "Link".
  Ref<SceneObject> styles;
  /// Between two blocks.
  float padding = 60;

  /// Nothing without a body.
  void AddBlock(const std::string& heading, const std::string& body);
  void AddHeading(const std::string& text) { Add("Heading", text, padding); }
  void AddText(const std::string& text) { Add("Body", text, LINE_GAP); }
  void AddCode(const std::string& text) { Add("Code", text, LINE_GAP); }
  void AddLink(const std::string& label, std::function<void()> action);
  void AddLink(const std::string& label, const std::string& url);

  /// Gives the slider its length. What fits stands in the middle; what doesn't begins to scroll by itself
  /// after so many seconds.
  void TakeSlider(std::optional<float> autoScrollWait = {});

 private:
  static constexpr float LINE_GAP = 24;
  Ref<SceneObject> Add(std::string_view style, const std::string& text, float gap);

  Ref<SceneObject> column;
  float height = 0;
};

}  // namespace Velmora
