#pragma once

#include "loop_test.h"
#include "test_network.h"

/// Base class of tests in which clients and servers run in the same thread.
class OneThreadTest : public LoopTest {
 protected:
  OneThreadTest() { network.AdvanceWith(loop); }

  net::TestNetwork network;

 private:
  void RunFrame() override {
    constexpr double FrameSeconds = 0.001;
    loop.Step(FrameSeconds);
  }
};
