/*
 * Adds to the lobby header what is particular to domino: a line of rules built from the settings,
 * and the number of the current round, which follows the presented room.
 */
#include "domino_lobby_game_screen_header.h"

#include <fmt/format.h>

namespace client {

namespace {

std::string_view GetIconName(data::DominoGameMode mode) {
  switch (mode) {
    case data::DominoGameMode::AllFives:
      return "all_fives";
    case data::DominoGameMode::Goat:
      return "goat";
    default:
      return "classic";
  }
}

}  // namespace

std::string DominoLobbyGameScreenHeader::DescribeRules(const data::DominoSettings& settings) const {
  // A target score of 100 in the Goat mode gives 100, a bullet and the goat icon. The seats follow
  // after a space.
  std::string rules = fmt::format("{} • <sprite name={} tint>", settings.TargetScore, GetIconName(settings.Mode));
  std::string_view seats = settings.GetSeatsString();
  if (!seats.empty()) {
    rules += fmt::format(" {}", seats);
  }
  return rules;
}

void DominoLobbyGameScreenHeader::OnPresentedRoomDataModelUpdated() {
  LobbyGameScreenHeader::OnPresentedRoomDataModelUpdated();
  const RoomUpdate<data::DominoGame>& update = _presentedRoom->RoomUpdateData();
  // Both the update and its game data can be absent, so both are tested before the round number is
  // read.
  bool hasRound = update && update->GameData;
  _roundContainer->SetActive(hasRound);
  _round->SetText(hasRound ? std::to_string(update->GameData->RoundNumber) : "");
}

}  // namespace client
