#pragma once

#include "client.h"
#include "data/games.h"
#include "data/table_invites.h"
#include "engine/core/scope.h"
#include "matchmaking/table_setting.h"
#include "util/action_handlers_container.h"
#include "util/operation_result.h"
#include "util/refresher.h"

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

/// A table invitation, in a form that is the same for all games.
struct TableInvite : data::TableInviteData {
  int Bet = 0;
  std::vector<TableSetting::Value> Rules{};
  std::shared_ptr<const data::RoomSettings> Settings{};  // a RoomSettingsOf<Game>

  bool IsActive() const { return State == data::TableInviteState::Active; }
};

/// The last invitation from a player, and how many of their invitations are unread.
struct TableInviteHistoryItem {
  int UnreadCount = 0;
  std::optional<TableInvite> LastInvite;
  bool IsBeingRejected = false;  // the rejection is being sent

  bool IsActive() const { return LastInvite && LastInvite->IsActive(); }
};

/// Receives changes to the invitation history. Each item remains the same object until it is deleted.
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

/// Stores the last invitation to a table from each player, and accepts or rejects it.
class TableInvitesService : public Service {
 public:
  using Item = ITableInvitesActionsHandler::Item;

  TableInvitesService();

  ActionHandlersContainer<ITableInvitesActionsHandler> TableInvitesActionHandlers;
  ActionHandlersContainer<ITableInvitesUnreadCountActionsHandler> TableInvitesUnreadCountActionHandlers;

  Task<> LoadUnreadTableInvitesCount() { return _unreadCountRefresher.Refresh(); }

  /// Reloads the history from the server. Returns false on failure. Calling it again cancels the previous call.
  Task<bool> LoadTableInvitesHistory();
  const std::vector<Item>& GetTableInvitesHistory() const { return _playerTableInvites; }

  bool IsAnyInviteUnread() const { return _unreadCount > 0; }
  bool IsAnyInviteActiveAndUnread() const;
  bool IsAnyInviteActiveAndRead() const;

  // These return true if the server accepts the change.
  Task<bool> ReadAllTableInvites();  // marks them as read

  /// If `isPermanent` is true, the invitation can no longer be accepted.
  Task<bool> RejectTableInvite(TableInvite invite, bool isPermanent);

  /// Leaves the current room, if there is one. Returns true if the player enters the new room.
  Task<bool> AcceptTableInvite(TableInvite invite);

  /// Accepts an invitation from a push notification. Errors are logged, but not shown to the player.
  Task<OperationResult> OpenRoomByInvite(std::string roomId, std::int64_t fromPlayerId);

  void RemoveTableInviteFromPlayer(std::int64_t playerId);

  /// Returns false if the invitation has expired, or if the player is looking at the invitations tab.
  bool CheckCanShowTableInvitePopup(const TableInvite& invite) const;

 protected:
  using History = std::vector<TableInviteHistoryItem>;

  /// Returns nullopt if the request fails.
  virtual Task<std::optional<History>> RequestHistory() = 0;
  virtual Task<OperationResult> EnterRoom(TableInvite invite) = 0;

  void OnNewTableInvite(TableInvite invite);
  void OnTableInviteOutdated(std::int64_t fromPlayerId);

  Inject<TableInvitesServerMethods> _server;
  Inject<IUIController> _uiController;

 private:
  void ReplaceHistory(History history);
  void ExpireInvitesTo(const std::string& roomId);
  Task<> MarkRead(Item item);
  void SetBeingRejected(const TableInvite& invite, bool isBeingRejected);
  Item StoreInvite(const TableInvite& invite);
  Item Find(const std::function<bool(const TableInvite& invite)>& predicate) const;
  Item FindItemBySender(std::int64_t playerId) const;
  Item FindItem(const TableInvite& invite) const;
  void NotifyUpdated(const Item& item);
  void PublishUnreadCount(int count);
  int CountUnreadInHistory() const;
  void UpdateUnreadCount();

  InjectOptional<ILobbyTabs> _lobby;
  std::vector<Item> _playerTableInvites;
  CancellationScope _historyCancellation;
  std::optional<std::vector<TableInvite>> _invitesReceivedWhileLoading;  // received while the history is loading
  int _unreadCount = 0;
  bool _hasActiveInvites = false;  // available before the history is loaded
  Refresher _unreadCountRefresher;
};

template <class Game>
class TableInvitesServiceOf final : public TableInvitesService {
 public:
  void OnStart() override;

 private:
  TableInvite ToInvite(const data::TableInviteDataOf<Game>& data) const;

  Task<std::optional<History>> RequestHistory() override;
  Task<OperationResult> EnterRoom(TableInvite invite) override;
  Task<bool> HasExpired(TableInvite invite);

  Inject<SocialSocketActionsOf<Game>> _socialSocketActions;
  Inject<GameRoomActionsOf<Game>> _gameRoomActions;
  Inject<ConfigsKeeperOf<Game>> _configsKeeper;
};

}  // namespace client
