#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

/// Shows the number of cards, or nothing if there are none.
class CardsCounter : public Component {
 public:
  void UpdateCardsCount(int count) {
    SetActive(count > 0);
    _text->SetText(std::to_string(count));
  }

 private:
  Child<Text> _text{"count"};
};

}  // namespace client
