/*
 * Installs a static TestSystem as the current system and seeds its random numbers from CHANCE.
 */
#include "test_system.h"

#include <cstdlib>
#include <string_view>

namespace {

TestSystem testSystem;

}  // namespace

TestSystem::TestSystem() {
  const char* seed = std::getenv("CHANCE");
  _seed = std::hash<std::string_view>()(seed ? seed : "");
  _current = this;
}

TestSystem& TestSystem::Get() { return testSystem; }
