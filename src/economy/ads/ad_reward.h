#pragma once

#include <memory>
#include <utility>

namespace client {

/// What the player has earned with an ad. Whoever lets it go without a payment, for any reason, leaves it for the next
/// time: the player has seen the ad.
class AdReward {
 public:
  /// None, for an ad that was not seen to its end.
  AdReward() = default;

  /// `isKept` is set if it is not paid.
  explicit AdReward(std::shared_ptr<bool> isKept) : _isKept(std::move(isKept)) {}

  AdReward(AdReward&& other) noexcept : _isKept(std::exchange(other._isKept, nullptr)) {}
  AdReward& operator=(AdReward&& other) noexcept {
    std::swap(_isKept, other._isKept);
    return *this;
  }
  ~AdReward() {
    if (_isKept) {
      *_isKept = true;
    }
  }

  explicit operator bool() const { return _isKept != nullptr; }

  /// The server has paid.
  void Spend() { _isKept.reset(); }

 private:
  std::shared_ptr<bool> _isKept;
};

}  // namespace client
