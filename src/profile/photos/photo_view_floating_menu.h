#pragma once

#include "ui/widgets/floating_menu.h"

namespace client {

/// What the player can do with one of the own photos.
class PhotoViewFloatingMenu : public FloatingMenuBase {
 public:
  PhotoViewFloatingMenu() {
    Bind(*_setAsAvatarButton, AvatarChosen);
    Bind(*_changeAvatarButton, AvatarChosen);
    Bind(*_removeAvatarButton, AvatarRemoved);
    Bind(*_deletePhotoButton, PhotoDeleted);
  }

  Event<> AvatarChosen;  // this photo, or another part of it
  Event<> AvatarRemoved;
  Event<> PhotoDeleted;

  void SetSelectedAvatarState(bool isAvatar) {
    _setAsAvatarButton->SetActive(!isAvatar);
    _changeAvatarButton->SetActive(isAvatar);
    _removeAvatarButton->SetActive(isAvatar);
  }

 private:
  void Bind(Button& button, Event<>& chosen) {
    button.Clicked.Add(this, [this, &chosen] {
      HideFloatingMenu();
      chosen.Raise();
    });
  }

  Child<Button> _setAsAvatarButton{"setAsAvatar"};
  Child<Button> _changeAvatarButton{"changeAvatar"};
  Child<Button> _removeAvatarButton{"removeAvatar"};
  Child<Button> _deletePhotoButton{"deletePhoto"};
};

}  // namespace client
