#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Notifies others when the league reel starts or stops rolling.
class LeagueReelPopupModel : public Service {
 public:
  Event<> Updated;

  bool IsReelAnimationStarted() const { return _isReelAnimationStarted; }
  void SetReelAnimationStarted(bool isStarted) {
    if (std::exchange(_isReelAnimationStarted, isStarted) != isStarted) {
      Updated.Raise();
    }
  }

 private:
  bool _isReelAnimationStarted = false;
};

}  // namespace client
