// Coroutines that must not compile, each for itself. Without a CASE the file compiles.

#include <string>
#include <string_view>

#include "engine/core/scope.h"

using namespace core;

struct Plain {
  Task<int> Member();
  int number = 0;
};

#if CASE == 1
Task<> TakeReference(const std::string&) { co_return; }
#elif CASE == 2
Task<> TakeView(std::string_view) { co_return; }
#elif CASE == 3
Task<> TakePointer(const Service*) { co_return; }
#elif CASE == 4
Task<int> Capture(int number) {
  return [number]() -> Task<int> { co_return number; }();
}
#elif CASE == 5
Task<int> Plain::Member() { co_return number; }
#endif
