/*
 * Stacks copies of styled texts into one growing column and fits a slider to it. Add places each
 * line below the running height, which TakeSlider later compares with the frame, so texts belong
 * in before it is called. Links get a touch area larger than their letters and act only while
 * inside the frame.
 */
#include "game/rewards/dialogs/ScrollableTextfield.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/platform/NativeBridge.h"
#include "game/ui/scrolling/Slider.h"
#include "game/ui/text/HyperLinkRichText.h"

namespace Velmora {
namespace {

constexpr Vector2 AUTO_SCROLL_RATE{0, 40};
/// Free above the first line and below the last.
constexpr float MARGIN = 36;
/// A finger needs more room than letters do.
constexpr Vector3 LINK_MARGIN{16, 48, 0};

}  // namespace

void ScrollableTextfield::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ScrollableTextfield::slider, &ScrollableTextfield::styles, &ScrollableTextfield::padding>();
}

Ref<SceneObject> ScrollableTextfield::Add(std::string_view style, const std::string& text, float gap) {
  if (text.empty()) return {};
  if (!column) column = NewObject("Column", Object());
  // No gap above the first line. With 60 used and a gap of 24, the next line starts at -84.
  if (height > 0) height += gap;
  const Ref<SceneObject> line =
      Copy(styles->Find(style), {.parent = column, .position = Vector3(0, -height, 0)});
  column->SetLayerBelow(Object()->layer);
  line->Get<RichText>()->text = text;
  height += line->Get<RichText>()->Size().y;
  return line;
}

void ScrollableTextfield::AddBlock(const std::string& heading, const std::string& body) {
  if (body.empty()) return;
  AddHeading(heading);
  AddText(body);
}

void ScrollableTextfield::AddLink(const std::string& label, std::function<void()> action) {
  const Ref<SceneObject> line = Add("Link", label, LINE_GAP + LINK_MARGIN.x / 2);
  if (!line) return;
  const Bounds letters = line->Get<RichText>()->LocalBounds();
  const Ref<BoxCollider> box = line->Get<BoxCollider>();
  box->center = (letters.Min() + letters.Max()) / 2;
  box->size = letters.Max() - letters.Min() + LINK_MARGIN * 2;
  line->Get<HyperLinkRichText>()->SetLinkCallback([this, line, action = std::move(action)] {
    // It may lie outside the frame.
    const float y = slider->Object()->ToLocal(line->WorldPosition()).y;
    // Half the height either way: in a frame 800 high, a link within 400 of the middle acts.
    if (std::abs(y) <= slider->SliderCollider()->size.y / 2) action();
  });
}

void ScrollableTextfield::AddLink(const std::string& label, const std::string& url) {
  AddLink(label, [url] { NativeBridge::OpenUrl(url); });
}

void ScrollableTextfield::TakeSlider(std::optional<float> autoScrollWait) {
  // With a frame 800 high the room is 728. A column of 400 starts at 200 and is centred; one of
  // 1000 starts at 364, can scroll by 272 and, given a wait, scrolls by itself.
  const float room = slider->SliderCollider()->size.y - 2 * MARGIN, excess = height - room;
  if (column) column->SetLocalY(std::min(height, room) / 2);
  slider->stopAutoScroll();
  slider->SetUIBounds(0, 0, 0, std::max(0.0f, excess));
  slider->SetUIPos({});
  slider->SetSlideable(excess > 0);
  if (excess > 0 && autoScrollWait) slider->autoScroll(AUTO_SCROLL_RATE, *autoScrollWait, true);
}

}  // namespace Velmora
