#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Tells others whether the reel of the league rolls.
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
