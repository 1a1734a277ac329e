#pragma once

#include <string>

#include "data/avatars.h"
#include "data/configs.h"
#include "data/games.h"
#include "data/tutorial.h"

namespace service {

/// The configuration that the service sends to clients, and checks that depend on it. The values are in configs.cpp.
struct Configs {
  Configs();

  data::AppConfig app;
  data::ProfileConfig profile;
  data::LocalNotificationsConfig notifications;
  data::TutorialConfigResponse tutorial;
  data::PhotosProfileLimit photos{.DefaultLimit = 5, .VipLimit = 10};
  data::QuarnLobbyConfig quarn;
  data::DominoLobbyConfig domino;

  /// Returns true if players can open a table with these settings.
  bool Allows(const data::RoomSettingsOf<data::QuarnGame>& settings) const;
  bool Allows(const data::RoomSettingsOf<data::DominoGame>& settings) const;

  static constexpr int CardsPerSeat = 6;

  /// Returns the error key of the first rule that the name breaks, or an empty string if it is valid.
  std::string ValidatePlayerName(const std::string& playerName) const;
};

}  // namespace service
