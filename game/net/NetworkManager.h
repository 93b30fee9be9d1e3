#pragma once
#include <memory>
#include <string>

#include "engine/tasks/Callback.h"
#include "engine/tasks/Owner.h"
#include "engine/value/DateTime.h"
#include "game/framework/Manager.h"
#include "game/framework/WorldEvent.h"
#include "game/net/models/Index.h"
#include "game/net/operations/AccountControllers.h"
#include "game/net/requests/RequestQueue.h"
#include "game/net/requests/ServerCall.h"

namespace Velmora {

class HeartbeatManager;
struct StartUpInfo;

NAMED_ENUM(ConnectionType, Initial, Reconnect);

/// How long the game took to come so far, for the analysts.
struct LoadEvent {
  std::string eventId;  ///< "Load_Start", "Load_Authenticate" ...
  std::int64_t milliseconds = 0;
  std::string source, status;
};

/// The connection to the game's server: it begins the session, takes every server call to its end, and tells
/// how the network fares.
class NetworkManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<NetworkManager> GetInstance() { return Manager::GetInstance<NetworkManager>(); }
  NetworkManager();
  ~NetworkManager() override;

  // What others can hear of
  static inline const WorldEvent<> OnNetworkRequestStarted, OnNetworkRequestComplete;
  /// The server can't be reached. The callback sends the request again; until then all others wait.
  static inline const WorldEvent<Callback<>> OnNetworkError;
  static inline const WorldEvent<> OnNetworkRestored, OnNetworkPaused;
  /// The session is lost and has to be restarted.
  static inline const WorldEvent<> OnFatalFailure;
  static inline const WorldEvent<> OnRestartSession;
  /// Play is over until the player has another version, or comes back to this device.
  static inline const WorldEvent<> OnUpgradeRequired, OnMultipleDeviceActivity;
  /// The server wants a new account for this device.
  static inline const WorldEvent<> OnAccountReset;
  /// This device can't store an account, so one that is made now ends with this run. The callback has it
  /// made.
  static inline const WorldEvent<Callback<>> OnAccountNotKept;
  /// The server's clock, in UTC: with every answer.
  static inline const WorldEvent<DateTime> OnGetServerTime;
  static inline const WorldEvent<> OnConnected;
  static inline const WorldEvent<LoadEvent> OnLoadEvent;

  static constexpr Raiser FatalFailure{OnFatalFailure}, RestoreNetwork{OnNetworkRestored},
      PauseNetwork{OnNetworkPaused}, RestartSession{OnRestartSession};

  // The session
  void SetRootUrl(std::string url) { queue.rootUrl = std::move(url); }
  void SetClientVersion(std::string version);
  /// Who plays, for requests that must know. A connection finds this out itself.
  void SetAuthenticationProvider(std::shared_ptr<IAuthenticationProvider> provider) {
    queue.SetAuthenticationProvider(std::move(provider));
  }
  /// Tells the identity under which requests travel now that the server has not accepted it.
  void PlayerAuthenticationFailed() { queue.PlayerAuthenticationFailed(); }
  /// Begins anew: asks for the index, registers the device if the server doesn't know it, and fetches the
  /// start-up answer, which `onStartupComplete` takes. Whatever was under way is forgotten.
  void Connect(Callback<std::shared_ptr<StartUpInfo>> onStartupComplete, ConnectionType source);
  /// Only fetches the start-up answer again.
  void StartUp(Callback<std::shared_ptr<StartUpInfo>> onComplete);
  /// The same for who waits, until he can play on; tells whether he can.
  Task<bool> AppRefresh();
  /// The base path of a game; empty when the server has no such game.
  std::string GetEndpoint(std::string_view game) const { return endpointsIndex.GetGamesPath(game); }
  bool IsConnected() const { return connected; }
  /// How often this device has started a session.
  int SessionCount() const;
  /// No request goes out until the player has asked to try again.
  bool IsRetryOffered() const { return retry.has_value(); }
  void LogLoadEvent(std::string_view eventId) const;
  void OnNetworkDelaySeen() { connectionStatus = ConnectionFlowStatus::Delay; }

  // Requests
  using Success = Callback<const std::shared_ptr<void>&>;
  using Failure = Callback<const ServerFailure&>;
  /// Takes a call to its end, through retries and recovery. Whoever has a ServerCall doesn't need this.
  Task<ServerAnswer<>> PerformRequest(std::shared_ptr<const Transaction> transaction, Success success,
                                      Failure failure, RequestQueue::Place place = RequestQueue::Place::Last);
  /// Forgets all requests: nobody hears of them, and whoever waits for one gets none.
  void Reset();
  /// The same for the one that is under way.
  void CancelActiveRequest() { queue.CancelActiveRequest(); }
  /// Whether none is under way, waits to be sent, or to be sent again.
  bool IsQueueEmpty() const { return queue.IsIdle() && !recoveries.IsLocked(); }

 private:
  NAMED_MEMBER_ENUM(ConnectionFlowStatus, No_Error, Error, Delay);
  enum class NextStep {
    End,          ///< the caller copes
    SessionEnds,  ///< he can't, and nobody else
    Repeat,
    OfferRetry,
    Recover,
  };
  struct Attempt {
    bool isFirst = true;
    /// Of the repetitions that the player isn't asked for there is only one.
    bool mayRepeat = true;
    /// The server may have done it at an earlier one.
    bool mayHaveActed = false;
  };

  FrameTask coConnect(Callback<std::shared_ptr<StartUpInfo>> onStartupComplete);
  FrameTask coStartUp(std::shared_ptr<IAuthenticationProvider> identity,
                      Callback<std::shared_ptr<StartUpInfo>> onComplete);
  /// With whom a session begins; all later requests travel with the token that the start-up answer brings.
  Task<std::shared_ptr<IAuthenticationProvider>> coAuthenticate();
  void BeginSession(StartUpInfo& info);
  void HandleStartUpFailure(const ServerFailure& failure, IAuthenticationProvider& identity,
                            const Callback<std::shared_ptr<StartUpInfo>>& onComplete);
  void SetConnected();
  void UploadDeviceInfo();

  std::optional<ServerFailure> WhyNotSent(const Transaction& transaction) const;
  void HandleResponse(const Transaction& transaction, const HttpAnswer& response);
  /// Tells all whom the answer concerns, and lets the next request go.
  void Deliver(const Transaction& transaction, Stake stake, const std::shared_ptr<void>& answer,
               const Success& success);
  /// Tells whom it concerns, and answers what is left to do.
  NextStep HandleFailure(const ServerFailure& why, const Transaction& transaction, const Attempt& attempt,
                         const Failure& failure);
  NextStep StepAfter(const ServerFailure& failure, const Transaction& transaction,
                     const Attempt& attempt) const;
  Task<bool> coOfferRetry();
  void Retry();
  Task<bool> coRecover(std::shared_ptr<const Transaction> transaction);
  /// Asks whether the server has done what `transaction` wanted. If so, answers what it would have answered;
  /// an empty pointer means that it hasn't, and none at all that nobody can tell.
  Task<std::optional<std::shared_ptr<void>>> coFindLostAnswer(std::shared_ptr<const Transaction> transaction);
  Task<bool> coRenewToken();

  RequestQueue queue;
  /// One for each request that was refused and is to be sent again.
  LockCount recoveries;
  ApiController index{"index"}, startup, deviceInfo, heartbeat;
  UsersController users;
  Index endpointsIndex;
  Owned<HeartbeatManager> heartbeatManager;
  TaskHandle connecting;
  std::optional<Answer<>::Giver> retry;
  int resets = 0;  // a call from before the last one goes no further
  bool connected = false;
  bool knowsServerTime = false;
  ConnectionType connectionSource = ConnectionType::Initial;
  ConnectionFlowStatus connectionStatus = ConnectionFlowStatus::No_Error;
};

}  // namespace Velmora
