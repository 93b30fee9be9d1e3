/*
 * Finds out who won a jackpot and fills in whichever of the name, prize and picture children
 * exist. SetupWinner starts the requests and returns at once; callers poll IsKnown, then read Name
 * and Portrait. It can be called again for the next winner.
 */
#include "game/progressive/meter/ProgressiveWinner.h"

#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/social/ProfilePicController.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {
namespace {

constexpr int NAME_LETTERS = 15;

}  // namespace

void ProgressiveWinner::SetupWinner(std::optional<std::int64_t> facebookId, std::int64_t amount) {
  // A late answer about the previous winner would otherwise overwrite this one's name.
  asking.Stop();
  fullName.clear();
  if (const Ref<RichText> prize = Object()->Find<RichText>("PrizeAmount"))
    prize->text = Util::formatNumber(amount);
  SetName(Localized(facebookId ? "JACKPOT_NAME_LOADING" : "JACKPOT_GUEST"));

  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  const Ref<ProfilePicController> portrait = Portrait();
  // Without a child to hold it, a nonzero id or a login no picture is requested, and IsKnown must
  // not wait for one.
  expectsPicture = portrait && facebookId.value_or(0) != 0 && facebook->IsLoggedIn();
  if (portrait) portrait->ShowDefaultUserImage();
  if (expectsPicture) portrait->GetProfileImage(*facebookId);
  // There it goes on while this one is out of sight.
  if (facebookId) asking = facebook->StartTask(coAskForName(*facebookId));
}

FrameTask ProgressiveWinner::coAskForName(std::int64_t facebookId) {
  const auto user = co_await FacebookManager::GetInstance()->GetFacebookUser(facebookId);
  fullName = user ? user->name : "";
  // Strips control characters. The byte is taken as unsigned because UTF-8 letters use bytes from
  // 128 up: 195 would be -61 as a signed char and be erased.
  std::erase_if(fullName, [](unsigned char letter) { return letter < ' ' || letter == 127; });
  SetName(Name(NAME_LETTERS));
}

void ProgressiveWinner::SetName(std::string text) {
  const Ref<RichText> label = Object()->Find<RichText>("Name");
  if (!label) return;
  label->markup = false;
  label->text = std::move(text);
}

bool ProgressiveWinner::IsKnown() const {
  return !asking.IsRunning() && (!expectsPicture || Portrait()->HasProfileImage());
}

std::string ProgressiveWinner::Name(int letters) const {
  return Trim(fullName).empty() ? Localized("JACKPOT_GUEST") : Util::FirstNameLastInitial(fullName, letters);
}

Ref<ProfilePicController> ProgressiveWinner::Portrait() const {
  return Object()->Find<ProfilePicController>("ProfilePicture");
}

}  // namespace Velmora
