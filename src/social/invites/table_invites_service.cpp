#include "table_invites_service.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/table_invites_server_methods.h"
#include "room/game_room_actions.h"
#include "runtime/iui_controller.h"
#include "services/configs/configs_keeper.h"
#include "social/social_tab.h"
#include "social/toasts/table_invite_social_notification_popup.h"
#include "util/task_helper.h"

namespace client {

Task<> TableInvitesService::LoadUnreadTableInvitesCount() {
  constexpr double SecondsBetweenTries = 1;
  _countLoad.Change();
  auto answer = co_await AskUntilSuccess<data::UnreadInvitesCountData>(
      *this, SecondsBetweenTries, _countLoad.Token(),
      [this] { return _server->GetUnreadInvitesCount(_countLoad.Token()); });
  if (answer.Success()) {
    PublishUnreadCount(answer.Item.UnreadInvitesCount);
    _existActiveInvites = answer.Item.ActiveInvitesExists;
  }
}

Task<bool> TableInvitesService::LoadTableInvitesHistory() {
  _historyLoad.Change();
  _newInvites.emplace();
  std::optional<History> history = co_await _historyLoad.Await(RequestHistory());
  std::vector<TableInvite> newInvites = *std::exchange(_newInvites, {});
  if (!history) {
    co_return false;
  }
  TakeHistory(std::move(*history));
  for (const TableInvite& invite : newInvites) {
    Item item = FindFrom(invite.FromPlayerId);
    if (!item || item->LastInvite->CreateDate < invite.CreateDate) {
      Put(invite);
    }
  }
  Recount();
  co_return true;
}

void TableInvitesService::TakeHistory(History history) {
  std::vector<Item> items;
  for (TableInviteHistoryItem& item : history) {
    Item known = item.LastInvite ? FindFrom(item.LastInvite->FromPlayerId) : nullptr;
    item.IsDeclined = known && known->IsDeclined;
    items.push_back(known ? known : std::make_shared<TableInviteHistoryItem>());
    *items.back() = std::move(item);
  }
  _playerTableInvites = std::move(items);
}

/// Without a history the counters of the server tell.
bool TableInvitesService::IsAnyInviteActiveAndUnread() const {
  return std::ranges::any_of(_playerTableInvites,
                             [](const Item& item) { return item->IsActive() && item->UnreadCount > 0; }) ||
         (_playerTableInvites.empty() && _unreadCount > 0 && _existActiveInvites);
}

bool TableInvitesService::IsAnyInviteActiveAndRead() const {
  return std::ranges::any_of(_playerTableInvites,
                             [](const Item& item) { return item->IsActive() && item->UnreadCount == 0; }) ||
         (_playerTableInvites.empty() && _unreadCount == 0 && _existActiveInvites);
}

Task<bool> TableInvitesService::ReadAllTableInvites() {
  std::vector<std::int64_t> senders;
  for (const Item& item : _playerTableInvites) {
    item->UnreadCount = 0;
    if (item->LastInvite) {
      senders.push_back(item->LastInvite->FromPlayerId);
    }
  }
  RequestResult answer = co_await _server->ReadTableInvites(std::move(senders));
  if (answer.Success()) {
    PublishUnreadCount(0);
  }
  co_return answer.Success();
}

Task<bool> TableInvitesService::RejectTableInvite(TableInvite invite, bool isCompletely) {
  SetDeclined(invite, isCompletely);
  RequestResult answer = co_await _server->RejectTableInvite(invite.RoomId, invite.FromPlayerId, isCompletely);
  Item item = FindLike(invite);
  if (item && answer.Success() && isCompletely) {
    item->LastInvite->State = data::TableInviteState::Outdated;
    item->UnreadCount = 0;
    Recount();
  }
  SetDeclined(invite, false);
  co_return answer.Success();
}

void TableInvitesService::SetDeclined(const TableInvite& invite, bool isDeclined) {
  if (Item item = FindLike(invite)) {
    item->IsDeclined = isDeclined;
    TellUpdated(item);
  }
}

Task<bool> TableInvitesService::AcceptTableInvite(TableInvite invite) {
  if (!co_await EnterRoom(invite)) {
    co_return false;
  }
  if (Item item = FindLike(invite)) {
    item->LastInvite->State = data::TableInviteState::Outdated;
    if (item->UnreadCount > 0) {
      RequestResult answer = co_await _server->ReadTableInvites({item->LastInvite->FromPlayerId});
      if (answer.Success()) {
        item->UnreadCount = 0;
        Recount();
      }
    }
    TellUpdated(item);
  }
  co_return true;
}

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
  bool isThere = co_await AcceptTableInvite(*found->LastInvite);
  co_await _server->ReadTableInvites({fromPlayerId});
  co_return OperationResult{.Success = isThere};
}

void TableInvitesService::RemoveTableInviteFromPlayer(std::int64_t playerId) {
  if (Item item = FindFrom(playerId)) {
    std::erase(_playerTableInvites, item);
    TableInvitesActionHandlers.Invoke(&ITableInvitesActionsHandler::OnTableInviteHistoryItemDeleted, item);
  }
}

bool TableInvitesService::CheckCanShowTableInvitePopup(const TableInvite& invite) const {
  const SocialTab* tab = _lobby ? _lobby->FindOpen<SocialTab>() : nullptr;
  Item item = FindLike(invite);  // as a copy does not hear what becomes of it
  return item && item->IsActive() && !(tab && tab->IsTableInvitesTabOpen());
}

void TableInvitesService::OnNewTableInvite(TableInvite invite) {
  if (_newInvites) {
    _newInvites->push_back(invite);
  }
  bool isKnown = FindFrom(invite.FromPlayerId) != nullptr;
  Item item = Put(invite);
  TableInvitesActionHandlers.Invoke(isKnown ? &ITableInvitesActionsHandler::OnTableInviteHistoryItemUpdated
                                            : &ITableInvitesActionsHandler::OnTableInviteHistoryItemAdded,
                                    item);
  if (CheckCanShowTableInvitePopup(invite)) {
    _uiController->EnqueuePopup<TableInviteSocialNotificationPopup>(std::move(invite),
                                                                    {.queue = PopupsQueueType::SocialNotification});
  }
  PublishUnreadCount(_unreadCount + 1);
}

/// The server names the player whose invitation it is.
void TableInvitesService::OnTableInviteOutdated(std::int64_t fromPlayerId) {
  if (Item item = FindFrom(fromPlayerId)) {
    item->LastInvite->State = data::TableInviteState::Outdated;
    TellUpdated(item);
  }
}

void TableInvitesService::OnRoomGone(const std::string& roomId) {
  for (const Item& item : std::vector(_playerTableInvites)) {
    if (item->IsActive() && item->LastInvite->RoomId == roomId) {
      item->LastInvite->State = data::TableInviteState::Outdated;
      TellUpdated(item);
    }
  }
}

/// As the last invitation of its player.
TableInvitesService::Item TableInvitesService::Put(const TableInvite& invite) {
  Item item = FindFrom(invite.FromPlayerId);
  if (!item) {
    item = _playerTableInvites.emplace_back(std::make_shared<TableInviteHistoryItem>());
  }
  item->LastInvite = invite;
  item->IsDeclined = false;
  ++item->UnreadCount;
  return item;
}

TableInvitesService::Item TableInvitesService::Find(const std::function<bool(const TableInvite& invite)>& fits) const {
  auto found = std::ranges::find_if(_playerTableInvites,
                                    [&](const Item& item) { return item->LastInvite && fits(*item->LastInvite); });
  return found == _playerTableInvites.end() ? nullptr : *found;
}

TableInvitesService::Item TableInvitesService::FindFrom(std::int64_t playerId) const {
  return Find([playerId](const TableInvite& invite) { return invite.FromPlayerId == playerId; });
}

/// Several players may invite to the same room.
TableInvitesService::Item TableInvitesService::FindLike(const TableInvite& invite) const {
  return Find([&](const TableInvite& other) {
    return other.RoomId == invite.RoomId && other.FromPlayerId == invite.FromPlayerId;
  });
}

void TableInvitesService::TellUpdated(const Item& item) {
  TableInvitesActionHandlers.Invoke(&ITableInvitesActionsHandler::OnTableInviteHistoryItemUpdated, item);
}

void TableInvitesService::PublishUnreadCount(int count) {
  _unreadCount = count;
  TableInvitesUnreadCountActionHandlers.Invoke(
      &ITableInvitesUnreadCountActionsHandler::OnTableInvitesUnreadCountUpdated, count);
}

void TableInvitesService::Recount() {
  int count = 0;
  for (const Item& item : _playerTableInvites) {
    count += item->UnreadCount;
  }
  PublishUnreadCount(count);
  _existActiveInvites = std::ranges::any_of(_playerTableInvites, [](const Item& item) { return item->IsActive(); });
}

template <class Game>
void TableInvitesServiceOf<Game>::OnStart() {
  _socialSocketActions->TableInviteReceived.Add(
      this, [this](const data::TableInviteDataOf<Game>& data) { OnNewTableInvite(ToInvite(data)); });
  _socialSocketActions->TableInviteOutdated.Add(this, &TableInvitesServiceOf::OnTableInviteOutdated);
  _gameRoomActions->RoomGone.Add(this, &TableInvitesServiceOf::OnRoomGone);
}

template <class Game>
TableInvite TableInvitesServiceOf<Game>::ToInvite(const data::TableInviteDataOf<Game>& data) const {
  const typename Game::Settings& game = data.RoomSettings.SpecificGameSettings;
  std::vector<TableSetting::Value> rules = Describe(game, _configsKeeper->SpecificLobbyConfig());
  TableSetting::Value players{"👥 " + std::to_string(game.Seats), "ui.table.players", game.Seats};
  if (std::ranges::find(rules, players) == rules.end()) {  // else it is there as 1×1 or 2×2
    rules.insert(rules.begin(), std::move(players));
  }
  return {data, data.RoomSettings.Bet, std::move(rules),
          std::make_shared<data::RoomSettingsOf<Game>>(data.RoomSettings)};
}

template <class Game>
Task<std::optional<TableInvitesService::History>> TableInvitesServiceOf<Game>::RequestHistory() {
  auto answer = co_await _server->GetTableInvites<Game>();
  if (!answer.Success()) {
    co_return std::nullopt;
  }
  History history;
  for (const data::TableInviteHistoryItem<Game>& item : answer.Item.TableInvites) {
    history.push_back({item.UnreadCount, item.LastInvite ? std::optional(ToInvite(*item.LastInvite)) : std::nullopt});
  }
  co_return history;
}

/// Nobody gives up his seat for a table that is gone.
template <class Game>
Task<bool> TableInvitesServiceOf<Game>::EnterRoom(TableInvite invite) {
  if (_gameRoomActions->IsInGame() && co_await IsOver(invite)) {
    _gameRoomActions->TellGone(invite.RoomId);
    co_return false;
  }
  co_return co_await _gameRoomActions->ExitFromCurrentAndEnterRoom(
      invite.RoomId, static_cast<const data::RoomSettingsOf<Game>&>(*invite.Settings));
}

/// As far as the server says, which knows the last invitation of each player.
template <class Game>
Task<bool> TableInvitesServiceOf<Game>::IsOver(TableInvite invite) {
  std::optional<History> history = co_await RequestHistory();
  if (!history) {
    co_return false;
  }
  auto last = std::ranges::find_if(*history, [&](const TableInviteHistoryItem& item) {
    return item.LastInvite && item.LastInvite->FromPlayerId == invite.FromPlayerId;
  });
  co_return last == history->end() || (last->LastInvite->RoomId == invite.RoomId && !last->IsActive());
}

template class TableInvitesServiceOf<data::QuarnGame>;
template class TableInvitesServiceOf<data::DominoGame>;

}  // namespace client
