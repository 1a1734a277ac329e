#pragma once

#include <string>

#include "data/avatars.h"
#include "data/configs.h"
#include "data/games.h"
#include "data/tutorial.h"

namespace service {

/// What the service offers and allows. It is all in configs.cpp.
struct Configs {
  Configs();

  data::AppConfig app;
  data::ProfileConfig profile;
  data::FeaturesConfig features;
  data::LocalNotificationsConfig notifications;
  data::TutorialConfigResponse tutorial;
  data::PhotosProfileLimit photos{.DefaultLimit = 5, .VipLimit = 10};
  data::QuarnLobbyConfig quarn;
  data::DominoLobbyConfig domino;

  /// Whether a table can be opened with these settings.
  bool Allows(const data::RoomSettingsOf<data::QuarnGame>& settings) const;
  bool Allows(const data::RoomSettingsOf<data::DominoGame>& settings) const;

  static constexpr int CardsPerSeat = 6;

  /// The error of the first rule that the name breaks, or an empty text.
  std::string FindFaultWith(const std::string& playerName) const;
};

}  // namespace service
