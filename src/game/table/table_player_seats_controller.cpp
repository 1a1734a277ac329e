#include "table_player_seats_controller.h"

#include "net/hubs/room_server_methods.h"
#include "room/room_data_model.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void TablePlayerSeat::OnCreate() { _changeSeatButton->Clicked.Add(this, &TablePlayerSeat::ChangeSeat); }

void TablePlayerSeat::SetState(const data::RoomUpdatePlayerData* player) {
  bool isAnonymized = player && player->IsAnonymized();
  _emptySeat->SetActive(!player);
  _occupiedSeat->SetActive(player && !isAnonymized);
  _frame->SetPlayer(player);
  if (_anonymizedPlayer) {
    _anonymizedPlayer->SetState(isAnonymized ? player : nullptr);
  }
  if (_emptyLoader) {  // shown only in tournaments, where somebody will take every free seat
    const data::RoomUpdateData* update = _room->RoomUpdateData();
    _emptyLoader->SetActive(update && update->RoomType == data::RoomType::Tournament);
  }
}

/// Asks the server to move the local player to this seat. The seats change when the next room update arrives.
Task<> TablePlayerSeat::ChangeSeat() {
  if (!PlayerId() && _changeLimiter.TryCapturePerformAction()) {
    _sounds->Play(SoundType::PlayerChangeSeat);
    co_await _server->ChangeSeatAsync(_room->RoomId(), SeatIndex);
  }
}

void TablePlayerSeatsController::SetState(int seatCount, const data::RoomUpdateData& update) {
  if (seatCount < 1) {  // the room settings have not arrived yet
    return;
  }
  _layout->ApplyItems(std::to_string(seatCount) + " Players");  // deactivates the seats that the table doesn't have
  const data::RoomUpdatePlayerData* self = update.GetPlayerRoomDataById(_room->SelfPlayerId());
  if (!self || !self->SeatIndex) {
    return;
  }
  int seatIndex = *self->SeatIndex;
  std::vector<const data::RoomUpdatePlayerData*> players = update.GetPlayers();
  for (TablePlayerSeat* seat : _opponentSeats) {
    if (seat->GetNode().IsActive()) {
      seatIndex = (seatIndex + 1) % seatCount;
      auto player = std::ranges::find(players, std::optional(seatIndex), &data::RoomUpdatePlayerData::SeatIndex);
      seat->SeatIndex = seatIndex;
      seat->SetState(player == players.end() ? nullptr : *player);
    }
  }
}

PlayerFrameComponent* TablePlayerSeatsController::FindFrame(std::int64_t playerId) const {
  auto seat = std::ranges::find_if(_opponentSeats, [playerId](const TablePlayerSeat* candidate) {
    return candidate->GetNode().IsShown() && candidate->PlayerId() == playerId;
  });
  return seat == _opponentSeats.end() ? nullptr : &(*seat)->Frame();
}

}  // namespace client
