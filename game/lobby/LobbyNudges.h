#pragma once
#include <optional>

#include "game/tutorial/BlackjackTutorialManager.h"

namespace Velmora {

class CardSliderView;

/// Shows a player who lingers in the lobby where to tap: to his first game, and to his first hourly bonus.
class LobbyNudges : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;

 private:
  struct Nudge {
    /// Without a target while that is not on the screen.
    TutorialManager::ShroudData shroud;
    /// Complete as soon as the shroud comes; without one it comes at every visit.
    std::optional<TutorialStep> step = {};
  };
  static std::optional<Nudge> NudgeFor(Ref<CardSliderView> page);
  FrameTask coNudge(Ref<CardSliderView> page);

  TaskHandle nudging;
};

}  // namespace Velmora
