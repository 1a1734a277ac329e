/*
 * Keeps one pager panel per league and reports which league is selected. UpdateState fills the
 * panels in the order of the party's LeaguesConfig, and OnPanelSelected uses the panel's index to
 * look up the league in that same list. The pager moves by itself only when the player's league
 * differs from _ownLeagueId, so other updates leave the selection alone.
 */
#include "leagues_slider.h"

#include "league_hint_popup.h"
#include "league_scroll_chip.h"
#include "leagues_service.h"
#include "services/configs/presets_service.h"

namespace client {

LeaguesSlider::LeaguesSlider() {
  _leagues->OnDataUpdated.Add(this, [this] {
    if (GetNode().IsShown()) {
      UpdateState();
    }
  });
  _infoButton->Clicked.Add(this, [this] { _uiController->EnqueuePopup<LeagueHintPopup>(); });
  _pager->PanelSelected.Add(this, &LeaguesSlider::OnPanelSelected);
  _pager->PanelMoved.Add(
      this, [](Node* panel, float distance) { panel->Find<LeagueScrollChip>()->SetDistance(std::abs(distance)); });
}

void LeaguesSlider::UpdateState() {
  LeaguesService::Party party = _leagues->PlayerPartyData();
  if (!party || party->LeaguesConfig.empty()) {
    return;
  }
  const std::vector<data::LeagueClientConfig>& leagues = party->LeaguesConfig;
  while (_pager->Count() < leagues.size()) {
    _pager->AddPanel<LeagueScrollChip>();
  }
  while (_pager->Count() > leagues.size()) {
    _pager->RemoveLastPanel();
  }
  // Stays 0, the first panel, if no league in the list is the current one.
  std::size_t activeIndex = 0;
  for (std::size_t i = 0; i < leagues.size(); ++i) {
    bool isActive = leagues[i].Id == _leagues->CurrentLeagueId();
    auto* chip = _pager->GetNode().Children()[i]->Find<LeagueScrollChip>();
    chip->SetData(_presets->LeaguePresets.GetLeaguePreset(leagues[i].Id), isActive);
    if (isActive) {
      activeIndex = i;
    }
  }
  if (_ownLeagueId != _leagues->CurrentLeagueId()) {
    _ownLeagueId = _leagues->CurrentLeagueId();
    _pager->GoToPanel(activeIndex, /*seconds=*/0);
  }
}

void LeaguesSlider::OnPanelSelected(std::size_t index) {
  // This copy of the shared pointer keeps the party alive while listeners use `league`, which
  // points into it.
  LeaguesService::Party party = _leagues->PlayerPartyData();
  const data::LeagueClientConfig* league =
      party && index < party->LeaguesConfig.size() ? &party->LeaguesConfig[index] : nullptr;
  _gradient->SetFill(_presets->LeaguePresets.GetLeaguePreset(league ? league->Id : "").Color);
  OnSelectedLeagueChanged.Raise(league);
}

}  // namespace client
