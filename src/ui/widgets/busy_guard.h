#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// Shows or hides the busy indicator of a control, if it has one. The indicator appears after a short delay.
inline void ShowBusy(const Control& control, bool isBusy) {
  auto* animator = control.GetNode().Find<Animator>();
  if (animator && animator->Has("Waiting")) {
    animator->Set("Waiting", isBusy);
    animator->Set("Turning", isBusy);
  }
}

/// Disables controls and shows their busy indicators while a request is running.
///
///   BusyGuard busy({&*_buy});
///   co_await _shop->Buy(item);
class BusyGuard {
 public:
  explicit BusyGuard(std::initializer_list<Control*> controls) : _controls(controls.begin(), controls.end()) {
    SetBusy(true);
  }
  BusyGuard(const BusyGuard&) = delete;
  BusyGuard& operator=(const BusyGuard&) = delete;
  ~BusyGuard() { SetBusy(false); }

 private:
  void SetBusy(bool isBusy) const {
    for (const WeakRef<Control>& control : _controls) {
      if (control) {
        control->SetInteractable(!isBusy);
        ShowBusy(*control, isBusy);
      }
    }
  }

  std::vector<WeakRef<Control>> _controls;
};

}  // namespace client
