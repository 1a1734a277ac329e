#pragma once

#include "data/leagues.h"
#include "league_rewards_tile.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

class LeaguesService;
class PresetsService;

/// A section of the leaderboard. At the end of the season, all players in it are promoted, stay in the league or are
/// relegated.
struct LeagueZone {
  data::LeagueAction action{};
  std::vector<data::ResourceData> rewards;
};

/// The heading above a leaderboard section. In the player's own league, shows the league that these players will be in
/// next season. In other leagues, shows the range of places.
class LeagueMoveScrollElement : public Component {
 public:
  void Show(const LeagueZone& zone);
  void Show(const data::SubgroupClientConfig& subgroup);

 private:
  void Show(const std::vector<data::ResourceData>& rewards, data::LeagueAction action, bool isOwnLeague);

  Inject<LeaguesService> _leagues;
  Inject<PresetsService> _presets;
  Inject<draw::Fonts> _pictures;
  Child<States> _zone{"zone"};
  Child<Picture> _league{"league"};
  Child<LocalizedText> _title{"title"};
  Child<LocalizedText> _places{"places"};
  Child<Node> _noRewards{"noRewards"};
  Child<LeagueRewardsTile> _rewards{"rewards"};
};

}  // namespace client
