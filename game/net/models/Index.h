#pragma once
#include <string>
#include <string_view>

#include "engine/value/json/Json.h"

namespace Velmora {

class ModelTable;

/// Where the areas of the server are, below its root address. Each connection begins with it.
struct Index {
  /// From an area's name to its path; below "Games" from a game's name to the game's.
  Json paths;

  /// Empty for areas that the server doesn't have.
  std::string GetPath(std::string_view area) const;
  std::string GetGamesPath(std::string_view game) const;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
