#pragma once

#include "engine/ui/controls.h"
#include "league_rewards_tile.h"
#include "ui/widgets/localized_text.h"

namespace client {

class LeaguesService;
class PresetsService;

/// Shows how many points the player needs for a breakthrough, and its rewards. A breakthrough promotes the player to
/// the next league before the season ends.
class LeagueBreakthroughTile : public Component {
 public:
  /// Updates the tile. If the league has no breakthrough, hides it. Otherwise, SetActive can show it again.
  void Refresh();

  /// Stays hidden if the league has no breakthrough.
  void SetActive(bool isActive) const { Component::SetActive(isActive && _isBreakthroughEnabled); }

 private:
  Inject<LeaguesService> _leagues;
  Inject<PresetsService> _presets;
  Inject<draw::Fonts> _pictures;
  Child<LocalizedText> _caption{"caption"};
  Child<Picture> _league{"league"};
  Child<LeagueRewardsTile> _rewards{"rewards"};
  Child<Slider> _progress{"progress"};
  bool _isBreakthroughEnabled = false;
};

}  // namespace client
