#pragma once

#include "client.h"
#include "engine/scene/pointer.h"

namespace client {

/// Reports touches on a node that is not a button. These touches do not reach the nodes behind it.
class ClickDetector : public Attachment {
 public:
  Event<Pointer> PointerDown;
  Event<Pointer> PointerUp;
  Event<Pointer> PointerClick;
  Event<Pointer> BeginDrag;
  Event<Pointer> Drag;
  Event<Pointer> EndDrag;

  void SetInteractable(bool isInteractable) { _isInteractable = isInteractable; }  // if false, raises no events

  void OnPress(const Pointer& pointer) override { RaiseIfInteractable(PointerDown, pointer); }
  void OnRelease(const Pointer& pointer) override { RaiseIfInteractable(PointerUp, pointer); }
  void OnClick(const Pointer& pointer) override { RaiseIfInteractable(PointerClick, pointer); }
  bool OnDragBegin(const Pointer& pointer) override {
    RaiseIfInteractable(BeginDrag, pointer);
    return true;
  }
  void OnDrag(const Pointer& pointer) override { RaiseIfInteractable(Drag, pointer); }
  void OnDragEnd(const Pointer& pointer) override { RaiseIfInteractable(EndDrag, pointer); }

 private:
  void RaiseIfInteractable(Event<Pointer>& event, const Pointer& pointer) {
    if (_isInteractable) {
      event.Raise(pointer);
    }
  }

  bool _isInteractable = true;
};

}  // namespace client
