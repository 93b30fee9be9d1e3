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

/// The dealer's voice: whose it is, how much it talks, and what it says.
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
  /// From 4 to 20.
  void SayValue(HandValue value);

  // Any clip of the voice's bundle.
  TaskHandle PlayVoiceOver(std::string_view path, float volume);
  FrameTask coPlayVoiceOverAndWait(std::string path, float volume);

 private:
  FrameTask coChoose(VoiceType type);
  /// Empty when it isn't said in this mode.
  std::string PickClip(VoiceLine line) const;

  VoiceMode voiceMode = VoiceMode::Fast;
  VoiceType voiceType = VoiceType::Male, chosenVoice = VoiceType::Male;
  TaskHandle choosing;
};

}  // namespace Velmora
