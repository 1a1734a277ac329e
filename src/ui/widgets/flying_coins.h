#pragma once

#include <map>

#include "client.h"
#include "data/resources.h"

namespace client {

/// Keeps track of coins that are still flying to the player's balance, so that the displayed balance grows only when
/// they land.
class FlyingCoins {
 public:
  /// Coins that are in flight until Land is called or this object is destroyed.
  class Flight {
   public:
    Flight(FlyingCoins& owner, const data::ResourceData& coins) : _owner(owner), _coins(coins) {
      _owner._amountsInFlight[coins.Currency] += coins.Amount;
    }
    Flight(const Flight&) = delete;
    Flight& operator=(const Flight&) = delete;
    ~Flight() { End(); }

    void Land() {
      End();
      _owner.Landed.Raise();
    }

   private:
    void End() {
      _owner._amountsInFlight[_coins.Currency] -= _coins.Amount;
      _coins.Amount = 0;  // so that the next call does nothing
    }

    FlyingCoins& _owner;
    data::ResourceData _coins;
  };

  /// Returns the balance that a label should show, without the coins in flight. `displayedBalance` is what the label
  /// currently shows, if anything. Coins in flight never reduce it.
  std::int64_t SubtractCoinsInFlight(data::Currency currency, std::int64_t balance,
                                     std::optional<std::int64_t> displayedBalance) const {
    bool hasGrown = displayedBalance && balance > *displayedBalance;
    auto amountInFlight = _amountsInFlight.find(currency);
    if (!hasGrown || amountInFlight == _amountsInFlight.end()) {
      return balance;
    }
    return std::max(*displayedBalance, balance - amountInFlight->second);
  }

  Event<> Landed;

 private:
  std::map<data::Currency, std::int64_t> _amountsInFlight;
};

}  // namespace client
