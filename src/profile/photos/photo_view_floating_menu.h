#pragma once

#include "ui/widgets/floating_menu.h"

namespace client {

/// The menu for one of the player's own photos.
class PhotoViewFloatingMenu : public FloatingMenuBase {
 public:
  PhotoViewFloatingMenu() {
    Bind(*_setAsAvatarButton, AvatarChosen);
    Bind(*_changeAvatarButton, AvatarChosen);
    Bind(*_removeAvatarButton, AvatarRemoved);
    Bind(*_deletePhotoButton, PhotoDeleted);
  }

  Event<> AvatarChosen;  // to use this photo, or a new crop of it, as the avatar
  Event<> AvatarRemoved;
  Event<> PhotoDeleted;

  /// Shows the actions for the current avatar, or for another photo. Both can be deleted.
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
