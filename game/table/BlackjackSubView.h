#pragma once
#include "game/table/BJSubviewConfig.h"

namespace Velmora {

class BJCameraController;
class BJCardAnimationController;
class BJChipsController;
class BJHandController;
class BJThemeController;
class BJUIController;
class BlackjackPlayingCard;

/// The page of the single-deck table, and the base of the other tables' pages.
///
/// Everything on the table holds this page as `table`, and finds the rest through it. The page alone tells
/// the story of a swing: it asks its controllers for one step after the other and waits for each. They never
/// start the next one.
class BlackjackSubView : public BJSubviewConfig {
 public:
  static void Describe(ClassTable& table);

  // ---- What is on the table. The controllers are components beside the page.

  Ref<BJCameraController> cameraController;
  Ref<BJCardAnimationController> cardAnimationController;
  Ref<BJChipsController> chipsController;
  Ref<BJHandController> handController;
  Ref<BJThemeController> themeController;
  Ref<BJUIController> uiController;
  /// The copy of the main template, and parts of it.
  Ref<SceneObject> mpf, shoe, discardPile, handMarker;

  // ---- What the player presses

  /// After a swing: back to bet mode.
  void ClearBets();
  void InsureDone();

  // ---- For those on the table

  /// Takes the chips off the balance that the player sees; if he hasn't got them, he is offered more.
  bool HasSufficientCredits(Decimal amount);
  /// The last card of one of the active seat's hands, by the server's answer.
  std::optional<Blackjack::Card> GetJustHitCard(int handIndex) const;

  // ---- What the other tables do their own way

  virtual void PlayPlayerSweepSound() {}
  virtual void PlayDealerSweepSound() {}
  virtual void PlayDealerBustSound() {}
  virtual FrameTask coPlayerBJSound();
};

}  // namespace Velmora
