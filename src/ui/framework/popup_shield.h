#pragma once

#include "client.h"
#include "engine/core/loop.h"
#include "engine/scene/template.h"

namespace client {

/// Briefly blocks taps after a popup has opened, or after a view has closed by itself. Such taps were probably meant
/// for what the player saw before.
class PopupShield : public Component {
 public:
  void OnEnable() override { Start(DestroyAfterDelay()); }
  void OnPress(const Pointer&) override {}  // keeps the press from the nodes behind this one

 private:
  Task<> DestroyAfterDelay() {
    co_await Delay(_seconds);
    Destroy();
  }

  Setting<float> _seconds{"seconds", 0.5f};
};

}  // namespace client
