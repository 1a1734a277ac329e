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

/// Takes all that is worth counting, and hands it to every provider. One that is added later does not learn what was
/// before; one that ends is told no more.
class AnalService : public Service {
 public:
  using Text = const EventText&;

  AnalService();

  void OnStart() override;

  template <std::derived_from<IAnalyticProvider> Provider>
  void AddProvider(Provider& provider) {
    _providers.Add(&provider);
  }

  void SetUserId(Text userId) { Tell(&IAnalyticProvider::SetUserId, userId); }
  void LogAdImpression(Text platform, Text source, Text adUnitId, Text adFormat, double revenue, Text currency) {
    Tell(&IAnalyticProvider::LogAdImpression, platform, source, adUnitId, adFormat, revenue, currency);
  }
  void LogScreenShown(Text screenName);
  void LogPopupShown(Text popupName);
  void LogLoginButtonClicked(Text authProvider) { Tell(&IAnalyticProvider::LogLoginButtonClicked, authProvider); }
  void LogLoginSuccess(Text authProvider) { Tell(&IAnalyticProvider::LogLoginSuccess, authProvider); }
  void LogLoginFailed(Text authProvider, Text error) { Tell(&IAnalyticProvider::LogLoginFailed, authProvider, error); }
  void LogFirstGameAction() { Tell(&IAnalyticProvider::LogFirstGameAction); }
  void LogGameStarted() { Tell(&IAnalyticProvider::LogGameStarted); }
  void LogGameEnded() { Tell(&IAnalyticProvider::LogGameEnded); }
  void LogSmile(Text smileId) { Tell(&IAnalyticProvider::LogSmile, smileId); }
  void LogPhrase(Text phraseId) { Tell(&IAnalyticProvider::LogPhrase, phraseId); }
  void LogDailyBonusClaimed(int dayNum) { Tell(&IAnalyticProvider::LogDailyBonusClaimed, dayNum); }
  void LogEarnVirtualCurrency(const data::ResourceData& resource) {
    Tell(&IAnalyticProvider::LogEarnVirtualCurrency, resource);
  }
  void LogSpendVirtualCurrency(const data::ResourceData& resource) {
    Tell(&IAnalyticProvider::LogSpendVirtualCurrency, resource);
  }
  void LogLike() { Tell(&IAnalyticProvider::LogLike); }
  void LogAvatarChange() { Tell(&IAnalyticProvider::LogAvatarChange); }
  void LogMessageSent() { Tell(&IAnalyticProvider::LogMessageSent); }
  void LogSendFriendRequest() { Tell(&IAnalyticProvider::LogSendFriendRequest); }
  void LogAcceptFriendRequest() { Tell(&IAnalyticProvider::LogAcceptFriendRequest); }
  void LogDeclineFriendRequest() { Tell(&IAnalyticProvider::LogDeclineFriendRequest); }
  void LogFirstLaunch() { Tell(&IAnalyticProvider::LogFirstLaunch); }
  void LogAdRewardedLoadFailed(Text adNetwork, Text errorKey) {
    Tell(&IAnalyticProvider::LogAdRewardedLoadFailed, adNetwork, errorKey);
  }
  void LogOpenShop(std::int64_t chipsAmount, std::int64_t ticketsAmount) {
    Tell(&IAnalyticProvider::LogOpenShop, chipsAmount, ticketsAmount);
  }
  void LogErrorUnexpectedTableReset(Text errorKey) { Tell(&IAnalyticProvider::LogErrorUnexpectedTableReset, errorKey); }
  void LogUserPermissionForNotifications(bool hasPermission) {
    Tell(&IAnalyticProvider::LogUserPermissionForNotifications, hasPermission);
  }
  void LogRoundEnded(int roundNumber) { Tell(&IAnalyticProvider::LogRoundEnded, roundNumber); }

  /// Counts who can't pay the two lowest bets.
  void LogChipsAndBets(std::int64_t chips, const std::vector<data::BetConfig>& bets);

  /// Counts the first, the fifth and the tenth game.
  void LogGamesPlayed(int gamesTotal);

  /// Counts no more than one change in three seconds.
  void LogLobbyRoomSettingsChanged();

  void LogOfferShown(Text offerName, data::OfferShownSource source);

  /// Counts what breaks while the player looks at the game. `socketName` is the class of the hub.
  void LogSocketDisconnectedWithError(Text socketName, Text errorKey);

  /// Right after this, and while they are disabled, broken connections are nobody's fault.
  void ResetLastFocusEventTime();
  void DisableSocketDisconnectedEvent() { _shouldSendSocketDisconnectedEvent = false; }
  void EnableSocketDisconnectedEvent();

 private:
  static constexpr std::int64_t SocketErrorTimeoutAfterAppFocusMs = 10000;

  template <class... Parameters, class... Arguments>
  void Tell(void (IAnalyticProvider::*event)(Parameters...), const Arguments&... arguments) {
    _providers.Invoke(event, arguments...);
  }

  InjectIfAny<AppRuntimeConfig> _config;
  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  InjectIfAny<LoggingAnalProvider> _log;
  InjectIfAny<FirebaseAnalProvider> _firebase;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<TimeService> _time;
  ActionHandlersContainer<IAnalyticProvider> _providers;
  RateLimiter _changeSettingsAnalyticRateLimiter{3};
  std::int64_t _lastFocusEventTimeMs = 0;
  bool _shouldSendSocketDisconnectedEvent = true;
};

}  // namespace client
