#pragma once

namespace client {

/// A notice that tells the player that the server can't be reached.
class IConnectionNotice {
 public:
  virtual ~IConnectionNotice() = default;

  virtual void Show() = 0;  // does nothing if it is already visible
  virtual void Close() = 0;
};

}  // namespace client
