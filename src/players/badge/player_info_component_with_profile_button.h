#pragma once

#include "engine/ui/controls.h"
#include "player_info_component.h"
#include "runtime/known_views.h"

namespace client {

class PlayerProfileService;

class IProfileDialogs {
 public:
  virtual ~IProfileDialogs() = default;

  /// Opens the profile of any player, including the local player. Returns null if it can't be opened.
  virtual ProfileDialogBase* OpenProfile(std::int64_t playerId) = 0;

  /// Closes the profile that was opened last.
  virtual void CloseProfile() = 0;
};

class IPlayerChats {
 public:
  virtual ~IPlayerChats() = default;

  virtual void OpenChatWithPlayer(const data::PlayerPublic& player) = 0;
};

/// A player badge that opens the player's profile or chat when it is tapped.
class PlayerInfoComponentWithProfileButton : public PlayerInfoComponent {
 public:
  PlayerInfoComponentWithProfileButton();

  Event<ProfileDialogBase*> ProfileOpened;

  void SetProfileInteraction(bool isInteractable) { _openProfileButton->SetInteractable(isInteractable); }

 private:
  void OpenProfileOrChat();

  Inject<PlayerProfileService> _playerProfileService;
  InjectOptional<IProfileDialogs> _profileDialogs;
  InjectOptional<IPlayerChats> _chats;
  Child<Button> _openProfileButton{"openProfile"};
  Setting<bool> _closeActiveProfileDialog{"closesProfile"};
};

}  // namespace client
