#pragma once

#include "city_progress_container.h"
#include "data/presets.h"
#include "engine/ui/controls.h"
#include "players/badge/trophy_container.h"
#include "series_progress_container.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// What the tile and the panel of a city have in common: its colours, the next trophy, and the points for it.
class CityInformationContainer : public Component {
 public:
  CityInformationContainer();

  Event<data::City> OnContinueButtonDown;

  /// Hides itself, and gives false, if the client does not know how the city looks.
  virtual bool SetData(const data::City& city);

  const data::City& City() const { return _city; }

 protected:
  virtual void SetupSeries(const data::SeriesProgress& progress);
  virtual void SetupBets();

  void ShowBet(int bet) { _bet->SetCurrency({data::Currency::Chips, bet}, true); }
  static std::optional<double> MultiplierOf(const data::City& city, std::optional<int> tier);

  Inject<PresetsService> _presets;
  Child<TrophyContainer> _trophy{"trophy"};
  Child<Button> _continue{"continue"};

 private:
  void ShowColours(const data::CityPreset& preset);

  Child<CurrencyContainer> _bet{"bet"};
  Child<CityProgressContainer> _progress{"progress"};
  Child<SeriesProgressContainer> _series{"series"};
  Child<Text> _logo{"logo"};
  Child<LocalizedText> _title{"title"};
  Child<Box> _glow{"glow"};
  OptionalChild<Box> _background{"background"};
  OptionalChild<Box> _header{"header"};
  Setting<std::string> _playKey{"playKey"};
  Setting<std::string> _continueKey{"continueKey"};
  LocalizedText* const _continueText = _continue->GetNode().FindBelow<LocalizedText>();
  data::City _city;
};

}  // namespace client
