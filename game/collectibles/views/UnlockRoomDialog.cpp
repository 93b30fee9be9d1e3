/*
 * Lays out the amounts that were won, sends them flying to the player's meters and puts up a
 * clickable card for the next room. Init fills in the texts and starts a task for the card, which
 * may arrive later. The flight waits until both Init and the opening animation are through, in
 * whichever order they come; awards holds what has still to fly.
 */
#include "game/collectibles/views/UnlockRoomDialog.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/menus/MenuCard.h"
#include "game/player/RoomInformation.h"
#include "game/remoteconfig/LiteConfigDataController.h"

namespace Velmora {
namespace {

constexpr Vector3 ROOM_CARD_OFFSET{0, 140, -10};
constexpr float AWARD_SPACING = 370;

}  // namespace

void UnlockRoomDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  using Self = UnlockRoomDialog;
  table.Fields<&Self::cardContainer, &Self::loyaltyAwardText, &Self::chipAwardText, &Self::xpAwardText>();
}

void UnlockRoomDialog::Init(std::string gameName, int nextRoomId, SetAwards earned) {
  awards = earned;
  std::vector<Ref<SceneObject>> row;
  for (const auto& [text, amount, format] :
       {std::tuple(loyaltyAwardText, awards.loyalty, CommonConfig::LOYALTY_FORMAT),
        std::tuple(chipAwardText, awards.chips, CommonConfig::CHIP_FORMAT),
        std::tuple(xpAwardText, awards.experience, CommonConfig::XP_FORMAT)}) {
    text->text = ExtensionUltilities::FormatNumberWithSeperators(amount, format);
    text->Object()->SetActive(amount > 0);
    // Amounts of zero are hidden and leave no gap, as only the shown texts enter the row.
    if (amount > 0) row.push_back(text->Object());
  }
  // Centres the row on x = 0: two texts stand at -185 and 185, three at -370, 0 and 370. With an
  // empty row the loop doesn't run, so the unsigned size() - 1 is never evaluated.
  for (std::size_t i = 0; i < row.size(); ++i)
    row[i]->SetLocalX((i - (row.size() - 1) / 2.f) * AWARD_SPACING);
  // If the opening animation ended before Init, OnAnimateInComplete had nothing to fly, so it is
  // made up for here.
  if (hasOpened) FlyAwards();
  GetManager()->StartTask(
      coShowRoomCard(gameName, The<RoomInformation>().GetRoomNameFromId(gameName, nextRoomId)));
}

FrameTask UnlockRoomDialog::coShowRoomCard(std::string gameName, std::string roomName) {
  const auto menu = co_await LiteConfigDataController::Get()->GetMenuDataForMenu(gameName + "RoomMenu");
  const MenuData::Card cardData = menu ? menu->GetMenuCardWithRoomData("RoomId", ToLower(roomName)) : nullptr;
  if (!cardData) {
    co_return KQLog::LogError("UnlockRoomDialog: RoomCard not found for game: " + gameName +
                              " and roomName " + roomName);
  }
  const Ref<MenuCard> card = co_await coPlaceRoomCard(cardData, cardContainer);
  if (!card) co_return;
  card->Object()->SetLocalPosition(ROOM_CARD_OFFSET);
  card->OnClick.Subscribe(*this, [this, card] {
    // A click on a card in another state than READY leaves the dialog open.
    if (card->CurrentCardStatus() == MenuCardStatus::READY) OnOk();
  });
}

void UnlockRoomDialog::OnAnimateInComplete() {
  Dialog::OnAnimateInComplete();
  hasOpened = true;
  FlyAwards();
}

/// Once, also when the dialog comes back from behind another.
void UnlockRoomDialog::FlyAwards() {
  // Emptying awards is what keeps a second call from paying out the same flight again. The texts
  // keep their numbers.
  const SetAwards flying = std::exchange(awards, {});
  for (const auto award : {flying.loyalty, flying.chips, flying.experience}) {
    if (award > 0) PlayMainSound(SoundList::SFX_challenge_window_close_chipsrise);
  }
  FlyToMeters(flying, PlaceOfIcon(loyaltyAwardText, "lp"), PlaceOfIcon(chipAwardText, "chip"),
              PlaceOfIcon(xpAwardText, "xp"));
}

}  // namespace Velmora
