/*
 * Overrides two methods of the shared lobby header, so that domino tables show their own rules and
 * round number.
 */
#pragma once

#include "game_screen_header.h"

namespace client {

class DominoLobbyGameScreenHeader final : public LobbyGameScreenHeader<data::DominoGame> {
 private:
  std::string DescribeRules(const data::DominoSettings& settings) const override;
  void OnPresentedRoomDataModelUpdated() override;

  Child<Node> _roundContainer{"roundContainer"};
  Child<Text> _round{"round"};
};

}  // namespace client
