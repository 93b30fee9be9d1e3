#pragma once
#include "game/slots/bonus/PickBonusSubView.h"

namespace Velmora {

class RurezozuMatchBonusCard;

/// "Match a Pair": the player opens two of fifteen doors at a time, until their bottles match. It goes on
/// from where the machine's data say it stands.
class RurezozuMatchTwoBonusSubView : public PickBonusSubView {
 public:
  static void Describe(ClassTable& table) { PickBonusSubView::Describe(table); }

  std::string GameName() const override;
  FrameTask PrepareView() override;

 protected:
  void OnCardSelected(Ref<PickBonusCard> card) override;
  FrameTask coShowHint() override;

 private:
  using Door = Ref<RurezozuMatchBonusCard>;

  void OpenFirst(Door door, std::string_view bottle);
  FrameTask coPickFirst(Door door);
  FrameTask coPickSecond(Door door);
  FrameTask WrongPickText();
  FrameTask coEnd(int winnings);
  /// Slides the sign with the message.
  void MoveMessage(float y);
  void SetMessage(std::string text);
  /// With what a match pays at the next try, if the machine has told.
  void SetMessageAndPrize(const std::string& key);

  Ref<SceneObject> scenery, message;
  /// The one that stands open; none before the first of a pair.
  Door cardA;
  /// The pairs tried on this page, and those before it.
  int progress = 0, triedBefore = 0;
  /// What a match pays, by the tries before it; the last goes on.
  std::vector<std::int64_t> prizes;
};

}  // namespace Velmora
