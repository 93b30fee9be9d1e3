/*
 * Finds a slot machine by its name in a small table and asks that machine's controller for
 * "state", paired with the answer type that reads its own kind of metadata.
 */
#include <fmt/format.h>

#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/ServerRow.h"
#include "game/net/models/Slots.h"

namespace Velmora {

ServerCall<GameModels::MetaData> GameServer::Game_GetMetaData(std::string_view gameName,
                                                              bool allowRecovery) const {
  struct Row {
    std::string_view name;
    const ApiController& machine;
    const AnswerType& answer;
  };
  const Row machines[] = {
      {"Rizazed", rizazed, ANSWER_TYPE<GameModels::MetaData, RizazedGameModels::MetaData>},
      {"Rurezozu", rurezozu, ANSWER_TYPE<GameModels::MetaData, RurezozuGameModels::MetaData>},
  };
  // The comparison is exact, capitals included: "rizazed" matches no row and ends in the refusal
  // below.
  for (const Row& row : machines) {
    if (row.name != gameName) continue;
    return {row.machine.Get({"state"}).With(allowRecovery ? Recovery::Refresh : Recovery::None), row.answer};
  }
  // A ServerCall is built from an answer type too, so the refusal borrows the first row's.
  return {Transaction::Refused(
              fmt::format("Attempt to call Game_GetMetaData with unknown gameName[{}]", gameName)),
          machines[0].answer};
}

}  // namespace Velmora
