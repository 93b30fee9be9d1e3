#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/tasks/FrameTask.h"
#include "engine/value/NamedEnum.h"
#include "game/framework/Manager.h"

namespace Velmora {

struct HandValue;

/// What the dealer has words for. Most can be said in several ways, and some only in the casual mode.
enum class VoiceLine {
  Exit,
  Collectible,
  BoldPlay,
  FreeBet,
  Player21,
  Player21ManyCards,
  PlayerBust,
  PlayerBlackjack,
  PlayerWin,
  PlayerSweep,
  PlayerDouble,
  PlayerDoubleWin,
  PlayerSplit,
  PlayerSplitWin,
  PlayerPush,
  DealerBlackjack,
  DealerBust,
  DealerSweep,
  DealerSweep21,
  DealerWin,
  DealerWinClose,
  Insurance,
  InsurancePays,
};

/// The dealer's voice: whose it is, how much it talks, and what it says. He says one thing after the other.
class VoiceManager : public Manager {
 public:
  NAMED_MEMBER_ENUM(VoiceMode, Casual, Fast, Off);
  NAMED_MEMBER_ENUM(VoiceType, None, Female, Male);
  static void Describe(ClassTable& table);
  static Ref<VoiceManager> GetInstance() { return Manager::GetInstance<VoiceManager>(); }
  void Initialize() override;

  VoiceType GetVoice() const { return voiceType; }
  /// Remembered on this device.
  void SetVoice(VoiceType type);
  /// The player wants this one. It is taken when its bundle has come, unless he has chosen again by then.
  void ChooseVoice(VoiceType type) { ReplaceTask(choosing, coChoose(type)); }
  /// The chosen one, while it is being fetched.
  std::optional<VoiceType> ComingVoice() const;
  VoiceMode GetMode() const { return voiceMode; }
  void SetMode(VoiceMode mode) { voiceMode = mode; }
  bool IsVoiceEnabled() const { return voiceMode != VoiceMode::Off && voiceType != VoiceType::None; }
  /// That of the chosen voice; empty for none.
  std::string Bundle() const;

  void Say(VoiceLine line);
  /// Until it has been said. A line that is missing holds nobody up.
  FrameTask coSay(VoiceLine line);
  void SayWelcome(std::string_view roomName);
  /// From 4 to 20. It can be seen, too, so it is an aside.
  void SayValue(HandValue value);

  // Any clip of the voice's bundle
  TaskHandle PlayVoiceOver(std::string path, float volume);
  FrameTask coPlayVoiceOverAndWait(std::string path, float volume);

  // Whoever speaks at the table, from any bundle
  /// When he who is speaking has ended. The task ends with the line.
  TaskHandle Speak(std::string bundle, std::string path, float volume);
  /// What isn't worth waiting for: left out while a line is spoken, and broken off for the next.
  void SpeakAside(std::string bundle, std::string path, float volume);
  void BreakOffAside();

 private:
  FrameTask coChoose(VoiceType type);
  /// Empty when it isn't said in this mode.
  std::string PickClip(VoiceLine line) const;
  /// One that was chosen at the table says nothing until it has come; this fetches it.
  bool HasVoice() const;
  FrameTask coSpeakAfter(TaskHandle earlier, std::string bundle, std::string path, float volume);
  FrameTask coSpeakAside(std::string bundle, std::string path, float volume);

  VoiceMode voiceMode = VoiceMode::Fast;
  VoiceType voiceType = VoiceType::Male, chosenVoice = VoiceType::Male;
  TaskHandle choosing;
  /// The last line that has begun or waits.
  TaskHandle speaking;
  TaskHandle speakingAside;
  std::string aside;
};

}  // namespace Velmora
