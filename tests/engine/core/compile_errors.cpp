// Coroutines that must not compile. A test has the compiler check the errors expected below.

#include <string>
#include <string_view>

#include "engine/core/scope.h"

using namespace core;

// expected-error@engine/core/task.h:* 5 {{A coroutine can outlive what its parameters refer to.}}

Task<> TakeReference(const std::string&) { co_return; }

Task<> TakeView(std::string_view) { co_return; }

Task<> TakePointer(const Service*) { co_return; }

Task<int> Capture(int number) {
  return [number]() -> Task<int> { co_return number; }();
}

struct Plain {
  Task<int> Member() { co_return number; }
  int number = 0;
};
