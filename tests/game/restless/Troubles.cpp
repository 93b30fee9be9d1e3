/*
 * Holds the table of what can go wrong around a single request: faults of the server or the
 * network, alone or in a row, a time offline, and things that the player does meanwhile. A Walker
 * takes one entry and sets it going when the request it was given leaves. Faults are used up one
 * by one by that request and those after it, while the deed and the time offline run by the clock
 * from the same moment.
 */
#include "tests/game/restless/Troubles.h"

namespace Velmora {
namespace {

constexpr float LATE = 25;
// The body of BROKEN ends within a string, so it is no valid JSON.
const Fault REFUSED{.refusal = 500}, LOST{.noRequest = true}, ANSWER_LOST{.noAnswer = true},
    BROKEN{.body = R"({"Common": {"Bal)"},
    TAKEN_ELSEWHERE{.refusal = 401, .body = R"({"SessionAcquiredElsewhere": true})"};

// A deed without afterSeconds is due at the walker's next Wait, so in Killed the game goes down
// while its request is held for 5 seconds. In AnswerLostKilled the loss comes at once and the kill
// 2 seconds after the request. The walker knows EmptyJson by the body "{}" of its first fault and
// asks less of the balances then, so another entry that begins with this body would get the same
// leave. The deed of BegunAnew is done when he answers a question, not by the clock.
const Trouble TROUBLES[] = {
    {.name = "Refused400", .faults = {{.refusal = 400}}},
    {.name = "Refused401", .faults = {{.refusal = 401}}},
    {.name = "Refused403", .faults = {{.refusal = 403}}, .strikesFiles = true},
    {.name = "Refused500", .faults = {REFUSED}, .strikesFiles = true},
    {.name = "RequestLost", .faults = {LOST}, .strikesFiles = true},
    {.name = "AnswerLost", .faults = {ANSWER_LOST}},
    {.name = "Answered500", .faults = {{.status = 500}}},
    {.name = "Late", .faults = {{.delaySeconds = LATE}}, .strikesFiles = true},
    {.name = "BrokenJson", .faults = {BROKEN}, .strikesFiles = true},
    {.name = "EmptyJson", .faults = {{.body = "{}"}}},
    {.name = "TakenElsewhere", .faults = {TAKEN_ELSEWHERE}},
    {.name = "Offline", .offlineSeconds = LATE, .strikesFiles = true},

    // One after the other: the second hits the next try, or the question whether a lost answer was given
    {.name = "Refused500Twice", .faults = {REFUSED, REFUSED}},
    {.name = "RequestLostTwice", .faults = {LOST, LOST}},
    {.name = "RequestLostThenAnswer", .faults = {LOST, ANSWER_LOST}},
    {.name = "AnswerLostTwice", .faults = {ANSWER_LOST, ANSWER_LOST}},
    {.name = "AnswerLostRefused", .faults = {ANSWER_LOST, REFUSED}},
    {.name = "AnswerLostBroken", .faults = {ANSWER_LOST, BROKEN}},
    {.name = "AnswerLostLate", .faults = {ANSWER_LOST, {.delaySeconds = LATE}}},
    {.name = "AnswerLostTakenElsewhere", .faults = {ANSWER_LOST, TAKEN_ELSEWHERE}},
    {.name = "BrokenThenRefused", .faults = {BROKEN, REFUSED}},

    // The game is killed
    {.name = "Killed", .faults = {{.delaySeconds = 5}}, .deed = Trouble::Kill, .strikesFiles = true},
    {.name = "KilledAfter1s", .deed = Trouble::Kill, .afterSeconds = 1},
    {.name = "KilledAfter3s", .deed = Trouble::Kill, .afterSeconds = 3},
    {.name = "KilledAfter6s", .deed = Trouble::Kill, .afterSeconds = 6},
    {.name = "KilledOffline", .deed = Trouble::Kill, .afterSeconds = 1, .offlineSeconds = LATE},
    {.name = "AnswerLostKilled", .faults = {ANSWER_LOST}, .deed = Trouble::Kill, .afterSeconds = 2},
    {.name = "AnswerLostKilledOffline",
     .faults = {ANSWER_LOST},
     .deed = Trouble::Kill,
     .afterSeconds = 0.1,
     .offlineSeconds = LATE},

    // He does something else
    {.name = "BackTwice", .faults = {{.delaySeconds = 3}}, .deed = Trouble::BackTwice, .strikesFiles = true},
    {.name = "BackTwiceAfter1s", .deed = Trouble::BackTwice, .afterSeconds = 1},
    {.name = "BackTwiceAfter3s", .deed = Trouble::BackTwice, .afterSeconds = 3},
    {.name = "AnswerLostBack", .faults = {ANSWER_LOST}, .deed = Trouble::BackTwice, .afterSeconds = 1},
    {.name = "Left", .faults = {{.delaySeconds = 3}}, .deed = Trouble::Leave, .strikesFiles = true},
    {.name = "AnswerLostLeft", .faults = {ANSWER_LOST}, .deed = Trouble::Leave, .afterSeconds = 1},
    {.name = "BegunAnew", .faults = {{.delaySeconds = 90}}, .deed = Trouble::BeginAnew},
};

}  // namespace

// The table lives as long as the program, so pointers to its entries stay valid. It shouldn't be
// read while another file's statics are being initialised, when it may not be filled yet.
std::span<const Trouble> Troubles() { return TROUBLES; }

}  // namespace Velmora
