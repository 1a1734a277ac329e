#include "settings_dialog.h"

#include "found_another_account_popup.h"
#include "settings_tab_gameplay.h"

namespace client {

void SettingsDialog::OnCreate() { Make<SettingsTabGameplay>(*_game); }

/// What was asked from here is asked no longer.
void SettingsDialog::OnRemove() {
  if (auto* question = _uiController->GetActiveOrEnqueuedPopup<FoundAnotherAccountPopup>()) {
    question->Close();
  }
  DialogBase::OnRemove();
}

void SettingsDialog::OnDestroy() {
  GetNode().ForEachBelow<ClientSettingsComponent>([](ClientSettingsComponent& part) { part.SaveChanges(); });
}

void SettingsDoor::OpenSettings(SettingsPage page) {
  if (auto* dialog = _uiController->PushScreen<SettingsDialog>()) {
    dialog->OpenPage(page);
  }
}

}  // namespace client
