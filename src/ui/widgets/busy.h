#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// While there is one of these for some controls, these wait for an answer: they can't be used, and show after a moment
/// why, as far as their animators know how.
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
      if (!control) {
        continue;
      }
      control->SetInteractable(!isBusy);
      auto* animator = control->GetNode().Find<Animator>();
      if (animator && animator->Has("Waiting")) {
        animator->Set("Waiting", isBusy);
        animator->Set("Turning", isBusy);
      }
    }
  }

  std::vector<Ref<Control>> _controls;
};

}  // namespace client
