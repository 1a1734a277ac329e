#pragma once

#include "anonymized_player.h"
#include "data/room_update.h"
#include "engine/ui/controls.h"
#include "player_frame_component.h"
#include "ui/states/states.h"

namespace client {

class RoomDataModel;
class RoomServerMethods;
class SoundsAndVibrations;

/// A place at the table for another player. Who taps a free one moves there.
class TablePlayerSeat : public Component {
 public:
  /// The number of the place at the table that this one stands for.
  int SeatIndex = 0;

  const std::optional<std::int64_t>& PlayerId() const { return _frame->PlayerId(); }
  PlayerFrameComponent& Frame() const { return *_frame; }

  /// Shows who sits there, or nobody.
  virtual void SetState(const data::RoomUpdatePlayerData* player);

  void OnCreate() override;

 private:
  Task<> ChangeSeat();

  Inject<RoomDataModel> _room;
  InjectLater<RoomServerMethods> _server;
  Inject<SoundsAndVibrations> _sounds;
  Child<Button> _changeSeat{"changeSeat"};
  Child<Node> _empty{"empty"};
  Child<Node> _filled{"filled"};
  OptionalChild<Node> _emptyLoader{"emptyLoader"};
  OptionalChild<AnonymizedPlayer> _anonymized{"anonymized"};
  Child<PlayerFrameComponent> _frame{"frame"};
};

/// The others around the table, in the order in which they sit after this player.
class TablePlayerSeatsController : public Component {
 public:
  /// `seats` is how many there are at this table, his own included.
  void SetState(int seats, const data::RoomUpdateData& update);

  /// None if the player has no seat here.
  PlayerFrameComponent* FindFrame(std::int64_t playerId) const;

  const std::vector<TablePlayerSeat*>& Seats() const { return _seats; }

 private:
  Inject<RoomDataModel> _room;
  Child<States> _layout{"layout"};
  Children<TablePlayerSeat> _seats{"seats"};
};

}  // namespace client
