/*
 * Carries requests through the queue to their listeners and decides what follows a failure: an
 * end, a repetition, an offer to retry, a recovery or the end of the session. PerformRequest is
 * the loop for this; HandleFailure and StepAfter choose the step, and Deliver hands over a
 * success. Connect builds a session in order: the index with its paths, an identity, then the
 * start-up answer, whose token authenticates what follows. Reset counts up `resets`, and a request
 * that has waited compares that number with its earlier one to learn that its session is gone.
 * Renewing a token runs inside the failed request's loop and uses the same start-up.
 */
#include "game/net/NetworkManager.h"

#include <fmt/format.h>

#include "engine/device/DeviceFacts.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "game/framework/KQLog.h"
#include "game/framework/storage/PersistentLocalPrefsManager.h"
#include "game/net/GameServer.h"
#include "game/net/HeartbeatManager.h"
#include "game/net/Ledger.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Account.h"
#include "game/net/models/StartUpInfo.h"
#include "game/net/operations/ServerRow.h"
#include "game/net/requests/AuthenticationProvider.h"
#include "game/net/requests/ServerResponse.h"

namespace Velmora {
namespace {

const std::string_view SESSION_COUNT_KEY = PersistentLocalPrefsManager::Keep("SessionCount", 0);

constexpr KQLog::Category TraceAuthentication{KQLog::LogFilter::AUTHENTICATION};

/// How the log names a request.
std::string Label(const Transaction& transaction) {
  // The query is left out, so what a request carries there stays out of the log.
  return fmt::format("{} transaction[{}]",
                     transaction.isAuthenticationRequired ? "Authenticated" : "Unauthenticated",
                     transaction.request.UriWithoutQuery());
}

StartupErrorResponse ExplanationOf(const ServerFailure& failure) {
  // A body that can't be parsed reads as a default explanation, so callers may ask for its flags
  // without a check.
  return AsOrDefault<StartupErrorResponse>(Json::ParseOrNone(failure.json));
}

/// Even with a status that leaves open whether the server has acted, this is a refusal.
bool HasWordsForPlayer(const ServerFailure& failure) {
  return !Json::ParseOrNone(failure.json).AnyCase("DisplayMessage").Text().empty();
}

/// `isRepeated`: after the one repetition that the player isn't asked for.
bool IsHandledByCaller(Handles handles, const ServerFailure& failure, bool isRepeated = false) {
  // The code is optional. An empty one is unequal to any status, so `code != UNAUTHORIZED` holds
  // for it too, and it compares as less than any number; cases that need a real status therefore
  // ask for `code` first.
  const auto code = failure.errorCode;
  switch (handles) {
    case Handles::Nothing:
      return false;
    case Handles::Everything:
      return true;
    case Handles::AllButUnauthorized:
      // The first UNAUTHORIZED is left to the recovery; if the repeated request meets it again,
      // the caller gets it.
      return code != UNAUTHORIZED || isRepeated;
    case Handles::Answers:
      return code != UNAUTHORIZED && failure.reason != ServerFailure::Reason::NoAnswer;
    case Handles::Refusals:
      // Below FIRST_SERVER_ERROR the status alone makes a refusal; from there on it takes a
      // DisplayMessage as well.
      return code && code != UNAUTHORIZED && (code < FIRST_SERVER_ERROR || HasWordsForPlayer(failure));
    case Handles::ServerAnswers:
      return code != UNAUTHORIZED && !failure.json.empty();
    case Handles::RefusedIdentity:
      return code == UNAUTHORIZED || code == FORBIDDEN ||
             (code && ExplanationOf(failure).shouldCreateNewAccount);
  }
  return false;
}

/// The server lets nobody play on here for now.
bool IsSessionBlocked(const ServerFailure& failure) {
  const ErrorResponse explanation = ExplanationOf(failure);
  // If both flags are set, only the upgrade is announced.
  if (explanation.upgradeRequired) {
    KQLog::LogWarning("App upgrade required! Blocking further play.");
    NetworkManager::OnUpgradeRequired.Raise();
    return true;
  }
  if (explanation.sessionAcquiredElsewhere) {
    KQLog::LogWarning("Activity from another device detected! Blocking further play.");
    NetworkManager::OnMultipleDeviceActivity.Raise();
    return true;
  }
  return false;
}

/// What one listener does wrong keeps nothing from the others. Answers whether all went well.
template <class Action>
bool Tell(const Transaction& transaction, std::string_view callback, const Action& action) {
  try {
    action();
    return true;
  } catch (const std::exception& error) {
    KQLog::LogError(fmt::format("Exception in response {} for transaction[{}]: {}", callback,
                                transaction.request.UriWithoutQuery(), error.what()));
    // The result matters to coFindLostAnswer, which must tell an exception from the finding that
    // nothing was lost.
    return false;
  }
}

}  // namespace

void NetworkManager::Describe(ClassTable& table) { Manager::Describe(table); }
NetworkManager::NetworkManager() = default;
NetworkManager::~NetworkManager() = default;

// Sees one request through to its end. `success` runs at most once, but `failure` hears of each
// failed attempt that doesn't block the session, even when the request is then repeated and
// succeeds. The caller's answer is the last word.
Task<ServerAnswer<>> NetworkManager::PerformRequest(std::shared_ptr<const Transaction> transaction,
                                                    Success success, Failure failure,
                                                    RequestQueue::Place place) {
  // Taken before the first wait, so that a Reset at any time while this request is under way shows
  // as a changed number.
  const int resetsBefore = resets;
  Attempt attempt;
  // The stake moves from the shared transaction into this frame. Each way out that doesn't pass
  // through Deliver then gives the chips back by its destructor.
  Stake stake = transaction->stake ? std::exchange(*transaction->stake, {}) : Stake();
  if (const auto notSent = WhyNotSent(*transaction)) {
    HandleFailure(*notSent, *transaction, attempt, failure);
    co_return *notSent;
  }
  if (transaction->preparation) {
    // The preparation is a whole request of its own, with its own attempts, and reports to the
    // same `failure`. It lies outside the loop, so a repetition of the main request doesn't
    // prepare again.
    const ServerAnswer<> prepared = co_await PerformRequest(transaction->preparation, {}, failure, place);
    if (!prepared) co_return prepared;
  }
  while (true) {
    const RequestQueue::Response response = co_await queue.Send(transaction, place);
    // Without a response nobody knows what the server did, so the caller is told that it may have
    // acted. Neither listener is called.
    if (!response) co_return ServerFailure{.mayHaveActed = true};
    queue.ResponseTaken();
    OnNetworkRequestComplete.Raise();
    const ServerAnswer<> answer = ReadResponse(*transaction, *response);
    LogResponse(transaction->request, *response, bool(answer));
    if (answer) {
      HandleResponse(*transaction, *response);
      if (!attempt.isFirst) RestoreNetwork();
      Deliver(*transaction, std::move(stake), answer, success);
      co_return answer;
    }

    ServerFailure why = answer.WhyNot();
    // The doubt adds up over the attempts: if the first answer was lost and the second attempt is
    // plainly refused, the first may still have acted.
    why.mayHaveActed |= attempt.mayHaveActed;
    const NextStep step = HandleFailure(why, *transaction, attempt, failure);
    if (step == NextStep::End) co_return why;
    why.reason = ServerFailure::Reason::Abandoned;  // unless it can be repeated
    if (step == NextStep::SessionEnds) co_return why;
    // Say 500 are told and 100 are staked, so the player sees 400. If the server has counted the
    // stake, a state fetched by the recovery tells 400, and less the stake that would show as 300.
    // The doubt keeps showing the 500 from before, less 100, until it is settled.
    CountedLock doubt = stake.Chips() == 0 ? CountedLock() : The<Ledger>().Doubt();
    const CountedLock recovery = step == NextStep::Recover ? CountedLock(recoveries) : CountedLock();
    if (step == NextStep::OfferRetry && !co_await coOfferRetry()) co_return why;
    if (step == NextStep::Recover && !co_await coRecover(transaction)) co_return why;
    // Another session has begun during the wait; a repetition would bring the old session's
    // request into it.
    if (resets != resetsBefore) co_return why;
    // The repetition without asking, and the recovery, can be had once: either clears `mayRepeat`,
    // and a second such failure ends the session. A retry that the player asked for leaves it
    // alone, so a lost connection followed by UNAUTHORIZED can still be recovered. Where there is
    // a question, its answer settles whether the server has acted, so that doubt isn't carried on.
    attempt = {.isFirst = false,
               .mayRepeat = attempt.mayRepeat && step == NextStep::OfferRetry,
               .mayHaveActed = why.mayHaveActed && !transaction->question};
    // The repetition goes ahead of whatever has queued up behind the failed request.
    place = RequestQueue::Place::First;

    if (!transaction->question) continue;
    const std::optional<std::shared_ptr<void>> lost = co_await coFindLostAnswer(transaction);
    if (!lost) co_return why;
    if (!*lost) continue;
    RestoreNetwork();
    // Released before the delivery, so that listeners read the new balance and not the one from
    // before the doubt.
    doubt.Release();
    Deliver(*transaction, std::move(stake), *lost, success);
    co_return *lost;
  }
}

// Asks the server for its state and lets the transaction work out from it what became of the lost
// request. There are three outcomes: nullopt when it can't be told, a null pointer when the server
// hasn't acted and the request may be repeated, and otherwise the answer that was lost.
Task<std::optional<std::shared_ptr<void>>> NetworkManager::coFindLostAnswer(
    std::shared_ptr<const Transaction> transaction) {
  const ServerAnswer<> state =
      co_await PerformRequest(transaction->question, {}, {}, RequestQueue::Place::First);
  if (!state) co_return std::nullopt;
  std::shared_ptr<void> lost;
  if (Tell(*transaction, "lostAnswer", [&] { lost = transaction->lostAnswer(state); })) co_return lost;
  // Without a finding, a repetition might make the same move twice, so the session ends instead.
  FatalFailure();
  co_return std::nullopt;
}

std::optional<ServerFailure> NetworkManager::WhyNotSent(const Transaction& transaction) const {
  std::string why = transaction.refusal;
  if (why.empty() && queue.UrlOf(transaction).empty()) why = "it would leave the server";
  if (why.empty()) return std::nullopt;
  KQLog::LogError(fmt::format("{} is not sent: {}", Label(transaction), why));
  return ServerFailure{.reason = ServerFailure::Reason::NotSent, .errorString = why};
}

void NetworkManager::Deliver(const Transaction& transaction, Stake stake, const std::shared_ptr<void>& answer,
                             const Success& success) {
  // Nothing comes between a question and the repetition that rests on its answer.
  if (transaction.isQuestion) return;
  // The ledger comes first, so that the listeners below read the new balance. It is told even of
  // an answer without balances, because the stake has to leave the felt.
  const Balances* told = transaction.answerType->balances(answer.get());
  The<Ledger>().Take(told ? *told : Balances(), std::move(stake));
  Tell(transaction, "Announce", [&] { transaction.answerType->announce(answer.get()); });
  Tell(transaction, "Note", [&] {
    if (transaction.noted) transaction.noted(answer);
  });
  Tell(transaction, "successCallback", [&] { success(answer); });
  // Not before: what waits behind the start-up answer travels with the token that it brings.
  queue.ProcessRequestQueue();
}

void NetworkManager::HandleResponse(const Transaction& transaction, const HttpAnswer& response) {
  // This also decides whether coConnect falls back on the device's clock: it looks at
  // `knowsServerTime` once the index has been answered.
  if (const auto time = DateOf(response)) {
    knowsServerTime = true;
    OnGetServerTime.Raise(*time);
  }
  // Only the session's own token shows that it is alive; the start-up answer begins another.
  const bool hasToken = transaction.isAuthenticationRequired && !transaction.authenticationProviderOverride;
  if (hasToken && heartbeatManager) heartbeatManager->ResetHeartbeat(true);
}

NetworkManager::NextStep NetworkManager::HandleFailure(const ServerFailure& why,
                                                       const Transaction& transaction, const Attempt& attempt,
                                                       const Failure& failure) {
  // `mayRepeat` is false once the silent repetition is used up, and this passes that on as
  // `isRepeated`.
  const bool isHandled = IsHandledByCaller(transaction.handles, why, !attempt.mayRepeat);
  // Any answer shows that the server is there again.
  if (!attempt.isFirst && (isHandled || why.reason != ServerFailure::Reason::NoAnswer)) RestoreNetwork();
  // This returns before the failure callback and without FatalFailure; the event that was just
  // raised stands in for both.
  if (IsSessionBlocked(why)) return NextStep::SessionEnds;
  const int resetsBefore = resets;
  Tell(transaction, "failureCallback", [&] { failure(why); });
  // Whoever was told has begun anew, as after a refused social identity.
  if (resets != resetsBefore) return NextStep::SessionEnds;
  const NextStep step = isHandled ? NextStep::End : StepAfter(why, transaction, attempt);
  // Only a request that has ended lets the queue go on from here; one that will be repeated has to
  // go before those that wait.
  if (step == NextStep::End) queue.ProcessRequestQueue();
  if (step == NextStep::SessionEnds) FatalFailure();
  // What waits behind it would be refused as well: it goes with the next token.
  if (step == NextStep::Recover && why.errorCode == UNAUTHORIZED) queue.SetAuthenticationProvider(nullptr);
  return step;
}

NetworkManager::NextStep NetworkManager::StepAfter(const ServerFailure& failure,
                                                   const Transaction& transaction,
                                                   const Attempt& attempt) const {
  const auto code = failure.errorCode;
  const std::string label = Label(transaction);
  // The request never left the device, so there is no answer to recover; the refusal is treated as
  // the end of the session unless the caller handles it.
  if (failure.reason == ServerFailure::Reason::NotSent) return NextStep::SessionEnds;
  if (failure.reason == ServerFailure::Reason::Unreadable) {
    // As good as lost. But the server can be reached, so the player isn't asked to try again.
    KQLog::LogError(fmt::format("{} can't be read: {}", label, failure.errorString));
    return attempt.mayRepeat ? NextStep::Repeat : NextStep::SessionEnds;
  }
  if (!code) {
    KQLog::LogError(label + " failed with no errorCode. Internet may not be reachable.");
    // The offer waits for somebody to take it up. With no subscriber to show it, the request ends
    // instead of waiting for a reply that nobody can give.
    return OnNetworkError.HasSubscribers() ? NextStep::OfferRetry : NextStep::End;
  }
  // Tested before the recovery, so a forbidden request isn't recovered even if its transaction
  // allows it.
  if (code == FORBIDDEN) {
    KQLog::LogError(fmt::format("{} failed with FORBIDDEN errorCode[{}]", label, *code));
    return NextStep::SessionEnds;
  }
  if (attempt.mayRepeat && transaction.recovery != Recovery::None) {
    // After UNAUTHORIZED others may be waiting, since HandleFailure takes the old token away and
    // they go with the next. For any other status the queue must be empty; otherwise the session
    // ends.
    if (code == UNAUTHORIZED || queue.IsEmpty()) {
      KQLog::Log(fmt::format("Attempting to recover from {} failure: errorCode[{}]", label, *code));
      return NextStep::Recover;
    }
    KQLog::LogWarning("Network Recovery is not possible due to the queue not being empty!");
    return NextStep::SessionEnds;
  }
  KQLog::LogError(fmt::format("{} failed: errorCode[{}] allowRecovery[False].", label, *code));
  return NextStep::SessionEnds;
}

Task<bool> NetworkManager::coOfferRetry() {
  // The queue is held for as long as the player takes to decide, and let go when this task ends.
  const CountedLock hold(queue.holds);
  Answer<> wanted;
  retry = wanted.Callback();
  OnNetworkError.Raise({*this, [this] { Retry(); }});
  co_return co_await wanted;
}

/// Whichever call waits for it: only one can.
void NetworkManager::Retry() {
  // The callback is taken out before it is called, so a second tap finds nothing, and an offer
  // made while it runs isn't wiped out.
  if (const auto wanted = std::exchange(retry, std::nullopt)) (*wanted)();
}

Task<bool> NetworkManager::coRecover(std::shared_ptr<const Transaction> transaction) {
  // Set before anything is asked, so that the load events of the recovery are logged as a
  // reconnect after an error.
  connectionSource = ConnectionType::Reconnect;
  connectionStatus = ConnectionFlowStatus::Error;
  LogLoadEvent("Load_Start");
  const auto server = GameServer::GetInstance();
  const Recovery how = transaction->recovery;
  // The transaction names its way of recovery; whatever isn't named in the first three branches
  // refreshes the whole app.
  const bool isRecovered = co_await (how == Recovery::Token       ? coRenewToken()
                                     : how == Recovery::Blackjack ? server->RecoverForBlackjack()
                                     : how == Recovery::Slots     ? server->RecoverForSlotGameAction()
                                                                  : AppRefresh());
  // A Reset ends this wait as well. The answer is still true then, but PerformRequest sees the
  // changed number and gives up.
  if (isRecovered) {
    // What a new session asks for by itself comes first: if this is refused once more, the queue stands
    // still.
    co_await Until([this, resetsBefore = resets] { return queue.IsIdle() || resets != resetsBefore; });
    KQLog::LogWithFilter(KQLog::LogFilter::NETWORKING, Label(*transaction) + " failure recovery complete");
  } else {
    KQLog::LogError(Label(*transaction) + " recovery failure: FatalFailureEvent will perform reconnect");
  }
  co_return isRecovered;
}

void NetworkManager::Reset() {
  // Requests that are still waiting compare this with their own number, and so don't repeat
  // themselves in the next session.
  ++resets;
  queue.Reset();
  recoveries = {};
  // A start-up answer that is forgotten here may have ended the token.
  queue.SetAuthenticationProvider(nullptr);
  retry.reset();
}

void NetworkManager::SetClientVersion(std::string version) {
  queue.deviceProfile = AuthenticationUtils::BuildDeviceProfile(std::move(version));
}

void NetworkManager::Connect(Callback<std::shared_ptr<StartUpInfo>> onStartupComplete,
                             ConnectionType source) {
  connected = false;
  knowsServerTime = false;
  // The old session's heartbeat goes first, so it can't send anything once the queue has been
  // reset.
  heartbeatManager.reset();
  Reset();
  connectionSource = source;
  connectionStatus = ConnectionFlowStatus::No_Error;
  ReplaceTask(connecting, coConnect(std::move(onStartupComplete)));
  LogLoadEvent("Load_Start");
}

FrameTask NetworkManager::coConnect(Callback<std::shared_ptr<StartUpInfo>> onStartupComplete) {
  // There is no session yet, so the index is asked for without authentication. A recovery would
  // itself need the paths that are only now being fetched.
  Transaction request = index.Get().With(Recovery::None).WithoutAuthentication();
  request.request.headers = {};
  const ServerAnswer<Index> paths = co_await ServerCall<Index>(request);
  if (!paths) co_return;
  // Of all the paths this one can't be done without: the start-up answer brings the token.
  if (paths->GetPath("Startup").empty()) {
    KQLog::LogError("api/index failed to return endpoints: the session can't begin.");
    FatalFailure();
    co_return;
  }
  // The index answer has passed through HandleResponse by now, so a date in its headers would
  // already be known.
  if (!knowsServerTime) {
    const DateTime now = UtcNow();
    KQLog::LogError(
        "Server Time from response headers could not be determined, using device UtcNow, which is " +
        now.Text());
    OnGetServerTime.Raise(now);
  }
  endpointsIndex = *paths;
  const std::pair<std::string_view, ApiController&> areas[] = {
      {"DeviceInfo", deviceInfo}, {"Heartbeat", heartbeat}, {"Startup", startup}, {"Users", users}};
  // The paths have to be set before coAuthenticate, which may post a new device account to
  // `users`, and before coStartUp, which asks `startup`.
  for (const auto& [name, area] : areas) area.SetBasePath(paths->GetPath(name));
  // An index that doesn't name its own path leaves the one that has just worked.
  if (const std::string path = paths->GetPath("Index"); !path.empty()) index.SetBasePath(path);
  GameServer::GetInstance()->InitializeDynamicEndpointControllers(*paths);
  const std::shared_ptr<IAuthenticationProvider> identity = co_await coAuthenticate();
  if (identity) co_await coStartUp(identity, std::move(onStartupComplete));
}

Task<std::shared_ptr<IAuthenticationProvider>> NetworkManager::coAuthenticate() {
  TraceAuthentication("Authenticate called, checking for authentication provider. GetRegisteredProvider()");
  if (auto registered = The<AuthenticationProviderFactory>().GetRegisteredProvider()) {
    TraceAuthentication("GetRegisteredProvider() found, calling startup with found auth provider");
    co_return registered;
  }
  TraceAuthentication("GetRegisteredProvider() did not find an auth provider, getting registration source");
  TraceAuthentication("Auth Provider found from Registration provider, performing provider.Register()");
  // Asked before the account is made, because its password has to be kept on this device. Without
  // room, registration waits until the listener has answered, and then goes on all the same.
  if (!The<ProtectedStore>().HasRoom()) {
    Answer<> told;
    OnAccountNotKept.Raise(told.Callback());
    co_await told;
  }
  const std::string deviceId = AuthenticationUtils::GetDeviceId();
  const std::string adId = AuthenticationUtils::AdvertisingID();
  TraceAuthentication(fmt::format("DeviceAuthenticationProvider is registering with adid: {} \ndeviceID: {}.",
                                  adId, deviceId));
  const ServerAnswer<DeviceAccountCredentials> account = co_await users.PostDeviceUser(deviceId, adId);
  if (!account) co_return nullptr;
  DeviceAuthenticationProvider::SaveCredentials(account->password);
  LogLoadEvent("Load_Authenticate");
  co_return std::make_shared<DeviceAuthenticationProvider>(deviceId, account->password);
}

void NetworkManager::StartUp(Callback<std::shared_ptr<StartUpInfo>> onComplete) {
  TraceAuthentication(
      "Token Authentication Provider no longer valid, startup is getting a new registered provider.");
  // Only a new connection registers: under a new account the call that is being recovered would be another's.
  const auto identity = The<AuthenticationProviderFactory>().GetRegisteredProvider();
  if (identity) {
    StartTask(coStartUp(identity, std::move(onComplete)));
    return;
  }
  KQLog::LogError("The session can't be renewed: the device has no account any more");
  FatalFailure();
}

FrameTask NetworkManager::coStartUp(std::shared_ptr<IAuthenticationProvider> identity,
                                    Callback<std::shared_ptr<StartUpInfo>> onComplete) {
  Device::PrintDeviceInfo();
  // The handler holds the identity by shared pointer, so the reference that it passes on stays
  // valid however late the failure comes.
  const auto handleFailure = [this, identity, onComplete](const ServerFailure& failure) {
    HandleStartUpFailure(failure, *identity, onComplete);
  };
  // An identity without credentials takes the same way as one that the server has refused, without
  // a request being sent.
  if (!identity->HasCredentials()) co_return handleFailure({.errorCode = UNAUTHORIZED});
  co_await ServerCall<StartUpInfo>(startup.Get()
                                       .With(Recovery::None)
                                       .With(Handles::RefusedIdentity)
                                       .MustTell({"AccessToken"})
                                       .As(identity))
      .Then(
          this,
          [this, identity, onComplete](const std::shared_ptr<StartUpInfo>& info) {
            // The order matters: BeginSession installs the new token, so requests made by
            // `onComplete` are sent with it, and OnConnected is raised last, when the start-up
            // information has been taken in.
            identity->PlayerAuthenticated();
            BeginSession(*info);
            onComplete(info);
            SetConnected();
          },
          handleFailure);
}

void NetworkManager::BeginSession(StartUpInfo& info) {
  TraceAuthentication("Token Authentication Provider is now replacing all authentication this session");
  // The token comes before the device information and the heartbeat, since both are sent in the
  // new session.
  queue.SetAuthenticationProvider(std::make_shared<TokenAuthenticationProvider>(info.accessToken));
  info.LoadOverrideConfig();
  LogLoadEvent("Load_StartupInfo");
  if (info.sendDeviceInfo) UploadDeviceInfo();
  // A missing interval becomes 0, with which coBeat ends at once and the session has no heartbeat.
  heartbeatManager = MakeOwned<HeartbeatManager>(heartbeat, info.heartbeatIntervalSeconds.value_or(0));
  heartbeatManager->Start();
}

void NetworkManager::HandleStartUpFailure(const ServerFailure& failure, IAuthenticationProvider& identity,
                                          const Callback<std::shared_ptr<StartUpInfo>>& onComplete) {
  LogLoadEvent("Load_StartupInfo");
  connectionStatus = ConnectionFlowStatus::Error;
  // The server may have given out a new token, and would take the old one for another device's.
  queue.SetAuthenticationProvider(nullptr);
  // The start-up request uses the same rule, so the two agree: anything but a refused identity,
  // such as a lost connection, is left to PerformRequest, which may offer a retry.
  if (!IsHandledByCaller(Handles::RefusedIdentity, failure)) return;
  // The next identity gets its turn with the same `onComplete`, so a recovery that waits for it
  // still hears of a success. Only an identity with nothing behind it leads to an account reset or
  // a failed authentication.
  if (identity.otherwise) {
    StartTask(coStartUp(identity.otherwise, onComplete));
  } else if (ExplanationOf(failure).shouldCreateNewAccount) {
    OnAccountReset.Raise();
  } else {
    identity.PlayerAuthenticationFailed();
  }
}

void NetworkManager::SetConnected() {
  connected = true;
  KeyValueStore& store = The<KeyValueStore>();
  // Saved before OnConnected, so listeners already count this session: after 4 they read 5. A
  // renewed token adds one too, since its start-up also ends here.
  store.SetInteger(SESSION_COUNT_KEY, SessionCount() + 1);
  store.Save();
  OnConnected.Raise();
}

int NetworkManager::SessionCount() const { return The<KeyValueStore>().GetInteger(SESSION_COUNT_KEY); }

void NetworkManager::UploadDeviceInfo() {
  const DeviceFacts& facts = The<DeviceFacts>();
  const Json body = Json::Object({{"DeviceName", facts.name},
                                  {"MemorySizeMegabytes", facts.memoryMegabytes},
                                  {"ModelName", facts.model},
                                  {"OperatingSystemName", facts.operatingSystem},
                                  {"ProcessorName", facts.processor}});
  // The session's beginning doesn't wait for this upload. Success and failure both log the load
  // event; a failure also marks the connection's status.
  ServerCall<>(deviceInfo.Put({}, body).With(Recovery::None).With(Handles::Answers))
      .Then(
          this, [this] { LogLoadEvent("Load_DeviceInfo"); },
          [this] {
            LogLoadEvent("Load_DeviceInfo");
            connectionStatus = ConnectionFlowStatus::Error;
          });
}

Task<bool> NetworkManager::AppRefresh() {
  // Whoever runs the session may put a fuller refresh here; without one, a new token has to do.
  if (const auto& refresh = The<SessionPorts>().appRefresh) co_return co_await refresh();
  co_return co_await coRenewToken();
}

Task<bool> NetworkManager::coRenewToken() {
  Answer<> ended;
  // The callback runs only when a start-up succeeds, so that alone gives `ended` its answer.
  StartUp([giveEnd = ended.Callback()](const auto&) { giveEnd(); });
  co_return co_await ended;
}

void NetworkManager::LogLoadEvent(std::string_view eventId) const {
  // The time is sent in whole milliseconds: 12.5 seconds become 12500.
  const LoadEvent event{std::string(eventId), std::int64_t(RealTime() * 1000), NameOf(connectionSource),
                        NameOf(connectionStatus)};
  KQLog::LogWithFilter(KQLog::LogFilter::NETWORKING,
                       fmt::format("Load Event: eventId[{}] time[{}] source[{}] status[{}]", event.eventId,
                                   event.milliseconds, event.source, event.status));
  OnLoadEvent.Raise(event);
}

}  // namespace Velmora
