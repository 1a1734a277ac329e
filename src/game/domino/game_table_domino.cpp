#include "game_table_domino.h"

#include "domino_game_tiles_input_controller.h"

namespace client {

void DominoTablePlayerSeat::SetTilesZone(PlayerTilesZone& zone) {
  _zone = &zone;
  zone.SetSeat(GetNode());
  zone.CountChanged.Add(this, &DominoTablePlayerSeat::ShowCount);
  ShowCount({});
}

void DominoTablePlayerSeat::SetState(const data::RoomUpdatePlayerData* player) {
  TablePlayerSeat::SetState(player);
  _zone->SetPlayerId(PlayerId());
}

void DominoTablePlayerSeat::ShowCount(std::optional<int> count) {
  _count->SetActive(count.has_value());
  _countText->SetText(std::to_string(count.value_or(0)));
}

void GameTable_Domino::OnCreate() {
  const std::vector<PlayerTilesZone*>& zones = _tiles->OpponentsZones();
  for (std::size_t i = 0; i < std::min(zones.size(), _seats->Seats().size()); ++i) {
    static_cast<DominoTablePlayerSeat*>(_seats->Seats()[i])->SetTilesZone(*zones[i]);
  }
  _tiles->RoundAnnounced.Add(_announcer, &DominoTextEventAnnouncer::ShowRoundNumber);
  _tiles->RoundAnnouncementCancelled.Add(_announcer, &DominoTextEventAnnouncer::Cancel);
  _tiles->TableZone().MovePendingChanged.Add(_prompt, &DominoUserActionPrompt::SetMovePending);
  _tiles->TableZone().EndsSumChanged.Add(this, [this](int sum) { _endCount->SetText(std::to_string(sum)); });
  _tiles->GetNode().Find<DominoGameTilesInputController>()->ParentTileSelectionChanged.Add(
      _prompt, &DominoUserActionPrompt::SetParentTileSelectionActive);
  GameTableOf::OnCreate();
}

void GameTable_Domino::OnPresentedRoomDataUpdated() {
  GameTableOf::OnPresentedRoomDataUpdated();
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  bool isPlaying = update && update->GameData && !update->IsGameOver();
  _boneyard->SetActive(isPlaying);
  _endCounter->SetActive(isPlaying && _room->GameSettings()->Mode == data::DominoGameMode::AllFives);
  if (isPlaying) {
    auto left = std::ranges::count(update->GameData->Boneyard, false, &data::DominoBoneyardSlotSchema::IsEmpty);
    _boneyardCount->SetText(std::to_string(left));
  }
}

}  // namespace client
