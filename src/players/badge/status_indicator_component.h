#pragma once

#include "client.h"
#include "ui/states/states.h"

namespace client {

/// Shows whether a player is online.
class StatusIndicatorComponent : public Component {
 public:
  /// Does nothing if the status is unknown.
  void SetOnlineStatus(std::optional<bool> isOnline) {
    if (isOnline) {
      _look->ApplyItems(*isOnline ? "Online" : "Offline");
    }
  }

 private:
  Child<States> _look{"look"};
};

}  // namespace client
