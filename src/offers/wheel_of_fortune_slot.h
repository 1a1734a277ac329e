/*
 * Hands a slot's multiplied reward to the child currency container, which does the displaying.
 */
#pragma once

#include "ui/widgets/currency_widgets.h"

namespace client {

class WheelOfFortuneSlot : public Component {
 public:
  void SetReward(const data::MultipliedResource& reward) const { _currency->SetCurrency(reward); }

 private:
  Child<CurrencyContainer> _currency{"currency"};
};

}  // namespace client
