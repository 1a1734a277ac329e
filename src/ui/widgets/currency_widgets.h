#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/scene/graphics.h"

namespace client {

class FlyingCoins;
class PlayerProfileService;

/// A widget that flying coins can land on. Each target accepts one currency.
class ICurrencyParticlesTarget {
 public:
  virtual ~ICurrencyParticlesTarget() = default;

  virtual bool CanBeParticlesTarget() const = 0;
  virtual data::Currency ContainerCurrency() const = 0;
  virtual const Node& ParticlesTarget() const = 0;
};

/// Shows an amount of a currency. If `hasPlusSign` is set, positive amounts get a plus sign.
///
///   <CurrencyContainer id="gain" style="amount" hasPlusSign="true"/>
class CurrencyContainer : public Text, public ICurrencyParticlesTarget {
 public:
  void SetCurrency(const data::ResourceData& resource, bool withResourceIcon = true);

  bool CanBeParticlesTarget() const override { return _canBeParticlesTarget; }
  data::Currency ContainerCurrency() const override { return _currency; }
  const Node& ParticlesTarget() const override { return GetNode(); }

 private:
  Setting<int> _maxLength{"maxLength", 5};
  Setting<std::string> _template{"template", "{0}"};
  Setting<bool> _hasPlusSign{"hasPlusSign"};
  Setting<bool> _canBeParticlesTarget{"isParticlesTarget"};
  data::Currency _currency = data::Currency::Chips;
};

/// A node that flying coins can land on, but that doesn't show an amount.
class SimpleCurrencyTarget : public Attachment, public ICurrencyParticlesTarget {
 public:
  bool CanBeParticlesTarget() const override { return true; }
  data::Currency ContainerCurrency() const override { return _currency; }
  const Node& ParticlesTarget() const override { return GetNode(); }

 private:
  Setting<data::Currency> _currency{"currency"};
};

/// Shows the player's balance in a currency.
class PlayerCurrencyWidget : public Text, public ICurrencyParticlesTarget {
 public:
  void OnEnable() override { Refresh(); }

  bool CanBeParticlesTarget() const override { return _canBeParticlesTarget; }
  data::Currency ContainerCurrency() const override { return _currency; }
  const Node& ParticlesTarget() const override { return GetNode(); }

 protected:
  explicit PlayerCurrencyWidget(data::Currency currency);

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Inject<FlyingCoins> _flyingCoins;
  Setting<bool> _canBeParticlesTarget{"isParticlesTarget"};
  const data::Currency _currency;
  std::optional<std::int64_t> _displayedBalance;
};

class PlayerChipsWidget : public PlayerCurrencyWidget {
 public:
  PlayerChipsWidget() : PlayerCurrencyWidget(data::Currency::Chips) {}
};

class PlayerTicketsWidget : public PlayerCurrencyWidget {
 public:
  PlayerTicketsWidget() : PlayerCurrencyWidget(data::Currency::Tickets) {}
};

/// Shows a reward. Amounts with more than `maxLength` characters are abbreviated. If the reward was multiplied, an
/// optional label "discount" shows the original amount.
class ResourceRewardComponent : public Component {
 public:
  void ShowFullReward(const data::ResourceData& resource);
  void ShowShortReward(const data::ResourceData& resource, bool isColored = false);
  void ShowShortReward(const data::MultipliedResource& resource, bool canBeGold);  // gold shows a multiplier

 private:
  Child<Text> _reward{"reward"};
  OptionalChild<Text> _discount{"discount"};
  Setting<int> _maxLength{"maxLength", 7};
};

}  // namespace client
