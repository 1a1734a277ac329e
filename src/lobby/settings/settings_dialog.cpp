#include "settings_dialog.h"

#include "found_another_account_popup.h"
#include "settings_tab_gameplay.h"

namespace client {

void SettingsDialog::OnCreate() { Make<SettingsTabGameplay>(*_gamePage); }

/// Also closes the popup that offers to switch accounts, because it belongs to the settings.
void SettingsDialog::OnRemove() {
  if (auto* prompt = _uiController->GetActiveOrEnqueuedPopup<FoundAnotherAccountPopup>()) {
    prompt->Close();
  }
  DialogBase::OnRemove();
}

/// Saves here and not in OnRemove, because the dialog can also be destroyed with its scope, for example when the player
/// switches accounts.
void SettingsDialog::OnDestroy() {
  GetNode().ForEachInTree<ClientSettingsComponent>([](ClientSettingsComponent& part) { part.SaveChanges(); });
}

void SettingsNavigator::OpenSettings(SettingsPage page) {
  if (auto* dialog = _uiController->PushScreen<SettingsDialog>()) {
    dialog->OpenPage(page);
  }
}

}  // namespace client
