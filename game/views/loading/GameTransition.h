#pragma once
#include "game/views/loading/CloudTransition.h"

namespace Velmora {

/// Before a game, with its logo, and after it, with nothing but the clouds.
class GameTransition : public CloudTransition {
 public:
  static void Describe(ClassTable& table);

  /// The first of each side lies in front.
  Ref<SceneObject> leftCloudLayer1, leftCloudLayer2, rightCloudLayer1, rightCloudLayer2;

  /// Before the words, which it passes as it rises.
  static constexpr float LOGO_DEPTH = -25;

  void Awake() override;

 protected:
  struct LogoPlace {
    Vector3 position;
    float scale;
  };
  virtual LogoPlace GetLogoPlace() const { return {{0, 150, LOGO_DEPTH}, 0.8f}; }
  /// Puts its pictures below the object.
  virtual FrameTask coCreateGameLogo(Ref<SceneObject> logo);
  /// It has faded.
  virtual void DestroyGameLogo() {}

  FrameTask PrepareToLoad() override;
  Tween DrawBack() override;

 private:
  void RaiseComplete() const override;
  FrameTask coShowLogo();

  Ref<SceneObject> gameLogo;
  TaskHandle logoComing;
};

/// Takes the logo from the bundles of the game's and the room's menu cards, and gives a tip.
class BlackjackGameTransition : public GameTransition {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> HelpTipsText;

  void Awake() override;

 private:
  LogoPlace GetLogoPlace() const override { return {{0, 280, LOGO_DEPTH}, 2}; }
  FrameTask coCreateGameLogo(Ref<SceneObject> logo) override;
  void DestroyGameLogo() override;
  FrameTask PrepareToLoad() override;
  Tween DrawBack() override;

  Tween tipComing;
  /// Those that the logo came from.
  std::vector<std::string> logoBundles;
};

}  // namespace Velmora
