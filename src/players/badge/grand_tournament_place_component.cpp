#include "grand_tournament_place_component.h"

#include "util/text_helper.h"

namespace client {

void GrandTournamentPlaceComponent::SetData(std::optional<std::int64_t> place, const std::string& groupId) {
  bool isThere = place && !groupId.empty();
  GetNode().FindBelow("position")->SetActive(isThere);
  GetNode().FindBelow("unidentified")->SetActive(!isThere);
  if (isThere) {
    _groupingsApplier->ApplyItems(groupId);
    _placeText->SetText(ToShortString(*place, static_cast<std::size_t>(*_maxPlaceLength)));
  }
}

}  // namespace client
