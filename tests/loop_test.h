#pragma once

#include <gtest/gtest.h>

#include "engine/core/scope.h"

/// Base class of tests with a loop. Fails tests that leak scopes or coroutines, or log an exception.
class LoopTest : public testing::Test {
 protected:
  void TearDown() override {
    scope.reset();
    loop.Step();
    loop.Step();  // finishes coroutines that awaited something in the scope
    EXPECT_TRUE(loop.UnfinishedCoroutines().empty());
    EXPECT_EQ(core::Scope::LiveCount(), 0);
  }

  /// Runs frames until `isDone` returns true. Returns false after the timeout.
  template <class Condition>
  bool RunUntil(Condition isDone, double seconds = 60) {
    for (double end = loop.RealTime.Now() + seconds; !isDone(); RunFrame()) {
      if (loop.RealTime.Now() > end) {
        return false;
      }
    }
    return true;
  }

  /// Runs frames until the task is done, and returns its result.
  template <class T>
  T Await(core::Task<T> task) {
    EXPECT_TRUE(RunUntil([&] { return task.IsDone(); }));
    return static_cast<T>(task.Result());
  }

  std::optional<core::LogListener> exceptionCheck{std::in_place, CheckLog};  // reset by tests that cause exceptions
  core::Loop loop;
  core::Scope::Holder scope;

 private:
  virtual void RunFrame() = 0;

  static void CheckLog(core::LogLevel level, std::string_view line) {
    core::LogToConsole(level, line);
    if (level == core::LogLevel::Exception) {
      ADD_FAILURE() << line;
    }
  }
};
