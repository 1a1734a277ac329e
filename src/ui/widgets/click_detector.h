#pragma once

#include "client.h"
#include "engine/scene/pointer.h"

namespace client {

/// Hears what fingers do to the node around it, where that is no button. What lies below gets none of it.
class ClickDetector : public Attachment {
 public:
  Event<Pointer> PointerDown;
  Event<Pointer> PointerUp;
  Event<Pointer> PointerClick;
  Event<Pointer> BeginDrag;
  Event<Pointer> Drag;
  Event<Pointer> EndDrag;

  void SetInteractable(bool isInteractable) { _isInteractable = isInteractable; }  // false: it tells nothing

  void OnPress(const Pointer& pointer) override { Tell(PointerDown, pointer); }
  void OnRelease(const Pointer& pointer) override { Tell(PointerUp, pointer); }
  void OnClick(const Pointer& pointer) override { Tell(PointerClick, pointer); }
  bool OnDragBegin(const Pointer& pointer) override {
    Tell(BeginDrag, pointer);
    return true;
  }
  void OnDrag(const Pointer& pointer) override { Tell(Drag, pointer); }
  void OnDragEnd(const Pointer& pointer) override { Tell(EndDrag, pointer); }

 private:
  void Tell(Event<Pointer>& event, const Pointer& pointer) {
    if (_isInteractable) {
      event.Raise(pointer);
    }
  }

  bool _isInteractable = true;
};

}  // namespace client
