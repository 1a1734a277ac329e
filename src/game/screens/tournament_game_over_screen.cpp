#include "tournament_game_over_screen.h"

#include "competitions/tournaments/tournaments_service.h"
#include "economy/ads/advertising_service.h"
#include "economy/wallet/currency_particles_popup.h"
#include "exit_series_dialog.h"
#include "net/hubs/social_socket_actions.h"
#include "quarn_tournament_game_screen_header.h"
#include "room/room_state_service.h"
#include "room/tournament_series_actions.h"
#include "runtime/ishop_doors.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/widgets/busy.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

using data::StageStatus;

void TournamentSeriesResults::OnStart() {
  _social->TournamentSeriesCompleted.Add(
      this, [this](const data::TournamentSeriesCompletedData& completed) { Completed = completed; });
  _social->TournamentTrophyUnlocked.Add(this, [this](const data::Trophy& trophy) { Trophy = trophy; });
}

GameOverScreen_Quarn_TournamentRoom::GameOverScreen_Quarn_TournamentRoom() {
  _exit->Clicked.Add(this, [this] { _uiController->PushScreen<ExitSeriesDialog>(); });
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
  _components->ShowTimeout(stage, _profile->PlayerProfile().Id);
  switch (stage.StageStatus) {
    case StageStatus::StageWon:
      _components->SetVictoryTitle(stage.SeriesStage, stage.StagesCount);
      ShowTitle(GameOverState::Victory, stage.PlayGameOverSound);
      Start(GoOn(isOverForAll));
      break;
    case StageStatus::StageDraw:
      ShowTitle(GameOverState::Draw, stage.PlayGameOverSound);
      Start(GoOn(isOverForAll));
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
      Start(CloseSoon());
      break;
    default:
      Start(CloseSoon());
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

Task<> GameOverScreen_Quarn_TournamentRoom::CloseSoon() {
  co_await Delay(_screenDuration);
  Close();
}

Task<> GameOverScreen_Quarn_TournamentRoom::GoOn(bool isOverForAll) {
  co_await Delay(_screenDuration);
  if (isOverForAll) {
    co_await _series->ContinueTournament();
  }
  Close();
}

/// First the chips, which fly to the player, then the points and what they bring. What the server has to say of those
/// may be lost. Nobody waits for it for ever.
Task<> GameOverScreen_Quarn_TournamentRoom::ShowPrize(int chips) {
  constexpr double Patience = 10;
  data::ResourceData prize{data::Currency::Chips, chips};
  _wheelPrize->SetCurrency(prize, true);
  {
    FlyingCoins::Flight waiting(*_flyingCoins, prize);
    co_await NextFrame();  // from which on one can see it come
    _wheelBlock->Set("IsShow", true);
    co_await Delay(_screenDuration);
    _wheelBlock->Set("IsShow", false);
    _uiController->EnqueuePopup<CurrencyParticlesPopup>(prize, {.queue = PopupsQueueType::CurrencyParticles});
  }
  for (double end = Loop::Current().RealTime.Now() + Patience;
       !_results->Completed && Loop::Current().RealTime.Now() < end;) {
    co_await NextFrame();
  }
  if (auto completed = std::exchange(_results->Completed, {})) {
    if (const data::CityPreset* city = _presets->TournamentPresets.GetCityPresetOrDefault(completed->CityId)) {
      _cityLogo->SetText(city->Colors.CityLogo);
    }
    _city->SetCityProgress(completed->ToCityProgress());
    _cityBlock->Set("IsShow", true);
    co_await _city->AnimateProgress(completed->CityPoints, completed->CityPointsTarget);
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
  const data::TrophyPreset& look = _presets->TournamentPresets.GetTrophyOrDefaultPreset(trophy);
  _trophyImage->SetPicture(_pictures->FindPicture(look.TrophySprite));
  _trophyName->SetTint(draw::Fill(city->Colors.TitleGradient1, city->Colors.TitleGradient2));
  _trophyName->SetTextOfKeys(city->Texts.TrophyWithLevelKey,
                             {city->CityNameKey, ToRoman(trophy.TrophyTier.value_or(1))});
  int boost = static_cast<int>(std::lround((trophy.CityPointsRewardMultiplier.value_or(1) - 1) * 100));
  if (boost > 0) {  // else its line stays empty, so that nothing moves
    _boost->SetTextOfKeys("<sprite=16 tint> +{0}% {1} {2}",
                          {boost, "ui.game_table.caption.in_tournament_city_point_boost", city->CityNameKey});
  }
  for (const Child<Animator>* block : {&_seriesBlock, &_wheelBlock, &_cityBlock}) {
    (*block)->Set("IsShow", false);
  }
  _trophyBlock->Set("IsShow", true);
  CompletionSource<> isTaken(this);
  _getTrophy->Clicked.Add(this, [&isTaken] { isTaken.Set(); });
  co_await isTaken.Wait();
  _getTrophy->Clicked.Remove(this);
  _getTrophy->SetInteractable(false);
  co_await WearTrophy(trophy);
}

/// The player has time to see it beside his name, unless he shows that of another city there.
Task<> GameOverScreen_Quarn_TournamentRoom::WearTrophy(data::Trophy trophy) {
  constexpr double SecondsToSee = 2;
  const std::string& worn = _profile->PlayerProfile().SelectedTrophy.CityId;
  auto* table = _uiController->GetScreen<BaseGameScreen>();
  if (table && (worn.empty() || worn == trophy.CityId)) {
    table->UpdateTrophy(trophy);
    co_await Delay(SecondsToSee);
  }
}

// After a defeat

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
  constexpr double SecondsUntilReady = 1;  // so that nobody pays by a tap that was meant for a card
  auto result = co_await _tournaments->GetRetryOptions(cityId, Lifetime());
  SetRetryButtonsInteractable(false);
  for (const data::RetryOption& option : result.Item) {
    ShowOption(option);
  }
  _resumeBlock->Set("IsShow", true);
  co_await Delay(SecondsUntilReady);
  SetRetryButtonsInteractable(true);
}

void GameOverScreen_Quarn_TournamentRoom::ShowOption(const data::RetryOption& option) {
  using enum data::RetryType;
  bool isGift = option.Type == Ads || option.Type == Free;
  bool isForSale = option.Amount && (option.Type == AgainBet || option.Type == Chips || option.Type == Tickets);
  if (isGift) {
    _claimStyle->ApplyItems(option.Type == Free ? "Vip" : "Default");
  } else if (isForSale) {
    ShowPrice(option);
  } else {
    LogWarning("A way to try again is not known here: {0}", static_cast<int>(option.Type));
    return;
  }
  Button& button = isGift ? *_watchAd : option.Type == Tickets ? *_payTickets : *_payChips;
  button.SetActive(true);
  button.Clicked.Remove(this);
  button.Clicked.Add(this, [this, option] { Start(Retry(option)); });
}

void GameOverScreen_Quarn_TournamentRoom::ShowPrice(const data::RetryOption& option) {
  if (option.Type == data::RetryType::Tickets) {
    _ticketsPrice->SetCurrency({data::Currency::Tickets, *option.Amount}, true);
  } else {
    _chipsPrice->SetCurrency({data::Currency::Chips, *option.Amount}, true);
  }
}

void GameOverScreen_Quarn_TournamentRoom::SetRetryButtonsInteractable(bool isInteractable) {
  for (const Child<Button>* button : {&_watchAd, &_payChips, &_payTickets, &_exit}) {
    (*button)->SetInteractable(isInteractable);
  }
  _exit->SetActive(isInteractable);
  if (auto* header = _uiController->GetScreen<QuarnTournamentGameScreenHeader>()) {
    header->SetExitButtonInteractable(isInteractable);
  }
}

Task<> GameOverScreen_Quarn_TournamentRoom::Retry(data::RetryOption option) {
  SetRetryButtonsInteractable(false);
  bool isForAd = option.Type == data::RetryType::Ads;
  AdReward reward;
  if (isForAd) {
    reward = co_await _ads->ShowRewardedAd();
  }
  if (isForAd ? bool(reward) : HasEnoughFor(option)) {
    Busy busy({&*_watchAd, &*_payChips, &*_payTickets});
    OperationResult result = co_await _tournaments->RetryStage(_cityId, option.Type);
    if (result.Success) {
      reward.Spend();
      co_await _series->ContinueTournament();
      Close();
      co_return;
    }
  }
  SetRetryButtonsInteractable(true);
}

/// Whether the player has what another try costs. Who has not is led to the shop.
bool GameOverScreen_Quarn_TournamentRoom::HasEnoughFor(const data::RetryOption& option) {
  bool isTickets = option.Type == data::RetryType::Tickets;
  const auto& wallet = _profile->PlayerProfile().Wallet;
  bool isEnough = (isTickets ? wallet.Tickets : wallet.Chips) >= option.Amount.value_or(0);
  if (!isEnough && _shop) {
    _shop->ShowNotEnough(isTickets ? data::Currency::Tickets : data::Currency::Chips, *option.Amount);
  }
  return isEnough;
}

void GameOverScreen_Quarn_TournamentRoom::OnRemove() {
  if (auto* header = _uiController->GetScreen<QuarnTournamentGameScreenHeader>()) {
    header->SetExitButtonInteractable(true);  // for the next stage has the same one
  }
  _roomStateService->SetResultsState(false);
  BaseGameOverScreen::OnRemove();
}

}  // namespace client
