#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

/// Shows the number of cards if there are more than `hiddenUpTo`.
class CardsCounter : public Component {
 public:
  void UpdateCardsCount(int count) {
    SetActive(count > _maxHiddenCount);
    _text->SetText(std::to_string(count));
  }

 private:
  Child<Text> _text{"count"};
  Setting<int> _maxHiddenCount{"hiddenUpTo", 0};
};

}  // namespace client
