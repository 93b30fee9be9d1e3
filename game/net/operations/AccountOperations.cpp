/*
 * Joins a Facebook or Apple identity with the device's account, beside a few single calls for
 * balances, terms and coupons. Joining takes two requests: a preview asks whether the identity
 * already has an account, and only if it has none is the link sent. coAssociate runs both steps
 * for either service and gets the second as a function, because the link may need what the preview
 * answered. The last preview and the last link answer stay in the GameServer, and OutcomeOf turns
 * the latter into what the caller learns.
 */
#include <fmt/format.h>

#include "game/framework/KQLog.h"
#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Account.h"
#include "game/net/operations/ServerRow.h"
#include "game/net/requests/AuthenticationProvider.h"

namespace Velmora {
namespace {

constexpr KQLog::Category Trace{KQLog::LogFilter::AUTHENTICATION};

/// Social identities are joined with the device's own account, whoever plays in this session.
Transaction ByDevice(Transaction request) {
  return request.With(Recovery::None).As(DeviceAuthenticationProvider::CreateRegistered());
}
// A preview that doesn't say whether accounts are associated counts as lost. So coAssociate can't
// take a missing field for "no account" and go on to link.
Transaction Preview(Transaction request) {
  return ByDevice(std::move(request)).MustTell({"AnyAccountsAssociated"});
}

}  // namespace

ServerCall<Balances> GameServer::GetBalances() const {
  return balances.Get().With(Handles::Answers).MustTell({"Credits", "Loyalty"});
}

ServerCall<> GameServer::AcceptTermsOfService() const {
  // The rest of a new session waits for these terms.
  return termsOfService.Post({"accept"}).With(Recovery::Token);
}

// The path holds the coupon code, so LoggedAs gives the log a name that has dots in its place.
ServerCall<CouponRedemption> GameServer::Coupon_Redeem(std::string_view couponCode) const {
  return coupon.Post({couponCode, "analytics"})
      .LoggedAs("coupon/.../analytics")
      .With(Handles::ServerAnswers)
      .MustTell({"Balance"});
}

ServerCall<CredentialsPreview> GameServer::LinkAccount_GetAssociationPreviewData(
    std::string_view accessToken) const {
  Trace(
      "GetAssociationPreviewData called to see this facebook account is already linked to an existing "
      "account");
  return Preview(credentials.Get({"preview", "facebook"}).Query("facebookAccessToken", accessToken));
}

ServerCall<CredentialsPreview> GameServer::LinkAccount_GetAppleAssociationPreviewData(
    std::string_view jwtAccessToken) const {
  Trace(
      "GetAppleAssociationPreviewData called to see this apple account is already linked to an existing "
      "account");
  return Preview(credentials.Get({"preview", "apple"}).Query("appleJWTToken", jwtAccessToken));
}

ServerCall<CredentialsResponse> GameServer::LinkAccount_AssociateFacebook(std::string_view accessToken,
                                                                          MigrationStrategy strategy) const {
  Trace("LinkAccount_AssociateFacebook called to to link this account with existing account.");
  const CredentialsRequest body{.facebookAccessToken = std::string(accessToken),
                                .migrationStrategy = strategy};
  // ByDevice comes first and sets recovery and authentication; Handles::Everything is added
  // because coAssociate deals with a failed link itself.
  return ByDevice(credentials.Post({"facebook"}, ToJson(body))).With(Handles::Everything);
}

ServerCall<CredentialsResponse> GameServer::LinkAccount_AssociateApple(std::string_view previewAppleToken,
                                                                       std::string_view firstName,
                                                                       std::string_view lastName,
                                                                       MigrationStrategy strategy) const {
  Trace("LinkAccount_AssociateApple called to to link this account with existing account.");
  const AppleCredentialsRequest body{std::string(previewAppleToken), strategy, std::string(firstName),
                                     std::string(lastName)};
  // The JSON is read as an AppleCredentialsResponse, but callers get it as its base,
  // CredentialsResponse. With the usual one-argument constructor only the base would be read.
  return {ByDevice(credentials.Post({"apple"}, ToJson(body))).With(Handles::Everything),
          ANSWER_TYPE<CredentialsResponse, AppleCredentialsResponse>};
}

// The token is taken by value, since a coroutine may still be waiting when the caller's string is
// gone; the lambda keeps a copy for the second request. It also holds `this`, so the GameServer
// must live until the task is done.
Task<std::optional<Association>> GameServer::AssociateFacebookAccount(std::string accessToken,
                                                                      MigrationStrategy strategy,
                                                                      Callback<> beforeLinking) {
  Trace("Facebook Login wants to associate with a possible existing account.");
  co_return co_await coAssociate(
      "facebook", LinkAccount_GetAssociationPreviewData(accessToken),
      [this, accessToken, strategy](const CredentialsPreview&) {
        return LinkAccount_AssociateFacebook(accessToken, strategy);
      },
      beforeLinking);
}

Task<std::optional<Association>> GameServer::AssociateAppleAccount(std::string jwtAccessToken,
                                                                   std::string firstName,
                                                                   std::string lastName,
                                                                   Callback<> beforeLinking) {
  Trace("apple Login wants to associate with a possible existing account.");
  // Unlike Facebook, the link doesn't send the token that was passed in but the one that the
  // preview answered, and the migration strategy is fixed to MigrateNone.
  co_return co_await coAssociate(
      "apple", LinkAccount_GetAppleAssociationPreviewData(jwtAccessToken),
      [this, firstName, lastName](const CredentialsPreview& previewed) {
        return LinkAccount_AssociateApple(previewed.previewAppleToken, firstName, lastName,
                                          MigrationStrategy::MigrateNone);
      },
      beforeLinking);
}

// A failed link isn't always a link that wasn't made. If the failure says that the server may have
// acted, the outcome is Unknown, and only otherwise Refused.
Association GameServer::OutcomeOf(const ServerAnswer<CredentialsResponse>& link) {
  if (link) return Association::Made;
  return link.WhyNot().mayHaveActed ? Association::Unknown : Association::Refused;
}

// Answers nullopt if the preview failed, which means that no link was tried. HasAccount also means
// that nothing was linked; the other outcomes come from the link's own answer.
Task<std::optional<Association>> GameServer::coAssociate(std::string service,
                                                         ServerCall<CredentialsPreview> previewCall,
                                                         Link link, Callback<> beforeLinking) {
  const ServerAnswer<CredentialsPreview> preview = co_await previewCall;
  if (!preview) {
    NetworkManager::GetInstance()->PlayerAuthenticationFailed();
    KQLog::LogError("Failed to get association preview data.");
    co_return std::nullopt;
  }
  credentialsPreview = preview;
  if (!preview->previewAppleToken.empty()) {
    // This comes before the check for an existing account, so the Apple token is passed on even
    // when no link follows. Facebook and Apple share this code, and an empty token skips the step.
    The<SessionPorts>().prepAuthToUseApple(preview->previewAppleToken);
  }
  if (preview->anyAccountsAssociated) {
    Trace(fmt::format("Getting association data for {} account returned an existing account.", service));
    co_return Association::HasAccount;
  }
  Trace(fmt::format("Getting association data had no account attached, linking {} account.", service));
  // Runs once the link is certain to be tried, and not at all after a failed preview or for an
  // identity that has an account.
  beforeLinking();
  // The answer is stored whether it succeeded or not, replacing that of an earlier attempt.
  // OutcomeOf needs the failure too.
  credentialsResponse = co_await link(*preview);
  if (!credentialsResponse) {
    NetworkManager::GetInstance()->PlayerAuthenticationFailed();
    KQLog::LogError(fmt::format("Failed to associate {} account", service));
  } else {
    Trace((service == "facebook" ? "Facebook" : service) + " account successfully associated.");
  }
  co_return OutcomeOf(credentialsResponse);
}

}  // namespace Velmora
