#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

/// Tells how many cards there are, if there are more than one sees anyway.
class CardsCounter : public Component {
 public:
  void UpdateCardsCount(int count) {
    SetActive(count > _most);
    _text->SetText(std::to_string(count));
  }

 private:
  Child<Text> _text{"count"};
  Setting<int> _most{"hiddenUpTo", 0};
};

}  // namespace client
