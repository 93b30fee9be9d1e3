#pragma once
#include <memory>
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

struct ProgressiveGameData;
struct ProgressiveLevelData;

/// A part of a menu's card that shows the art of one jackpot, or of the fullest.
class JackpotCardArt : public Component {
 public:
  NAMED_MEMBER_ENUM(dynamicTypes, eNone, eHighestJackpotValue);
  static void Describe(ClassTable& table);

  /// The jackpot's key; may be empty.
  std::string gameId;
  dynamicTypes dynamicType = dynamicTypes::eNone;

  void OnJackpotValueUpdated();
  void Awake() override;

 protected:
  /// After a second, unless another is asked for meanwhile.
  void Load(std::string jackpotKey);
  virtual void Show(const ProgressiveGameData& art) = 0;
  virtual float SecondsAfterLevel() const { return 0; }

 private:
  FrameTask coLoad();
  TaskHandle loading;
};

/// Tints the sprite beside it, and fills those that it has of the children "PlaceholderJ",
/// "JackpotColorPieces" and "Logo". No template uses it yet.
class ThemeAssetDynamic : public JackpotCardArt {
 public:
  static void Describe(ClassTable& table) { JackpotCardArt::Describe(table); }
  void LoadProgressiveTheme(std::string jackpotKey);

 private:
  void Show(const ProgressiveGameData& art) override;
  float SecondsAfterLevel() const override { return 0.5f; }

  std::shared_ptr<ProgressiveLevelData> previousProgressiveLevel;
};

/// Puts the game's logo below its object. No template uses it yet.
class SetGameLogoDynamic : public JackpotCardArt {
 public:
  static void Describe(ClassTable& table) { JackpotCardArt::Describe(table); }
  void LoadLogo(std::string jackpotKey) { Load(std::move(jackpotKey)); }

 private:
  void Show(const ProgressiveGameData& art) override;
};

}  // namespace Velmora
