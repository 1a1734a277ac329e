/*
 * Turns amounts of currencies into the text of labels and keeps the label with the player's
 * balance current. The balance is refreshed when its widget is enabled, when the profile changes
 * and when flying coins land. A widget that is a target for coins leaves out those still in
 * flight.
 */
#include "currency_widgets.h"

#include "flying_coins.h"
#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

namespace {

std::string ReplaceHyphenWithMinus(std::string amount) {
  return amount.starts_with('-') ? "−" + amount.substr(1) : amount;
}

}  // namespace

void CurrencyContainer::SetCurrency(const data::ResourceData& resource, bool withResourceIcon) {
  std::size_t maxLength = static_cast<std::size_t>(*_maxLength);
  // The sign is replaced after shortening, so the minus, which takes several bytes, can't affect
  // the length limit. The plus sign and the icon also come on top of that limit.
  std::string amount = ReplaceHyphenWithMinus(ToShortString(resource.Amount, maxLength));
  if (_hasPlusSign && resource.Amount > 0) {
    amount.insert(0, "+");
  }
  if (withResourceIcon) {
    amount = GetCurrencyString(amount, resource.Currency);
  }
  SetText(FillPlaceholders(*_template, {{"0", amount}}));
  // Remembered so that ContainerCurrency reports the currency shown last to flying coins.
  _currency = resource.Currency;
}

PlayerCurrencyWidget::PlayerCurrencyWidget(data::Currency currency) : _currency(currency) {
  _playerProfileService->ProfileUpdated.Add(this, &PlayerCurrencyWidget::Refresh);
  _flyingCoins->Landed.Add(this, &PlayerCurrencyWidget::Refresh);
}

void PlayerCurrencyWidget::Refresh() {
  constexpr std::size_t MaxLength = 13;
  const auto& wallet = _playerProfileService->PlayerProfile().Wallet;
  // Any currency other than Chips shows the tickets.
  std::int64_t balance = _currency == data::Currency::Chips ? wallet.Chips : wallet.Tickets;
  // Passes in the balance shown so far, which is empty before the first refresh. A widget that
  // isn't a target shows the full balance at once.
  _displayedBalance =
      _canBeParticlesTarget ? _flyingCoins->SubtractCoinsInFlight(_currency, balance, _displayedBalance) : balance;
  SetText(ToShortString(*_displayedBalance, MaxLength));
}

void ResourceRewardComponent::ShowFullReward(const data::ResourceData& resource) {
  _reward->SetText(ToSeparatedCurrencyString(resource.Amount, resource.Currency));
}

void ResourceRewardComponent::ShowShortReward(const data::ResourceData& resource, bool isColored) {
  std::string text = ToShortCurrencyString(resource.Amount, static_cast<std::size_t>(*_maxLength), resource.Currency);
  // Only league points turn gold; isColored has no effect on other currencies.
  bool isGold = isColored && resource.Currency == data::Currency::LeaguePoints;
  _reward->SetText(isGold ? GetColoredString(text, draw::Rgb(0xFFEB04)) : text);
}

void ResourceRewardComponent::ShowShortReward(const data::MultipliedResource& resource, bool canBeGold) {
  if (_discount && resource.OriginalAmount) {
    _discount->SetActive(true);
    _discount->SetText(std::to_string(*resource.OriginalAmount));
  }
  // The cast picks the overload for plain resources. Without it, this method would call itself
  // forever.
  ShowShortReward(static_cast<const data::ResourceData&>(resource), canBeGold && resource.Multiplier);
}

}  // namespace client
