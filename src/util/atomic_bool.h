#pragma once

#include <atomic>

namespace client {

/// Lets one run of an operation go on at a time.
///
///   AtomicBool::Run run(_isLoading);
///   if (!run) {
///     co_return;
///   }
class AtomicBool {
 public:
  /// Claims the flag, if it is free, until this goes away, even with a failure.
  class Run {
   public:
    explicit Run(AtomicBool& flag) : _flag(flag.Claim() ? &flag : nullptr) {}
    Run(const Run&) = delete;
    Run& operator=(const Run&) = delete;
    ~Run() {
      if (_flag) {
        _flag->Release();
      }
    }

    explicit operator bool() const { return _flag; }

   private:
    AtomicBool* _flag;
  };

  /// Tells whether the flag was free.
  bool Claim() { return !_value.exchange(true); }
  void Release() { _value = false; }
  explicit operator bool() const { return _value; }

 private:
  std::atomic<bool> _value = false;
};

}  // namespace client
