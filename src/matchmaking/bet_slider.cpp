/*
 * Turns slider positions into bet indices and draws a separator for each bet and the range that
 * the player can afford. SetBets has to come before UpdateAvailableBets and
 * UpdateSelectedBetIndex, because both depend on the current list and range.
 */
#include "bet_slider.h"

#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

BetSlider::BetSlider() {
  _slider->SetInteractable(false);
  _slider->Changed.Add(this, [this] {
    constexpr float Volume = 0.8f;
    _sounds->VibrateBriefly(device::VibrationStyle::Light);
    _sounds->Play(SoundType::BetValueChanged, Volume);
    BetSliderValueChanged.Raise(SelectedBetIndex());
  });
  _slider->ChangeFinished.Add(this, &BetSlider::OnChangeFinished);
}

void BetSlider::OnChangeFinished() {
  std::size_t index = SelectedBetIndex();
  // Releasing the slider where it was before raises no event.
  if (index != _lastValue) {
    _lastValue = index;
    BetSliderValueSelected.Raise(index);
  }
}

void BetSlider::SetBets(std::vector<std::int64_t> bets) {
  // Owners may pass the same bets at each refresh, and this avoids rebuilding the separators.
  if (_bets == bets) {
    return;
  }
  _bets = std::move(bets);
  _separators->DestroyChildren();
  for (std::size_t i = 0; i < _bets.size(); ++i) {
    MakeNode(*GetScope(), "BetSeparator", *_separators);
  }
  _slider->SetInteractable(_bets.size() > 1);
  std::size_t maxIndex = _bets.empty() ? 0 : _bets.size() - 1;
  _slider->SetRange(0, static_cast<float>(maxIndex));
  PlaceSeparators();
}

float BetSlider::FractionAt(std::size_t index) const {
  // Of 5 bets, index 1 lies at 1 / 4 = 0.25. A single bet would divide by zero, so it gets 0.
  return _bets.size() > 1 ? static_cast<float>(index) / static_cast<float>(_bets.size() - 1) : 0;
}

void BetSlider::PlaceSeparators() {
  const std::vector<Node*>& separators = _separators->Children();
  for (std::size_t i = 0; i < separators.size(); ++i) {
    separators[i]->Set(Property::X, FractionAt(i) * _separators->Size(Width));
  }
}

void BetSlider::UpdateAvailableBets(std::int64_t playerChips) {
  // The count serves as a position in the list, so the bets must be in ascending order.
  auto affordableCount = static_cast<std::size_t>(
      std::ranges::count_if(_bets, [playerChips](std::int64_t bet) { return bet <= playerChips; }));
  if (affordableCount == 0) {
    _affordableRange->SetFillAmount(0);
  } else if (affordableCount == _bets.size()) {
    _affordableRange->SetFillAmount(1);  // FractionAt would return 0 for a single bet
  } else {
    _affordableRange->SetFillAmount(FractionAt(affordableCount - 1));
  }
}

void BetSlider::UpdateSelectedBetIndex(std::size_t index) {
  // Remembering the index here keeps a later release at the same bet from being reported as a new
  // selection.
  _lastValue = index;
  _slider->SetWithoutNotifying(static_cast<float>(index));
}

}  // namespace client
