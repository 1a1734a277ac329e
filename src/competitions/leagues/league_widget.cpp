#include "league_widget.h"

#include "engine/scene/motion.h"
#include "leagues_service.h"
#include "services/configs/presets_service.h"

namespace client {

LeagueWidget::LeagueWidget() {
  _needle->SetRotation(_needleAngle);
  _leagues->OnDataUpdated.Add(this, &LeagueWidget::Refresh);
  _openButton->Clicked.Add(this, [this] { Clicked.Raise(); });
  Refresh();
}

void LeagueWidget::Refresh() {
  const data::LeaguePreset& league = _presets->LeaguePresets.GetLeaguePreset(_leagues->CurrentLeagueId());
  _icon->SetPicture(_pictures->FindPicture(league.ImageMedium));
  _glow->SetFill(league.Color);
  LeaguesService::Standing standing = _leagues->GetSelfLeaderBoardPlaceAndAction();
  _zone->ApplyItems(standing.action ? json::NameOf(*standing.action) : "None");
  std::optional<bool> isSeasonActive = _leagues->IsSeasonActive();
  if (!isSeasonActive.has_value()) {  // not loaded yet
    _look->ApplyItems("Error");
    return;
  }
  _place->SetText(std::to_string(standing.place));
  if (!*isSeasonActive) {
    _look->ApplyItems("OffSeason");
    return;
  }
  bool isRanked = standing.place > 0;
  _look->ApplyItems(isRanked ? "Normal" : "Unranked");
  if (isRanked) {
    ShowGauge(standing.place);
  }
  if (_leagues->FinishDate()) {
    auto finishDate = std::chrono::floor<std::chrono::seconds>(*_leagues->FinishDate());
    _timer->SetFinishDate(finishDate.time_since_epoch().count());
  }
}

/// The zones start at the same end and overlap: red is in front of yellow, and yellow is in front of green.
void LeagueWidget::ShowGauge(int place) {
  constexpr float HalfRing = 0.5f;
  const LeaguesService::PlayerCounts& playerCounts = *_leagues->LeagueActionsPopulation();  // known if there is a place
  auto countPlayers = [&](data::LeagueAction action) {
    auto found = playerCounts.find(action);
    return found == playerCounts.end() ? 0 : static_cast<float>(found->second);
  };
  float relegated = countPlayers(data::LeagueAction::Fall);
  float staying = countPlayers(data::LeagueAction::Stay);
  float total = relegated + staying + countPlayers(data::LeagueAction::Rise);
  auto getFillAmount = [&](float players) { return total > 0 ? players / total * HalfRing : 0; };
  _redZone->SetFillAmount(getFillAmount(relegated));
  _yellowZone->SetFillAmount(getFillAmount(relegated + staying));
  _greenZone->SetFillAmount(getFillAmount(total));
  float distanceFromFirst = total > 1 ? static_cast<float>(place - 1) / (total - 1) : 0;
  MoveNeedle(std::min(distanceFromFirst, 1.0f));
}

/// Turns the needle to the player's place. `distanceFromFirst` is 0 for the first place, at the right end, and 1 for
/// the last place, at the left end.
void LeagueWidget::MoveNeedle(float distanceFromFirst) {
  constexpr float MaxAngle = 89.5f;  // just above the ends of the half ring
  constexpr float Seconds = 2;
  float angle = MaxAngle - distanceFromFirst * 2 * MaxAngle;
  if (angle != _needleAngle) {
    _needleAngle = angle;
    Play(Rotate(*_needle, angle, Seconds, Ease::OutSine));
  }
}

}  // namespace client
