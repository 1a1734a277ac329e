#pragma once

#include "data/leagues.h"
#include "league_rewards_tile.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

class LeaguesService;
class PresetsService;

/// What becomes of those who stand below this row.
struct LeagueZone {
  data::LeagueAction action{};
  std::vector<data::ResourceData> rewards;
};

/// Shows what the players of a zone have before them: in the league of the player with the way they go, in others with
/// their places.
class LeagueMoveScrollElement : public Component {
 public:
  void Show(const LeagueZone& zone);
  void Show(const data::SubgroupClientConfig& places);

 private:
  void Show(const std::vector<data::ResourceData>& rewards, data::LeagueAction action, bool hasLeague);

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
