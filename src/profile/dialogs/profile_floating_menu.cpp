#include "profile_floating_menu.h"

#include "change_name_dialog.h"
#include "profile/collections/collections_tab.h"
#include "profile/photos/avatar_service.h"
#include "services/sign_in/auth_service.h"
#include "util/result_keys.h"

namespace client {

class LogoutDialog;

ProfileFloatingMenu::ProfileFloatingMenu() {
  Bind(*_changeNameButton, [this] { _uiController->PushScreen<ChangeNameDialog>(); });
  Bind(*_changeAvatarButton, [this] { Start(ChangeAvatar()); });
  Bind(*_openCollectionButton, [this] { OpenCollection(); });
  Bind(*_logoutButton, [this] { _uiController->PushScreen<LogoutDialog>(); });
}

void ProfileFloatingMenu::Bind(Button& button, std::function<void()> choose) {
  button.Clicked.Add(this, [this, choose = std::move(choose)] {
    HideFloatingMenu();
    choose();
  });
}

/// A guest who logged out could never come back.
void ProfileFloatingMenu::Toggle() {
  _logoutButton->SetActive(!_authService->CheckIsGuest() && Home()->Find<ViewOf<LogoutDialog>>());
  ToggleFloatingMenu();
}

Task<> ProfileFloatingMenu::ChangeAvatar() {
  OperationResult result = co_await _avatarService->ChangeAvatarAsync();
  if (result.Success) {
    _uiController->EnqueueResultPopup({.Success = true, .Key = ResultKeys::AvatarChanged});
    AvatarChanged.Raise();
  } else if (result.Key != ResultKeys::LoadTextureCancelled) {
    _uiController->EnqueueResultPopup(result);
  }
}

void ProfileFloatingMenu::OpenCollection() {
  _lobby->Open<CollectionsTab>();
  CollectionOpened.Raise();
}

}  // namespace client
