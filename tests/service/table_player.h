/*
 * Plays one seat at a table over a hub connection and keeps records that tests can read. Each room
 * update goes to OnUpdate, which stores it, updates the counters and starts Act unless it is
 * already running. Act asks FindMoves for candidates and sends them through Call until the service
 * accepts one, then repeats if newer updates have arrived. The constructor does not connect: the
 * owner sets the options and then starts the hub.
 */
#pragma once

#include <algorithm>

#include "data/game_messages.h"
#include "data/games.h"
#include "engine/net/hub.h"

namespace service {

/// Plays at a table by simple rules while `isPlaying` is true.
template <class G>
class TablePlayer : public core::View {
  // Declared before hub because members are initialized in this order and the hub is made from the
  // scope.
  core::Inject<core::Scope> _scope;

 public:
  using Game = G;
  using Update = data::LobbyRoomUpdateData<Game>;
  using Answer = json::Result<data::HubInvokeResult>;

  TablePlayer(std::int64_t id, std::string token, data::RoomConnectionData room)
      : id(id),
        hub(_scope->Make<net::HubConnection>(net::HubSettings{
            .url = room.SocketUrl, .getToken = [token] { return ReturnToken(token); }, .connectTimeoutSeconds = 60})),
        _room(std::move(room.RoomId)) {
    // The handlers are registered before anyone can start the hub, so the first update is not
    // lost.
    hub.On("Game_RoomUpdate", this, &TablePlayer::OnUpdate);
    hub.On("Game_RemovedFromRoom", this, [this](data::KickReason reason) { kicked = reason; });
    hub.On("Game_Reaction", this, [this](const data::GameReactionPayload& reaction) { reactions.push_back(reaction); });
  }

  const std::int64_t id;
  net::HubConnection& hub;
  Update lastUpdate;
  // Zero also means that there is no previous update to compare with; resetting it makes the next
  // update skip the gap check.
  int updateCount = 0;
  int missedUpdateCount = 0;  // gaps between the received updates
  int finishedGameCount = 0;
  int revenue = 0;  // total of all games
  int rejectedMoveCount = 0;
  std::optional<data::KickReason> kicked;
  std::vector<data::GameReactionPayload> reactions;
  // Setting this to true sends nothing by itself; the next update starts the play.
  bool isPlaying = true;
  int gameLimit = 0;        // stops playing after this many games; 0 for no limit
  double thinkingTime = 0;  // in seconds, before each move

  /// Returns this player's entry in the last update, or null.
  const data::LobbyRoomUpdatePlayerData<Game>* Self() const {
    // The pointer leads into lastUpdate, so don't keep it past the next update.
    auto found = std::ranges::find(lastUpdate.Players, id, &data::RoomUpdatePlayerData::Id);
    return found == lastUpdate.Players.end() ? nullptr : &*found;
  }

  /// Invokes a hub method for the table.
  template <class... Args>
  core::Task<Answer> Call(const std::string& method, const Args&... arguments) {
    return hub.Invoke<data::HubInvokeResult>(method, _room, arguments...);
  }

 private:
  using Move = std::function<core::Task<Answer>()>;

  // Takes the token by value so that the coroutine owns its copy, whatever happens to the lambda
  // that called it.
  static core::Task<std::string> ReturnToken(std::string token) { co_return token; }

  void OnUpdate(const Update& update) {
    // Must run before lastUpdate is replaced. After number 7, an update 8 is no gap, while 9 adds
    // one, as would 12: gaps are counted, not the updates lost in them.
    missedUpdateCount += updateCount && update.SequentialNumber != lastUpdate.SequentialNumber + 1;
    // True only for the change to game over, so further updates of a finished game don't count it
    // again.
    bool isOver = update.GameOver && !lastUpdate.GameOver;
    lastUpdate = update;
    if (isOver) {
      ++finishedGameCount;
      revenue += Self()->Revenue.value_or(0);
      // With a limit of 1 the first finished game stops the play. The count is at least 1 here, so
      // a limit of 0 never matches.
      isPlaying = isPlaying && finishedGameCount != gameLimit;
    }
    ++updateCount;
    if (isPlaying && !_isActing) {
      Start(Act());
    }
  }

  core::Task<> Act() {
    _isActing = true;
    int handledUpdateCount = -1;
    while (isPlaying && handledUpdateCount != updateCount) {
      // Noted before the waits below: if the count goes from 3 to 4 during a delay or a call, the
      // loop runs once more instead of leaving that update unanswered.
      handledUpdateCount = updateCount;
      if (thinkingTime > 0) {
        co_await core::Delay(thinkingTime);
      }
      // The moves are found after the delay, from the newest update. A refused move leads to the
      // next candidate.
      for (const Move& move : FindMoves()) {
        Answer response = co_await move();
        if (response && response->Success) {
          break;
        }
        ++rejectedMoveCount;
      }
    }
    _isActing = false;
  }

  /// Returns the moves to try, best first.
  std::vector<Move> FindMoves() {
    const auto* self = Self();
    // Without a timer of its own the player has nothing to do now.
    if (!self || !self->Timer) {
      return {};
    }
    if (self->State == data::LobbyRoomPlayerState::Confirmation) {
      return {[this] { return Call("Ready"); }};
    }
    if (self->State == data::LobbyRoomPlayerState::RaiseBetConfirmation) {
      return {[this] { return Call("RaiseBetDecline"); }};
    }
    return self->GameData && lastUpdate.GameData ? FindMoves(*lastUpdate.GameData, *self->GameData)
                                                 : std::vector<Move>();
  }

  std::vector<Move> FindMoves(const data::QuarnRoomGameData& table, const data::QuarnRoomPlayerGameData& self) {
    std::vector<int> cards = self.Cards.value_or(std::vector<int>());
    data::CardSuit trump = data::AsCard(table.TrumpCard.value_or(0)).Suit;
    // False sorts before true, so plain cards come first, each group by rising value: a plain 10
    // stands before a trump 6. The searches below therefore find the cheapest card that fits.
    std::ranges::sort(cards, {},
                      [&](int card) { return std::pair(data::AsCard(card).Suit == trump, data::AsCard(card).Value); });
    if (self.State == data::QuarnRoomPlayerGameplayState::Defender) {
      // Looks for the first card that nobody has beaten yet; if there is none, the defender waits.
      auto slot = std::ranges::find_if(table.Table, [](const data::TableSlot& other) { return !other.Up; });
      if (slot == table.Table.end()) {
        return {};
      }
      auto card = std::ranges::find_if(
          cards, [&](int other) { return data::CanBeat(data::AsCard(other), slot->DownCard(), trump); });
      if (card == cards.end()) {
        return {[this] { return Call("Take"); }};
      }
      return {[this, down = slot->Down, up = *card] { return Call("Defend", down, up); }};
    }
    if (table.Table.empty()) {
      return {[this, card = cards.at(0)] { return Call("Attack", card); }};
    }
    std::vector<Move> moves;
    std::vector<data::Card> seen = table.GetTableCards();
    auto card = std::ranges::find_if(cards, [&](int other) {
      return std::ranges::find(seen, data::AsCard(other).Value, &data::Card::Value) != seen.end();
    });
    if (card != cards.end()) {
      moves.push_back([this, card = *card] { return Call("ThrowIn", card); });
    }
    // Comes last, so it is used when no card has a value seen on the table or when the throw-in is
    // refused.
    moves.push_back([this] { return Call("Pass"); });
    return moves;
  }

  std::vector<Move> FindMoves(const data::DominoRoomGameData& table, const data::DominoRoomPlayerGameData& self) {
    using State = data::DominoRoomPlayerGameplayState;
    std::vector<Move> moves;
    if (self.State == State::BoneyardDrawer) {
      auto slot = std::ranges::find(table.Boneyard, false, &data::DominoBoneyardSlotSchema::IsEmpty);
      return {[this, index = static_cast<int>(slot - table.Boneyard.begin())] { return Call("DrawBoneyard", index); }};
    }
    for (const data::DominoTileSchema& tile : self.Hand.value_or(std::vector<data::DominoTileSchema>())) {
      if (self.State == State::Leader && tile.CanBeLeadTile.value_or(true)) {
        moves.push_back([this, tile] { return Call("Lead", tile); });
      }
      // Offers each tile at each table index from the last to 0 without checking that it fits: 2
      // tiles and 3 indexes make 6 candidates, and the service's refusals sort them out.
      for (int index = static_cast<int>(table.Table.size()) - 1; self.State == State::Attacker && index >= 0; --index) {
        moves.push_back([this, tile, index] { return Call("Attack", tile, index); });
      }
    }
    return moves;
  }

  std::string _room;
  bool _isActing = false;
};

}  // namespace service
