#pragma once
#include "game/dialogs/Dialog.h"
#include "game/popups/PopupExperience.h"

namespace Velmora {

class DecoratorLoader;
class IDecoratorBuilder;
class Sprite;

/// A dialog that is built from configuration alone. It opens when all its parts are loaded, and gives up when
/// one fails or stands still for too long.
class PopupDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> DialogTitle;
  Ref<SceneObject> defaultCloseButton, Body;
  Ref<Sprite> dialogFrame;

  /// The first call counts. The callback tells that there is no need to show it again: it has been seen, or
  /// can't be shown.
  void Initialize(std::shared_ptr<const PopupExperience> toShow, Callback<> shown);

 protected:
  FrameTask coAnimateIn() override;
  void OnAnimateInComplete() override;

 private:
  FrameTask coBuild();
  /// Answers whether all have come.
  Task<bool> coLoadDecorators();
  void LayOut();
  void TellAnalysts(const std::string& name, const char* what) const;

  std::shared_ptr<const PopupExperience> experience;
  Callback<> tellShown;
  std::vector<Ref<IDecoratorBuilder>> decoratorBuilders;
  bool Initialized = false, hasComeIn = false;
};

}  // namespace Velmora
