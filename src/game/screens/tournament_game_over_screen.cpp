/*
 * Presents the outcome of a tournament stage and runs what follows from it. SetGameOverRoomState
 * is the entry point: it fills in the series progress, then ShowOutcome picks one path by stage
 * status. Won and drawn stages wait and close, a completed series leads through chips, city points
 * and trophy, and a defeat that can be retried keeps the screen open with ways to pay.
 * TournamentSeriesResults collects server messages independently of the screen, and ShowPrizes
 * takes them out when their turn comes. The results state set on entry is cleared again in
 * OnRemove.
 */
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

// Each message overwrites the stored value, so only the latest one is kept. ShowPrizes empties the
// fields as it reads them, which keeps a reward from being shown again after a later series.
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
  // The flag is not reset here, so one screen instance shows one result. A second call would
  // otherwise start a second set of coroutines, each of which could continue the series or close
  // the screen.
  if (_isShowing) {
    return;
  }
  _isShowing = true;
  LogInfo("Series: {0}", json::NameOf(stage.StageStatus));
  // Retry needs the city long after this call, when the stage reference may no longer be valid.
  _cityId = stage.CityId;
  _status = stage.StageStatus;
  _roomStateService->SetResultsState(true);
  _stageStatus->ApplyItems(stage.StageStatus);
  // Has to run before ShowOutcome, because ShowDefeat replaces the caption that is set here with
  // the retry offer.
  ShowSeriesProgress(stage);
  _components->TryShowTimeout(stage, _profile->PlayerProfile().Id);
  ShowOutcome(stage, isOverForAll);
}

void GameOverScreen_Quarn_TournamentRoom::ShowSeriesProgress(
    const data::TournamentRoomUpdateData<data::QuarnGame>& stage) {
  _seriesProgress->SetSeriesProgress(stage.ToSeriesProgress(), stage.StagesCount);
  // With 5 stages, winning stage 3 leaves 5 - 3 = 2 wins. A draw in stage 3 leaves 3, since that
  // stage still has to be won.
  int winsLeft = stage.StagesCount - stage.SeriesStage;
  if (stage.StageStatus == StageStatus::StageDraw) {
    ++winsLeft;  // this stage has to be played again
  }
  _seriesCaption->SetText("ui.game_table.text.city_series_progress", {winsLeft});
}

void GameOverScreen_Quarn_TournamentRoom::ShowOutcome(const data::TournamentRoomUpdateData<data::QuarnGame>& stage,
                                                      bool isOverForAll) {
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
      Start(ShowPrizes(stage.BetReward));
      break;
    // The only case that starts no closing timer from here: the screen stays until a retry
    // succeeds or something else removes it.
    case StageStatus::StageDefeated:
      ShowTitle(GameOverState::Defeat, stage.PlayGameOverSound);
      ShowDefeat(stage);
      break;
    case StageStatus::StageDefeatedWithoutOptions:
      ShowTitle(GameOverState::Defeat, stage.PlayGameOverSound);
      Start(CloseAfterDelay());
      break;
    // Any other status gets no title and no sound, but the screen still closes by itself.
    default:
      Start(CloseAfterDelay());
  }
}

void GameOverScreen_Quarn_TournamentRoom::ShowTitle(GameOverState state, bool withSound) {
  _components->Show(state);
  if (withSound) {
    _sounds->Play(GetGameOverSound(state));
  }
}

Task<> GameOverScreen_Quarn_TournamentRoom::CloseAfterDelay() {
  co_await Delay(_screenDuration);
  Close();
}

Task<> GameOverScreen_Quarn_TournamentRoom::ContinueAfterDelay(bool isOverForAll) {
  co_await Delay(_screenDuration);
  // If others are still playing, the screen just closes. GameScreen_Quarn_TournamentRoom then
  // continues the series itself, either from its continue button or once the game is over for all.
  if (isOverForAll) {
    co_await _series->ContinueTournament();
  }
  Close();
}

/// First shows the chips, then the city points and the trophy.
Task<> GameOverScreen_Quarn_TournamentRoom::ShowPrizes(int chips) {
  co_await ShowChips(chips);
  co_await WaitForSeriesResults();
  // The exchange moves the value out and leaves the field empty. After a timeout there is no value
  // and the city points are skipped, but a trophy that has arrived is still shown.
  if (auto completedSeries = std::exchange(_results->CompletedSeries, {})) {
    co_await ShowCityPoints(*completedSeries);
  }
  if (auto trophy = std::exchange(_results->Trophy, {})) {
    co_await ShowTrophy(*trophy);
  }
  Close();
}

/// Shows the chips for a while, then lets them fly to the player's balance.
Task<> GameOverScreen_Quarn_TournamentRoom::ShowChips(int amount) {
  data::ResourceData chips{data::Currency::Chips, amount};
  // The amount is set while the block is still hidden, so the animation opens with the right
  // number.
  _wonChips->SetCurrency(chips);
  // Hides the chips from the balance until the popup below shows them flying there.
  FlyingCoins::Flight hiddenChips(*_flyingCoins, chips);
  co_await NextFrame();  // nothing is animated before the first frame
  _chipsBlock->Set("IsShow", true);
  co_await Delay(_screenDuration);
  _chipsBlock->Set("IsShow", false);
  // Queued while hiddenChips is still in scope. Ending that scope earlier would stop hiding the
  // chips before their popup is in the queue.
  _uiController->EnqueuePopup<CurrencyParticlesPopup>(chips, {.queue = PopupsQueueType::CurrencyParticles});
}

/// Waits for the server's message about the city points, but not forever, because it may get lost. If there is a
/// trophy, the server announces it before them.
Task<> GameOverScreen_Quarn_TournamentRoom::WaitForSeriesResults() {
  constexpr double TimeoutSeconds = 10;
  double deadline = Loop::Current().RealTime.Now() + TimeoutSeconds;
  // Checks once per frame and returns at once if the message came while the chips were shown.
  // Waiting for CompletedSeries alone is enough, as a trophy would already be there.
  while (!_results->CompletedSeries && Loop::Current().RealTime.Now() < deadline) {
    co_await NextFrame();
  }
}

Task<> GameOverScreen_Quarn_TournamentRoom::ShowCityPoints(data::TournamentSeriesCompletedData completedSeries) {
  // For an unknown city only the logo text stays as it is; the progress is still shown.
  if (const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(completedSeries.CityId)) {
    _cityLogo->SetText(city->Colors.CityLogo);
  }
  _city->SetCityProgress(completedSeries.ToCityProgress());
  _cityBlock->Set("IsShow", true);
  co_await _city->AnimateProgress(completedSeries.CityPoints, completedSeries.CityPointsTarget);
}

/// Shows the trophy until the player claims it.
Task<> GameOverScreen_Quarn_TournamentRoom::ShowTrophy(data::Trophy trophy) {
  const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(trophy.CityId);
  // Without the city's texts and colours the trophy can't be described, so the step is skipped and
  // ShowPrizes goes on to close the screen instead of waiting for a claim.
  if (!city) {
    co_return;
  }
  DescribeTrophy(trophy, *city);
  for (const Child<Animator>* block : {&_seriesBlock, &_chipsBlock, &_cityBlock}) {
    (*block)->Set("IsShow", false);
  }
  _trophyBlock->Set("IsShow", true);
  CompletionSource<> trophyClaimed(this);
  _getTrophyButton->Clicked.Add(this, [&trophyClaimed] { trophyClaimed.Set(); });
  co_await trophyClaimed.Wait();
  // The handler refers to the local trophyClaimed, so it must not outlive the wait.
  _getTrophyButton->Clicked.Remove(this);
  _getTrophyButton->SetInteractable(false);
  co_await ShowTrophyOnFrame(trophy);
}

void GameOverScreen_Quarn_TournamentRoom::DescribeTrophy(const data::Trophy& trophy, const data::CityPreset& city) {
  const data::TrophyPreset& trophyPreset = _presets->TournamentPresets.GetTrophyOrDefaultPreset(trophy);
  _trophyImage->SetPicture(_pictures->FindPicture(trophyPreset.TrophySprite));
  _trophyName->SetTint(draw::Fill(city.Colors.TitleGradient1, city.Colors.TitleGradient2));
  // A trophy without a tier counts as tier 1 and is shown as "I".
  _trophyName->SetTextWithLocalizedValues(city.Texts.TrophyWithLevelKey,
                                          {city.CityNameKey, ToRoman(trophy.TrophyTier.value_or(1))});
  double pointsFactor = trophy.CityPointsRewardMultiplier.value_or(1);
  // A factor of 1.15 gives 15. Rounding matters, because 1.15 - 1 is slightly below 0.15 in
  // floating point and a plain cast would give 14. A missing factor counts as 1, which gives 0 and
  // no boost text.
  int boostPercent = static_cast<int>(std::lround((pointsFactor - 1) * 100));
  if (boostPercent > 0) {  // otherwise the empty line stays, so that nothing moves
    _boost->SetTextWithLocalizedValues(
        "<sprite=resource_points tint> +{0}% {1} {2}",
        {boostPercent, "ui.game_table.caption.in_tournament_city_point_boost", city.CityNameKey});
  }
}

/// Updates the trophy beside the player's name, and gives them time to see it. Does nothing if they have selected the
/// trophy of another city.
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
  constexpr std::size_t MaxLength = 6;
  _seriesCaption->SetText("ui.game_table.text.retry_offer");
  // Tested first, so a series with a single stage gets the first-stage text, not the last-stage
  // one.
  if (stage.SeriesStage == 1) {
    _retryText->SetText("ui.game_table.text.try_one_more_time");
  } else if (stage.SeriesStage == stage.StagesCount) {
    _retryText->SetText("ui.game_table.text.last_stage_retry_option");
  } else {
    _retryText->SetText("ui.game_table.subtitle.retry_offer");
  }
  _lostPoints->SetText("<sprite=resource_points> " + std::to_string(stage.PointsReward));
  _lostChips->SetText(ToShortCurrencyString(stage.BetReward, MaxLength));
  Start(OfferRetry(stage.CityId));
}

Task<> GameOverScreen_Quarn_TournamentRoom::OfferRetry(std::string cityId) {
  constexpr double TapProtectionSeconds = 1;  // keeps a tap that was meant for a card from buying anything
  auto options = co_await _tournaments->GetRetryOptions(cityId, Lifetime());
  // Locks the buttons before the block appears. The exit button is hidden as well, and returns
  // together with the others when the protection ends.
  SetRetryButtonsInteractable(false);
  for (const data::RetryOption& option : options) {
    ShowRetryOption(option);
  }
  _resumeBlock->Set("IsShow", true);
  co_await Delay(TapProtectionSeconds);
  SetRetryButtonsInteractable(true);
}

// Maps the option types onto three buttons: Ads and Free share one, AgainBet and Chips another. If
// two options share a button, the later one wins. A paid option without an amount ends in the
// warning and is not shown.
void GameOverScreen_Quarn_TournamentRoom::ShowRetryOption(const data::RetryOption& option) {
  using enum data::RetryType;
  if (option.Type == Ads || option.Type == Free) {
    _claimStyle->ApplyItems(option.Type == Free ? "Vip" : "Default");  // VIPs retry without an ad
    ShowRetryButton(*_watchAdButton, option);
  } else if ((option.Type == AgainBet || option.Type == Chips) && option.Amount) {
    _chipsPrice->SetCurrency({data::Currency::Chips, *option.Amount});
    ShowRetryButton(*_payChipsButton, option);
  } else if (option.Type == Tickets && option.Amount) {
    _ticketsPrice->SetCurrency({data::Currency::Tickets, *option.Amount});
    ShowRetryButton(*_payTicketsButton, option);
  } else {
    LogWarning("Unknown retry option: {0}", static_cast<int>(option.Type));
  }
}

void GameOverScreen_Quarn_TournamentRoom::ShowRetryButton(Button& button, const data::RetryOption& option) {
  button.SetActive(true);
  // Removing the earlier handler first keeps one tap from starting two retries. The new handler
  // copies the option, because the list in OfferRetry is gone by the time of the tap.
  button.Clicked.Remove(this);
  button.Clicked.Add(this, [this, option] { Start(Retry(option)); });
}

/// Also affects the buttons for leaving the series, because the player has to choose between retrying and leaving.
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
  bool needsAd = option.Type == data::RetryType::Ads;
  // Checked before anything is locked, so the buttons stay usable after the top-up offer.
  if (!needsAd && !CanAfford(option)) {
    OfferTopUp(option);
    co_return;
  }
  SetRetryButtonsInteractable(false);
  AdReward adReward;  // stays empty if the player pays
  if (needsAd) {
    adReward = co_await _ads->ShowRewardedAd();
  }
  // An ad that brought no reward skips the request and only unlocks the buttons again.
  bool canRetry = !needsAd || adReward;
  if (canRetry) {
    BusyGuard busy({&*_watchAdButton, &*_payChipsButton, &*_payTicketsButton});  // shows their busy indicators
    OperationResult result = co_await _tournaments->RetryStage(_cityId, option.Type);
    if (result.Success) {
      // The reward is used up only after the server has accepted the retry. On success the buttons
      // stay locked, so no second retry can start while the series continues.
      adReward.Consume();
      co_await _series->ContinueTournament();
      Close();
      co_return;
    }
  }
  SetRetryButtonsInteractable(true);
}

bool GameOverScreen_Quarn_TournamentRoom::CanAfford(const data::RetryOption& option) const {
  const auto& wallet = _profile->PlayerProfile().Wallet;
  // Everything except Tickets is compared with chips. A price of 500 with a balance of 300 fails,
  // and an equal balance is enough.
  std::int64_t balance = option.Type == data::RetryType::Tickets ? wallet.Tickets : wallet.Chips;
  return balance >= option.Amount.value_or(0);  // a free retry has no amount
}

/// Offers packs of chips or tickets that are large enough for another try.
void GameOverScreen_Quarn_TournamentRoom::OfferTopUp(const data::RetryOption& option) {
  // The navigator is optional; without one, the tap has no effect.
  if (_shopNavigator) {
    auto currency = option.Type == data::RetryType::Tickets ? data::Currency::Tickets : data::Currency::Chips;
    _shopNavigator->ShowNotEnoughResource(currency, option.Amount.value_or(0));
  }
}

void GameOverScreen_Quarn_TournamentRoom::OnRemove() {
  // Needed when the screen goes away while the retry buttons are locked, for example after a
  // successful retry.
  if (auto* header = _uiController->GetScreen<QuarnTournamentGameScreenHeader>()) {
    header->SetExitButtonInteractable(true);  // the next stage uses the same header
  }
  _roomStateService->SetResultsState(false);
  BaseGameOverScreen::OnRemove();
}

}  // namespace client
