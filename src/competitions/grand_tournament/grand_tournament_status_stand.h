#pragma once

#include "client.h"
#include "ui/states/states.h"

namespace client {

/// A title that one can win.
class GrandTournamentStatusStand : public Component {
 public:
  /// Hidden without one, or if the client does not know it.
  void SetStatus(const std::string& statusId) { SetActive(_look->ApplyItems(statusId)); }

 private:
  Child<States> _look{"look"};
};

}  // namespace client
