#pragma once

#include "client_settings_component.h"
#include "data/player_save.h"
#include "engine/json/enumerator.h"
#include "services/saves/player_storage_service.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

class ClientSettingsService;
class DominoClientSettingsService;

/// One thing that players choose for a game. An open table follows at once.
class GameSetting : public Component {
 public:
  Event<> SettingsChanged;  // by the player
};

/// The page of a game, whose template has the settings of that game.
class SettingsTabGameplay : public ClientSettingsComponent {
 public:
  SettingsTabGameplay();

  void SaveSettings() override;

 private:
  Inject<ClientSettingsService> _clientSettings;
};

/// How the hand is sorted, as far as one enumeration says it.
template <class Mode>
class SortingSetting : public GameSetting {
 protected:
  explicit SortingSetting(Mode data::PlayerSortSettings::* mode) {
    _toggles->SetQuietly(json::NameOf(Sorting().*mode));
    _toggles->Changed.Add(this, [this, mode](const std::string& name) {
      data::PlayerSortSettings sorting = Sorting();
      sorting.*mode = json::ValueOf<Mode>(name);
      _playerStorage->Set(&data::QuarnPlayerSave::PlayerSortSettings, sorting);
      SettingsChanged.Raise();
    });
  }

 private:
  data::PlayerSortSettings Sorting() const {
    return _playerStorage->Value().PlayerSortSettings.value_or(data::PlayerSortSettings());
  }

  Inject<QuarnPlayerStorageService> _playerStorage;
  Child<ToggleGroup> _toggles{"toggles"};
};

class PlayerInputCardsSortingController : public SortingSetting<data::GenericSortMode> {
 public:
  PlayerInputCardsSortingController() : SortingSetting(&data::PlayerSortSettings::GenericSortMode) {}
};

class PlayerInputTrumpsSorting : public SortingSetting<data::TrumpSortingMode> {
 public:
  PlayerInputTrumpsSorting() : SortingSetting(&data::PlayerSortSettings::TrumpSortingMode) {}
};

/// Whether a tap plays a card, and if so how many it takes.
class PlayerInputTapSettingsController : public GameSetting {
 public:
  PlayerInputTapSettingsController();

 private:
  void Choose(data::PlayerInputTapSettings tap);
  void Show();

  Inject<IPlayerStorageService> _playerStorage;
  Child<Toggle> _tap{"tap"};
  Child<ToggleGroup> _tapSettings{"tapSettings"};
  Child<Animator> _animator{"animator"};
};

/// Whether messages come while one plays.
class PlayerInputTableNotificationsController : public GameSetting {
 public:
  PlayerInputTableNotificationsController();

 private:
  Inject<IPlayerStorageService> _playerStorage;
  Child<Toggle> _tableNotifications{"tableNotifications"};
};

/// The dots on the tiles of Domino. The server hears of them at once.
class DominoColorChoice : public GameSetting {
 public:
  DominoColorChoice();

 private:
  void Choose(const std::string& color);

  Inject<DominoPlayerStorageService> _playerStorage;
  Inject<DominoClientSettingsService> _clientSettings;
  Child<ToggleGroup> _toggles{"toggles"};
};

}  // namespace client
