#pragma once

namespace client {

/// The tools of developers, which stay out of the players' way.
class IDebugConsole {
 public:
  virtual ~IDebugConsole() = default;

  /// One tap of the gesture that brings or removes them. It takes many, one soon after the other.
  virtual void CheatButtonClicked() = 0;
};

}  // namespace client
