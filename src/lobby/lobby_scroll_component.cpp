#include "lobby_scroll_component.h"

namespace client {

void LobbyScrollComponent::OnLayout() {
  _place->SetSize(Height, GetNode().Size(Height));
  FollowList();
}

float LobbyScrollComponent::PlaceInList() const {
  bool isThere = _place->IsShown();
  return isThere ? GetNode().Parent()->ToStage().Inverse()(_place->ToStage()({})).y : -GetNode().Size(Height);
}

/// On a screen that is not high it goes away with the list: there have to be tables to see.
void LobbyScrollComponent::FollowList() {
  constexpr float MostOfScreen = 0.5f;
  float place = PlaceInList();
  bool stays = GetNode().Size(Height) < MostOfScreen * _tables->GetNode().Size(Height);
  GetNode().Set(Property::Y, stays ? std::max(place, Edge) : place);
  _curtain->SetOpacity(stays ? std::clamp((Edge - place) / Edge, 0.0f, 1.0f) : 0);
  float height = _offers->Size(Height);
  _offers->SetOpacity(height > 0 ? std::clamp(1 - _tables->Before() / height, 0.0f, 1.0f) : 1);
}

}  // namespace client
