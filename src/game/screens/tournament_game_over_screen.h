#pragma once

#include "competitions/tournaments/city_progress_container.h"
#include "competitions/tournaments/series_progress_container.h"
#include "data/games.h"
#include "game_over_screen.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class AdvertisingService;
class FlyingCoins;
class IShopNavigator;
class PresetsService;
class SocialSocketActions;
class TournamentSeriesActions;
class TournamentsService;

/// Stores the rewards of a series until they can be shown, because the server may send them at any time.
class TournamentSeriesResults : public Service {
 public:
  void OnStart() override;

  std::optional<data::TournamentSeriesCompletedData> CompletedSeries;
  std::optional<data::Trophy> Trophy;

 private:
  Inject<SocialSocketActions> _social;
};

/// The screen that shows the result of a tournament stage. After a victory, the series continues automatically. After
/// the last stage, the player gets the prize. After a defeat, they can pay for another try.
class GameOverScreen_Quarn_TournamentRoom : public BaseGameOverScreen {
 public:
  GameOverScreen_Quarn_TournamentRoom();

  /// Shows the result, and then continues the series if the stage is over for all players. Further calls do nothing.
  void SetGameOverRoomState(const data::TournamentRoomUpdateData<data::QuarnGame>& stage, bool isOverForAll);

  data::StageStatus Status() const { return _status; }

  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
  void OnStart() override { _seriesBlock->Set("IsShow", true); }
  void OnRemove() override;

 private:
  void ShowSeriesProgress(const data::TournamentRoomUpdateData<data::QuarnGame>& stage);
  void ShowOutcome(const data::TournamentRoomUpdateData<data::QuarnGame>& stage, bool isOverForAll);
  void ShowTitle(GameOverState state, bool withSound);
  Task<> ContinueAfterDelay(bool isOverForAll);

  // After the last stage.
  Task<> ShowPrizes(int chips);
  Task<> ShowChips(int amount);
  Task<> WaitForSeriesResults();
  Task<> ShowCityPoints(data::TournamentSeriesCompletedData completedSeries);
  Task<> ShowTrophy(data::Trophy trophy);
  void DescribeTrophy(const data::Trophy& trophy, const data::CityPreset& city);
  Task<> ShowTrophyOnFrame(data::Trophy trophy);

  // After a defeat.
  void ShowDefeat(const data::TournamentRoomUpdateData<data::QuarnGame>& stage);
  Task<> OfferRetry(std::string cityId);
  void ShowRetryOption(const data::RetryOption& option);
  void ShowRetryButton(Button& button, const data::RetryOption& option);
  Task<> Retry(data::RetryOption option);
  bool CanAfford(const data::RetryOption& option) const;
  void OfferTopUp(const data::RetryOption& option);
  void SetRetryButtonsInteractable(bool isInteractable);
  Task<> CloseAfterDelay();

  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<PresetsService> _presets;
  Inject<draw::Fonts> _pictures;
  Inject<FlyingCoins> _flyingCoins;
  Inject<AdvertisingService> _ads;
  Inject<RoomStateService> _roomStateService;
  Inject<SoundsAndVibrations> _sounds;
  Inject<TournamentSeriesActions> _series;
  Inject<TournamentSeriesResults> _results;
  Inject<TournamentsService> _tournaments;
  InjectOptional<IShopNavigator> _shopNavigator;
  Child<GameOverScreenComponents> _components{"components"};
  Child<States> _stageStatus{"stageStatus"};
  Child<Animator> _seriesBlock{"seriesProgress"};
  Child<SeriesProgressContainer> _seriesProgress{"series"};
  Child<LocalizedText> _seriesCaption{"seriesCaption"};
  Child<Animator> _resumeBlock{"resume"};
  Child<LocalizedText> _retryText{"retryText"};
  Child<Text> _lostPoints{"lostPoints"};
  Child<Text> _lostChips{"lostChips"};
  Child<Button> _watchAdButton{"watchAd"};
  Child<States> _claimStyle{"claimStyle"};
  Child<Button> _payChipsButton{"payChips"};
  Child<CurrencyContainer> _chipsPrice{"chipsPrice"};
  Child<Button> _payTicketsButton{"payTickets"};
  Child<CurrencyContainer> _ticketsPrice{"ticketsPrice"};
  Child<Button> _exitButton{"exit"};
  Child<Animator> _chipsBlock{"luckyWheelPreview"};
  Child<CurrencyContainer> _wonChips{"wheelPrize"};
  Child<Animator> _cityBlock{"cityProgress"};
  Child<Text> _cityLogo{"cityLogo"};
  Child<CityProgressContainer> _city{"city"};
  Child<Animator> _trophyBlock{"trophy"};
  Child<Picture> _trophyImage{"trophyImage"};
  Child<LocalizedText> _trophyName{"trophyName"};
  Child<LocalizedText> _boost{"boost"};
  Child<Button> _getTrophyButton{"getTrophy"};
  Setting<float> _screenDuration{"screenDuration", 3};
  std::string _cityId;
  data::StageStatus _status = data::StageStatus::StageNotStarted;
  bool _isShowing = false;
};

}  // namespace client
