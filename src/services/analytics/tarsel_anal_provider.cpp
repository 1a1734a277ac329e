/*
 * Queues selected analytics events with a JSON payload and sends them to the game's own server in
 * batches. The event methods go through Log or LogError to Add, which stamps the event and appends
 * it to _events. OnTick, a pause of the app and the quit listener start SendBatch, which takes
 * events from the front of the queue and removes them only after the server has answered.
 * _isSending keeps two batches from overlapping, and _nextRetryTimeMs holds back new attempts
 * after a failure.
 */
#include "tarsel_anal_provider.h"

#include <algorithm>

#include "anal_service.h"
#include "net/rest/methods/anal_server_methods.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/gameplay_events.h"
#include "runtime/iapplication_services.h"
#include "runtime/time_service.h"

namespace client {

namespace {

constexpr json::Options PayloadOptions{.escapes = json::Escapes::Ascii};

/// The first letter is a Cyrillic "С", because the server expects this spelling.
constexpr const char* ChipsValue = "СhipsValue";

template <class T>
struct Field {
  // The value is held by reference, so a Field must not outlive it. The callers create their
  // fields inside the call of MakePayload.
  const char* name;
  const T& value;
};

// Writes the fields as one JSON object in the order of the arguments. Field{"roundNumber",
// roundNumber} with 3 gives an object whose roundNumber is 3.
template <class... T>
std::string MakePayload(const Field<T>&... fields) {
  json::Writer writer(PayloadOptions);
  writer.Begin('{');
  auto add = [&](const auto& field) {
    writer.AddName(field.name);
    json::Write(writer, field.value);
  };
  (add(fields), ...);
  writer.End('}');
  return writer.TakeText();
}

std::string MakeShopPayload(std::int64_t chips, std::int64_t tickets) {
  return MakePayload(Field{ChipsValue, chips}, Field{"TicketsValue", tickets});
}

// Events that the server refused are only reported here. They have already left the queue and are
// not sent again.
void LogRejectedEvents(const std::vector<data::UserEvent>& batch, const data::UserEventsResult& result) {
  std::string types;
  for (const data::UserEvent& event : batch) {
    types += (types.empty() ? "" : ", ") + event.Type;
  }
  LogWarning("{0}/{1} events were accepted\nSent events: {2}", result.AcceptedEventsCount, batch.size(), types);
  for (const data::UserEvent& rejectedEvent : result.Errors) {
    LogWarning(rejectedEvent.ErrorKey.value_or(""));
  }
}

}  // namespace

TarselAnalProvider::TarselAnalProvider() {
  _lifecycle->AppPaused.Add(this, [this](bool isPaused) {
    if (isPaused) {
      Start(SendBatch());
    }
  });
  // The listener returns the task of SendRemainingEvents.
  _applicationServices->AddQuitListener(*this, [this] { return SendRemainingEvents(); });
}

void TarselAnalProvider::OnStart() {
  _gameplayEvents->SignedIn.Add(this, [this] { _analytics->AddProvider(*this); });
}

void TarselAnalProvider::LogAdImpression(Text, Text source, Text adUnitId, Text adFormat, double revenue,
                                         Text currency) {
  constexpr std::pair<const char*, const char*> EventTypes[] = {
      {"BANNER", "AdImpressionBanner"}, {"REWARDED", "AdImpressionRewarded"}, {"INTER", "AdImpressionInter"}};
  // An ad format outside this table matches no entry and queues nothing.
  for (const auto& [format, eventType] : EventTypes) {
    if (adFormat == format) {
      Log(eventType, MakePayload(Field{"adNetwork", source}, Field{"revenue", revenue}, Field{"currency", currency},
                                 Field{"adUnitId", adUnitId}));
    }
  }
}

void TarselAnalProvider::LogScreenShown(Text screenName) {
  // The left names are those that AnalService::LogScreenShown has already completed with the game.
  // "LobbyScreenQuarn" is queued as "ScreenShown_LobbyScreen_Quarn"; screens not listed are
  // dropped.
  constexpr std::pair<const char*, const char*> LoggedScreens[] = {
      {"LobbyScreenDomino", "LobbyScreen_Domino"},
      {"LobbyScreenQuarn", "LobbyScreen_Quarn"},
      {"GameScreen_Domino_LobbyRoom", "GameScreen_Domino_LobbyRoom"},
      {"GameScreen_Quarn_LobbyRoom", "GameScreen_Quarn_LobbyRoom"},
  };
  for (const auto& [loggedScreen, eventSuffix] : LoggedScreens) {
    if (screenName == loggedScreen) {
      Log(std::string("ScreenShown_") + eventSuffix);
    }
  }
}

void TarselAnalProvider::LogAdRewardedLoadFailed(Text adNetwork, Text errorKey) {
  std::string version = AppRuntimeConfig::GetVersion();
  std::string environment = _config->GetEnvironmentName();
  LogError("AdRewardedLoadFailed", errorKey,
           MakePayload(Field{"adNetwork", adNetwork}, Field{"ClientVersion", version},
                       Field{"ClientEnvironment", environment}));
}

void TarselAnalProvider::LogOpenShop(std::int64_t chipsAmount, std::int64_t ticketsAmount) {
  Log("OpenShop", MakeShopPayload(chipsAmount, ticketsAmount));
}

void TarselAnalProvider::LogOpenContextShop(std::int64_t chipsAmount, std::int64_t ticketsAmount) {
  Log("OpenContextShop", MakeShopPayload(chipsAmount, ticketsAmount));
}

void TarselAnalProvider::LogOfferShowFromCycle(Text offerName) {
  Log("OfferShownFromCycle", MakePayload(Field{"OfferName", offerName}));
}

void TarselAnalProvider::LogOfferTileClicked(Text offerName) {
  Log("OfferTileClicked", MakePayload(Field{"OfferName", offerName}));
}

void TarselAnalProvider::LogSocketDisconnectedWithError(Text errorKey, Text socketName) {
  LogError("SocketDisconnectedWithError", errorKey, MakePayload(Field{"socketName", socketName}));
}

void TarselAnalProvider::LogUserPermissionForNotifications(bool hasPermission) {
  Log("UserPermissionForNotifications", MakePayload(Field{"hasPermission", hasPermission}));
}

void TarselAnalProvider::LogRoundEnded(int roundNumber) {
  Log("RoundEnded", MakePayload(Field{"roundNumber", roundNumber}));
}

void TarselAnalProvider::Log(const std::string& type, std::string payload) {
  LogInfo("[TarselAnalProvider] Log event: " + type + (payload.empty() ? "" : " with payload: " + payload));
  Add({.Type = type, .Success = true, .Payload = std::move(payload)});
}

// Unlike Log, sets an error key, leaves Success at its default and writes nothing to the log.
void TarselAnalProvider::LogError(const std::string& type, const std::string& errorKey, std::string payload) {
  Add({.Type = type, .Payload = std::move(payload), .ErrorKey = errorKey});
}

void TarselAnalProvider::Add(data::UserEvent event) {
  // Stamped when queued, so an event keeps its time however late its batch is sent. Scheduling
  // uses the uptime instead.
  event.TimestampMilliseconds = _time->ServerTimestampMs();
  // Only the first event in an empty queue starts the timer. Later ones do not postpone the batch.
  if (_events.empty()) {
    _nextBatchTimeMs = _time->UptimeMs() + TimeBetweenBatchesMs;
  }
  _events.push_back(std::move(event));
}

void TarselAnalProvider::OnTick() {
  if (_events.empty() || _isSending) {
    return;
  }
  bool isBatchFull = _events.size() >= SendBatchThreshold;
  bool isBatchDue = _time->UptimeMs() >= _nextBatchTimeMs;
  bool isInBackground = !_lifecycle->IsApplicationFocused();  // where the app may be ended, and events would be lost
  if (isBatchFull || isBatchDue || isInBackground) {
    Start(SendBatch());
  }
}

/// Sends all remaining events before the client quits, because they are not saved for the next launch. Gives up after
/// the first failure.
Task<> TarselAnalProvider::SendRemainingEvents() {
  // A running batch must finish first, because its failure would set _nextRetryTimeMs again after
  // the reset below.
  while (_isSending) {
    co_await NextFrame();
  }
  // Lifts the pause after an earlier failure, which would otherwise make SendBatch refuse the last
  // attempt.
  _nextRetryTimeMs = 0;
  while (!_events.empty() && co_await SendBatch()) {
    co_await NextFrame();
  }
}

/// Sends a batch with the oldest events, unless another batch is being sent. Returns false if that fails, or if a batch
/// failed a moment ago.
Task<bool> TarselAnalProvider::SendBatch() {
  bool mustWaitAfterFailure = _nextRetryTimeMs > _time->UptimeMs();
  if (mustWaitAfterFailure) {
    co_return false;
  }
  AtomicBool::Guard guard(_isSending);
  // Returns true because nothing has failed, so SendRemainingEvents goes on and tries again in the
  // next frame.
  if (!guard || _events.empty()) {
    co_return true;
  }
  // Drops the oldest events beyond the limit: with a limit of 100 and 130 events, the first 30 go.
  // This must happen before the batch is taken, since the removal below relies on the batch still
  // being at the front.
  if (_events.size() > MaxQueueLength) {
    _events.erase(_events.begin(), _events.end() - MaxQueueLength);
  }
  auto count = static_cast<std::ptrdiff_t>(std::min(_events.size(), SendBatchThreshold));
  // A copy, so that the events stay queued for another attempt if the request fails.
  std::vector<data::UserEvent> batch(_events.begin(), _events.begin() + count);
  auto result = co_await _server->BatchEvents(batch);
  if (!result.Success()) {
    LogWarning("Failed to send analytics events, {0} are queued", _events.size());
    _nextRetryTimeMs = _time->UptimeMs() + DelayBetweenFailedBatchesMs;
    co_return false;
  }
  // Events added during the request are at the end, so the first `count` are still those of the
  // batch. The iterators are fetched anew because such additions may have moved the storage.
  _events.erase(_events.begin(), _events.begin() + count);
  if (result.Item.AcceptedEventsCount != count) {
    LogRejectedEvents(batch, result.Item);
  }
  co_return true;
}

}  // namespace client
