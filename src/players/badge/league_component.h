#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

class PresetsService;

/// Shows a player's league: its icon and, if the template has one, its name.
class LeagueComponent : public Component {
 public:
  void SetLeague(const std::string& leagueId);

  /// Shows a new league, with an animation that replaces the old icon.
  void UpdateLeague(const std::string& leagueId);

  void ClearLeague() { SetLeague(""); }

  const std::string& LeagueId() const { return _leagueId; }

 private:
  Inject<PresetsService> _presets;
  Inject<draw::Fonts> _pictures;
  Child<Picture> _leagueIconImage{"icon"};
  OptionalChild<Picture> _oldLeagueIconImage{"oldIcon"};
  OptionalChild<LocalizedText> _leagueText{"name"};
  OptionalChild<Animator> _animator{"animator"};
  std::string _leagueId;
};

/// Shows a player's league and their place in it.
class LeagueAndPlaceComponent : public LeagueComponent {
 public:
  void SetLeagueAndPlace(const std::string& leagueId, std::optional<int> place);
  void ClearLeagueAndPlace() { SetLeagueAndPlace("", {}); }

 private:
  Child<LocalizedText> _caption{"caption"};
  Child<Text> _leaguePlaceText{"place"};
};

}  // namespace client
