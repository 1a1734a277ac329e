#pragma once

#include <thread>

#include "loop_test.h"
#include "test_network.h"

/// Base class of tests in which clients and servers run in the same thread.
class OneThreadTest : public LoopTest {
 protected:
  OneThreadTest() { network.AdvanceWith(loop); }

  net::TestNetwork network;
  bool needsRealTime = false;  // set by tests that wait for other programs

 private:
  void RunFrame() override {
    constexpr std::chrono::milliseconds FrameTime{1};
    if (needsRealTime) {
      std::this_thread::sleep_for(FrameTime);
    }
    loop.Step(std::chrono::duration<double>(FrameTime).count());
  }
};
