#pragma once

#include "data/player_save.h"
#include "sorting_setting.h"

namespace client {

class PlayerInputTrumpsSorting : public SortingSetting<data::TrumpSortingMode> {
 public:
  PlayerInputTrumpsSorting() : SortingSetting(&data::PlayerSortSettings::TrumpSortingMode) {}
};

}  // namespace client
