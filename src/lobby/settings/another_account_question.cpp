#include "another_account_question.h"

#include "found_another_account_popup.h"
#include "settings_dialog.h"

namespace client {

/// Who has come from the settings is asked as long as they are open.
Task<bool> AnotherAccountQuestion::Ask(data::PlayerPublic anotherProfile) {
  auto* settings = _uiController->GetScreen<SettingsDialog>();
  auto* popup = _uiController->EnqueuePopup<FoundAnotherAccountPopup>(
      anotherProfile, {.cancellation = settings ? settings->Lifetime() : CancellationToken()});
  if (!popup) {
    co_return false;
  }
  auto memory = popup->Home();
  co_await popup->Completion();
  co_return popup->IsAccepted();
}

}  // namespace client
