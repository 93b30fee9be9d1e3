#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/Ref.h"
#include "engine/tasks/Callback.h"

namespace Velmora {

class Dialog;
struct StartUpInfo;
struct TermsOfService;

/// What start-up asks of the features above it. Whoever has one puts its function here; start-up runs without
/// any of them.
struct StartUpPorts {
  /// Rolls the loading screen's bar on, from 0 to 100.
  std::function<void(std::string_view status, float progress)> onLoadingProgress = [](auto&&...) {};
  /// Who plays and what he has, from every start-up answer before anybody else hears of it.
  std::function<void(const StartUpInfo&)> setPlayerState = [](auto&&...) {};
  /// Puts the links on the dialog "GDPRDialog". It calls `accepted` when the server has taken the player's
  /// yes, and closes then; a dialog that ends otherwise drops it.
  std::function<void(Ref<Dialog> dialog, const TermsOfService& terms, Callback<> accepted)> setupTermsDialog =
      [](auto&&...) {};

  std::function<void(const StartUpInfo&)> initCrashReports = [](auto&&...) {};
  std::function<void()> logInToCrashReports = [] {};
  /// Runs the popups and ads for a place of the game that the player has reached.
  std::function<void(const std::string& location)> triggerLocation = [](auto&&...) {};
};

/// By which address the internet knows this device; empty until the start has found it out.
struct PublicAddress {
  std::string text;
};

}  // namespace Velmora
