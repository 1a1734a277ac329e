#pragma once

#include <atomic>

namespace client {

/// A flag that prevents an operation from running twice at the same time.
///
///   AtomicBool::Guard guard(_isLoading);
///   if (!guard) {
///     co_return;
///   }
class AtomicBool {
 public:
  /// Claims the flag if it is free, and releases it when the guard goes out of scope.
  class Guard {
   public:
    explicit Guard(AtomicBool& flag) : _flag(flag.Claim() ? &flag : nullptr) {}
    Guard(const Guard&) = delete;
    Guard& operator=(const Guard&) = delete;
    ~Guard() {
      if (_flag) {
        _flag->Release();
      }
    }

    explicit operator bool() const { return _flag; }

   private:
    AtomicBool* _flag;
  };

  /// Returns true if the flag was free.
  bool Claim() { return !_value.exchange(true); }
  void Release() { _value = false; }
  explicit operator bool() const { return _value; }

 private:
  std::atomic<bool> _value = false;
};

}  // namespace client
