#pragma once

#include <memory>
#include <utility>

namespace client {

/// Stands for an ad that the player has watched to get a reward. If it is destroyed before the server has accepted the
/// claim, the player can make the next claim without watching another ad.
class AdReward {
 public:
  /// Creates an empty object: the player did not watch an ad to the end, or does not have to.
  AdReward() = default;

  /// The destructor sets `*isUnclaimed` to true, unless Consume has been called.
  explicit AdReward(std::shared_ptr<bool> isUnclaimed) : _isUnclaimed(std::move(isUnclaimed)) {}

  AdReward(AdReward&& other) noexcept : _isUnclaimed(std::exchange(other._isUnclaimed, nullptr)) {}
  AdReward& operator=(AdReward&& other) noexcept {
    std::swap(_isUnclaimed, other._isUnclaimed);
    return *this;
  }
  ~AdReward() {
    if (_isUnclaimed) {
      *_isUnclaimed = true;
    }
  }

  explicit operator bool() const { return _isUnclaimed != nullptr; }

  /// Call this when the server has accepted the claim.
  void Consume() { _isUnclaimed.reset(); }

 private:
  std::shared_ptr<bool> _isUnclaimed;
};

}  // namespace client
