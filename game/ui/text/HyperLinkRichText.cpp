/*
 * Shows a label and, when a press is let go inside it, opens an address or runs a callback.
 * Setting either of the two clears the other, so the latest setter decides what a tap does. A
 * label that comes before the text can be found is kept and applied in Start.
 */
#include "game/ui/text/HyperLinkRichText.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/platform/NativeBridge.h"

namespace Velmora {

void HyperLinkRichText::Describe(ClassTable& table) {
  GuiWidgetBase::Describe(table);
  table.Fields<&HyperLinkRichText::linkText, &HyperLinkRichText::urlLink>();
}

/// Also before it has ever been switched on.
void HyperLinkRichText::SetLinkText(const std::string& label) {
  if (!linkText) linkText = Object()->Get<RichText>();
  if (!linkText) linkText = Object()->Find<RichText>("text");
  if (!linkText) {
    storedLinkText = label;
    return;
  }
  RichTextHelper::SetTextWithUnderlay(linkText, label);
  // It is measured anew when it is next touched.
  if (const auto box = Object()->Get<BoxCollider>()) box->size = {};
}

void HyperLinkRichText::Start() {
  GuiWidgetBase::Start();
  // The stored label is taken out first, so SetLinkText can store it again if there is still no
  // text.
  if (!storedLinkText.empty()) SetLinkText(std::exchange(storedLinkText, {}));
}

void HyperLinkRichText::SetLink(const std::string& address) {
  urlLink = address;
  hyperLinkCallback = {};
}

void HyperLinkRichText::SetLinkCallback(std::function<void()> callback) {
  urlLink.clear();
  hyperLinkCallback = std::move(callback);
}

void HyperLinkRichText::SetHyperLink(const std::string& label, const std::string& address) {
  SetLinkText(label);
  SetLink(address);
}

void HyperLinkRichText::SetHyperLink(const std::string& label, std::function<void()> callback) {
  SetLinkText(label);
  SetLinkCallback(std::move(callback));
}

// False while the finger is held, true once it is let go, even if it slid outside and nothing
// opened.
bool HyperLinkRichText::HandlePress() {
  const Finger finger = TrackedFinger();
  if (finger.isHeld) return false;
  if (finger.isInside) OpenLink();
  return true;
}

void HyperLinkRichText::OpenLink() {
  // An address wins over a callback.
  if (!urlLink.empty()) {
    NativeBridge::OpenUrl(urlLink);
  } else if (const auto callback = hyperLinkCallback) {  // it may put another in its place
    callback();
  } else {
    KQLog::LogWarning("HyperLinkText: No url or callback link set upon link being pressed!");
  }
}

}  // namespace Velmora
