/*
 * Deals rewards out to the child rows in order, building the labels anew on each call.
 */
#include "reward_rows.h"

#include "ui/widgets/currency_widgets.h"

namespace client {

void RewardRows::Show(const std::vector<data::ResourceUpdateItem>& rewards) {
  auto next = rewards.begin();
  // With two per row, three rewards fill the first row and half of the second. The layout must
  // provide enough rows, as leftover rewards get no label.
  for (Node* row : GetNode().Children()) {
    row->DestroyChildren();
    row->SetActive(next != rewards.end());
    for (int i = 0; i < _rewardsInRow && next != rewards.end(); ++i, ++next) {
      auto& label = Make<ResourceRewardComponent>(*row);
      data::ResourceData reward{next->Currency, next->ChangeValue};
      if (_shouldShowFullAmounts) {
        label.ShowFullReward(reward);
      } else {
        label.ShowShortReward(reward);
      }
    }
  }
}

}  // namespace client
