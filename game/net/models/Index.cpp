/*
 * Looks up paths in the index by area or game name and copies them into strings of their own, so
 * that callers don't hold on to the JSON.
 */
#include "game/net/models/Index.h"

#include "engine/value/json/ModelTable.h"

namespace Velmora {

std::string Index::GetPath(std::string_view area) const {
  return std::string(paths.AnyCase(area).TextOnly());
}
std::string Index::GetGamesPath(std::string_view game) const {
  return std::string(paths.AnyCase("Games").AnyCase(game).TextOnly());
}

void Index::Describe(ModelTable& table) { MODEL_FIELDS(table, paths); }

}  // namespace Velmora
