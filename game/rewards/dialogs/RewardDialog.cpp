/*
 * Fills the parts that the reward dialogs share: the header with its picture, and the block with
 * the voucher code. The texts appear at once, while the picture is loaded by a separate task and
 * added when it comes. Without a picture the dialog still works, and the failure is logged.
 */
#include "game/rewards/dialogs/RewardDialog.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/assets/WWWImageGet.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/framework/time/ServerTime.h"
#include "game/localization/Language.h"
#include "game/rewards/dialogs/ScrollableTextfield.h"

namespace Velmora {
namespace {

/// A longer name is set smaller.
constexpr float WIDEST_TITLE = 1000;

}  // namespace

void RewardDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&RewardDialog::locationText, &RewardDialog::rewardImagePlane>();
}

void RewardDialog::ShowHeader(const std::string& name, const std::string& location,
                              const std::string& imageUrl) {
  // Names and places come as data, so their characters must not be read as markup.
  titleText->text = EscapeMarkup(name);
  RichTextHelper::ShrinkTo(titleText, WIDEST_TITLE);
  locationText->text = EscapeMarkup(location);
  if (imageUrl.empty())
    return KQLog::LogError("RewardPurchase Dialog is Missing Reward image because of empty URL");
  GetManager()->StartTask(coLoadRewardImage(imageUrl));
}

FrameTask RewardDialog::coLoadRewardImage(std::string url) {
  const std::shared_ptr<Texture> texture = co_await WWWImageGet::GetInstance()->GetDataForImageURL(url, true);
  const Ref<Sprite> picture = DynamicSpriteManager::CreateSpriteFromTexture(
      texture, {.name = "Picture", .parent = rewardImagePlane->Object(), .position = {0, 0, -0.5f}});
  if (!picture)
    co_return KQLog::LogError(Format("Error loading {0} image[{1}]: no picture has come", Subject(), url));
  const Vector2 room = rewardImagePlane->Size(), size = picture->Size();
  // Each axis is scaled on its own to fill the plane: on a plane of 300 by 200, a picture of 600
  // by 200 gets 0.5 and 1, and is squeezed in width.
  picture->Object()->SetLocalScale({room.x / size.x, room.y / size.y, 1});
  picture->Object()->layer = rewardImagePlane->Object()->layer;
}

void RewardDialog::AddVoucher(Ref<ScrollableTextfield> column, const PurchasedReward& reward,
                              bool withExpiry) {
  column->AddHeading(Localized("REWARD_CODE_TITLE"));
  column->AddCode(reward.redemptionCode);
  if (!withExpiry) return;
  const DateTime expires = reward.expires.ToLocal();
  // Counted from the start of today, not from this moment. On 3 June at 15:00, a code that expires
  // on 5 June at 10:00 has 2 days left, though fewer than 48 hours remain.
  const int days = (expires - The<ServerTime>().GetServerTime().ToLocal().Date()).Days();
  column->AddBlock(Localized("REWARD_EXPIRES_TITLE"),
                   Localized(days == 1 ? "REWARD_EXPIRES_IN_DAY" : "REWARD_EXPIRES_IN_DAYS",
                             expires.Text("MMMM d, yyyy"), days));
}

}  // namespace Velmora
