#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/scene/template.h"

namespace client {

/// What the player has got, in the rows that stand inside. A row without a reward is hidden.
///
///   <RewardRows id="rewards" layout="Column" spacing="gap" full="true">
///     <Row spacing="gap"/>
///     <Row spacing="gap"/>
///   </RewardRows>
class RewardRows : public Component {
 public:
  void Show(const std::vector<data::ResourceUpdateItem>& rewards);

 private:
  Setting<int> _rewardsInRow{"rewardsInRow", 2};
  Setting<bool> _isFull{"full"};  // large amounts too stand there in all their figures
};

}  // namespace client
