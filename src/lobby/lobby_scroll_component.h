#pragma once

#include "client.h"
#include "engine/ui/list.h"

namespace client {

/// Keeps what is inside, where players choose their game, in sight: it goes up with the list of tables as if it stood
/// in the head of that, and stays at the upper edge. What waits for the player above it fades meanwhile.
class LobbyScrollComponent : public Component, public Turned {
 public:
  void OnLateUpdate() override { FollowList(); }
  void OnLayout() override;

  // It moves the list, as the tables do. At the edge it stands still while they glide: there a press is meant.
  bool Turn(float steps) override { return _tables->Turn(steps); }
  bool OnCatch(const Pointer& pointer) override {
    return _tables->OnCatch(pointer) && GetNode().Get(Property::Y) != Edge;
  }
  bool OnDragBegin(const Pointer& pointer) override { return _tables->OnDragBegin(pointer); }
  void OnDrag(const Pointer& pointer) override { _tables->OnDrag(pointer); }
  void OnDragEnd(const Pointer& pointer) override { _tables->OnDragEnd(pointer); }

 private:
  static constexpr float Edge = 24;  // where it stays

  void FollowList();

  /// Where it would be if it were a part of the list.
  float PlaceInList() const;

  Child<List> _tables{"tables"};
  Child<Node> _place{"settingsPlace"};  // which the list keeps free for it
  Child<Node> _offers{"offers"};
  Child<Node> _curtain{"curtain"};  // lest tables look out above it
};

}  // namespace client
