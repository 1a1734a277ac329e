#pragma once

#include <functional>

#include "data/player_profile_data.h"
#include "ui_driver.h"

namespace client {

class OfferHandler;
class OfferPopup;

/// Claims the offers in the lobby as a player would, and checks that the service pays each of them exactly once.
class OfferDriver {
 public:
  OfferDriver(Application& app, UiDriver& driver) : _app(app), _driver(driver) {}

  /// Opens and claims an offer. Calls `inspect` two seconds after the claim. Throws if the offer can't be claimed, or
  /// if the player's balance doesn't grow by exactly the promised rewards.
  void Claim(const std::string& name, const std::function<void()>& inspect = {});

  /// Returns the player's balance according to the service.
  data::PlayerWallet FetchWallet() const;

  /// Taps the offer's tile, or waits for its popup if it has no tile. Closes other offers that are in the way.
  OfferPopup& Open(const OfferHandler& handler);

 private:
  void TapTile(const OfferHandler& handler);
  void FinishClaiming(const WeakRef<OfferPopup>& popup, const data::PlayerWallet& expectedWallet);
  void TapIfVisible(const Node& view, std::string_view buttonName);

  Application& _app;
  UiDriver& _driver;
};

}  // namespace client
