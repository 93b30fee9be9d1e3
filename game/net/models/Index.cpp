#include "game/net/models/Index.h"

#include "engine/value/ModelTable.h"

namespace Velmora {
namespace {

std::string TextOf(const Json& path) {
  return path.Is(Json::Kind::Text) ? std::string(path.Text()) : std::string();
}

}  // namespace

std::string Index::GetPath(std::string_view area) const { return TextOf(paths.AnyCase(area)); }
std::string Index::GetGamesPath(std::string_view game) const {
  return TextOf(paths.AnyCase("Games").AnyCase(game));
}

void Index::Describe(ModelTable& table) { MODEL_FIELDS(table, paths); }

}  // namespace Velmora
