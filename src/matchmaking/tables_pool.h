#pragma once

#include <deque>

#include "net/hubs/lobby_socket_actions.h"
#include "table_settings.h"

namespace client {

/// A table that is open, whatever is played there.
struct LobbyTable {
  std::string Id{};
  int Bet = 0;
  bool IsPrivate = false;
  bool IsDebug = false;  // for those who test the game
  int Seats = 0;
  std::vector<TableSetting::Value> Rules{};
  std::vector<data::LobbyPlayerPreview> Players{};
  std::shared_ptr<const data::RoomSettings> Settings{};  // with what the game adds to them
};

/// Holds the tables for the chosen stake in places that keep still: a table stays where it is, and where one has gone
/// no other comes at once. What the server tells is done step by step, one in a frame.
class TablesPool : public Service {
 public:
  /// How many places there are, always an even number. At() gives null for a free one.
  std::size_t Size() const { return _slots.size(); }
  const LobbyTable* At(std::size_t place) const;

  Event<std::size_t> PlaceChanged;
  Event<> SizeChanged;

  /// Whether the tables for a new choice have not come yet.
  bool IsLoading() const { return _isLoading; }
  Event<> LoadingChanged;

  /// The tables will be those of another stake, which the player has chosen.
  Event<> OthersWanted;

  void OnTick() override;

 protected:
  void Replace(std::vector<LobbyTable> tables);
  void Update(std::vector<LobbyTable> tables, std::vector<std::string> removed);
  void Clear();

 private:
  static constexpr double SecondsBeforeReuse = 5;
  static constexpr std::size_t MostFreeAtEnd = 3;

  struct Action {
    bool replaces = false;
    bool isLoading = false;
    std::vector<LobbyTable> tables;
    std::vector<std::string> removed;
  };

  struct Slot {
    std::optional<LobbyTable> table;
    double freeFrom = 0;  // in real time

    bool IsFree() const;
  };

  void Do(Action action);
  void Place(LobbyTable table);
  void Remove(std::size_t place, double delay);
  void TrimEnd();
  void SetLoading(bool isLoading);

  std::deque<Action> _actions;
  std::vector<Slot> _slots;
  bool _isLoading = true;
};

template <class Game>
class TablesPoolOf : public TablesPool, public ILobbyRoomsActionsHandler<Game> {
 public:
  void OnStart() override;

  /// What is set for a table. For one that is not open any more, what the player has chosen himself.
  data::RoomSettingsOf<Game> GetRoomSettings(const std::string& roomId) const;

  void OnLobbyRoomRemoved(const data::LobbyRoomRemovedPayload& room) override { Update({}, {room.Id}); }
  void OnLobbyRoomUpdate(const data::LobbyRoomPreview<Game>& room) override { Update({ToTable(room)}, {}); }
  void OnLobbyRoomsFullState(const data::LobbyRoomsPreview<Game>& rooms) override { Replace(ToTables(rooms.Rooms)); }
  void OnLobbyRoomUpdates(const data::LobbyRoomUpdatesData<Game>& updates) override;

 private:
  /// What the server is asked for: a stake and, in Domino, a mode.
  struct Wish {
    int bet = 0;
    int mode = 0;

    bool operator==(const Wish&) const = default;
  };

  LobbyTable ToTable(const data::LobbyRoomPreview<Game>& room) const;
  std::vector<LobbyTable> ToTables(const std::vector<data::LobbyRoomPreview<Game>>& rooms) const;

  Wish Wanted() const;
  void OnSettings();
  void Subscribe();

  Inject<TableSettingsOf<Game>> _settings;
  Inject<ConfigsKeeperOf<Game>> _configsKeeper;
  Inject<LobbySocketActionsOf<Game>> _lobbySocketActions;
  Inject<LobbySocketService> _lobbySocket;
  Wish _subscribed;
};

}  // namespace client
