#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class SplineCurveCatmullRom;

/// A row of cards along a track, through which a window travels, by itself or under a finger. The cards in
/// the window follow its curve and turn.
class CollectableCardSlider : public Component {
 public:
  NAMED_MEMBER_ENUM(CardAnimationType, ShuffleFlip, CoverFlow, Popup);
  /// How flipped cards rest outside the window.
  NAMED_MEMBER_ENUM(ForceDirection, None, Upright, Facedown);
  static void Describe(ClassTable& table);

  /// The window, and the way along which the cards are laid.
  Ref<SplineCurveCatmullRom> SliderSpline, TrackSpline;
  Ref<SceneObject> CardsStart, CardsEnd;
  /// Each has a child "Front".
  std::vector<Ref<SceneObject>> CardTemplates;
  CardAnimationType CardAnimType = CardAnimationType::CoverFlow;
  ForceDirection ForceDir = ForceDirection::None;
  /// In degrees.
  float StandupAngle = 60, CoverFlowAngle = 40;

  bool paused = false, SelfAnimating = false;
  /// Of the window that runs by itself; at speed 1 it crosses the row in 200 frames.
  float NormalizedDistance = 0, PlaySpeed = 1;

  /// From 0 at the row's start to 1 at its end.
  void SimulateTo(float point);
  /// The number of a card that lies between two such points.
  std::optional<int> BinaryCardSearchWithRange(float low, float high) const;
  /// If the first card has an Old, all cards get a New in its place.
  template <class Old, class New>
  void SwapComponents() {
    if (slideCards.empty() || !slideCards.front().object->Get<Old>()) return;
    for (const Card& card : slideCards) {
      Destroy(card.object->Get<Old>());
      card.object->Add<New>();
    }
  }

  void Awake() override;
  void Update() override;

 private:
  struct Card {
    Ref<SceneObject> object;
    float normalizedPoint;
    /// The same place; cards behind the window are stacked the other way round than those before it.
    Vector3 faceDownPosition, uprightPosition;
  };
  float Distance() const { return (CardsEnd->WorldPosition() - CardsStart->WorldPosition()).Length(); }
  void Rest(const Card& card, bool isBehindWindow) const;
  /// `passed` goes from 0 to 1 while the window passes it.
  void Turn(const Card& card, float passed) const;

  std::vector<Card> slideCards;
  bool reverse = false;
};

}  // namespace Velmora
