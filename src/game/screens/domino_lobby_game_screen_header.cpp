#include "domino_lobby_game_screen_header.h"

#include <fmt/format.h>

namespace client {

std::string DominoLobbyGameScreenHeader::DescribeRules(const data::DominoSettings& settings) const {
  using enum data::DominoGameMode;
  std::string_view mode = settings.Mode == AllFives ? "all_fives" : settings.Mode == Goat ? "goat" : "classic";
  std::string_view seats = settings.GetSeatsString();
  return fmt::format("{} • <sprite name={} tint>{}{}", settings.TargetScore, mode, seats.empty() ? "" : " ", seats);
}

void DominoLobbyGameScreenHeader::OnPresentedRoomDataModelUpdated() {
  LobbyGameScreenHeader::OnPresentedRoomDataModelUpdated();
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  bool hasRound = update && update->GameData;
  _roundContainer->SetActive(hasRound);
  _round->SetText(hasRound ? std::to_string(update->GameData->RoundNumber) : "");
}

}  // namespace client
