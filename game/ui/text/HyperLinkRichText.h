#pragma once
#include <functional>
#include <string>

#include "game/ui/GuiWidgetBase.h"

namespace Velmora {

class RichText;

/// A text that opens a page of the web, or a place of the game, when it is tapped.
class HyperLinkRichText : public GuiWidgetBase {
 public:
  static void Describe(ClassTable& table);

  /// None: that of its own object, or of its child "text".
  Ref<RichText> linkText;

  /// Also before the text is known.
  void SetLinkText(const std::string& label);
  void SetLink(const std::string& address);
  void SetLinkCallback(std::function<void()> callback);
  void SetHyperLink(const std::string& label, const std::string& address);
  void SetHyperLink(const std::string& label, std::function<void()> callback);
  void OpenLink();

  void Start() override;

 protected:
  bool HandlePress() override;

 private:
  std::string storedLinkText;
  std::string urlLink;
  std::function<void()> hyperLinkCallback;
};

}  // namespace Velmora
