#pragma once

#include <span>

#include "client.h"

namespace core {
class Scope;
}  // namespace core

namespace client {

enum class DebugIcon {
  None = 0,
  Logs = 1,
  Network = 2,
  Auth = 3,
  Storage = 4,
  UI = 5,
  Settings = 6,
  Performance = 7,
  Warning = 8,
  Device = 9,
  Ads = 10,
  Environment = 11,
  Debug = 12,
};

const char* IconOf(DebugIcon icon);

/// An action that a developer can run with one tap.
struct DebugTool {
  const char* label;
  DebugIcon icon;
  void (*run)(Scope& gameplay);
  bool isRestricted = false;  // changes the account or the server; only shown if HasAllTools() is true
};

/// Returns all tools in the order in which the console shows them.
std::span<const DebugTool> DebugPanelMethods();

}  // namespace client
