/*
 * Listens to the GameSetting parts found in its tree at construction, and marks the page as
 * changed when one of them raises SettingsChanged.
 */
#include "settings_tab_gameplay.h"

#include "game_setting.h"
#include "services/saves/client_settings_service.h"

namespace client {

SettingsTabGameplay::SettingsTabGameplay() {
  GetNode().ForEachInTree<GameSetting>(
      [this](GameSetting& setting) { setting.SettingsChanged.Add(this, [this] { MarkChanged(); }); });
}

std::string SettingsTabGameplay::Key() const { return _clientSettings->GameKey(); }

}  // namespace client
