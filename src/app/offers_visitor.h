#pragma once

#include <functional>

#include "data/player_profile_data.h"
#include "visitor.h"

namespace client {

class OfferHandler;
class OfferPopup;

/// Takes what the lobby offers, as a player does who comes each day, and checks that the service pays it once.
class OffersVisitor {
 public:
  OffersVisitor(Application& app, Visitor& visitor) : _app(app), _visitor(visitor) {}

  /// Opens an offer by its tile, or waits until it comes up if it has none. `look` is called two seconds after the tap
  /// that takes it. Throws if it can't be taken, and if the balances of the service are others than it promises.
  void Take(const std::string& name, const std::function<void()>& look = {});

  /// What the service says that the player has.
  data::PlayerWallet Balance() const;

  /// Opens an offer as players do. `handler` is that of the offer.
  OfferPopup& Open(const OfferHandler& handler);

 private:
  bool TapTile(const OfferHandler& handler);
  void FinishTaking(const Ref<OfferPopup>& popup, const data::PlayerWallet& due);
  bool TapShown(const Node& view, std::string_view name);

  Application& _app;
  Visitor& _visitor;
};

}  // namespace client
