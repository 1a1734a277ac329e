#pragma once

#include "client.h"
#include "engine/ui/list.h"

namespace client {

/// The panel with the play button, above the list of tables. It scrolls with the list, but stays pinned at the top of
/// the screen, so that players can always start a game. The offers above it fade out.
class LobbyScrollComponent : public Component, public WheelHandler {
 public:
  void OnLateUpdate() override { FollowList(); }
  void OnLayout() override;

  // Dragging or scrolling on the panel moves the list. A press on the panel stops the list if it is still moving. While
  // the panel is pinned, such a press also reaches the panel's buttons.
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

  /// Returns the y position that the panel would have if it weren't pinned.
  float GetYInList() const;

  Child<List> _tables{"tables"};
  Child<Node> _placeholder{"settingsPlace"};  // keeps the panel's space free in the list's header
  Child<Node> _offers{"offers"};
  Child<Node> _curtain{"curtain"};  // hides the tables that scroll past the pinned panel
};

}  // namespace client
