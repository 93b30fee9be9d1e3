#pragma once
#include <memory>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/tasks/Callback.h"

namespace Velmora {

class MeshLineRenderer;
class Sprite;
struct Material;

/// A challenge's place on the map, with its stars or a lock. It stands beside a sprite and a button.
class ChallengeDotController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<Sprite> stars, lockIcon;
  /// It comes up dimmed and can't be pressed, unless it has been told its state by then.
  bool shouldMask = false;

  bool IsLocked() const { return isLocked; }
  /// Also shows it.
  void SetLocked();
  void SetStarCount(int starCount);

  void Start() override;

 private:
  void ShowLocked(bool locked);

  bool isLocked = true;
};

/// The line that joins the dots of a zone.
class ChallengeConnector : public Component {
 public:
  Ref<MeshLineRenderer> renderedLine;

  /// Through points of its own space.
  void BuildConnector(std::vector<Vector3> points, std::shared_ptr<Material> material);
};

/// The pin with the player's picture and level, on the dot of his challenge.
class MePinController : public Component {
 public:
  Callback<> ButtonPressedCallback;

  Tween PopupMePin() const { return ScaleTo(Object(), 1, 0.5f, Ease::BackOut); }
  Tween PopdownMePin() const { return ScaleTo(Object(), 0, 0.5f, Ease::BackIn); }

  void Awake() override;
  void Start() override;
};

}  // namespace Velmora
