#pragma once

#include "ui/widgets/floating_menu.h"

namespace client {

class AuthService;
class ILobbyTabs;
class IUIController;

/// What the player can change of the own profile.
class ProfileFloatingMenu : public FloatingMenuBase {
 public:
  ProfileFloatingMenu();

  Event<> AvatarChosen;      // the player wants another one
  Event<> CollectionOpened;  // in the lobby

  void Toggle();

 private:
  void Bind(Button& button, std::function<void()> choose);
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
