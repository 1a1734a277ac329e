#pragma once

#include "engine/scene/graphics.h"
#include "room/room_data_model.h"
#include "table_player_seats_controller.h"
#include "ui/framework/screen_base.h"

namespace client {

class GameSpecificPresetsService;

/// The table behind the screens of a room: the background, the players around it, and the cards or tiles.
class GameTable : public ScreenBase {
 public:
  /// Returns the frame with an opponent's avatar. Returns null for the local player, and for players who are not at
  /// this table.
  virtual PlayerFrameComponent* FindPlayerFrame(std::int64_t playerId) const = 0;

  /// True while cards are still flying to the middle of the table.
  virtual bool AreCardsInFlight() const { return false; }

  void UpdateTableColor(const std::string& presetId);

  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }

 protected:
  /// Updates elements that only one of the two games has, such as the backs of the cards.
  virtual void UpdateSpecificTableColor(const std::string& /*presetId*/) {}

 private:
  Inject<GameSpecificPresetsService> _presets;
  Child<Box> _background{"background"};
  Child<Box> _felt{"felt"};
  std::string _lastPreset;
};

/// Base class for the tables of both games. Shows the players around the table.
template <class Game>
class GameTableOf : public GameTable {
 public:
  PlayerFrameComponent* FindPlayerFrame(std::int64_t playerId) const override { return _seats->FindFrame(playerId); }

  void OnCreate() override {
    OnPresentedRoomDataUpdated();
    _presentedRoom->Updated.Add(this, &GameTableOf::OnPresentedRoomDataUpdated);
  }

 protected:
  virtual void OnPresentedRoomDataUpdated() {
    const RoomUpdate<Game>& update = _presentedRoom->RoomUpdateData();
    if (update && _room->GameSettings()) {
      _seats->SetState(_room->GameSettings()->Seats, *update);
    }
  }

  Inject<PresentedRoomDataModelOf<Game>> _presentedRoom;
  Inject<RoomDataModelOf<Game>> _room;
  Child<TablePlayerSeatsController> _seats{"seats"};
};

}  // namespace client
