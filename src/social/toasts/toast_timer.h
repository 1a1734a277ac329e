#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "engine/scene/motion.h"

namespace client {

/// How long a toast stays. The bar around it shows how much of that is over.
class ToastTimer : public Attachment {
 public:
  Event<> Over;

  /// Goes on where it was stopped.
  void Run();
  void Stop() { _countdown.Kill(); }

  /// Gives the toast all of its time once more.
  void BeginAnew();

 private:
  Setting<float> _seconds{"seconds", 5};  // 0 lets it stay
  float _past = 0;
  Motion _countdown;
};

}  // namespace client
