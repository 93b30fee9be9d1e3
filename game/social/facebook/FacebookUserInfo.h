#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Velmora {

class Json;
class ModelTable;

/// A user's picture, as Facebook describes it.
struct ProfilePictureComponent {
  int height = 0, width = 0;
  bool isSilhouette = false;
  std::string url;
  void Describe(ModelTable& table);
};

/// One permission, and whether it is granted.
struct FBPermissionModel {
  std::string permission, status;
  void Describe(ModelTable& table);
};

/// What a user has allowed the game.
struct PermissionsComponent {
  std::vector<FBPermissionModel> data;
  void Describe(ModelTable& table);

  bool HasGrantedPermission(std::string_view key) const;
  /// False for none.
  bool HasGrantedAllPermissions(const std::vector<std::string>& keys) const;
};

/// The player or somebody else, as Facebook tells of him. The name is anybody's text: escape its markup.
struct FacebookUserInfo {
  std::int64_t userId = 0;
  std::string name, email;
  bool appInstalled = false;
  /// Without an address when he has none.
  ProfilePictureComponent profilePicture;
  PermissionsComponent permissions;

  /// Throws `JsonError`.
  static FacebookUserInfo Read(const Json& graph);
  static FacebookUserInfo Guest() { return {.name = "Guest", .appInstalled = true}; }

  /// By name, whatever its case.
  std::weak_ordering operator<=>(const FacebookUserInfo& other) const;
  /// Not for the log: it has his name and address.
  std::string Text() const;
};

}  // namespace Velmora
