#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

struct Challenge;

/// Greets the player on the strip; a journey brings a title of its own.
class StripWelcomeDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  void Awake() override;

 private:
  FrameTask coCreate();
};

/// The strip's end. Its template shows two texts, of which the opener picks one.
class NoMoreChallengesDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  /// The last challenge has its first star.
  void SetDialogTextForUnlock() { bodyTransform->FindBelow("allCompleted")->SetActive(false); }
  /// All have all stars.
  void SetDialogTextForCompletion() { bodyTransform->FindBelow("allUnlocked")->SetActive(false); }
};

/// This game doesn't count for the challenge; a button for each of those that do.
class WrongGameDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  static void Open(std::string currentGameName, std::shared_ptr<const Challenge> challenge);
  /// The places of three logos.
  std::vector<Ref<SceneObject>> logos;
  void BuildDialogWithChallengeMeta(const std::string& currentGameName, const Challenge& challengeMeta);

 private:
  void PositionLogos(std::size_t numVisible);
  void OfferGame(const std::string& game, Ref<SceneObject> place, float scale);
};

/// Tells that a new zone of the strip has opened.
class ZoneUnlockedDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> zoneTitleMesh;
  Callback<> continueAction;
  void SetZoneTitle(const std::string& zoneTitle);
  void ContinuePressed();
};

}  // namespace Velmora
