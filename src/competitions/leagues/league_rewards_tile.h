#pragma once

#include "ui/widgets/currency_widgets.h"

namespace client {

/// Displays several rewards in a row.
class LeagueRewardsTile : public Component {
 public:
  void SetData(const std::vector<data::ResourceData>& rewards);

 private:
  Child<Node> _container{"rewards"};
  Children<ResourceRewardComponent> _rewards{"rewards"};  // unused ones are hidden
};

}  // namespace client
