#include "league_widget.h"

#include <numeric>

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
  if (!_leagues->IsSeasonActive()) {
    _look->ApplyItems("Error");
    return;
  }
  _look->ApplyItems(!*_leagues->IsSeasonActive() ? "OffSeason" : standing.place == 0 ? "Unranked" : "Normal");
  _place->SetText(std::to_string(standing.place));
  if (*_leagues->IsSeasonActive() && standing.place > 0) {
    ShowGauge(standing.place);
  }
  if (*_leagues->IsSeasonActive() && _leagues->FinishDate()) {
    _timer->SetFinishDate(std::chrono::floor<std::chrono::seconds>(*_leagues->FinishDate()).time_since_epoch().count());
  }
}

void LeagueWidget::ShowGauge(int place) {
  constexpr float HalfRing = 0.5f;
  constexpr float MaxNeedleAngle = 89.5f;  // at the first place, on the right
  constexpr float Seconds = 2;
  const LeaguesService::Population& population = *_leagues->LeagueActionsPopulation();
  auto add = [](float sum, const auto& zone) { return sum + static_cast<float>(zone.second); };
  float total = std::accumulate(population.begin(), population.end(), 0.0f, add);
  float end = 0;
  for (auto [action, zone] : {std::pair(data::LeagueAction::Fall, &*_redZone),
                              {data::LeagueAction::Stay, &*_yellowZone},
                              {data::LeagueAction::Rise, &*_greenZone}}) {
    auto found = population.find(action);
    end += found == population.end() ? 0 : static_cast<float>(found->second);
    zone->SetFillAmount(total > 0 ? end / total * HalfRing : 0);
  }
  float fraction = total > 1 ? static_cast<float>(place - 1) / (total - 1) : 0;
  float needleAngle = MaxNeedleAngle - std::min(fraction, 1.0f) * 2 * MaxNeedleAngle;
  if (std::exchange(_needleAngle, needleAngle) != needleAngle) {
    Play(Rotate(*_needle, needleAngle, Seconds, Ease::OutSine));
  }
}

}  // namespace client
