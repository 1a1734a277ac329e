/*
 * Receives the app's analytics calls and passes each event through Forward to the providers held
 * in _providers. Several methods decide first whether an event is worth passing, or under what
 * name, so providers get events that are already filtered and renamed. OnStart connects the
 * service to focus changes and avatar updates. The focus time and the disconnect flag are shared
 * by the methods at the end, which together decide whether a lost connection is reported.
 */
#include "anal_service.h"

#include <algorithm>

#include "data/avatars.h"
#include "data/configs.h"
#include "data/player_profile_data.h"
#include "firebase_anal_provider.h"
#include "logging_anal_provider.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"

namespace client {

/// Leaves out TarselAnalProvider, which adds itself after the sign-in.
AnalService::AnalService() {
  if (_loggingProvider) {
    AddProvider(*_loggingProvider);
  }
  if (_firebaseProvider) {
    AddProvider(*_firebaseProvider);
  }
}

void AnalService::OnStart() {
  _lifecycle->AppFocus.Add(this, &AnalService::ResetLastFocusEventTime);
  _profileUpdates->RegisterCommand<data::AvatarUpdateResult>(this, &AnalService::LogAvatarChange);
}

/// Logs that the player has opened a screen. If both games have a screen of that name, adds the name of the current
/// game.
void AnalService::LogScreenShown(Text screenName) {
  bool isPartOfAnotherScreen = screenName == "ImageCropper";
  if (isPartOfAnotherScreen) {
    return;
  }
  // The expanded names are compared literally in TarselAnalProvider::LogScreenShown, such as
  // "LobbyScreenDomino" for the domino lobby, so a pattern must be changed in both places. Without
  // a config, the plain name is sent.
  constexpr std::pair<std::string_view, const char*> GameSpecificNames[] = {
      {"LobbyScreen", "LobbyScreen{0}"},
      {"GameOverScreen_LobbyRoom", "GameOverScreen_{0}_LobbyRoom"},
      {"SettingsDialog", "{0}SettingsDialog"},
      {"TableSettingsDialog", "TableSettingsDialog_{0}"},
  };
  std::string name = screenName;
  auto found = std::ranges::find(GameSpecificNames, name, &std::pair<std::string_view, const char*>::first);
  if (found != std::end(GameSpecificNames) && _config) {
    name = Format(found->second, {json::NameOf(_config->Environment().Game)});
  }
  Forward(&IAnalyticProvider::LogScreenShown, name);
}

void AnalService::LogPopupShown(Text popupName) {
  Forward(&IAnalyticProvider::LogPopupShown, popupName);
  bool isContextShop = popupName == "NotEnoughResourcePopup";
  if (isContextShop) {
    const auto& wallet = _playerProfileService->PlayerProfile().Wallet;
    Forward(&IAnalyticProvider::LogOpenContextShop, wallet.Chips, wallet.Tickets);
  }
}

// Expects the bets in ascending order. With bets of 100 and 500, 99 chips log the first event, 100
// to 499 the second, and 500 nothing.
void AnalService::LogChipsAndBets(std::int64_t chips, const std::vector<data::BetConfig>& bets) {
  if (bets.size() < 2) {
    return;
  }
  if (chips < bets[0].Bet) {
    Forward(&IAnalyticProvider::LogChipsLessThanFirstBet);
  } else if (chips < bets[1].Bet) {
    Forward(&IAnalyticProvider::LogChipsLessThanSecondBet);
  }
}

// Compares for equality, so a total that jumps from 4 to 6 logs nothing, and a repeated call with
// 5 logs the event again.
void AnalService::LogGamesPlayed(int gamesTotal) {
  if (gamesTotal == 1) {
    Forward(&IAnalyticProvider::LogGamesPlayed_1);
  } else if (gamesTotal == 5) {
    Forward(&IAnalyticProvider::LogGamesPlayed_5);
  } else if (gamesTotal == 10) {
    Forward(&IAnalyticProvider::LogGamesPlayed_10);
  }
}

void AnalService::LogLobbyRoomSettingsChanged() {
  if (_changeSettingsAnalyticRateLimiter.TryCapturePerformAction()) {
    Forward(&IAnalyticProvider::LogLobbyRoomSettingsChanged);
  }
}

void AnalService::LogOfferShown(Text offerName, data::OfferShownSource source) {
  if (source == data::OfferShownSource::FromWidget) {
    Forward(&IAnalyticProvider::LogOfferTileClicked, offerName);
  } else if (source == data::OfferShownSource::FromCycle) {
    Forward(&IAnalyticProvider::LogOfferShowFromCycle, offerName);
  }
}

void AnalService::LogSocketDisconnectedWithError(Text socketName, Text errorKey) {
  // After a focus at 50000 ms, an error at 59999 ms is ignored and one at 60000 ms is logged. As
  // the stored time starts at 0, errors in the first ten seconds of uptime are ignored too.
  bool hasJustGainedFocus = _time->UptimeMs() < _lastFocusEventTimeMs + SocketErrorTimeoutAfterAppFocusMs;
  if (_shouldSendSocketDisconnectedEvent && _lifecycle->IsApplicationFocused() && !hasJustGainedFocus) {
    Forward(&IAnalyticProvider::LogSocketDisconnectedWithError, errorKey, socketName);  // in the provider's order
  }
}

void AnalService::ResetLastFocusEventTime() { _lastFocusEventTimeMs = _time->UptimeMs(); }

void AnalService::EnableSocketDisconnectedEvent() {
  // Restarts the ten-second window, so that late errors from the disabled period are not reported.
  ResetLastFocusEventTime();
  _shouldSendSocketDisconnectedEvent = true;
}

}  // namespace client
