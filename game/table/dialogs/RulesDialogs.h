#pragma once
#include <memory>

#include "game/dialogs/SliderDialog.h"

namespace Velmora {

class Texture;

/// The rules of a table, on one page or several.
class BlackjackRulesDialog : public SliderDialog {
 public:
  static void Describe(ClassTable& table);

  void LeftButtonPressed() override;
  void RightButtonPressed() override;
  /// Only this one closes: the one from which it was opened comes back.
  void OnClose(bool force) override;
  void CloseTarget() { OnClose(false); }

 protected:
  void OnAnimateInComplete() override;

 private:
  void LogPage() const;
};

/// General help; its button "Body/InnerContentArea/RulesButton" leads to the rules.
class BlackjackHelpDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  void Awake() override;
};

/// What wins the side bet of a room.
class SidebetRulesDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  /// The logo, if there is one, comes into "Body/RoomLogoContainer".
  void Initialize(std::shared_ptr<Texture> roomLogo);
};

/// A fan of the table's own cards around its object, for explanations.
class ExampleCards : public Component {
 public:
  static void Describe(ClassTable& table);

  /// From the left: 1 to 52, or -1 for one that lies face down.
  std::vector<int> cards;
  float spacing = 36;

  void Start() override;
};

}  // namespace Velmora
