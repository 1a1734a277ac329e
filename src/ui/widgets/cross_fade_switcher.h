#pragma once

#include <functional>

#include "client.h"
#include "engine/scene/motion.h"
#include "engine/scene/template.h"

namespace client {

/// Cross-fades between two child nodes, "visible" and "invisible".
class CrossFadeSwitcher : public Component {
 public:
  void OnStart() override { FadeOut({}, /*isImmediate=*/true); }

  /// Fades out the node "invisible" while "visible" appears. If the fade is interrupted, `onComplete` is not called.
  void FadeOut(std::function<void()> onComplete = {}, bool isImmediate = false) {
    Fade(1, isImmediate);
    _motion.Then([onComplete = std::move(onComplete)] {
      if (onComplete) {
        onComplete();
      }
    });
  }

  /// Fades in the node "invisible" while "visible" disappears.
  void FadeIn(bool isImmediate = false) { Fade(0, isImmediate); }

 private:
  void Fade(float visibleOpacity, bool isImmediate) {
    _motion.Kill();
    float seconds = isImmediate ? 0 : *_seconds;
    _motion = Play(scene::Fade(*_visibleNode, visibleOpacity, seconds, Ease::Linear));
    _motion.With(scene::Fade(*_invisibleNode, 1 - visibleOpacity, seconds, Ease::Linear));
  }

  Child<Node> _visibleNode{"visible"};
  Child<Node> _invisibleNode{"invisible"};
  Setting<float> _seconds{"seconds", 1};
  Motion _motion;
};

}  // namespace client
