#pragma once

#include <map>

#include "client.h"
#include "data/resources.h"

namespace client {

/// What the player has got and sees flying to the balance, which grows when it lands and not before.
class FlyingCoins {
 public:
  /// Lasts until it lands or is destroyed.
  class Flight {
   public:
    Flight(FlyingCoins& all, const data::ResourceData& coins) : _all(all), _coins(coins) {
      _all._amounts[coins.Currency] += coins.Amount;
    }
    Flight(const Flight&) = delete;
    Flight& operator=(const Flight&) = delete;
    ~Flight() { End(); }

    void Land() {
      End();
      _all.Landed.Raise();
    }

   private:
    void End() { _all._amounts[_coins.Currency] -= std::exchange(_coins.Amount, 0); }

    FlyingCoins& _all;
    data::ResourceData _coins;
  };

  /// What a label shows of a balance, after it has shown another one, or nothing.
  std::int64_t ToShow(data::Currency currency, std::int64_t balance, std::optional<std::int64_t> shown) const {
    auto flying = _amounts.find(currency);
    bool isWaiting = shown && balance > *shown && flying != _amounts.end();
    return isWaiting ? std::max(*shown, balance - flying->second) : balance;
  }

  Event<> Landed;

 private:
  std::map<data::Currency, std::int64_t> _amounts;
};

}  // namespace client
