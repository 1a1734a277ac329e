#pragma once

#include "data/player_save.h"
#include "engine/json/enumerator.h"
#include "game_setting.h"
#include "services/saves/player_storage_service.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// Lets the player choose how their cards are sorted. `mode` is the field of PlayerSortSettings that this changes.
template <class Mode>
class SortingSetting : public GameSetting {
 protected:
  explicit SortingSetting(Mode data::PlayerSortSettings::* mode) {
    _toggles->SetWithoutNotifying(json::NameOf(Sorting().*mode));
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

}  // namespace client
