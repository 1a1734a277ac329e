#pragma once

#include "client.h"
#include "ui/states/states.h"

namespace client {

/// Displays a profile status that players can win in the grand tournament.
class GrandTournamentStatusStand : public Component {
 public:
  /// Hides the stand if the status is empty or unknown to the client.
  void SetStatus(const std::string& statusId) { SetActive(_look->ApplyItems(statusId)); }

 private:
  Child<States> _look{"look"};
};

}  // namespace client
