/*
 * Reads a Facebook user and his permissions out of Graph answers, and answers questions about
 * them. Read() takes the user alone; the permissions come from a separate answer, through the
 * Describe() methods, and are put into the user afterwards.
 */
#include "game/social/facebook/FacebookUserInfo.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"

namespace Velmora {

void ProfilePictureComponent::Describe(ModelTable& table) {
  MODEL_FIELDS(table, height, width, url);
  // The key differs from the member's name, so it is spelled out here.
  table.Field("is_silhouette", isSilhouette);
}

void FBPermissionModel::Describe(ModelTable& table) { MODEL_FIELDS(table, permission, status); }
void PermissionsComponent::Describe(ModelTable& table) { MODEL_FIELDS(table, data); }

bool PermissionsComponent::HasGrantedPermission(std::string_view key) const {
  const auto found = std::ranges::find(data, key, &FBPermissionModel::permission);
  // The first entry with that name decides, and a status other than "granted" counts as a refusal.
  return found != data.end() && found->status == "granted";
}

bool PermissionsComponent::HasGrantedAllPermissions(const std::vector<std::string>& keys) const {
  // all_of is true for an empty list, hence the check before it.
  return !keys.empty() && std::ranges::all_of(keys, [&](auto& key) { return HasGrantedPermission(key); });
}

FacebookUserInfo FacebookUserInfo::Read(const Json& graph) {
  return {.userId = As<std::int64_t>(graph["id"]),
          .name = As<std::string>(graph["name"]),
          .email = As<std::string>(graph["email"]),
          .appInstalled = As<bool>(graph["installed"]),
          .profilePicture = As<ProfilePictureComponent>(graph["picture"]["data"])};
}

std::weak_ordering FacebookUserInfo::operator<=>(const FacebookUserInfo& other) const {
  // Names that differ only in case, such as "anna" and "Anna", are equivalent here even if the ids
  // differ.
  return CompareNames(name, other.name, LetterCase::Ignored) <=> 0;
}

std::string FacebookUserInfo::Text() const {
  return fmt::format("\"UID\":{}\n\"Name\":{}\n\"Installed\":{}\n\"Email\":{}", userId, name,
                     FlagText(appInstalled), email);
}

}  // namespace Velmora
