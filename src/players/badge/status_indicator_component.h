#pragma once

#include "client.h"
#include "ui/states/states.h"

namespace client {

/// Says whether a player is online.
class StatusIndicatorComponent : public Component {
 public:
  /// What is not known changes nothing.
  void SetOnlineStatus(std::optional<bool> isOnline) {
    if (isOnline) {
      _groupingsApplier->ApplyItems(*isOnline ? "Online" : "Offline");
    }
  }

 private:
  Child<States> _groupingsApplier{"look"};
};

}  // namespace client
