#pragma once

#include "data/presets.h"
#include "engine/scene/animator.h"
#include "engine/ui/controls.h"
#include "profile/badge/trophy_container.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// How many points the player has in a city, and how many bring the next trophy.
class CityProgressContainer : public Component {
 public:
  /// The bar is full when there is no further trophy. A maximal length of 0 leaves numbers as they are.
  void SetCityProgress(const data::CityProgress& progress, std::size_t maxLength = 0);

  /// Counts on from what is shown, and ends a moment after that.
  Task<> AnimateProgress(int newPoints, int maxPoints);

 private:
  void ShowPoints(int points);

  Child<Text> _pointsText{"points"};
  OptionalChild<Text> _target{"target"};
  Child<Slider> _bar{"bar"};
  std::size_t _maxLength = 0;
  int _points = 0;
};

/// A stage of a series, or the way to one.
class StageState : public Component {
 public:
  void SetState(data::SeriesStageStatus status);

 private:
  Child<States> _look{"look"};
  OptionalChild<Animator> _animator{"animator"};
};

/// The stages of a series in a row: those that are won, the present one, and those to come.
class SeriesProgressContainer : public Component {
 public:
  void SetSeriesProgress(const data::SeriesProgress& progress, int stagesCount);

 private:
  StageState& Place(std::size_t index);

  Child<Node> _row{"stages"};
  std::vector<StageState*> _stages;  // with the ways between them; those that are not needed are hidden
};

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

/// A city among the others.
class CityTile : public CityInformationContainer {
 public:
  CityTile();

  void OnEnable() override;

  /// Lets it move so many seconds later than the others do.
  void SetAnimationDelay(float seconds) { _animationDelay = seconds; }

 protected:
  void SetupSeries(const data::SeriesProgress& progress) override;
  void SetupBets() override;

 private:
  Child<Animator> _animator{"animator"};
  Child<Button> _tile{"tile"};
  Child<Node> _continueIcon{"continueIcon"};
  Child<LocalizedText> _betLabel{"betLabel"};
  float _animationDelay = 0;
};

}  // namespace client
