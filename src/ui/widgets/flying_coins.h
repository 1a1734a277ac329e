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
    void End() { _owner._amountsInFlight[_coins.Currency] -= std::exchange(_coins.Amount, 0); }

    FlyingCoins& _owner;
    data::ResourceData _coins;
  };

  /// Returns the balance to show on a label. `displayed` is what the label shows now, if anything.
  std::int64_t GetDisplayedBalance(data::Currency currency, std::int64_t balance,
                                   std::optional<std::int64_t> displayedBalance) const {
    auto amountInFlight = _amountsInFlight.find(currency);
    bool hasCoinsInFlight = displayedBalance && balance > *displayedBalance && amountInFlight != _amountsInFlight.end();
    return hasCoinsInFlight ? std::max(*displayedBalance, balance - amountInFlight->second) : balance;
  }

  Event<> Landed;

 private:
  std::map<data::Currency, std::int64_t> _amountsInFlight;
};

}  // namespace client
