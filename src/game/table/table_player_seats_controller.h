#pragma once

#include "anonymized_player.h"
#include "data/room_update.h"
#include "engine/ui/controls.h"
#include "player_frame_component.h"
#include "ui/states/states.h"
#include "util/rate_limiter.h"

namespace client {

class RoomDataModel;
class RoomServerMethods;
class SoundsAndVibrations;

/// An opponent's seat at the table. If it is free, a tap moves the local player there.
class TablePlayerSeat : public Component {
 public:
  /// The index of the seat in the room.
  int SeatIndex = 0;

  const std::optional<std::int64_t>& PlayerId() const { return _frame->PlayerId(); }
  PlayerFrameComponent& Frame() const { return *_frame; }

  /// Shows `player` in this seat, or a free seat if it is null.
  virtual void SetState(const data::RoomUpdatePlayerData* player);

  void OnCreate() override;

 private:
  Task<> ChangeSeat();

  Inject<RoomDataModel> _room;
  InjectLazy<RoomServerMethods> _server;  // lazy, so that tests can show a table without a server
  Inject<SoundsAndVibrations> _sounds;
  Child<Button> _changeSeatButton{"changeSeat"};
  Child<Node> _emptySeat{"empty"};
  Child<Node> _occupiedSeat{"filled"};
  OptionalChild<Node> _emptyLoader{"emptyLoader"};                  // only in the card game
  OptionalChild<AnonymizedPlayer> _anonymizedPlayer{"anonymized"};  // only in the card game
  Child<PlayerFrameComponent> _frame{"frame"};
  RateLimiter _changeLimiter{0.5};  // after the first click of a double click, this is already another seat
};

/// The opponents' seats in order around the table, starting next to the local player.
class TablePlayerSeatsController : public Component {
 public:
  /// `seatCount` includes the seat of the local player.
  void SetState(int seatCount, const data::RoomUpdateData& update);

  /// Returns null if the player has no seat here.
  PlayerFrameComponent* FindFrame(std::int64_t playerId) const;

  const std::vector<TablePlayerSeat*>& Seats() const { return _opponentSeats; }

 private:
  Inject<RoomDataModel> _room;
  Child<States> _layout{"layout"};
  Children<TablePlayerSeat> _opponentSeats{"seats"};
};

}  // namespace client
