#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

/// A part of the console that shows how something is, and looks again from time to time.
class DebugWidget : public Component {
 public:
  void OnEnable() override { UpdateStates(); }
  void OnUpdate() override;

 protected:
  explicit DebugWidget(double seconds) : _seconds(seconds) {}

  virtual void UpdateStates() = 0;

 private:
  const double _seconds;
  double _lastUpdate = 0;
};

}  // namespace client
