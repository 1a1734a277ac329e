#pragma once

#include <memory>
#include <utility>

namespace client {

/// Entitles the player to a reward for an ad that they have watched. If the server does not pay it out, the player can
/// claim it later without watching another ad.
class AdReward {
 public:
  /// Creates an empty object, which means that the player did not watch the ad to the end and gets no reward.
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

  /// Call this when the server has paid out the reward.
  void Consume() { _isUnclaimed.reset(); }

 private:
  std::shared_ptr<bool> _isUnclaimed;
};

}  // namespace client
