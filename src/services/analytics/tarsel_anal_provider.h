#pragma once

#include <deque>

#include "client.h"
#include "data/analytics.h"
#include "engine/core/scope.h"
#include "ianalytic_provider.h"
#include "util/atomic_bool.h"

namespace client {

class AnalServerMethods;
class AnalService;
class AppRuntimeConfig;
class ComponentLifecycleService;
class GameplayEvents;
class IApplicationServices;
class TimeService;

/// Sends analytics events in batches to our own server after the player has signed in. Retries failed batches. Queues
/// up to MaxQueueLength events.
class TarselAnalProvider : public Service, public IAnalyticProvider {
 public:
  TarselAnalProvider();

  void LogAdImpression(Text platform, Text source, Text adUnitId, Text adFormat, double revenue,
                       Text currency) override;
  void LogScreenShown(Text screenName) override;
  void LogFirstGameAction() override { Log("FirstGameAction"); }
  void LogGameEnded() override { Log("GameEnded"); }
  void LogLobbyRoomSettingsChanged() override { Log("LobbyRoomSettingsChanged"); }
  void LogAdRewardedLoadFailed(Text adNetwork, Text errorKey) override;
  void LogOpenShop(std::int64_t chipsAmount, std::int64_t ticketsAmount) override;
  void LogOpenContextShop(std::int64_t chipsAmount, std::int64_t ticketsAmount) override;
  void LogOfferShowFromCycle(Text offerName) override;
  void LogOfferTileClicked(Text offerName) override;
  void LogErrorUnexpectedTableReset(Text errorKey) override { LogError("ErrorUnexpectedTableReset", errorKey); }
  void LogSocketDisconnectedWithError(Text errorKey, Text socketName) override;
  void LogUserPermissionForNotifications(bool hasPermission) override;
  void LogRoundEnded(int roundNumber) override;

 private:
  static constexpr std::size_t SendBatchThreshold = 25;
  static constexpr std::size_t MaxQueueLength = 1000;
  static constexpr std::int64_t DelayBetweenFailedBatchesMs = 3000;
  static constexpr std::int64_t TimeBetweenBatchesMs = 10000;

  void OnStart() override;
  void OnTick() override;

  // `payload` is a JSON object or empty.
  void Log(const std::string& type, std::string payload = "");
  void LogError(const std::string& type, const std::string& errorKey, std::string payload = "");
  void Add(data::UserEvent event);

  Task<bool> SendBatch();
  Task<> SendRemainingEvents();

  Inject<GameplayEvents> _gameplayEvents;
  Inject<AnalService> _analytics;
  Inject<AnalServerMethods> _server;
  Inject<TimeService> _time;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<IApplicationServices> _applicationServices;
  Inject<AppRuntimeConfig> _config;
  std::deque<data::UserEvent> _events;  // oldest first
  AtomicBool _isSending;

  // In device uptime, because the server time can be corrected backwards.
  std::int64_t _nextBatchTimeMs = 0;
  std::int64_t _nextRetryTimeMs = 0;  // earliest time of the next attempt after a failure
};

}  // namespace client
