#pragma once
#include <string>
#include <vector>

namespace Velmora {

/// In which bundles a room lies: by its own name, or by that of what has taken it over. All names are in
/// small letters.
struct RoomBundles {
  std::string name;

  std::string Table() const { return "_rooms/" + name; }
  std::string MenuCard() const { return "_menus/_rooms/" + name; }
  std::string CardFront() const { return "_cards/_" + name + "/front"; }
  std::string CardBack(const std::string& game) const { return "_cards/_" + name + "/_backs/" + game; }

  /// What the tables of these games load of it.
  std::vector<std::string> All(const std::vector<std::string>& games) const {
    std::vector<std::string> all{Table(), MenuCard(), CardFront()};
    for (const std::string& game : games) all.push_back(CardBack(game));
    return all;
  }
};

}  // namespace Velmora
