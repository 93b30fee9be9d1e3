#pragma once
#include <string>
#include <vector>

#include "engine/value/Decimal.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// The game's side of the support desk, which knows the player by his support code and, while he is logged in
/// to Facebook, by his name. Without the desk's settings in `env.json` it stays closed.
class SupportDeskManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<SupportDeskManager> GetInstance() { return Manager::GetInstance<SupportDeskManager>(); }
  void Initialize() override;

  /// Opens the answers to frequent questions, or says that there are none. A ticket written from there tells
  /// how the player stands.
  void InitializeFAQ();

  /// By which the desk can sort its tickets.
  static std::vector<std::string> PopulateTagsData();
  static std::string DetermineMonetizeLevelTag(Decimal lifeTimeSpend);

 private:
  static bool ShowFAQs();
  static void SetUserInfo();
  static void HandleLogout();

  bool isSupportDeskInitialized = false;
};

/// Beside a scaling button: it opens the answers to frequent questions.
class URLButton : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Start() override;
};

}  // namespace Velmora
