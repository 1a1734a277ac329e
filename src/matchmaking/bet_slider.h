#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class SoundsAndVibrations;

/// Lets the player choose one of several bets. Highlights the bets that they can afford.
class BetSlider : public Component {
 public:
  BetSlider();

  // Both events pass the index of the bet. The first is raised while the slider moves, the second when the player
  // releases it at a different bet.
  Event<std::size_t> BetSliderValueChanged;
  Event<std::size_t> BetSliderValueSelected;

  /// The elements of `bets` must have a member `Bet`.
  template <std::ranges::range Bets>
  void SetValues(const Bets& bets) {
    std::vector<std::int64_t> amounts;
    for (const auto& bet : bets) {
      amounts.push_back(bet.Bet);
    }
    SetBets(std::move(amounts));
  }

  void UpdateAvailableBets(std::int64_t playerChips);

  /// Moves the slider without an event or a sound.
  void UpdateSelectedBetIndex(std::size_t index);

  std::size_t SelectedBetIndex() const { return static_cast<std::size_t>(std::lround(_slider->Value())); }

  void OnLayout() override { PlaceSeparators(); }

 private:
  void SetBets(std::vector<std::int64_t> bets);
  void OnChangeFinished();
  void PlaceSeparators();

  /// Returns the position of a bet on the slider, from 0 to 1.
  float FractionAt(std::size_t index) const;

  Inject<SoundsAndVibrations> _sounds;
  Child<Slider> _slider{"slider"};
  Child<Box> _affordableRange{"affordable"};
  Child<Node> _separators{"separators"};
  std::vector<std::int64_t> _bets;
  std::size_t _lastValue = 0;  // last reported by BetSliderValueSelected
};

}  // namespace client
