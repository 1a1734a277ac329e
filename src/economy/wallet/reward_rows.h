#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/scene/template.h"

namespace client {

/// Distributes rewards across its child rows, and hides rows that remain empty.
///
///   <RewardRows id="rewards" layout="Column" spacing="gap" fullAmounts="true">
///     <Row spacing="gap"/>
///     <Row spacing="gap"/>
///   </RewardRows>
class RewardRows : public Component {
 public:
  void Show(const std::vector<data::ResourceUpdateItem>& rewards);

 private:
  Setting<int> _rewardsInRow{"rewardsInRow", 2};
  Setting<bool> _shouldShowFullAmounts{"fullAmounts"};  // writes large amounts in full instead of shortening them
};

}  // namespace client
