#pragma once

#include "client.h"
#include "data/offers.h"
#include "engine/core/scope.h"
#include "event_text.h"
#include "ianalytic_provider.h"
#include "util/action_handlers_container.h"
#include "util/data_pipe.h"
#include "util/rate_limiter.h"

namespace data {
struct BetConfig;
struct PlayerProfileData;
}  // namespace data

namespace client {

class AppRuntimeConfig;
class ComponentLifecycleService;
class FirebaseAnalProvider;
class LoggingAnalProvider;
class PlayerProfileService;
class TimeService;

/// Forwards analytics events to all analytics providers. A provider receives only events that are logged after
/// AddProvider. It is removed automatically when it is destroyed.
class AnalService : public Service {
 public:
  using Text = const EventText&;

  AnalService();

  void OnStart() override;

  template <std::derived_from<IAnalyticProvider> Provider>
  void AddProvider(Provider& provider) {
    _providers.Add(&provider);
  }

  void SetUserId(Text userId) { Forward(&IAnalyticProvider::SetUserId, userId); }
  void LogAdImpression(Text platform, Text source, Text adUnitId, Text adFormat, double revenue, Text currency) {
    Forward(&IAnalyticProvider::LogAdImpression, platform, source, adUnitId, adFormat, revenue, currency);
  }
  void LogScreenShown(Text screenName);
  void LogPopupShown(Text popupName);
  void LogLoginButtonClicked(Text authProvider) { Forward(&IAnalyticProvider::LogLoginButtonClicked, authProvider); }
  void LogLoginSuccess(Text authProvider) { Forward(&IAnalyticProvider::LogLoginSuccess, authProvider); }
  void LogLoginFailed(Text authProvider, Text error) {
    Forward(&IAnalyticProvider::LogLoginFailed, authProvider, error);
  }
  void LogFirstGameAction() { Forward(&IAnalyticProvider::LogFirstGameAction); }
  void LogGameStarted() { Forward(&IAnalyticProvider::LogGameStarted); }
  void LogGameEnded() { Forward(&IAnalyticProvider::LogGameEnded); }
  void LogSmile(Text smileId) { Forward(&IAnalyticProvider::LogSmile, smileId); }
  void LogPhrase(Text phraseId) { Forward(&IAnalyticProvider::LogPhrase, phraseId); }
  void LogDailyBonusClaimed(int dayNum) { Forward(&IAnalyticProvider::LogDailyBonusClaimed, dayNum); }
  void LogEarnVirtualCurrency(const data::ResourceData& resource) {
    Forward(&IAnalyticProvider::LogEarnVirtualCurrency, resource);
  }
  void LogSpendVirtualCurrency(const data::ResourceData& resource) {
    Forward(&IAnalyticProvider::LogSpendVirtualCurrency, resource);
  }
  void LogLike() { Forward(&IAnalyticProvider::LogLike); }
  void LogAvatarChange() { Forward(&IAnalyticProvider::LogAvatarChange); }
  void LogMessageSent() { Forward(&IAnalyticProvider::LogMessageSent); }
  void LogSendFriendRequest() { Forward(&IAnalyticProvider::LogSendFriendRequest); }
  void LogAcceptFriendRequest() { Forward(&IAnalyticProvider::LogAcceptFriendRequest); }
  void LogDeclineFriendRequest() { Forward(&IAnalyticProvider::LogDeclineFriendRequest); }
  void LogFirstLaunch() { Forward(&IAnalyticProvider::LogFirstLaunch); }
  void LogAdRewardedLoadFailed(Text adNetwork, Text errorKey) {
    Forward(&IAnalyticProvider::LogAdRewardedLoadFailed, adNetwork, errorKey);
  }
  void LogOpenShop(std::int64_t chipsAmount, std::int64_t ticketsAmount) {
    Forward(&IAnalyticProvider::LogOpenShop, chipsAmount, ticketsAmount);
  }
  void LogErrorUnexpectedTableReset(Text errorKey) {
    Forward(&IAnalyticProvider::LogErrorUnexpectedTableReset, errorKey);
  }
  void LogUserPermissionForNotifications(bool hasPermission) {
    Forward(&IAnalyticProvider::LogUserPermissionForNotifications, hasPermission);
  }
  void LogRoundEnded(int roundNumber) { Forward(&IAnalyticProvider::LogRoundEnded, roundNumber); }

  /// Logs an event if the player cannot afford the lowest or the second-lowest bet.
  void LogChipsAndBets(std::int64_t chips, const std::vector<data::BetConfig>& bets);

  /// Logs an event after the player's first, fifth and tenth game.
  void LogGamesPlayed(int gamesTotal);

  /// Logs a change of the room settings. Logs at most one such event every three seconds.
  void LogLobbyRoomSettingsChanged();

  void LogOfferShown(Text offerName, data::OfferShownSource source);

  /// Logs a lost connection. Ignores errors that occur while the app is in the background or shortly after it has
  /// regained focus. `socketName` is the hub's SocketType().
  void LogSocketDisconnectedWithError(Text socketName, Text errorKey);

  /// Stops logging disconnects for ten seconds, because they are expected when the app regains focus.
  void ResetLastFocusEventTime();

  // Disconnects are not logged while an ad is shown.
  void DisableSocketDisconnectedEvent() { _shouldSendSocketDisconnectedEvent = false; }
  void EnableSocketDisconnectedEvent();

 private:
  static constexpr std::int64_t SocketErrorTimeoutAfterAppFocusMs = 10000;

  template <class... Parameters, class... Arguments>
  void Forward(void (IAnalyticProvider::*event)(Parameters...), const Arguments&... arguments) {
    _providers.Invoke(event, arguments...);
  }

  InjectOptional<AppRuntimeConfig> _config;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  InjectOptional<LoggingAnalProvider> _loggingProvider;
  InjectOptional<FirebaseAnalProvider> _firebaseProvider;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<TimeService> _time;
  ActionHandlersContainer<IAnalyticProvider> _providers;
  RateLimiter _changeSettingsAnalyticRateLimiter{3};
  std::int64_t _lastFocusEventTimeMs = 0;
  bool _shouldSendSocketDisconnectedEvent = true;
};

}  // namespace client
