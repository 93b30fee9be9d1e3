#include "game/events/BlackjackEventManager.h"

#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "game/events/ChoreographyManager.h"
#include "game/events/DialogOpener.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

FrameTask coWaitFor(Answer<> answer) { co_await answer; }

}  // namespace

void BlackjackEventManager::Awake() {
  EventManager::Awake();
  LadyLuckBonus.Subscribe(*this, &BlackjackEventManager::ShowLadyLuckBonusDialog);
}

void BlackjackEventManager::OnGameUnlocked(const std::string& gameName) {
  if (!The<UnlockTracking>().logGame(gameName))
    KQLog::LogError("Game Unlocked Event seen for unknown game for BI to Track - " + gameName);
  GameUnlocked.Raise(gameName);
}

void BlackjackEventManager::ShowLadyLuckBonusDialog(Decimal chipReward) {
  // Over, too, when the dialog has gone without letting its chips fly.
  Answer<> flown;
  const auto sequence = ChoreographyManager::GetInstance()->AddDialogSequence(
      "main", "prefabs/Dialogs/LadyLuckDialog",
      [chipReward, isFlown = flown.Callback()](const Ref<Dialog>& dialog) {
        The<DialogOpener>().fillLadyLuck(dialog, chipReward, isFlown);
      },
      {.priority = PriorityConfig::LADY_LUCK_DIALOG, .viewIndependent = true});
  sequence->AppendTerm(coWaitFor(flown));
}

}  // namespace Velmora
