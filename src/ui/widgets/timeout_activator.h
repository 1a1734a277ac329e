#pragma once

#include "client.h"
#include "engine/core/loop.h"
#include "engine/scene/template.h"

namespace client {

/// Shows the node `target` after a delay.  <TimeoutActivator target="skip" seconds="5"/>
class TimeoutActivator : public Attachment {
 public:
  void OnEnable() override {
    ++_generation;
    Start(ShowAfterDelay(_generation));
  }
  void OnDisable() override {
    ++_generation;
    (*_target)->SetActive(false);
  }

 private:
  Task<> ShowAfterDelay(int generation) {
    (*_target)->SetActive(false);
    co_await DelayScaled(_seconds);
    bool isOutdated = generation != _generation;
    if (!isOutdated) {
      (*_target)->SetActive(true);
    }
  }

  Setting<float> _seconds{"seconds", 5};
  Setting<Node*> _target{"target"};
  int _generation = 0;  // incremented whenever the node is shown or hidden
};

}  // namespace client
