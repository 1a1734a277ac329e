#pragma once

#include "engine/ui/controls.h"
#include "player_info_component.h"
#include "runtime/known_views.h"

namespace client {

class PlayerProfileService;

/// Opens the dialogs that tell all about a player.
class IProfileDialogs {
 public:
  virtual ~IProfileDialogs() = default;

  /// Opens one's own profile if the id is that of the player who is signed in. Gives null if it can't be opened.
  virtual ProfileDialogBase* OpenProfile(std::int64_t playerId) = 0;

  /// Closes the dialog that was opened last.
  virtual void CloseProfile() = 0;
};

/// Opens chats with other players.
class IPlayerChats {
 public:
  virtual ~IPlayerChats() = default;

  virtual void OpenChatWithPlayer(const data::PlayerPublic& player) = 0;
};

/// A player whom one can tap to learn more, or to talk.
class PlayerInfoComponentWithProfileButton : public PlayerInfoComponent {
 public:
  PlayerInfoComponentWithProfileButton();

  Event<ProfileDialogBase*> ProfileOpened;

  void SetProfileInteraction(bool isInteractable) { _openProfileButton->SetInteractable(isInteractable); }

 private:
  void Open();

  Inject<PlayerProfileService> _playerProfileService;
  InjectIfAny<IProfileDialogs> _profileDialogs;
  InjectIfAny<IPlayerChats> _chats;
  Child<Button> _openProfileButton{"openProfile"};
  Setting<bool> _closeActiveProfileDialog{"closesProfile"};
};

}  // namespace client
