#include "lobby_scroll_component.h"

namespace client {

void LobbyScrollComponent::OnLayout() {
  _placeholder->SetSize(Height, GetNode().Size(Height));
  FollowList();
}

float LobbyScrollComponent::GetYInList() const {
  if (!_placeholder->IsShown()) {  // it has scrolled out of view
    return -GetNode().Size(Height);
  }
  Point positionOnStage = _placeholder->ToStage()({});
  return GetNode().Parent()->ToStage().Inverse()(positionOnStage).y;
}

/// Moves the panel when the list of tables scrolls. At the top of the screen, the panel stays in place, unless that
/// would leave too little room for the tables.
void LobbyScrollComponent::FollowList() {
  constexpr float MaxListFraction = 0.5f;
  float y = GetYInList();
  bool canBePinned = GetNode().Size(Height) < MaxListFraction * _tables->GetNode().Size(Height);
  if (canBePinned) {
    GetNode().Set(Property::Y, std::max(y, PinnedY));
    // The curtain is opaque once the panel's place in the list has reached the top.
    _curtain->SetOpacity(std::clamp((PinnedY - y) / PinnedY, 0.0f, 1.0f));
  } else {
    GetNode().Set(Property::Y, y);
    _curtain->SetOpacity(0);
  }
  FadeOffers();
}

void LobbyScrollComponent::FadeOffers() {
  float height = _offers->Size(Height);
  _offers->SetOpacity(height > 0 ? std::clamp(1 - _tables->DistanceToStart() / height, 0.0f, 1.0f) : 1);
}

}  // namespace client
