#pragma once

#include "ui/widgets/floating_menu.h"

namespace client {

class AuthService;
class ILobbyTabs;
class IUIController;

/// The menu for editing the local player's profile.
class ProfileFloatingMenu : public FloatingMenuBase {
 public:
  ProfileFloatingMenu();

  Event<> ChangeAvatarClicked;
  Event<> CollectionOpened;  // raised after opening the collections in the lobby

  void Toggle();

 private:
  void Bind(Button& button, std::function<void()> onClick);
  void OpenCollection();

  Inject<AuthService> _authService;
  Inject<ILobbyTabs> _lobby;
  Inject<IUIController> _uiController;
  Child<Button> _changeNameButton{"changeName"};
  Child<Button> _changeAvatarButton{"changeAvatar"};
  Child<Button> _openCollectionButton{"openCollection"};
  Child<Button> _logoutButton{"logout"};
};

}  // namespace client
