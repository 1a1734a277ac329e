#pragma once

#include "client.h"
#include "engine/scene/graphics.h"

namespace client {

/// A part of the console that shows the state of something, such as the connections, and updates it regularly.
class DebugWidget : public Component {
 public:
  void OnEnable() override { UpdateStates(); }
  void OnUpdate() override;

 protected:
  explicit DebugWidget(double seconds) : _updateIntervalSeconds(seconds) {}

  virtual void UpdateStates() = 0;

 private:
  const double _updateIntervalSeconds;
  double _lastUpdateTime = 0;
};

}  // namespace client
