#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Random.h"
#include "testserver/TestServer.h"

namespace Velmora {

/// What goes wrong around a game that is played at length, and which of its errors that explains.
class Mischief {
 public:
  enum Kind {
    Lost = 1,
    Refused = 2,
    Late = 4,
    AnswerLost = 8,
    Answered500 = 16,
    Garbled = 32,
    TokenEnded = 64,
    /// No prank: a coupon or a receipt that the server has seen before.
    Repeated = 128,
    /// What a prank has led to: all requests are given up, as soon as the player agrees.
    SessionLost = 256,
  };
  static constexpr float LONGEST_DELAY = 40;
  struct Prank {
    const char* name;
    Fault fault;
    /// Nothing of it reaches the server.
    bool IsUnheard() const { return KindOf(fault) & (Lost | Refused | TokenEnded); }
    /// The server has acted, and the game can't know.
    bool IsDoneInVain() const { return KindOf(fault) & (AnswerLost | Answered500 | Garbled); }
  };

  static Prank Choose(Random& random);
  static Kind KindOf(const Fault& fault);

  /// It strikes a request for `path`, which waits so long for its answer; 0 is for ever.
  void Note(const Fault& fault, const std::string& path, double timeLimitSeconds);
  void Note(Kind kind, const std::string& path, double delaySeconds = 0);
  /// Whether a prank of a moment ago is rightly reported so.
  bool Explains(std::string_view error) const;
  /// A new run of the game knows of none, but for a broken video that it has kept.
  void Forget();

 private:
  struct Played {
    Kind kind;
    std::string path;
    /// On the game's real-time clock.
    double noticed;
  };
  std::vector<Played> played;
};

}  // namespace Velmora
