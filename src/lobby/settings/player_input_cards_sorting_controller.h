#pragma once

#include "data/player_save.h"
#include "sorting_setting.h"

namespace client {

/// Whether the hand is sorted by suits or by values.
class PlayerInputCardsSortingController : public SortingSetting<data::GenericSortMode> {
 public:
  PlayerInputCardsSortingController() : SortingSetting(&data::PlayerSortSettings::GenericSortMode) {}
};

}  // namespace client
