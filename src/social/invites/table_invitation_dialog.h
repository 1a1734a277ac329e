#pragma once

#include "room/game_invites_actions.h"
#include "services/sounds/sound_type.h"
#include "social/friends/players_list_adapter.h"
#include "ui/framework/dialog_base.h"

namespace client {

class FriendsService;

/// The dialog where the player invites friends to their table. Friends who are online are listed first.
class TableInvitationDialog : public DialogBase {
 public:
  TableInvitationDialog();

  void OnStart() override { Start(LoadFriends()); }

 protected:
  std::optional<SoundType> OpenSound() const override { return SoundType::TableInvitationDialogOpen; }

 private:
  Task<> LoadFriends();
  Task<> ReserveSeatsWhileOpen();
  void OnRowShown(std::size_t index);
  Task<> LoadMoreFriendsUntilSuccess();
  void AddFriends(const std::vector<data::PlayerFriendPublic>& friends);

  Inject<FriendsService> _friendsService;
  Inject<GameInvitesActions> _invitesActions;
  Child<PlayersListAdapter> _listAdapter{"players"};
  Child<Node> _loader{"loader"};
  Child<Node> _noResults{"noResults"};
  std::size_t _countAtLastLoad = 0;  // prevents loading the same page twice
};

}  // namespace client
