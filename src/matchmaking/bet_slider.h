#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class SoundsAndVibrations;

/// Lets the player choose one of several stakes. The part that the player's chips reach is lit.
class BetSlider : public Component {
 public:
  BetSlider();

  // With the number of a stake: while the finger moves, and when it has left another one than before.
  Event<std::size_t> BetSliderValueChanged;
  Event<std::size_t> BetSliderValueSelected;

  /// Takes the stakes from records that have a `Bet`.
  template <std::ranges::range Bets>
  void SetValues(const Bets& bets) {
    std::vector<std::int64_t> amounts;
    for (const auto& bet : bets) {
      amounts.push_back(bet.Bet);
    }
    SetAmounts(std::move(amounts));
  }

  void UpdateAvailableBets(std::int64_t playerChips);

  /// Moves the slider there without an event and without a sound.
  void UpdateSelectedBetIndex(std::size_t index);

  std::size_t SelectedBetIndex() const { return static_cast<std::size_t>(std::lround(_slider->Value())); }

  void OnLayout() override;

 private:
  void SetAmounts(std::vector<std::int64_t> bets);
  void OnReleased();

  /// The way from the first stake to another one, as a share of the whole.
  float ShareOf(std::size_t index) const;

  Inject<SoundsAndVibrations> _sounds;
  Child<Slider> _slider{"slider"};
  Child<Box> _affordable{"affordable"};
  Child<Node> _separators{"separators"};
  std::vector<std::int64_t> _bets;
  std::size_t _lastValue = 0;  // that has been told
};

}  // namespace client
