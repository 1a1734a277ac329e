#pragma once

#include "engine/scene/animator.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

/// What the player has in chips. One sees when they become more or fewer.
class ChipsWidget : public Component {
 public:
  ChipsWidget();

  void OnEnable() override { Refresh(); }

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Child<CurrencyContainer> _amount{"amount"};
  Child<Animator> _animator{"animator"};
  std::optional<std::int64_t> _shown;
};

}  // namespace client
