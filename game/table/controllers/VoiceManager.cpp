/*
 * Picks clips for the dealer's lines and plays them so that they don't overlap. Say and coSay go
 * through PickClip, which reads the table of lines for the current mode, and then through
 * HasVoice, which also asks for a bundle that isn't loaded. Proper lines form a chain through
 * `speaking`, each task awaiting the one before. Asides stand outside that chain: they are dropped
 * while it runs and broken off by whatever comes next. Changing the voice is a task of its own
 * that swaps bundles and stores the choice.
 */
#include "game/table/controllers/VoiceManager.h"

#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/DealerVoice.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/table/cards/HandValue.h"

namespace Velmora {
namespace {

const std::string CLIP_PATH = "Audio/bj_audio_voice_";
constexpr float VOLUME = 0.25f;
/// No line is longer; the swing doesn't wait for a clip that is slow to arrive.
constexpr float LONGEST_WAIT_SECONDS = 5;
/// A line that comes at the same moment goes first.
constexpr float SECONDS_BEFORE_ASIDE = 0.1f;
// How long coChoose waits for a bundle before it gives the choice up.
constexpr float BUNDLE_LOAD_SECONDS = 30;
/// What the analysts call the choices.
constexpr const char* NAMES_FOR_ANALYSTS[] = {"off", "female", "male"};

struct LineRow {
  VoiceLine line;
  /// One that ends in "_" has numbered clips.
  std::string_view clip;
  /// Of how many one is picked, in the casual mode and in the fast one; 0: it isn't said.
  int casual, fast;
  float volume = VOLUME;
};
// Each VoiceLine needs a row here, as RowOf doesn't test whether it found one. PlayerWin, for
// example, has clips 1 to 4 in the casual mode and is silent in the fast one. For a clip without
// the final "_", the count only says whether it is spoken.
constexpr LineRow LINES[] = {
    {VoiceLine::Exit, "exit_", 3, 2},
    {VoiceLine::Collectible, "collectible", 1, 1, 0.5f},
    {VoiceLine::BoldPlay, "boldplay", 1, 1},
    {VoiceLine::FreeBet, "freebet", 1, 1},
    {VoiceLine::Player21, "player_21_", 5, 1},
    {VoiceLine::Player21ManyCards, "player_21_many_cards_", 1, 1},
    {VoiceLine::PlayerBust, "player_bust_", 4, 4},
    {VoiceLine::PlayerBlackjack, "player_blackjack_", 4, 3},
    {VoiceLine::PlayerWin, "player_win_", 4, 0},
    {VoiceLine::PlayerSweep, "player_sweep_", 4, 4},
    {VoiceLine::PlayerDouble, "player_double_", 2, 1},
    {VoiceLine::PlayerDoubleWin, "player_double_win_", 2, 0},
    {VoiceLine::PlayerSplit, "player_split_", 2, 1},
    {VoiceLine::PlayerSplitWin, "player_split_win_", 2, 2},
    {VoiceLine::PlayerPush, "player_push_", 3, 0},
    {VoiceLine::DealerBlackjack, "dealer_blackjack_", 5, 3},
    {VoiceLine::DealerBust, "dealer_bust_", 7, 3},
    {VoiceLine::DealerSweep, "dealer_sweep_", 2, 2},
    {VoiceLine::DealerSweep21, "dealer_sweep_21", 1, 1},
    {VoiceLine::DealerWin, "dealer_win_", 8, 0},
    {VoiceLine::DealerWinClose, "dealer_win_close_", 1, 0},
    {VoiceLine::Insurance, "insurance_", 3, 1},
    {VoiceLine::InsurancePays, "insurance_pays", 1, 1},
};

std::string BundleOf(VoiceManager::VoiceType type) {
  return BlackJackConfig::GetBundleForDealerVoice(NameOf(type));
}

const LineRow& RowOf(VoiceLine line) { return *std::ranges::find(LINES, line, &LineRow::line); }
std::string OneOf(int count) { return std::to_string(The<Random>().Whole(count) + 1); }

/// Unless he has gone with his table meanwhile.
TaskHandle PlayClip(std::string_view bundle, const std::string& path, float volume) {
  if (!AssetBundleManager::GetInstance()->IsBundleLoaded(bundle)) return {};
  return SoundManager::GetInstance()->forcePlaySoundEffect(bundle, path, {.volume = volume});
}

}  // namespace

void VoiceManager::Describe(ClassTable& table) { Manager::Describe(table); }

// Text that names no voice, or a value outside the range, becomes Male. SetVoice writes the result
// back, so the store holds a valid name afterwards.
void VoiceManager::Initialize() {
  const std::optional<VoiceType> stored = FromName<VoiceType>(The<KeyValueStore>().GetText(DEALER_VOICE_KEY));
  const bool known = stored && *stored >= VoiceType::None && *stored <= VoiceType::Male;
  SetVoice(known ? *stored : VoiceType::Male);
}

void VoiceManager::SetVoice(VoiceType type) {
  voiceType = type;
  The<KeyValueStore>().SetText(DEALER_VOICE_KEY, NameOf(type));
  The<KeyValueStore>().Save();
}

std::optional<VoiceManager::VoiceType> VoiceManager::ComingVoice() const {
  return choosing.IsRunning() ? std::optional(chosenVoice) : std::nullopt;
}

FrameTask VoiceManager::coChoose(VoiceType type) {
  // Set before the first wait, since ComingVoice reports it for as long as this task runs.
  chosenVoice = type;
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  if (type != VoiceType::None && !bundles->IsBundleLoaded(BundleOf(type))) {
    const bool hasCome =
        co_await bundles->WaitForBundle(BundleOf(type), {.bypassLoadQueue = true}, BUNDLE_LOAD_SECONDS);
    // The old voice, its bundle and the stored choice stay as they were, and nothing is logged.
    if (!hasCome) co_return;
  }
  // The old bundle goes only once the new one is there. It must happen before SetVoice, because
  // Bundle() is derived from voiceType.
  if (type != voiceType) bundles->UnloadBundle(Bundle());
  SetVoice(type);
  UniversalAnalyticsManager::LogEvent(TrackingBlackjack::DealerVoiceSetting,
                                      {{"st3", NAMES_FOR_ANALYSTS[int(type)]}});
}

std::string VoiceManager::Bundle() const { return voiceType == VoiceType::None ? "" : BundleOf(voiceType); }

// In the casual mode PlayerWin gives "Audio/bj_audio_voice_player_win_" and a number from 1 to 4;
// in the fast one it gives an empty string, which Say and coSay skip. When the mode is Off the
// fast counts are used, but HasVoice then stops the line.
std::string VoiceManager::PickClip(VoiceLine line) const {
  const LineRow& row = RowOf(line);
  const int count = voiceMode == VoiceMode::Casual ? row.casual : row.fast;
  if (count == 0) return {};
  return CLIP_PATH + std::string(row.clip) + (row.clip.ends_with('_') ? OneOf(count) : "");
}

void VoiceManager::Say(VoiceLine line) {
  if (const std::string clip = PickClip(line); !clip.empty()) PlayVoiceOver(clip, RowOf(line).volume);
}

FrameTask VoiceManager::coSay(VoiceLine line) {
  const std::string clip = PickClip(line);
  if (!clip.empty()) co_await coPlayVoiceOverAndWait(clip, RowOf(line).volume);
}

void VoiceManager::SayWelcome(std::string_view roomName) {
  PlayVoiceOver(CLIP_PATH + "welcome_" + ToLower(roomName), VOLUME);
}

void VoiceManager::SayValue(HandValue value) {
  // A lone ace is soft with a high value of 11, hence the second limit of 12.
  if (value.high < 4 || (value.IsSoft() && value.high < 12)) return;  // a single card of a split
  if (!HasVoice()) return;
  const std::string number = std::to_string(value.high);
  // A hard 17 asks for the clip "17", a soft 17 for "soft_17_1" or "soft_17_2".
  SpeakAside(Bundle(), CLIP_PATH + (value.IsSoft() ? "soft_" + number + "_" + OneOf(2) : number), VOLUME);
}

TaskHandle VoiceManager::PlayVoiceOver(std::string path, float volume) {
  return HasVoice() ? Speak(Bundle(), std::move(path), volume) : TaskHandle();
}

FrameTask VoiceManager::coPlayVoiceOverAndWait(std::string path, float volume) {
  co_await NextFrame();
  const TaskHandle line = PlayVoiceOver(path, volume);
  // The limit also covers the time the line spends waiting behind earlier ones, so this can return
  // before the line has been heard to its end.
  const double latest = RealTime() + LONGEST_WAIT_SECONDS;
  co_await Until([=] { return line.IsOver() || RealTime() > latest; });
}

bool VoiceManager::HasVoice() const {
  if (!IsVoiceEnabled()) return false;
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  if (bundles->IsBundleLoaded(Bundle())) return true;
  // The line that caused the loading is lost, not postponed. A bundle whose loading has failed
  // isn't asked for again here.
  if (!bundles->DidBundleLoadFail(Bundle())) bundles->LoadBundleIfRequired(Bundle());
  return false;
}

TaskHandle VoiceManager::Speak(std::string bundle, std::string path, float volume) {
  BreakOffAside();
  // The new task gets the old handle before `speaking` is replaced. As the field then holds the
  // last of the chain, it is running while any line is spoken or waits.
  return speaking = StartTask(coSpeakAfter(speaking, std::move(bundle), std::move(path), volume));
}

FrameTask VoiceManager::coSpeakAfter(TaskHandle earlier, std::string bundle, std::string path, float volume) {
  co_await earlier;
  co_await PlayClip(bundle, path, volume);
}

void VoiceManager::SpeakAside(std::string bundle, std::string path, float volume) {
  BreakOffAside();
  // Copied before `path` is moved on, and after BreakOffAside, which needs the previous path to
  // stop that sound.
  aside = path;
  speakingAside = StartTask(coSpeakAside(std::move(bundle), std::move(path), volume));
}

FrameTask VoiceManager::coSpeakAside(std::string bundle, std::string path, float volume) {
  co_await RealSeconds(SECONDS_BEFORE_ASIDE);
  // The clip isn't awaited, so this task is over while the sound still plays. That is why
  // BreakOffAside stops the sound by its path as well as the task.
  if (!speaking.IsRunning()) PlayClip(bundle, path, volume);
}

void VoiceManager::BreakOffAside() {
  speakingAside.Stop();
  // The exchange empties the path, so a second call has no sound to stop.
  if (!aside.empty()) SoundManager::GetInstance()->StopSoundEffect(std::exchange(aside, ""));
}

}  // namespace Velmora
