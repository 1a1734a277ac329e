/*
 * Switches between two nodes, one for a known place and one for an unknown place, and fills in the
 * group's look and the shortened number.
 */
#include "grand_tournament_place_component.h"

#include "util/text_helper.h"

namespace client {

void GrandTournamentPlaceComponent::SetData(std::optional<std::int64_t> place, const std::string& groupId) {
  // A place without a group counts as unknown, because the look is selected by the group id.
  bool hasPlace = place && !groupId.empty();
  GetNode().FindInTree("position")->SetActive(hasPlace);
  GetNode().FindInTree("unidentified")->SetActive(!hasPlace);
  if (hasPlace) {
    _groupLook->ApplyItems(groupId);  // gold, silver or bronze
    _placeText->SetText(ToShortString(*place, static_cast<std::size_t>(*_maxPlaceLength)));
  }
}

}  // namespace client
