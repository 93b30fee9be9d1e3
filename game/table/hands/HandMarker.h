#pragma once
#include <string>

#include "engine/motion/Ease.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Color.h"
#include "game/table/cards/HandValue.h"

namespace Velmora {

class BlackjackSubView;

/// The badge at the corner of a hand's last card: it shows what the hand counts, takes the colour of its
/// result, and carries the banners. It belongs to the interface and is put over the table by projection.
class HandMarker : public Component {
 public:
  static constexpr Color COLOR_CARD_COUNT_PUSH{0, 174 / 255.0f, 1};
  static constexpr Color COLOR_CARD_COUNT_PUSH_22{1, 0.8f, 0};
  static constexpr Color COLOR_CARD_COUNT_DEFAULT = COLOR_CARD_COUNT_PUSH;
  static constexpr Color COLOR_CARD_COUNT_BLACKJACK = Color::Black();
  static constexpr Color COLOR_CARD_COUNT_WIN{0, 1, 0};
  static constexpr Color COLOR_CARD_COUNT_LOSE{1, 0, 0};
  static void Describe(ClassTable& table);

  /// A copy of the table's, hidden.
  static Ref<HandMarker> Create(Ref<BlackjackSubView> table, Ref<SceneObject> parent);

  /// A soft hand as both its values, "7/17", unless `singleNumber`.
  void SetValue(HandValue value, bool singleNumber);
  void SetColor(Color color);
  /// At once while it is hidden.
  void MoveOver(Vector3 interfacePosition, float seconds);

  bool IsShown() const { return isShown; }
  void SetShown(bool shown, float seconds, Ease ease = Ease::QuadOut);
  // With a bounce.
  void ShowHandMarker();
  void HideHandMarker();

  /// They lie across the cards; those of a split's upper hand go over it, out of the other hand's way.
  void RaiseBanners(bool raised);
  /// Pops, takes the colour and shows the banner; one that is still up is taken down first.
  FrameTask coShowResult(Color color, std::string bannerName);
  /// Its banner and its glitter stay until another result comes or the hand is cleared.
  void ShowBlackjack();
  FrameTask coAnimateCardCountResult(Color resultColor);
  /// The child of that name, if there is one.
  FrameTask coShowBanner(std::string name);
  /// The same for the sign of a bonus game, which stays.
  FrameTask ShowBonusIcon(std::string name);
  void Clear();

 private:
  Ref<SceneObject> PopChild(std::string_view name, float scale);

  Ref<BlackjackSubView> table;
  Ref<SceneObject> lastShownBanner, lastShownIcon;
  TaskHandle blackjackEffect;
  bool isShown = false, areBannersRaised = false;
};

}  // namespace Velmora
