#pragma once

#include "client.h"
#include "engine/ui/list.h"

namespace client {

/// Scrolls with the list of tables as if it were part of the list's header, but stays pinned at the top, so that
/// players can always start a game. The offers above it fade out.
class LobbyScrollComponent : public Component, public WheelHandler {
 public:
  void OnLateUpdate() override { FollowList(); }
  void OnLayout() override;

  // Dragging and scrolling here move the list. While the panel is pinned, a press reaches its controls even if the list
  // is still gliding.
  bool OnWheel(float steps) override { return _tables->OnWheel(steps); }
  bool OnInterceptPress(const Pointer& pointer) override {
    bool isPinned = GetNode().Get(Property::Y) == PinnedY;
    return _tables->OnInterceptPress(pointer) && !isPinned;
  }
  bool OnDragBegin(const Pointer& pointer) override { return _tables->OnDragBegin(pointer); }
  void OnDrag(const Pointer& pointer) override { _tables->OnDrag(pointer); }
  void OnDragEnd(const Pointer& pointer) override { _tables->OnDragEnd(pointer); }

 private:
  static constexpr float PinnedY = 24;  // distance from the top when pinned

  void FollowList();
  void FadeOffers();

  /// Returns the y position that the panel would have as a part of the list.
  float GetYInList() const;

  Child<List> _tables{"tables"};
  Child<Node> _placeholder{"settingsPlace"};  // keeps the panel's space free in the list's header
  Child<Node> _offers{"offers"};
  Child<Node> _curtain{"curtain"};  // hides the tables above the pinned panel
};

}  // namespace client
