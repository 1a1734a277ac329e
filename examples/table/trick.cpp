/*
 * Lays the played cards out in piles of at most two, three piles to a row, and sends them off
 * together. Take chooses the pile and lets Arrange set the goals of all cards again. Leave hands
 * the cards to a new Beaten, which flies off and destroys itself.
 */
#include "trick.h"

namespace table {

void Trick::Take(Card& card, Vector near) {
  constexpr float reach = 190;
  Vector place = ToSpace().Inverse()(near);
  auto isOpen = [&](const Pile& pile) {
    // Measures to the goal, not to the present position, so a card still in flight counts where it
    // will lie.
    Vector way = pile.front()->Goal().position - place;
    return pile.size() == 1 && std::hypot(way.x, way.y) < reach;
  };
  auto pile = std::ranges::find_if(_piles, isOpen);
  (pile == _piles.end() ? _piles.emplace_back() : *pile).push_back(&card);
  card.Join(*this, {});
  Arrange();
}

void Trick::Arrange() {
  constexpr std::size_t inRow = 3;
  constexpr Point apart{292, 360};
  for (std::size_t i = 0; i < _piles.size(); ++i) {
    std::size_t row = i / inRow;
    // With five piles the second row has min(5 - 3, 3) = 2, at x = -146 and 146, centred below the
    // first three.
    std::size_t count = std::min(_piles.size() - row * inRow, inRow);
    std::size_t rows = (_piles.size() + inRow - 1) / inRow;
    Vector place{(static_cast<float>(i % inRow) - static_cast<float>(count - 1) / 2) * apart.x,
                 (static_cast<float>(row) - static_cast<float>(rows - 1) / 2) * apart.y, 0};
    for (std::size_t j = 0; j < _piles[i].size(); ++j) {
      Vector aside = j == 0 ? Vector{-20, -26, 0} : Vector{22, 30, 2};
      float turn = (j == 0 ? -4.0f : 7.0f) + static_cast<float>(i * 7 % 5) - 2;  // no two lie quite the same
      _piles[i][j]->SetGoal({place + aside, Rotation::Around({0, 0, 1}, turn), 0.86f});
      _piles[i][j]->SetPlace(static_cast<int>(2 * i + j));
    }
  }
}

void Trick::Leave() {
  auto& beaten = Make<Beaten>(GetSpace().GetNode());
  beaten.SetPose(GetPose());
  for (const Pile& pile : std::exchange(_piles, {})) {
    for (Card* card : pile) {
      beaten.Take(*card);
    }
  }
}

void Beaten::Take(Card& card) {
  // Looks random but is the same each time: the first three turns are -25, 12 and -1 degrees.
  float turn = static_cast<float>(_count * 37 % 50) - 25;
  card.Join(*this, {{turn, 0, 0}, Rotation::Around({0, 0, 1}, turn), 0.8f});
  card.SetPlace(_count++);
}

void Beaten::OnStart() {
  Pose home = GetPose();
  Pose lifted{home.position + Vector{-60, -30, 120}, Rotation::Around({0, 0, 1}, -14)};
  Pose gone{{1000, -420, 260}, Rotation::Around({0, 0, 1}, 70)};
  Play(Fly(*this, {lifted, gone}, 0.65f, Ease::InQuad)).Then([this] { Destroy(); });
}

}  // namespace table
