#pragma once

#include "client.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Shows a player's place in the grand tournament, in the colour of their group.
class GrandTournamentPlaceComponent : public Component {
 public:
  void SetData(std::optional<std::int64_t> place, const std::string& groupId);

 private:
  Child<States> _groupLook{"look"};
  Child<Text> _placeText{"place"};
  Child<LocalizedText> _caption{"caption"};
  Setting<int> _maxPlaceLength{"maxPlaceLength", 7};
};

}  // namespace client
