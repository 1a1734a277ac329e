#include "lobby_scroll_component.h"

namespace client {

void LobbyScrollComponent::OnLayout() {
  _placeholder->SetSize(Height, GetNode().Size(Height));
  FollowList();
}

float LobbyScrollComponent::GetYInList() const {
  bool isShown = _placeholder->IsShown();
  return isShown ? GetNode().Parent()->ToStage().Inverse()(_placeholder->ToStage()({})).y : -GetNode().Size(Height);
}

/// On a short screen, the panel scrolls out of view with the list, to leave room for the tables.
void LobbyScrollComponent::FollowList() {
  constexpr float MaxScreenFraction = 0.5f;
  float y = GetYInList();
  bool isPinned = GetNode().Size(Height) < MaxScreenFraction * _tables->GetNode().Size(Height);
  GetNode().Set(Property::Y, isPinned ? std::max(y, PinnedY) : y);
  _curtain->SetOpacity(isPinned ? std::clamp((PinnedY - y) / PinnedY, 0.0f, 1.0f) : 0);
  float height = _offers->Size(Height);
  _offers->SetOpacity(height > 0 ? std::clamp(1 - _tables->DistanceToStart() / height, 0.0f, 1.0f) : 1);
}

}  // namespace client
