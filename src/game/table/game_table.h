#pragma once

#include "engine/scene/graphics.h"
#include "room/room_data_model.h"
#include "table_player_seats_controller.h"
#include "ui/framework/screen_base.h"

namespace client {

class GameSpecificPresetsService;

/// What lies behind all that belongs to a room: the table with its colours, the players around it, and the cards or
/// tiles.
class GameTable : public ScreenBase {
 public:
  /// None for this player himself, and for those who do not sit here.
  virtual PlayerFrameComponent* FindPlayerFrame(std::int64_t playerId) const = 0;

  /// Whether cards are still on their way to the middle.
  virtual bool AreCardsComing() const { return false; }

  /// Takes the colours of a preset.
  void UpdateTableColor(const std::string& presetId);

  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }

 protected:
  virtual void UpdateSpecificTableColor(const std::string& /*presetId*/) {}

 private:
  Inject<GameSpecificPresetsService> _presets;
  Child<Box> _background{"background"};
  Child<Box> _felt{"felt"};
  std::string _lastPreset;
};

/// A table with the players of its game around it.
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
