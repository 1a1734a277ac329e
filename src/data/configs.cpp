/*
 * Turns a Domino table's seats into label text, using the plain number without a special label.
 */
#include "configs.h"

namespace data {

std::string DominoTableClientConfig::GetSeatsString(DominoGameMode mode) const {
  // The data:: prefix is needed because this member function hides the free function of the same
  // name.
  std::string_view seats = data::GetSeatsString(mode, TeamSize, TableSeats);
  return seats.empty() ? std::to_string(TableSeats) : std::string(seats);
}

}  // namespace data
