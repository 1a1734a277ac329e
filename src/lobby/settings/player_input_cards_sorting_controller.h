#pragma once

#include "data/player_save.h"
#include "sorting_setting.h"

namespace client {

/// Lets the player sort the hand by suit or by value.
class PlayerInputCardsSortingController : public SortingSetting<data::GenericSortMode> {
 public:
  PlayerInputCardsSortingController() : SortingSetting(&data::PlayerSortSettings::GenericSortMode) {}
};

}  // namespace client
