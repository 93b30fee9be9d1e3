#pragma once
#include "engine/draw/Renderer.h"
#include "engine/text/TextLayout.h"

namespace Velmora {

/// A text of the scene (see `TextStyle` for how it is set). What is measured is right at once, also for a
/// text that was never drawn.
class RichText : public Renderer, public TextStyle {
 public:
  static void Describe(ClassTable& table);

  std::string text;

  /// The text as it is set now; valid until the text is changed.
  const TextLayout& Layout();
  /// Width and height, in units of the object.
  Vector2 Size();
  /// What another text would need in the same style.
  Vector2 SizeOf(std::string_view other) const;
  Bounds LocalBounds() override;
  /// Where in the world the visible inline sprites of that name stand, in the order of the text. Letter case
  /// doesn't count.
  std::vector<Vector3> SpritePositions(std::string_view name);

 protected:
  /// For subclasses whose texts are written in another way.
  virtual std::string AsMarkup(std::string_view written) const { return std::string(written); }
  void AddTo(DrawQueue& queue, DrawItem item) override;

 private:
  /// The inline sprites of one sheet.
  struct Icons {
    Texture* sheet;
    Mesh mesh;
  };
  std::optional<TextLayout> layout;
  std::string laidText;
  TextStyle laidStyle;
  std::shared_ptr<SpriteCollection> laidSprites;
  std::size_t laidFaces = 0;
  bool built = false;
  Mesh letters;
  std::vector<Icons> icons;
};

}  // namespace Velmora
