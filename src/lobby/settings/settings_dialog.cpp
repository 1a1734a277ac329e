#include "settings_dialog.h"

#include "settings_tab_gameplay.h"

namespace client {

void SettingsDialog::OnCreate() { Make<SettingsTabGameplay>(*_game); }

void SettingsDialog::OnDestroy() {
  GetNode().ForEachBelow<ClientSettingsComponent>([](ClientSettingsComponent& part) {
    if (part.Changed()) {
      part.SaveSettings();
    }
  });
}

void SettingsDoor::OpenSettings(SettingsPage page) {
  if (auto* dialog = _uiController->PushScreen<SettingsDialog>()) {
    dialog->OpenPage(page);
  }
}

}  // namespace client
