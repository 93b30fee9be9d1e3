#pragma once
#include "game/dialogs/SliderDialog.h"

namespace Velmora {

class SlotsSubView;

/// What a machine pays: the pages of its template, and after them those of its lines.
class PaytableDialog : public SliderDialog {
 public:
  static void Describe(ClassTable& table) { SliderDialog::Describe(table); }

  /// Fills in the machine's prizes, and its symbols.
  void SetSpriteCollection(std::string_view gameName, Ref<SlotsSubView> page);
  void Start() override;

 private:
  FrameTask coAddPaylinePages();
  /// In the places that are still empty.
  void ShowSymbols();

  Ref<SceneObject> symbolTemplate;
};

/// Where one of the machine's symbols is shown.
class PaytableSymbol : public Component {
 public:
  static void Describe(ClassTable& table);
  /// "Wild", "Major1" ...
  std::string face;
};

}  // namespace Velmora
