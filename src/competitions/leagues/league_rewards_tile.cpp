/*
 * Reuses its reward views: adds some until there are enough, and hides the surplus, so three
 * rewards followed by one leave a single view visible.
 */
#include "league_rewards_tile.h"

namespace client {

void LeagueRewardsTile::SetData(const std::vector<data::ResourceData>& rewards) {
  while (_rewards.size() < rewards.size()) {
    _rewards.push_back(MakeNode(*GetScope(), "SmallReward", *_container).Find<ResourceRewardComponent>());
  }
  for (std::size_t i = 0; i < _rewards.size(); ++i) {
    _rewards[i]->SetActive(i < rewards.size());
    if (i < rewards.size()) {
      _rewards[i]->ShowShortReward(rewards[i]);
    }
  }
}

}  // namespace client
