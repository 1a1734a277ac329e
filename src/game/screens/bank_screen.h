#pragma once

#include "engine/ui/controls.h"
#include "state_screen.h"
#include "ui/states/states.h"

namespace client {

/// Briefly shows the pot when a game starts.
class BankScreen : public StateScreen {
 public:
  void SetData(std::int64_t bet, int seatCount);

 private:
  Task<> CloseAfterDelay();

  Setting<float> _screenDuration{"screenDuration", 2.6f};
  Child<Animator> _animator{"animator"};
  Child<States> _seats{"seats"};
  Child<Text> _bankAmount{"bankAmount"};
};

}  // namespace client
