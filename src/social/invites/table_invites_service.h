#pragma once

#include "client.h"
#include "data/games.h"
#include "data/table_invites.h"
#include "engine/core/scope.h"
#include "matchmaking/table_setting.h"
#include "util/action_handlers_container.h"
#include "util/operation_result.h"
#include "util/shown_item.h"

namespace client {

class ILobbyTabs;
class IUIController;
class TableInvitesServerMethods;
template <class Game>
class ConfigsKeeperOf;
template <class Game>
class GameRoomActionsOf;
template <class Game>
class SocialSocketActionsOf;

/// An invitation to a table, whatever is played there.
struct TableInvite : data::TableInviteData {
  int Bet = 0;
  std::vector<TableSetting::Value> Rules{};
  std::shared_ptr<const data::RoomSettings> Settings{};  // with what the game adds to them

  bool IsActive() const { return State == data::TableInviteState::Active; }
};

/// What one player has sent: the last invitation, and how many the player has not seen.
struct TableInviteHistoryItem {
  int UnreadCount = 0;
  std::optional<TableInvite> LastInvite;
  bool IsDeclined = false;  // though the server has not confirmed it yet

  bool IsActive() const { return LastInvite && LastInvite->IsActive(); }
};

/// Hears of changes in the history. An item stays the same object while it is there.
class ITableInvitesActionsHandler {
 public:
  using Item = std::shared_ptr<TableInviteHistoryItem>;

  virtual ~ITableInvitesActionsHandler() = default;

  virtual void OnTableInviteHistoryItemUpdated(const Item&) {}
  virtual void OnTableInviteHistoryItemAdded(const Item&) {}
  virtual void OnTableInviteHistoryItemDeleted(const Item&) {}
};

class ITableInvitesUnreadCountActionsHandler {
 public:
  virtual ~ITableInvitesUnreadCountActionsHandler() = default;

  virtual void OnTableInvitesUnreadCountUpdated(int unreadCount) = 0;
};

/// Keeps who has invited the player to a table, and goes there. Of each player there is the last invitation.
class TableInvitesService : public Service {
 public:
  using Item = ITableInvitesActionsHandler::Item;

  ActionHandlersContainer<ITableInvitesActionsHandler> TableInvitesActionHandlers;
  ActionHandlersContainer<ITableInvitesUnreadCountActionsHandler> TableInvitesUnreadCountActionHandlers;

  Task<> LoadUnreadTableInvitesCount();

  /// Brings the history up to what the server has, and tells whether that has worked. Whoever is overtaken by another
  /// call is cancelled.
  Task<bool> LoadTableInvitesHistory();
  const std::vector<Item>& GetTableInvitesHistory() const { return _playerTableInvites; }

  bool IsAnyInviteUnread() const { return _unreadCount > 0; }
  bool IsAnyInviteActiveAndUnread() const;
  bool IsAnyInviteActiveAndRead() const;

  // These tell whether the server has taken it.
  Task<bool> ReadAllTableInvites();

  /// Whoever declines completely can't come any more.
  Task<bool> RejectTableInvite(TableInvite invite, bool isCompletely);

  /// Leaves the room, if the player is in one, and tells whether he is at the other table then.
  Task<bool> AcceptTableInvite(TableInvite invite);

  /// For a notification of the device. What is wrong is only in the log.
  Task<OperationResult> OpenRoomByInvite(std::string roomId, std::int64_t fromPlayerId);

  void RemoveTableInviteFromPlayer(std::int64_t playerId);

  /// Not if it is too late for it, or if the player looks at the list of them.
  bool CheckCanShowTableInvitePopup(const TableInvite& invite) const;

 protected:
  using History = std::vector<TableInviteHistoryItem>;

  /// None if the request has failed.
  virtual Task<std::optional<History>> RequestHistory() = 0;
  virtual Task<bool> EnterRoom(TableInvite invite) = 0;

  void OnNewTableInvite(TableInvite invite);
  void OnTableInviteOutdated(std::int64_t fromPlayerId);
  void OnRoomGone(const std::string& roomId);

  Inject<TableInvitesServerMethods> _server;

 private:
  void TakeHistory(History history);
  void SetDeclined(const TableInvite& invite, bool isDeclined);
  Item Put(const TableInvite& invite);
  Item Find(const std::function<bool(const TableInvite& invite)>& fits) const;
  Item FindFrom(std::int64_t playerId) const;
  Item FindLike(const TableInvite& invite) const;
  void TellUpdated(const Item& item);
  void PublishUnreadCount(int count);
  void Recount();

  Inject<IUIController> _uiController;
  InjectIfAny<ILobbyTabs> _lobby;
  std::vector<Item> _playerTableInvites;
  ShownItem _historyLoad;
  std::optional<std::vector<TableInvite>> _newInvites;  // while the history is on its way
  ShownItem _countLoad;
  int _unreadCount = 0;
  bool _existActiveInvites = false;  // as far as is known without the history
};

template <class Game>
class TableInvitesServiceOf final : public TableInvitesService {
 public:
  void OnStart() override;

 private:
  TableInvite ToInvite(const data::TableInviteDataOf<Game>& data) const;

  Task<std::optional<History>> RequestHistory() override;
  Task<bool> EnterRoom(TableInvite invite) override;
  Task<bool> IsOver(TableInvite invite);

  Inject<SocialSocketActionsOf<Game>> _socialSocketActions;
  Inject<GameRoomActionsOf<Game>> _gameRoomActions;
  Inject<ConfigsKeeperOf<Game>> _configsKeeper;
};

}  // namespace client
