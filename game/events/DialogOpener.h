#pragma once
#include <functional>
#include <string>

#include "engine/tasks/FrameTask.h"
#include "engine/value/Decimal.h"
#include "game/events/PromptDialog.h"

namespace Velmora {

/// What queued presentation needs of the dialogs. Whoever has dialogs puts its functions here; until then
/// none opens.
struct DialogOpener {
  /// Calls `loaded` as soon as the dialog exists; drops it, or passes none, when it can't be had.
  std::function<void(const std::string& bundle, const std::string& path, Callback<Ref<Dialog>> loaded)>
      openFromBundle = [](const auto&...) {};
  std::function<Ref<Dialog>(const PromptDialog& prompt)> openPrompt = [](const auto&) { return nullptr; };
  /// Puts the chips on the gift dialog, which calls `flown` when they have reached the player's balance.
  std::function<void(Ref<Dialog> ladyLuckDialog, Decimal chips, Callback<> flown)> fillLadyLuck =
      [](const auto&...) {};
  /// Closes the dialog that is open, unless the player has to answer it.
  std::function<void()> dismissActive = [] {};
  /// Offers the device's back key to the alert that is up, then to the dialog. Answers whether one took it.
  std::function<bool()> handleBackKey = [] { return false; };
};

/// Until its last callbacks have run, so that whoever waits opens the next one after everybody has heard of
/// it. None has closed already.
FrameTask UntilClosed(Ref<Dialog> dialog);

}  // namespace Velmora
