#include "tournament_game_over_screen.h"

#include "competitions/tournaments/tournaments_service.h"
#include "economy/ads/advertising_service.h"
#include "economy/wallet/currency_particles_popup.h"
#include "exit_series_dialog.h"
#include "net/hubs/social_socket_actions.h"
#include "quarn_tournament_game_screen_header.h"
#include "room/room_state_service.h"
#include "room/tournament_series_actions.h"
#include "runtime/ishop_navigator.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/widgets/busy_guard.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

using data::StageStatus;

void TournamentSeriesResults::OnStart() {
  _social->TournamentSeriesCompleted.Add(
      this, [this](const data::TournamentSeriesCompletedData& completedSeries) { CompletedSeries = completedSeries; });
  _social->TournamentTrophyUnlocked.Add(this, [this](const data::Trophy& trophy) { Trophy = trophy; });
}

GameOverScreen_Quarn_TournamentRoom::GameOverScreen_Quarn_TournamentRoom() {
  _exitButton->Clicked.Add(this, [this] { _uiController->PushScreen<ExitSeriesDialog>(); });
}

void GameOverScreen_Quarn_TournamentRoom::SetGameOverRoomState(
    const data::TournamentRoomUpdateData<data::QuarnGame>& stage, bool isOverForAll) {
  if (std::exchange(_isShowing, true)) {
    return;
  }
  LogInfo("Series: {0}", json::NameOf(stage.StageStatus));
  _cityId = stage.CityId;
  _status = stage.StageStatus;
  _roomStateService->SetResultsState(true);
  _seriesProgress->SetSeriesProgress(stage.ToSeriesProgress(), stage.StagesCount);
  _stageStatus->ApplyItems(stage.StageStatus);
  int winsLeft = stage.StagesCount - stage.SeriesStage + (stage.StageStatus == StageStatus::StageDraw ? 1 : 0);
  _seriesCaption->SetText("ui.game_table.text.city_series_progress", {winsLeft});
  _components->TryShowTimeout(stage, _profile->PlayerProfile().Id);
  switch (stage.StageStatus) {
    case StageStatus::StageWon:
      _components->SetVictoryTitle(stage.SeriesStage, stage.StagesCount);
      ShowTitle(GameOverState::Victory, stage.PlayGameOverSound);
      Start(ContinueAfterDelay(isOverForAll));
      break;
    case StageStatus::StageDraw:
      ShowTitle(GameOverState::Draw, stage.PlayGameOverSound);
      Start(ContinueAfterDelay(isOverForAll));
      break;
    case StageStatus::SeriesCompleted:
      ShowTitle(GameOverState::Victory, stage.PlayGameOverSound);
      Start(ShowPrize(stage.BetReward));
      break;
    case StageStatus::StageDefeated:
      ShowTitle(GameOverState::Defeat, stage.PlayGameOverSound);
      ShowDefeat(stage);
      break;
    case StageStatus::StageDefeatedWithoutOptions:
      ShowTitle(GameOverState::Defeat, stage.PlayGameOverSound);
      Start(CloseAfterDelay());
      break;
    default:
      Start(CloseAfterDelay());
  }
}

void GameOverScreen_Quarn_TournamentRoom::ShowTitle(GameOverState state, bool withSound) {
  _components->Show(state);
  if (withSound) {
    _sounds->Play(state == GameOverState::Victory  ? SoundType::GameOverScreenVictory
                  : state == GameOverState::Defeat ? SoundType::GameOverScreenDefeat
                                                   : SoundType::GameOverScreenDraw);
  }
}

Task<> GameOverScreen_Quarn_TournamentRoom::CloseAfterDelay() {
  co_await Delay(_screenDuration);
  Close();
}

Task<> GameOverScreen_Quarn_TournamentRoom::ContinueAfterDelay(bool isOverForAll) {
  co_await Delay(_screenDuration);
  if (isOverForAll) {
    co_await _series->ContinueTournament();
  }
  Close();
}

/// First shows the chips, which fly to the player, then the city points and the trophy. Stops waiting for the points
/// and the trophy after a timeout, because the server's message about them may get lost.
Task<> GameOverScreen_Quarn_TournamentRoom::ShowPrize(int chips) {
  constexpr double TimeoutSeconds = 10;
  data::ResourceData prize{data::Currency::Chips, chips};
  _wheelPrize->SetCurrency(prize, true);
  {
    FlyingCoins::Flight flight(*_flyingCoins, prize);
    co_await NextFrame();  // nothing is animated before the first frame
    _wheelBlock->Set("IsShow", true);
    co_await Delay(_screenDuration);
    _wheelBlock->Set("IsShow", false);
    _uiController->EnqueuePopup<CurrencyParticlesPopup>(prize, {.queue = PopupsQueueType::CurrencyParticles});
  }
  for (double deadline = Loop::Current().RealTime.Now() + TimeoutSeconds;
       !_results->CompletedSeries && Loop::Current().RealTime.Now() < deadline;) {
    co_await NextFrame();
  }
  if (auto completedSeries = std::exchange(_results->CompletedSeries, {})) {
    if (const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(completedSeries->CityId)) {
      _cityLogo->SetText(city->Colors.CityLogo);
    }
    _city->SetCityProgress(completedSeries->ToCityProgress());
    _cityBlock->Set("IsShow", true);
    co_await _city->AnimateProgress(completedSeries->CityPoints, completedSeries->CityPointsTarget);
  }
  if (auto trophy = std::exchange(_results->Trophy, {})) {
    co_await ShowTrophy(*trophy);
  }
  Close();
}

Task<> GameOverScreen_Quarn_TournamentRoom::ShowTrophy(data::Trophy trophy) {
  const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(trophy.CityId);
  if (!city) {
    co_return;
  }
  const data::TrophyPreset& trophyPreset = _presets->TournamentPresets.GetTrophyOrDefaultPreset(trophy);
  _trophyImage->SetPicture(_pictures->FindPicture(trophyPreset.TrophySprite));
  _trophyName->SetTint(draw::Fill(city->Colors.TitleGradient1, city->Colors.TitleGradient2));
  _trophyName->SetTextWithLocalizedValues(city->Texts.TrophyWithLevelKey,
                                          {city->CityNameKey, ToRoman(trophy.TrophyTier.value_or(1))});
  int boost = static_cast<int>(std::lround((trophy.CityPointsRewardMultiplier.value_or(1) - 1) * 100));
  if (boost > 0) {  // otherwise the empty line stays, so that nothing moves
    _boost->SetTextWithLocalizedValues(
        "<sprite=16 tint> +{0}% {1} {2}",
        {boost, "ui.game_table.caption.in_tournament_city_point_boost", city->CityNameKey});
  }
  for (const Child<Animator>* block : {&_seriesBlock, &_wheelBlock, &_cityBlock}) {
    (*block)->Set("IsShow", false);
  }
  _trophyBlock->Set("IsShow", true);
  CompletionSource<> trophyClaimed(this);
  _getTrophyButton->Clicked.Add(this, [&trophyClaimed] { trophyClaimed.Set(); });
  co_await trophyClaimed.Wait();
  _getTrophyButton->Clicked.Remove(this);
  _getTrophyButton->SetInteractable(false);
  co_await ShowTrophyOnFrame(trophy);
}

/// Shows the trophy beside the player's name for a moment, unless they have selected another city's trophy.
Task<> GameOverScreen_Quarn_TournamentRoom::ShowTrophyOnFrame(data::Trophy trophy) {
  constexpr double DisplaySeconds = 2;
  const std::string& selectedCityId = _profile->PlayerProfile().SelectedTrophy.CityId;
  auto* table = _uiController->GetScreen<BaseGameScreen>();
  if (table && (selectedCityId.empty() || selectedCityId == trophy.CityId)) {
    table->UpdateTrophy(trophy);
    co_await Delay(DisplaySeconds);
  }
}

// After a defeat.

void GameOverScreen_Quarn_TournamentRoom::ShowDefeat(const data::TournamentRoomUpdateData<data::QuarnGame>& stage) {
  _seriesCaption->SetText("ui.game_table.text.retry_offer");
  _retryText->SetText(stage.SeriesStage == 1                   ? "ui.game_table.text.try_one_more_time"
                      : stage.SeriesStage == stage.StagesCount ? "ui.game_table.text.last_stage_retry_option"
                                                               : "ui.game_table.subtitle.retry_offer");
  _lostPoints->SetText("<sprite=17> " + std::to_string(stage.PointsReward));
  _lostChips->SetText(ToShortCurrencyString(stage.BetReward, 6));
  Start(OfferRetry(stage.CityId));
}

Task<> GameOverScreen_Quarn_TournamentRoom::OfferRetry(std::string cityId) {
  constexpr double SecondsUntilReady = 1;  // keeps a tap that was meant for a card from buying anything
  auto result = co_await _tournaments->GetRetryOptions(cityId, Lifetime());
  SetRetryButtonsInteractable(false);
  for (const data::RetryOption& option : result.Item) {
    ShowRetryOption(option);
  }
  _resumeBlock->Set("IsShow", true);
  co_await Delay(SecondsUntilReady);
  SetRetryButtonsInteractable(true);
}

void GameOverScreen_Quarn_TournamentRoom::ShowRetryOption(const data::RetryOption& option) {
  using enum data::RetryType;
  bool isFree = option.Type == Ads || option.Type == Free;
  bool isForSale = option.Amount && (option.Type == AgainBet || option.Type == Chips || option.Type == Tickets);
  if (isFree) {
    _claimStyle->ApplyItems(option.Type == Free ? "Vip" : "Default");
  } else if (isForSale) {
    ShowRetryPrice(option);
  } else {
    LogWarning("Unknown retry option: {0}", static_cast<int>(option.Type));
    return;
  }
  Button& button = isFree ? *_watchAdButton : option.Type == Tickets ? *_payTicketsButton : *_payChipsButton;
  button.SetActive(true);
  button.Clicked.Remove(this);
  button.Clicked.Add(this, [this, option] { Start(Retry(option)); });
}

void GameOverScreen_Quarn_TournamentRoom::ShowRetryPrice(const data::RetryOption& option) {
  if (option.Type == data::RetryType::Tickets) {
    _ticketsPrice->SetCurrency({data::Currency::Tickets, *option.Amount}, true);
  } else {
    _chipsPrice->SetCurrency({data::Currency::Chips, *option.Amount}, true);
  }
}

void GameOverScreen_Quarn_TournamentRoom::SetRetryButtonsInteractable(bool isInteractable) {
  for (const Child<Button>* button : {&_watchAdButton, &_payChipsButton, &_payTicketsButton, &_exitButton}) {
    (*button)->SetInteractable(isInteractable);
  }
  _exitButton->SetActive(isInteractable);
  if (auto* header = _uiController->GetScreen<QuarnTournamentGameScreenHeader>()) {
    header->SetExitButtonInteractable(isInteractable);
  }
}

Task<> GameOverScreen_Quarn_TournamentRoom::Retry(data::RetryOption option) {
  SetRetryButtonsInteractable(false);
  bool requiresAd = option.Type == data::RetryType::Ads;
  AdReward reward;
  if (requiresAd) {
    reward = co_await _ads->ShowRewardedAd();
  }
  if (requiresAd ? bool(reward) : EnsureCanAfford(option)) {
    BusyGuard busy({&*_watchAdButton, &*_payChipsButton, &*_payTicketsButton});
    OperationResult result = co_await _tournaments->RetryStage(_cityId, option.Type);
    if (result.Success) {
      reward.Consume();
      co_await _series->ContinueTournament();
      Close();
      co_return;
    }
  }
  SetRetryButtonsInteractable(true);
}

/// Returns true if the player can afford another try. Otherwise offers them packs that cover the shortfall.
bool GameOverScreen_Quarn_TournamentRoom::EnsureCanAfford(const data::RetryOption& option) {
  bool isPricedInTickets = option.Type == data::RetryType::Tickets;
  const auto& wallet = _profile->PlayerProfile().Wallet;
  bool canAfford = (isPricedInTickets ? wallet.Tickets : wallet.Chips) >= option.Amount.value_or(0);
  if (!canAfford && _shopNavigator) {
    _shopNavigator->ShowNotEnoughResource(isPricedInTickets ? data::Currency::Tickets : data::Currency::Chips,
                                          *option.Amount);
  }
  return canAfford;
}

void GameOverScreen_Quarn_TournamentRoom::OnRemove() {
  if (auto* header = _uiController->GetScreen<QuarnTournamentGameScreenHeader>()) {
    header->SetExitButtonInteractable(true);  // the next stage uses the same header
  }
  _roomStateService->SetResultsState(false);
  BaseGameOverScreen::OnRemove();
}

}  // namespace client
