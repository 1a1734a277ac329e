#include "table_player_seats_controller.h"

#include "net/hubs/room_server_methods.h"
#include "room/room_data_model.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void TablePlayerSeat::OnCreate() { _changeSeat->Clicked.Add(this, &TablePlayerSeat::ChangeSeat); }

void TablePlayerSeat::SetState(const data::RoomUpdatePlayerData* player) {
  bool isAnonymized = player && player->IsAnonymized();
  _empty->SetActive(!player);
  _filled->SetActive(player && !isAnonymized);
  _frame->SetPlayer(player);
  if (_anonymized) {
    _anonymized->SetState(isAnonymized ? player : nullptr);
  }
  if (_emptyLoader) {  // in a tournament somebody is sure to come
    const data::RoomUpdateData* update = _room->RoomUpdateData();
    _emptyLoader->SetActive(update && update->RoomType == data::RoomType::Tournament);
  }
}

/// The move shows when the server says so.
Task<> TablePlayerSeat::ChangeSeat() {
  if (!PlayerId()) {
    _sounds->Play(SoundType::PlayerChangeSeat);
    co_await _server->ChangeSeatAsync(_room->RoomId(), SeatIndex);
  }
}

void TablePlayerSeatsController::SetState(int seats, const data::RoomUpdateData& update) {
  const data::RoomUpdatePlayerData* self = update.GetPlayerRoomDataById(_room->SelfPlayerId());
  if (seats < 1) {  // the settings of the room are still on their way
    return;
  }
  _layout->ApplyItems(std::to_string(seats) + " Players");
  if (!self || !self->SeatIndex) {
    return;
  }
  int index = *self->SeatIndex;
  std::vector<const data::RoomUpdatePlayerData*> players = update.GetPlayers();
  for (TablePlayerSeat* seat : _seats) {
    if (seat->GetNode().IsActive()) {
      index = (index + 1) % seats;
      auto player = std::ranges::find(players, std::optional(index), &data::RoomUpdatePlayerData::SeatIndex);
      seat->SeatIndex = index;
      seat->SetState(player == players.end() ? nullptr : *player);
    }
  }
}

PlayerFrameComponent* TablePlayerSeatsController::FindFrame(std::int64_t playerId) const {
  auto seat = std::ranges::find_if(_seats, [playerId](const TablePlayerSeat* each) {
    return each->GetNode().IsShown() && each->PlayerId() == playerId;
  });
  return seat == _seats.end() ? nullptr : &(*seat)->Frame();
}

}  // namespace client
