#pragma once

#include "engine/ui/controls.h"
#include "league_rewards_tile.h"
#include "ui/widgets/localized_text.h"

namespace client {

class LeaguesService;
class PresetsService;

/// Tells how many points the player still needs to rise at once, and what that brings.
class LeagueBreakthroughTile : public Component {
 public:
  void SetData();

  /// It stays hidden where nobody can rise at once.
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
