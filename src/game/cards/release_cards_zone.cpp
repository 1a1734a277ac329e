/*
 * Scatters discarded cards by seeding a generator from the game and each card's index in the pile.
 */
#include "release_cards_zone.h"

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game_card.h"

namespace client {

void ReleaseCardsZone::RegenerateSeed(const std::string& gameId) {
  _seed = gameId.empty() ? Random().Integer(0, std::numeric_limits<int>::max()) : HashOf(gameId);
}

void ReleaseCardsZone::PlaceCard(GameCard& card) {
  auto index = static_cast<int>(std::ranges::find(_cards, &card) - _cards.begin());
  // A generator per card makes its pose independent of the others. The order of the three draws
  // below matters too: swapping them would change the layout.
  Random random(static_cast<unsigned>(_seed + index));
  float x = random.Number(-_scatterSize->x, _scatterSize->x) / 2;
  float y = random.Number(-_scatterSize->y, _scatterSize->y) / 2;
  // With a thickness of 1.6, the third card (index 2) lies at 4.8, above the earlier ones.
  float z = _cardThickness * static_cast<float>(index + 1);
  Rotation rotation = Rotation::Around({0, 0, 1}, random.Number(-_maxRotation, _maxRotation));
  card.Reparent(GetNode(), {{x, y, z}, rotation * FaceDown()});
}

}  // namespace client
