#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

class PresetsService;

/// The league of a player: its sign and, where there is room, its name.
class LeagueComponent : public Component {
 public:
  void SetLeague(const std::string& leagueId);

  /// Shows a breakthrough: the old sign bursts and the new one takes its place.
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

/// The sign of a league with the place that the player has there.
class LeagueAndPlaceComponent : public LeagueComponent {
 public:
  void SetLeagueAndPlace(const std::string& leagueId, std::optional<int> place);
  void ClearLeagueAndPlace() { SetLeagueAndPlace("", {}); }

 private:
  Child<LocalizedText> _caption{"caption"};
  Child<Text> _leaguePlaceText{"place"};
};

}  // namespace client
