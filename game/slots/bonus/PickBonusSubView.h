#pragma once
#include "engine/tasks/Callback.h"
#include "engine/tasks/TaskHandle.h"
#include "game/slots/bonus/BonusSubView.h"

namespace Velmora {

/// One of the things to pick, beside a button.
class PickBonusCard : public Component {
 public:
  static void Describe(ClassTable& table);

  float cardWidth = 307, cardHeight = 363;
  /// Row by row, from the upper left.
  int CardIndex = 0;

  virtual void Initialize(Callback<Ref<PickBonusCard>> onCardSelected, int index);
  virtual void SetInteractive(bool takesTaps) { interactive = takesTaps; }
  /// Shows what it would have been.
  void Deactivate();
  bool hasBeenRevealed() const { return revealed; }
  /// For a game whose cards leave with a show of their own.
  virtual void KillCard() {}
  /// Hangs it on the target, and puts it where that is.
  static void PositionOnParent(Ref<SceneObject> object, Ref<SceneObject> target);

 protected:
  virtual void CardDown() {}
  virtual void RevealCard(bool fromClick) {}

  bool revealed = false, interactive = false;
};

/// A bonus game in which the player picks among fifteen cards.
class PickBonusSubView : public BonusSubView {
 public:
  static constexpr int COLUMNS = 5, ROWS = 3, CARDS = COLUMNS * ROWS;
  static void Describe(ClassTable& table);

  Ref<SceneObject> GameBackgroundTemplate;
  Ref<PickBonusCard> CardBackTemplate;
  std::vector<Ref<PickBonusCard>> cards;

  FrameTask PrepareView() override;

 protected:
  /// Below `playField`.
  void LayoutCards();
  void SetCardsInteractive(bool interactive);
  /// Overrides call it, too.
  virtual void OnCardSelected(Ref<PickBonusCard> card);
  /// Begins anew with every pick.
  virtual FrameTask coShowHint();
  virtual bool isGameOver() const { return false; }
  FrameTask WaitAndLoadNextView();
  /// So many chips fly from there to their meter.
  void dooberManyChips(Ref<SceneObject> start, int count);

  Ref<SceneObject> playField;
  /// Move all cards down, and to the right.
  float headerYOffset = 58, leftXOffset = 0;

 private:
  TaskHandle hinting;
};

}  // namespace Velmora
