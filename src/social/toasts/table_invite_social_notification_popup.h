#pragma once

#include "players/badge/player_info_component.h"
#include "social/invites/room_setting_component.h"
#include "social_notification_popup.h"
#include "ui/states/states.h"

namespace client {

class ILobbyTabs;
class RoomStateService;

/// A toast that announces an invitation to a table. If the player ignores it, the invitation remains available in the
/// lobby.
class TableInviteSocialNotificationPopup : public SocialNotificationPopup, public ITableInvitesActionsHandler {
 public:
  void Initialize(const TableInvite& invite);

  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

  void OnTableInviteHistoryItemUpdated(const Item& item) override;

 private:
  void CloseIfInInvitedRoom();
  bool CanAccept() const;
  void Accept();
  void OpenInvites();

  Inject<TableInvitesService> _tableInvites;
  Inject<RoomStateService> _roomStateService;
  Inject<IGameRoomActions> _gameRoomActions;
  InjectOptional<ILobbyTabs> _lobby;
  Child<PlayerInfoComponent> _player{"player"};
  Child<RoomSettingComponent> _room{"room"};
  Child<Button> _rejectButton{"reject"};
  Child<Button> _acceptButton{"accept"};
  TableInvite _tableInviteData;
};

}  // namespace client
