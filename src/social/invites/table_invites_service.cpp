/*
 * Keeps the player's table invitations in a list of shared items, looked up by sender, and tells
 * registered handlers about changes. Socket messages are converted by ToInvite and stored at once,
 * while a full load replaces the list and then merges what arrived in the meantime. The unread
 * count and the active flag can come from the server or be derived from the list, so they are
 * useful before the history is loaded. The base class holds the logic common to the games, and the
 * template adds the requests, conversions and room entry that depend on the game type.
 */
#include "table_invites_service.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/table_invites_server_methods.h"
#include "room/game_room_actions.h"
#include "runtime/iui_controller.h"
#include "services/configs/configs_keeper.h"
#include "social/social_tab.h"
#include "social/toasts/table_invite_social_notification_popup.h"
#include "util/result_keys.h"

namespace client {

// The refresher pairs a request with the handler of its response. The handler takes over the
// server's count and active flag without touching the history.
TableInvitesService::TableInvitesService()
    : _unreadCountRefresher([this] { return _server->GetUnreadInvitesCount(); },
                            [this](const auto& response) {
                              PublishUnreadCount(response.Item.UnreadInvitesCount);
                              _hasActiveInvites = response.Item.ActiveInvitesExists;
                            }) {}

Task<bool> TableInvitesService::LoadTableInvitesHistory() {
  _historyCancellation.CancelPending();
  // Until the reset below, OnNewTableInvite also collects invitations here, because the response
  // may have been prepared before they were sent.
  _invitesReceivedWhileLoading.emplace();
  std::optional<History> history = co_await _historyCancellation.Await(RequestHistory());
  std::vector<TableInvite> newInvites = std::move(*_invitesReceivedWhileLoading);
  _invitesReceivedWhileLoading.reset();
  if (!history) {
    co_return false;  // the old history remains, and already contains the new invitations
  }
  // This overwrites the counts in existing items, including those raised by invitations that
  // arrived during the request. The loop below adds back what the response lacks.
  ReplaceHistory(std::move(*history));
  for (const TableInvite& invite : newInvites) {
    Item item = FindItemBySender(invite.FromPlayerId);
    // If the response has an invitation from this sender created at 5000, a collected one from
    // 5000 is already counted there and is skipped. One from 6000 is newer, so it is stored and
    // adds one unread. Without this check, the first would be counted twice.
    bool isInHistory = item && item->LastInvite->CreateDate >= invite.CreateDate;
    if (!isInHistory) {
      StoreInvite(invite);
    }
  }
  UpdateUnreadCount();
  co_return true;
}

/// Updates existing items instead of replacing them, because views refer to them.
void TableInvitesService::ReplaceHistory(History history) {
  // Built separately, because FindItemBySender must still search the old list during the loop.
  // Senders who are not in the response drop out when the lists are swapped.
  std::vector<Item> items;
  for (TableInviteHistoryItem& newItem : history) {
    Item item = newItem.LastInvite ? FindItemBySender(newItem.LastInvite->FromPlayerId) : nullptr;
    if (item) {
      // RequestHistory does not fill in this flag, so without the copy a reload would enable the
      // buttons while a rejection is still in progress.
      newItem.IsBeingRejected = item->IsBeingRejected;
      *item = std::move(newItem);
    } else {
      item = std::make_shared<TableInviteHistoryItem>(std::move(newItem));
    }
    items.push_back(item);
  }
  _playerTableInvites = std::move(items);
}

// Combines the local list with the server's totals. If the items hold 2 unread invitations and the
// total is 3, one is missing from the list, and the active flag decides.
bool TableInvitesService::IsAnyInviteActiveAndUnread() const {
  // The history lacks invitations until it is loaded, and those that arrived while the client was disconnected. If any
  // invitation is active, this assumes that it is one of them.
  bool isAnyMissing = CountUnreadInHistory() < _unreadCount;
  if (isAnyMissing && _hasActiveInvites) {
    return true;
  }
  return std::ranges::any_of(_playerTableInvites,
                             [](const Item& item) { return item->IsActive() && item->UnreadCount > 0; });
}

// With an empty list, only the totals are available: some invitation is active and none is unread,
// so the active one must have been read.
bool TableInvitesService::IsAnyInviteActiveAndRead() const {
  if (_playerTableInvites.empty()) {  // the history may not have been loaded yet
    return _hasActiveInvites && _unreadCount == 0;
  }
  return std::ranges::any_of(_playerTableInvites,
                             [](const Item& item) { return item->IsActive() && item->UnreadCount == 0; });
}

Task<bool> TableInvitesService::ReadAllTableInvites() {
  std::vector<std::int64_t> senderIds;
  for (const Item& item : _playerTableInvites) {
    item->UnreadCount = 0;  // now, because another invitation may arrive during the request
    if (item->LastInvite) {
      senderIds.push_back(item->LastInvite->FromPlayerId);
    }
  }
  RequestResult response = co_await _server->ReadTableInvites(std::move(senderIds));
  if (response.Success()) {
    // Recounts instead of publishing zero, so that an invitation stored during the request still
    // counts as unread.
    UpdateUnreadCount();
  }
  co_return response.Success();
}

// Takes a copy of the invitation, because its item may receive another one while the request is
// running.
Task<bool> TableInvitesService::RejectTableInvite(TableInvite invite, bool isPermanent) {
  SetBeingRejected(invite, isPermanent);  // if not permanent, the player can still accept the invitation
  RequestResult response = co_await _server->RejectTableInvite(invite.RoomId, invite.FromPlayerId, isPermanent);
  // Searched again after the wait, because the item may have been removed or may now hold an
  // invitation to another room, which this answer must not change.
  Item item = FindItem(invite);
  if (item && response.Success() && isPermanent) {
    item->LastInvite->State = data::TableInviteState::Outdated;
    item->UnreadCount = 0;
    UpdateUnreadCount();
  }
  SetBeingRejected(invite, false);
  co_return response.Success();
}

void TableInvitesService::SetBeingRejected(const TableInvite& invite, bool isBeingRejected) {
  if (Item item = FindItem(invite)) {
    item->IsBeingRejected = isBeingRejected;
    NotifyUpdated(item);
  }
}

// Enters the room first and changes the invitation only on success, so the player can try again
// after a failure. Returns whether the player has entered.
Task<bool> TableInvitesService::AcceptTableInvite(TableInvite invite) {
  OperationResult result = co_await EnterRoom(invite);
  if (result.Key == ResultKeys::RoomDoesNotExist) {
    // Several senders may have invited the player to this room, and none of their invitations can
    // be used any more.
    ExpireInvitesTo(invite.RoomId);
  }
  if (!result.Success) {
    co_return false;
  }
  // Null if the invitation came from OpenRoomByInvite and the local list does not contain it.
  if (Item item = FindItem(invite)) {
    item->LastInvite->State = data::TableInviteState::Outdated;
    co_await MarkRead(item);
    NotifyUpdated(item);
  }
  co_return true;
}

// Sends nothing if the item has no unread invitations. Otherwise the local count is cleared only
// after the server confirms.
Task<> TableInvitesService::MarkRead(Item item) {
  if (item->UnreadCount == 0) {
    co_return;
  }
  RequestResult response = co_await _server->ReadTableInvites({item->LastInvite->FromPlayerId});
  if (response.Success()) {
    item->UnreadCount = 0;
    UpdateUnreadCount();
  }
}

// Searches a fresh response instead of the local list, which may not be loaded yet. The response
// serves only this search and is not stored.
Task<OperationResult> TableInvitesService::OpenRoomByInvite(std::string roomId, std::int64_t fromPlayerId) {
  std::optional<History> history = co_await RequestHistory();
  if (!history) {
    LogError("Failed to get table invites for opening room from push notification");
    co_return OperationResult();
  }
  auto found = std::ranges::find_if(*history, [&](const TableInviteHistoryItem& item) {
    return item.LastInvite && item.LastInvite->RoomId == roomId && item.LastInvite->FromPlayerId == fromPlayerId;
  });
  if (found == history->end()) {
    LogError("Room invite not found");
    co_return OperationResult();
  }
  bool hasEntered = co_await AcceptTableInvite(*found->LastInvite);
  co_await _server->ReadTableInvites({fromPlayerId});  // the player has seen it, whether accepted or not
  co_return OperationResult{.Success = hasEntered};
}

void TableInvitesService::RemoveTableInviteFromPlayer(std::int64_t playerId) {
  // This reference keeps the item alive for the handlers after it is erased from the list.
  if (Item item = FindItemBySender(playerId)) {
    std::erase(_playerTableInvites, item);
    TableInvitesActionHandlers.Invoke(&ITableInvitesActionsHandler::OnTableInviteHistoryItemDeleted, item);
  }
  Start(LoadUnreadTableInvitesCount());
}

// Without a lobby there is no tab, so the list counts as hidden and the popup is allowed. It is
// refused if the sender's item now holds an invitation to another room.
bool TableInvitesService::CheckCanShowTableInvitePopup(const TableInvite& invite) const {
  const SocialTab* tab = _lobby ? _lobby->FindOpen<SocialTab>() : nullptr;
  bool isListVisible = tab && tab->IsTableInvitesTabOpen();
  Item item = FindItem(invite);  // `invite` is a copy, which may be outdated
  return item && item->IsActive() && !isListVisible;
}

void TableInvitesService::OnNewTableInvite(TableInvite invite) {
  if (_invitesReceivedWhileLoading) {
    _invitesReceivedWhileLoading->push_back(invite);
  }
  // Must be checked before StoreInvite, which adds an item for a new sender. The result decides
  // whether handlers add a row or update one.
  bool isFirstFromPlayer = !FindItemBySender(invite.FromPlayerId);
  Item item = StoreInvite(invite);
  if (isFirstFromPlayer) {
    TableInvitesActionHandlers.Invoke(&ITableInvitesActionsHandler::OnTableInviteHistoryItemAdded, item);
  } else {
    NotifyUpdated(item);
  }
  if (CheckCanShowTableInvitePopup(invite)) {
    _uiController->EnqueuePopup<TableInviteSocialNotificationPopup>(std::move(invite),
                                                                    {.queue = PopupsQueueType::SocialNotification});
  }
  PublishUnreadCount(_unreadCount + 1);  // can't be recounted, because the history may not have been loaded yet
}

void TableInvitesService::OnTableInviteOutdated(std::int64_t fromPlayerId) {
  // The message names only the sender, which is enough because an item keeps just the last
  // invitation from each.
  if (Item item = FindItemBySender(fromPlayerId)) {
    item->LastInvite->State = data::TableInviteState::Outdated;
    NotifyUpdated(item);
  }
}

void TableInvitesService::ExpireInvitesTo(const std::string& roomId) {
  std::vector<Item> items = _playerTableInvites;  // handlers may change the original
  for (const Item& item : items) {
    if (item->IsActive() && item->LastInvite->RoomId == roomId) {
      item->LastInvite->State = data::TableInviteState::Outdated;
      NotifyUpdated(item);
    }
  }
}

/// Replaces the previous invitation from the same player.
TableInvitesService::Item TableInvitesService::StoreInvite(const TableInvite& invite) {
  Item item = FindItemBySender(invite.FromPlayerId);
  if (!item) {
    item = _playerTableInvites.emplace_back(std::make_shared<TableInviteHistoryItem>());
  }
  item->LastInvite = invite;
  // A rejection in progress was meant for the previous invitation, so the new one can be answered
  // immediately.
  item->IsBeingRejected = false;
  // Replaced invitations still count: two from one sender leave a single item with 2 unread.
  ++item->UnreadCount;
  return item;
}

// Skips items without an invitation, so callers may dereference LastInvite of the item they get.
// Returns null if nothing matches.
TableInvitesService::Item TableInvitesService::Find(
    const std::function<bool(const TableInvite& invite)>& predicate) const {
  auto found = std::ranges::find_if(_playerTableInvites,
                                    [&](const Item& item) { return item->LastInvite && predicate(*item->LastInvite); });
  return found == _playerTableInvites.end() ? nullptr : *found;
}

TableInvitesService::Item TableInvitesService::FindItemBySender(std::int64_t playerId) const {
  return Find([playerId](const TableInvite& invite) { return invite.FromPlayerId == playerId; });
}

/// Compares both room and sender, because several players may send invitations to the same room.
TableInvitesService::Item TableInvitesService::FindItem(const TableInvite& invite) const {
  return Find([&](const TableInvite& other) {
    return other.RoomId == invite.RoomId && other.FromPlayerId == invite.FromPlayerId;
  });
}

void TableInvitesService::NotifyUpdated(const Item& item) {
  TableInvitesActionHandlers.Invoke(&ITableInvitesActionsHandler::OnTableInviteHistoryItemUpdated, item);
}

void TableInvitesService::PublishUnreadCount(int count) {
  // Stored before the handlers run, so a handler that asks this service already sees the new
  // count.
  _unreadCount = count;
  TableInvitesUnreadCountActionHandlers.Invoke(
      &ITableInvitesUnreadCountActionsHandler::OnTableInvitesUnreadCountUpdated, count);
}

int TableInvitesService::CountUnreadInHistory() const {
  int count = 0;
  for (const Item& item : _playerTableInvites) {
    count += item->UnreadCount;
  }
  return count;
}

// Derives both totals from the local list, replacing the values last received from the server.
// Items with 2, 0 and 1 unread publish 3.
void TableInvitesService::UpdateUnreadCount() {
  PublishUnreadCount(CountUnreadInHistory());
  _hasActiveInvites = std::ranges::any_of(_playerTableInvites, [](const Item& item) { return item->IsActive(); });
}

template <class Game>
void TableInvitesServiceOf<Game>::OnStart() {
  _socialSocketActions->TableInviteReceived.Add(
      this, [this](const data::TableInviteDataOf<Game>& data) { OnNewTableInvite(ToInvite(data)); });
  _socialSocketActions->TableInviteOutdated.Add(this, &TableInvitesServiceOf::OnTableInviteOutdated);
}

// Converts the message of one game into the common form that the base class stores. For 4 seats,
// the list of rules starts with "👥 4", unless the game describes its seats itself.
template <class Game>
TableInvite TableInvitesServiceOf<Game>::ToInvite(const data::TableInviteDataOf<Game>& data) const {
  const typename Game::Settings& gameSettings = data.RoomSettings.SpecificGameSettings;
  std::vector<TableSetting::Value> rules = Describe(gameSettings, _configsKeeper->SpecificLobbyConfig());
  TableSetting::Value players{"👥 " + std::to_string(gameSettings.Seats), "ui.table.players", gameSettings.Seats};
  // The rules of some games already contain the seats, as 1×1 or 2×2.
  bool areSeatsListed = std::ranges::find(rules, players.NameKey, &TableSetting::Value::NameKey) != rules.end();
  if (!areSeatsListed) {
    rules.insert(rules.begin(), std::move(players));
  }
  // The copy of the settings keeps its game type behind a common pointer, and EnterRoom casts it
  // back.
  return {data, data.RoomSettings.Bet, std::move(rules),
          std::make_shared<data::RoomSettingsOf<Game>>(data.RoomSettings)};
}

// An empty result means that the request failed, while an empty history means that there are no
// invitations. Callers rely on the difference to keep their old data after a failure.
template <class Game>
Task<std::optional<TableInvitesService::History>> TableInvitesServiceOf<Game>::RequestHistory() {
  auto response = co_await _server->GetTableInvites<Game>();
  if (!response.Success()) {
    co_return std::nullopt;
  }
  History history;
  for (const data::TableInviteHistoryItem<Game>& item : response.Item.TableInvites) {
    TableInviteHistoryItem& historyItem = history.emplace_back();
    // Copied even if there is no last invitation, so the item still contributes to the unread
    // total.
    historyItem.UnreadCount = item.UnreadCount;
    if (item.LastInvite) {
      historyItem.LastInvite = ToInvite(*item.LastInvite);
    }
  }
  co_return history;
}

/// If the player is in a game, leaves it only if the invitation has not expired.
template <class Game>
Task<OperationResult> TableInvitesServiceOf<Game>::EnterRoom(TableInvite invite) {
  // Outside a game there is nothing to lose by trying, so the extra request is skipped.
  if (_gameRoomActions->IsInGame() && co_await HasExpired(invite)) {
    // The same key as for a missing room makes AcceptTableInvite expire all invitations to it.
    OperationResult error{.Key = ResultKeys::RoomDoesNotExist};
    _uiController->EnqueueResultPopup(error);
    co_return error;
  }
  // The cast is valid only for settings created by ToInvite of the same game, so invitations must
  // not be passed between services of different games.
  co_return co_await _gameRoomActions->ExitFromCurrentAndEnterRoom(
      invite.RoomId, static_cast<const data::RoomSettingsOf<Game>&>(*invite.Settings));
}

/// Asks the server whether an invitation has expired. Returns false if the sender has since sent another one, because
/// the server stores only the last invitation from each sender.
template <class Game>
Task<bool> TableInvitesServiceOf<Game>::HasExpired(TableInvite invite) {
  std::optional<History> history = co_await RequestHistory();
  if (!history) {
    co_return false;  // if the server is down, the player can't leave the current room, either
  }
  auto lastFromSender = std::ranges::find_if(*history, [&](const TableInviteHistoryItem& item) {
    return item.LastInvite && item.LastInvite->FromPlayerId == invite.FromPlayerId;
  });
  if (lastFromSender == history->end()) {
    // The server no longer has any invitation from this sender.
    co_return true;
  }
  // If the sender's last invitation is to room B, it says nothing about an earlier one to room A,
  // so that one is not reported as expired.
  bool isSameInvite = lastFromSender->LastInvite->RoomId == invite.RoomId;
  co_return isSameInvite && !lastFromSender->IsActive();
}

// The template's methods are defined in this source file, so each supported game needs its own
// instantiation here.
template class TableInvitesServiceOf<data::QuarnGame>;
template class TableInvitesServiceOf<data::DominoGame>;

}  // namespace client
