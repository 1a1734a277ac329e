#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Stores whether the animation in LeagueReelPopup is running, and notifies others when it starts or stops.
class LeagueReelPopupModel : public Service {
 public:
  Event<> Updated;

  bool IsReelAnimationStarted() const { return _isReelAnimationStarted; }
  void SetReelAnimationStarted(bool isStarted) {
    if (_isReelAnimationStarted != isStarted) {
      _isReelAnimationStarted = isStarted;
      Updated.Raise();
    }
  }

 private:
  bool _isReelAnimationStarted = false;
};

}  // namespace client
