#pragma once

#include <deque>

#include "net/hubs/lobby_socket_actions.h"
#include "table_settings.h"

namespace client {

/// An open table that players can join, for either game.
struct LobbyTable {
  std::string Id{};
  int Bet = 0;
  bool IsPrivate = false;
  bool IsDebug = false;  // for testers
  int Seats = 0;
  std::vector<TableSetting::Value> Rules{};
  std::vector<data::LobbyPlayerPreview> Players{};
  std::shared_ptr<const data::RoomSettings> Settings{};  // a RoomSettingsOf<Game>
};

/// The open tables for the selected bet. Each table keeps its slot, and a free slot is not reused immediately, so that
/// tables don't move under the player's finger.
class TablesPool : public Service {
 public:
  /// The number of slots, which is always even. At() returns null for a free slot.
  std::size_t Size() const { return _slots.size(); }
  const LobbyTable* At(std::size_t slotIndex) const;

  Event<std::size_t> SlotChanged;
  Event<> SizeChanged;

  /// True while the client waits for the tables that match the player's new settings.
  bool IsLoading() const { return _isLoading; }
  Event<> LoadingChanged;

  /// Raised when the player changes a setting that determines which tables are listed.
  Event<> SubscriptionChanged;

  void OnTick() override;

 protected:
  void Replace(std::vector<LobbyTable> tables);
  void Update(std::vector<LobbyTable> tables, std::vector<std::string> removedIds);
  void Clear();

 private:
  static constexpr std::size_t SlotsPerRow = 2;
  static constexpr double SecondsBeforeReuse = 5;
  static constexpr std::size_t MaxFreeSlotsAtEnd = 3;

  struct PendingUpdate {
    bool replacesAll = false;
    bool isLoading = false;
    std::vector<LobbyTable> tables;
    std::vector<std::string> removedIds;
  };

  struct Slot {
    std::optional<LobbyTable> table;
    double freeFrom = 0;  // on the real-time clock

    bool IsFree() const;
  };

  void Apply(PendingUpdate update);
  void FreeSlotsForNewList(const std::vector<LobbyTable>& openTables);
  void Place(LobbyTable table);
  void Remove(std::size_t slotIndex, double secondsBeforeReuse);
  void TrimFreeSlots();
  void SetLoading(bool isLoading);

  std::deque<PendingUpdate> _pendingUpdates;
  std::vector<Slot> _slots;
  bool _isLoading = true;
};

template <class Game>
class TablesPoolOf : public TablesPool, public ILobbyRoomsActionsHandler<Game> {
 public:
  void OnStart() override;

  /// Returns the settings of a table. If the table is no longer open, returns the settings that the player has chosen.
  data::RoomSettingsOf<Game> GetRoomSettings(const std::string& roomId) const;

  void OnLobbyRoomRemoved(const data::LobbyRoomRemovedPayload& room) override { Update({}, {room.Id}); }
  void OnLobbyRoomUpdate(const data::LobbyRoomPreview<Game>& room) override { Update({ToTable(room)}, {}); }
  void OnLobbyRoomsFullState(const data::LobbyRoomsPreview<Game>& rooms) override { Replace(ToTables(rooms.Rooms)); }
  void OnLobbyRoomUpdates(const data::LobbyRoomUpdatesData<Game>& updates) override;

 private:
  /// The player's choices that determine which tables the server sends.
  struct Subscription {
    int bet = 0;
    int mode = 0;  // only in Domino

    bool operator==(const Subscription&) const = default;
  };

  LobbyTable ToTable(const data::LobbyRoomPreview<Game>& room) const;
  std::vector<LobbyTable> ToTables(const std::vector<data::LobbyRoomPreview<Game>>& rooms) const;

  Subscription DesiredSubscription() const;
  void OnSettingsChanged();
  void Subscribe();

  Inject<TableSettingsOf<Game>> _settings;
  Inject<ConfigsKeeperOf<Game>> _configsKeeper;
  Inject<LobbySocketActionsOf<Game>> _lobbySocketActions;
  Inject<LobbySocketService> _lobbySocket;
  Subscription _subscription;
};

}  // namespace client
