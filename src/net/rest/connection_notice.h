#pragma once

namespace client {

/// Tells the player that the server can't be reached.
class IConnectionNotice {
 public:
  virtual ~IConnectionNotice() = default;

  virtual void Show() = 0;  // if it is not there already
  virtual void Close() = 0;
};

}  // namespace client
