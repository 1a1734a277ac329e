#pragma once

#include "client.h"
#include "engine/core/loop.h"
#include "engine/scene/template.h"

namespace client {

/// Briefly blocks taps on a popup that has just opened, or in the place of a view that has just closed by itself,
/// because they were meant for what was there before.
class PopupShield : public Component {
 public:
  void OnEnable() override { Start(DestroyAfterDelay()); }
  void OnPress(const Pointer&) override {}

 private:
  Task<> DestroyAfterDelay() {
    co_await Delay(_seconds);
    Destroy();
  }

  Setting<float> _seconds{"seconds", 0.5f};
};

}  // namespace client
