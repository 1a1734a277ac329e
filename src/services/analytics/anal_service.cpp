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

AnalService::AnalService() {
  if (_log) {
    AddProvider(*_log);
  }
  if (_firebase) {
    AddProvider(*_firebase);
  }
}

void AnalService::OnStart() {
  _lifecycle->AppFocus.Add(this, &AnalService::ResetLastFocusEventTime);
  _profilePipe->RegisterCommand<data::AvatarUpdateResult>(this, &AnalService::LogAvatarChange);
}

/// What both games share counts as a screen of each. Some screens are parts of others to those who count.
void AnalService::LogScreenShown(Text screenName) {
  constexpr std::pair<std::string_view, const char*> OfGames[] = {
      {"LobbyScreen", "LobbyScreen{0}"},
      {"GameOverScreen_LobbyRoom", "GameOverScreen_{0}_LobbyRoom"},
      {"SettingsDialog", "{0}SettingsDialog"},
      {"TableSettingsDialog", "TableSettingsDialog_{0}"},
      {"ImageCropper", ""},
  };
  std::string name = screenName;
  auto ofGame = std::ranges::find(OfGames, name, &std::pair<std::string_view, const char*>::first);
  if (ofGame != std::end(OfGames) && _config) {
    name = Format(ofGame->second, {json::NameOf(_config->Environment().Game)});
  }
  if (!name.empty()) {
    Tell(&IAnalyticProvider::LogScreenShown, name);
  }
}

void AnalService::LogPopupShown(Text popupName) {
  Tell(&IAnalyticProvider::LogPopupShown, popupName);
  if (popupName == "NotEnoughResourcePopup") {
    const auto& wallet = _playerProfileService->PlayerProfile().Wallet;
    Tell(&IAnalyticProvider::LogOpenContextShop, wallet.Chips, wallet.Tickets);
  }
}

void AnalService::LogChipsAndBets(std::int64_t chips, const std::vector<data::BetConfig>& bets) {
  if (bets.size() < 2) {
    return;
  }
  if (chips < bets[0].Bet) {
    Tell(&IAnalyticProvider::LogChipsLessThanFirstBet);
  } else if (chips < bets[1].Bet) {
    Tell(&IAnalyticProvider::LogChipsLessThanSecondBet);
  }
}

void AnalService::LogGamesPlayed(int gamesTotal) {
  if (gamesTotal == 1) {
    Tell(&IAnalyticProvider::LogGamesPlayed_1);
  } else if (gamesTotal == 5) {
    Tell(&IAnalyticProvider::LogGamesPlayed_5);
  } else if (gamesTotal == 10) {
    Tell(&IAnalyticProvider::LogGamesPlayed_10);
  }
}

void AnalService::LogLobbyRoomSettingsChanged() {
  if (_changeSettingsAnalyticRateLimiter.TryCapturePerformAction()) {
    Tell(&IAnalyticProvider::LogLobbyRoomSettingsChanged);
  }
}

void AnalService::LogOfferShown(Text offerName, data::OfferShownSource source) {
  if (source == data::OfferShownSource::FromWidget) {
    Tell(&IAnalyticProvider::LogOfferTileClicked, offerName);
  } else if (source == data::OfferShownSource::FromCycle) {
    Tell(&IAnalyticProvider::LogOfferShowFromCycle, offerName);
  }
}

void AnalService::LogSocketDisconnectedWithError(Text socketName, Text errorKey) {
  bool isQuiet = _time->UptimeMs() < _lastFocusEventTimeMs + SocketErrorTimeoutAfterAppFocusMs;
  if (_shouldSendSocketDisconnectedEvent && _lifecycle->IsApplicationFocused() && !isQuiet) {
    Tell(&IAnalyticProvider::LogSocketDisconnectedWithError, errorKey, socketName);
  }
}

void AnalService::ResetLastFocusEventTime() { _lastFocusEventTimeMs = _time->UptimeMs(); }

void AnalService::EnableSocketDisconnectedEvent() {
  ResetLastFocusEventTime();
  _shouldSendSocketDisconnectedEvent = true;
}

}  // namespace client
