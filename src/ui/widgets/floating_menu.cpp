#include "floating_menu.h"

#include "engine/core/loop.h"

namespace client {

FloatingMenuBase::FloatingMenuBase() {
  _background->PointerDown.Add(this, &FloatingMenuBase::HideFloatingMenu);
  _background->SetActive(false);
}

void FloatingMenuBase::ShowFloatingMenu() {
  ++_run;
  _background->SetActive(true);
  GetNode().SetInFront(true);
  _animator->Set("IsShow", true);
}

void FloatingMenuBase::HideFloatingMenu() {
  if (IsOpen()) {
    _background->SetActive(false);
    Start(Leave(++_run));
  }
}

Task<> FloatingMenuBase::Leave(int run) {
  co_await _animator->Set("IsShow", false);
  if (run == _run) {
    Closed.Raise();
    GetNode().SetInFront(false);
  }
}

}  // namespace client
