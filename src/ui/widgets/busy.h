#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// Shows on a control, after a moment, that an answer is on its way, as far as its animator knows how.
inline void ShowWaiting(const Control& control, bool isWaiting) {
  auto* animator = control.GetNode().Find<Animator>();
  if (animator && animator->Has("Waiting")) {
    animator->Set("Waiting", isWaiting);
    animator->Set("Turning", isWaiting);
  }
}

/// While there is one of these for some controls, these wait for an answer: they can't be used, and show after a moment
/// why.
///
///   Busy busy({&*_buy});
///   co_await _shop->Buy(item);
class Busy {
 public:
  explicit Busy(std::initializer_list<Control*> controls) : _controls(controls.begin(), controls.end()) { Set(true); }
  Busy(const Busy&) = delete;
  Busy& operator=(const Busy&) = delete;
  ~Busy() { Set(false); }

 private:
  void Set(bool isBusy) const {
    for (const Ref<Control>& control : _controls) {
      if (control) {
        control->SetInteractable(!isBusy);
        ShowWaiting(*control, isBusy);
      }
    }
  }

  std::vector<Ref<Control>> _controls;
};

}  // namespace client
