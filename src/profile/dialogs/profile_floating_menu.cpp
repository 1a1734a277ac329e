/*
 * Runs the action of each menu button, either by pushing a screen or by raising an event for the
 * owner. PrivateProfileDialog changes the avatar on ChangeAvatarClicked and closes itself on
 * CollectionOpened.
 */
#include "profile_floating_menu.h"

#include "change_name_dialog.h"
#include "players/collections/collections_tab.h"
#include "services/sign_in/auth_service.h"

namespace client {

ProfileFloatingMenu::ProfileFloatingMenu() {
  Bind(*_changeNameButton, [this] { _uiController->PushScreen<ChangeNameDialog>(); });
  Bind(*_changeAvatarButton, [this] { ChangeAvatarClicked.Raise(); });
  Bind(*_openCollectionButton, [this] { OpenCollection(); });
  Bind(*_logoutButton, [this] { _uiController->PushScreen<LogoutDialog>(); });
}

void ProfileFloatingMenu::Bind(Button& button, std::function<void()> onClick) {
  button.Clicked.Add(this, [this, onClick = std::move(onClick)] {
    // The menu hides before the action runs, so it isn't left open behind a new screen.
    HideFloatingMenu();
    onClick();
  });
}

/// Guests can't log out, because the device would sign them in to the same account again.
void ProfileFloatingMenu::Toggle() {
  _logoutButton->SetActive(_authService->IsBound());
  ToggleFloatingMenu();
}

void ProfileFloatingMenu::OpenCollection() {
  _lobby->Open<CollectionsTab>();
  CollectionOpened.Raise();
}

}  // namespace client
