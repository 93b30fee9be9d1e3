#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/framework/Manager.h"
#include "game/remoteconfig/Decorator.h"
#include "game/remoteconfig/QualifyingRules.h"

namespace Velmora {

/// Dresses one blackjack room anew for a while, for those who qualify.
struct RoomTakeOverModel {
  explicit RoomTakeOverModel(const Json& json);

  std::string TakeOverId, RoomId;
  /// Stands for the room's name in the names of its bundles.
  std::string Bundle;
  Color FeltColor, TableFontColor;
  std::optional<Color> SideBetFontColor;
  /// What is put on the table.
  Decorators MPFDecorators;
  QualifyingRules rules;
  bool OnlyGoActiveFromScheduleAfterNewSession;

  /// What counts down on its table ends it.
  bool RoomTakeOverIsActive() const;
};

/// A room as it was when the player came.
struct RoomVisit {
  std::string room;
  std::optional<RoomTakeOverModel> takeOver;
};

/// The take-overs of the remote configuration. Rooms are asked for by their names in small letters; the first
/// take-over of the room whose rules hold just now answers.
class RoomTakeOverController : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<RoomTakeOverController> GetInstance() { return Manager::GetInstance<RoomTakeOverController>(); }
  void Awake() override;

  /// In place of all that it had.
  void processConfigData(const Json& area);

  /// As long as the answer is kept, the room stays as it is now: what begins or ends meanwhile would leave a
  /// visitor without what is loaded for him.
  [[nodiscard]] std::shared_ptr<const RoomVisit> Visit(const std::string& room);

  bool IsThereARoomTakeOverForRoom(std::string_view room) const { return Find(room); }
  std::string GetBundleNameOfRoomTakeOverIfExists(const std::string& room) const;
  Color GetFeltColorForRoomTakeOverIfExists(std::string_view room, Color usual) const;
  Color GetTableFontColorForRoomTakeOverIfExists(std::string_view room, Color usual) const;
  Color GetSideBetFeltColorForRoomTakeOverIfExists(std::string_view room, Color usual) const;
  Decorators GetRoomTakeOverButtonInformation(std::string_view room) const;

  /// Those that hold, or may come to in this session; and the others.
  const std::vector<RoomTakeOverModel>& GetRoomTakeOverModels() const { return active; }
  const std::vector<RoomTakeOverModel>& GetInactiveRoomTakeOverModels() const { return inactive; }

 private:
  void Add(RoomTakeOverModel model);
  const RoomTakeOverModel* Find(std::string_view room) const;

  std::vector<RoomTakeOverModel> active, inactive;
  std::weak_ptr<const RoomVisit> visit;
};

}  // namespace Velmora
