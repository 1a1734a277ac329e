#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/motion.h"
#include "engine/scene/template.h"

namespace client {

/// Lets one of two parts, "visible" and "invisible", take the place of the other, and come back.
class CrossFadeSwitcher : public Component {
 public:
  void OnStart() override { FadeOut({}, true); }

  /// Shows "visible" again. If something interrupts that, `onComplete` is not called.
  void FadeOut(std::function<void()> onComplete = {}, bool isImmediate = false) {
    Fade(1, isImmediate);
    _motion.Then([onComplete = std::move(onComplete)] {
      if (onComplete) {
        onComplete();
      }
    });
  }

  /// Shows "invisible".
  void FadeIn(bool isImmediate = false) { Fade(0, isImmediate); }

 private:
  void Fade(float first, bool isImmediate) {
    _motion.Kill();
    float seconds = isImmediate ? 0 : *_seconds;
    _motion = Play(scene::Fade(*_visible, first, seconds, Ease::Linear));
    _motion.With(scene::Fade(*_invisible, 1 - first, seconds, Ease::Linear));
  }

  Child<Node> _visible{"visible"};
  Child<Node> _invisible{"invisible"};
  Setting<float> _seconds{"seconds", 1};
  Motion _motion;
};

}  // namespace client
