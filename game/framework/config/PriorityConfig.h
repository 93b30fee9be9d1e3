#pragma once
#include <string_view>

namespace Velmora {

/// How soon queued presentation plays (ChoreographyManager): the higher earlier, equals in the order queued.
struct PriorityConfig {
  static constexpr int LOWEST = 0;
  static constexpr int SEQUENCE_ACROSS_MULTIPLE_VIEWS = LOWEST;
  static constexpr int META_TUTORIAL = 100;
  static constexpr int GENERAL_DIALOG = 1000;

  static constexpr int BELOW_GAME_TUTORIAL_PRIORITY = 2000;
  static constexpr int LEVEL_UP_FROM_ROOM_UNLOCK = 2000;
  static constexpr int ROOM_UNLOCK = 2001;
  static constexpr int AUTO_BET_UNLOCK = 2002;
  static constexpr int SEAT_UNLOCK = 2003;
  static constexpr int RELEASE_GAME_TUTORIALS = 2020;

  static constexpr int QUEST_CELEBRATION = 3000;
  static constexpr int QUEST_CHOREOGRAPHY = 4000;
  static constexpr int CHALLENGES = 5000;
  static constexpr int LADY_LUCK_DIALOG = 7000;

  /// The end of a hand or spin: held back while one is in play, and after a level-up with all that follows
  /// it.
  static constexpr int BELOW_LEVEL_UP_PRIORITY = 8000;
  static constexpr int POST_LEVEL_UP_COLLECTIBLES_UNLOCK = 8007;
  static constexpr int POST_LEVEL_UP_BOLD_METER_UNLOCK = 8008;
  static constexpr int POST_LEVEL_UP_DOUBLE_XP_CONVERSION = 8009;
  static constexpr int LEVEL_UP_DIALOG = 8010;
  static constexpr int GAMEPLAY_CHOREOGRAPHY = 9000;

  static constexpr int HIGHEST = 10000;
  static constexpr int MUST_SHOW_DIALOG = HIGHEST;

  // No priorities but levels, for holding back everything and for letting everything go.
  static constexpr int SUPPRESS_ALL = HIGHEST + 1;
  static constexpr int RELEASE_ALL = -1;

  /// The tag of the strip's tutorial sequence.
  static constexpr std::string_view STRIP_TUTORIAL = "striptutorial";
};

}  // namespace Velmora
