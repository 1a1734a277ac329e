/*
 * Counts one more tile, shows the new number and pulls "Bump".
 */
#include "player.h"

namespace table {

void Player::Take() {
  _count->SetText(std::to_string(++_tiles));
  _animator->Pull("Bump");
}

}  // namespace table
