#pragma once

#include "client.h"
#include "engine/core/loop.h"
#include "engine/scene/template.h"

namespace client {

/// Shows a part only after a while.  <TimeoutActivator target="skip" seconds="5"/>
class TimeoutActivator : public Attachment {
 public:
  void OnEnable() override { Start(ShowLater(++_run)); }
  void OnDisable() override {
    ++_run;
    (*_target)->SetActive(false);
  }

 private:
  Task<> ShowLater(int run) {
    (*_target)->SetActive(false);
    co_await DelayScaled(_seconds);
    if (run == _run) {
      (*_target)->SetActive(true);
    }
  }

  Setting<float> _seconds{"seconds", 5};
  Setting<Node*> _target{"target"};
  int _run = 0;  // one for each time it is shown
};

}  // namespace client
