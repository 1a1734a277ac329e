#pragma once

#include "data/player_save.h"
#include "sorting_setting.h"

namespace client {

/// Lets the player choose where trump cards go in the sorted hand.
class PlayerInputTrumpsSorting : public SortingSetting<data::TrumpSortingMode> {
 public:
  PlayerInputTrumpsSorting() : SortingSetting(&data::PlayerSortSettings::TrumpSortingMode) {}
};

}  // namespace client
