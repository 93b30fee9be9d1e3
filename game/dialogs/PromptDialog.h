#pragma once
#include <map>
#include <string>

#include "engine/scene/Ref.h"
#include "engine/tasks/Callback.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class Dialog;

/// By what a group of dialogs is closed at once; those for UserConfirm stay until the player has answered.
NAMED_ENUM(DialogTagEnum, None, FacebookLogin, UserConfirm);
/// Which of the two general forms a prompt has.
NAMED_ENUM(DialogType, Generic, Information);

/// A question or notice in one of the general forms. Texts that are left out leave out their part.
struct PromptDialog {
  /// The texts are keys of the localization.
  bool useKeys = false;
  std::string title, message, okText, cancelText;
  std::map<std::string, std::string> messageParameters;
  Callback<Ref<Dialog>> ok, cancel, loaded;
  bool hideCloseButton = false;
  bool okDismisses = true;
  /// Above pages, menus and other dialogs.
  bool useUILayer = false;
  DialogTagEnum tag = DialogTagEnum::None;
  DialogType type = DialogType::Generic;
};

}  // namespace Velmora
