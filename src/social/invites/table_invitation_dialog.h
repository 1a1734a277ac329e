#pragma once

#include "game/room/game_invites_actions.h"
#include "social/friends/players_list_adapter.h"
#include "ui/framework/dialog_base.h"

namespace client {

class FriendsService;

/// A friend, with a button that invites him to the table, and what has become of that.
class PlayerInviteTableCell : public PlayerTableCell, public IPlayerInvitesHandler {
 public:
  PlayerInviteTableCell();

  void OnEnable() override;
  void OnDisable() override { _invitesActions->PlayerInvitesHandlersContainer.Remove(this); }

  void SetData(const data::PlayerPublic& player, bool openChatByClick) override;
  void OnAnyInvitationStateUpdated() override;

 private:
  Task<> SendInvite();

  Inject<GameInvitesActions> _invitesActions;
  Child<Animator> _inviteAnimator{"animator"};
  Child<Button> _sendInviteButton{"invite"};
};

/// Lets the player invite friends to the table at which he sits. Those who are online come first.
class TableInvitationDialog : public DialogBase {
 public:
  TableInvitationDialog();

  void OnStart() override { Start(LoadFriends()); }

 protected:
  std::optional<SoundType> OpenSound() const override { return SoundType::TableInvitationDialogOpen; }

 private:
  Task<> LoadFriends();
  void OnRowShown(std::size_t index);
  Task<> LoadMoreFriendsUntilSuccess();
  void AddFriends(const std::vector<data::PlayerFriendPublic>& friends);

  Inject<FriendsService> _friendsService;
  Inject<GameInvitesActions> _invitesActions;
  Child<PlayersListAdapter> _listAdapter{"players"};
  Child<Node> _loader{"loader"};
  Child<Node> _noResults{"noResults"};
  std::size_t _countOnLoadMore = 0;  // of rows, when more were last asked for
};

/// Opens the dialog, which goes with it.
class InviteFriendsButton : public Component {
 public:
  InviteFriendsButton();

  void OnDestroy() override;

 private:
  Inject<IUIController> _uiController;
  Child<Button> _button{"button"};
  Ref<TableInvitationDialog> _dialog;
};

}  // namespace client
