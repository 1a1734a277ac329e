#pragma once

#include "client.h"
#include "engine/core/loop.h"
#include "engine/scene/template.h"

namespace client {

/// Lies over a popup that has just come, or where a view has just gone by itself. Until one could have seen that, taps
/// were meant for what had been there before: they do nothing.
class PopupShield : public Component {
 public:
  void OnEnable() override { Start(GoSoon()); }
  void OnPress(const Pointer&) override {}

 private:
  Task<> GoSoon() {
    co_await Delay(_seconds);
    Destroy();
  }

  Setting<float> _seconds{"seconds", 0.5f};
};

}  // namespace client
