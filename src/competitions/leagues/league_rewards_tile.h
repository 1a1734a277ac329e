#pragma once

#include "ui/widgets/currency_widgets.h"

namespace client {

/// A few rewards side by side.
class LeagueRewardsTile : public Component {
 public:
  void SetData(const std::vector<data::ResourceData>& rewards);

 private:
  Child<Node> _container{"rewards"};
  Children<ResourceRewardComponent> _rewards{"rewards"};  // those that are not needed now are hidden
};

}  // namespace client
