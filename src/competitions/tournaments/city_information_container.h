#pragma once

#include "city_progress_container.h"
#include "data/presets.h"
#include "engine/ui/controls.h"
#include "players/badge/trophy_container.h"
#include "series_progress_container.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// Base class for views of a tournament city. Shows the city's colours, its next trophy, and how many points the player
/// needs for it.
class CityInformationContainer : public Component {
 public:
  CityInformationContainer();

  Event<data::City> OnContinueButtonDown;

  /// Shows a city. If the client has no preset for it, hides this view.
  void SetData(const data::City& city);

  const data::City& City() const { return _city; }

 protected:
  /// Shows City(), with the colours and texts of its preset.
  virtual void ShowCity(const data::CityPreset& preset);
  virtual void SetupSeries(const data::SeriesProgress& progress);
  virtual void SetupBets();

  void ShowBet(int bet) { _bet->SetCurrency({data::Currency::Chips, bet}); }

  /// Returns the points multiplier of a trophy, or nullopt if the city has no such trophy.
  std::optional<double> FindPointsMultiplier(std::optional<int> tier) const;

  Inject<PresetsService> _presets;
  Child<TrophyContainer> _trophy{"trophy"};
  Child<Button> _continueButton{"continue"};

 private:
  void ApplyPreset(const data::CityPreset& preset);

  Child<CurrencyContainer> _bet{"bet"};
  Child<CityProgressContainer> _progress{"progress"};
  Child<SeriesProgressContainer> _seriesProgress{"series"};
  Child<Text> _logoEmoji{"logo"};
  Child<LocalizedText> _title{"title"};
  Child<Box> _glow{"glow"};
  OptionalChild<Box> _background{"background"};
  OptionalChild<Box> _header{"header"};
  Setting<std::string> _playKey{"playKey"};
  Setting<std::string> _continueKey{"continueKey"};
  LocalizedText* const _continueText = _continueButton->GetNode().FindInTree<LocalizedText>();
  data::City _city;
};

}  // namespace client
