#include "quarn_bot.h"

#include <algorithm>

namespace service {

namespace {

// Weights for rating a hand. Each card is worth -1 to 1 by its value, and trumps are worth TrumpValue more.
constexpr double TrumpValue = 2;
constexpr double AverageCardValue = TrumpValue / 4;
constexpr double ExtraCardValue = -0.5;  // for each card above the size of a full hand
constexpr double LateCardValue = -4;     // for each card when the deck is empty

constexpr double InitiativeValue = 1;  // for attacking instead of defending

}  // namespace

QuarnBot::QuarnBot(const QuarnPosition& position, int seat)
    : _position(position), _seat(seat), _hand(*position.players[seat].Cards) {
  auto valueOf = [this](int card) { return ValueOf(card); };
  std::ranges::sort(_hand, {}, valueOf);
  for (int card : _hand) {
    _handValue += valueOf(card);
  }
}

QuarnMove QuarnBot::ChooseMove() const {
  if (_seat == _position.defender) {
    return Defend();
  }
  return _position.table.HasAnyAttackCard() ? ThrowIn() : QuarnMove{QuarnMove::Attack, _hand.front()};
}

QuarnMove QuarnBot::ChooseCasualMove() const {
  if (_seat == _position.defender) {
    std::vector<QuarnMove> plan = PlanDefence();
    return plan.empty() ? QuarnMove{QuarnMove::Take} : plan.front();
  }
  if (!_position.table.HasAnyAttackCard()) {
    return {QuarnMove::Attack, _hand.front()};
  }
  auto isSpare = [this](int card) {
    return data::AsCard(card).Suit != _position.Trump() && _position.Check(_seat, {QuarnMove::ThrowIn, card}).empty();
  };
  auto card = std::ranges::find_if(_hand, isSpare);
  return card == _hand.end() ? QuarnMove{QuarnMove::Pass} : QuarnMove{QuarnMove::ThrowIn, *card};
}

QuarnMove QuarnBot::ThrowIn() const {
  auto fits = [this](int card) { return _position.Check(_seat, {QuarnMove::ThrowIn, card}).empty(); };
  auto card = std::ranges::find_if(_hand, fits);
  if (card != _hand.end() &&
      EvaluateHand(-ValueOf(*card), -1) + (_position.IsTaking() ? 0 : InitiativeValue) > EvaluateHand(0, 0)) {
    return {QuarnMove::ThrowIn, *card};
  }
  return {QuarnMove::Pass};
}

QuarnMove QuarnBot::Defend() const {
  double takenValue = 0;
  for (data::Card card : _position.table.GetTableCards()) {
    takenValue += ValueOf(AsInt(card));
  }
  QuarnMove bestMove{QuarnMove::Take};
  double bestValue = EvaluateHand(takenValue, _position.table.GetTableCardsCount()) - InitiativeValue;
  auto consider = [&](const QuarnMove& move, double value) {
    if (value > bestValue) {
      bestValue = value;
      bestMove = move;
    }
  };
  if (std::vector<QuarnMove> plan = PlanDefence(); !plan.empty()) {
    double spentValue = 0;
    for (const QuarnMove& move : plan) {
      spentValue += ValueOf(move.card);
    }
    consider(plan.front(), EvaluateHand(-spentValue, -static_cast<int>(plan.size())));
  }
  for (int card : _hand) {
    if (QuarnMove move{QuarnMove::Transfer, card}; _position.Check(_seat, move).empty()) {
      consider(move, EvaluateHand(-ValueOf(card), -1));
    }
  }
  return bestMove;
}

/// Beats all open cards, the highest first, each with the lowest possible card. Returns an empty plan if that is
/// impossible.
std::vector<QuarnMove> QuarnBot::PlanDefence() const {
  std::vector<QuarnMove> plan;
  for (const data::TableSlot& slot : _position.table.Table) {
    if (!slot.Up) {
      plan.push_back({QuarnMove::Defend, 0, slot.Down});
    }
  }
  std::ranges::sort(plan, std::greater(), [this](const QuarnMove& move) { return ValueOf(move.attackCard); });
  std::vector<int> hand = _hand;
  for (QuarnMove& move : plan) {
    auto beats = [&](int card) {
      return CanBeat(data::AsCard(card), data::AsCard(move.attackCard), _position.Trump());
    };
    auto card = std::ranges::find_if(hand, beats);
    if (card == hand.end()) {
      return {};
    }
    move.card = *card;
    hand.erase(card);
  }
  return plan;
}

double QuarnBot::ValueOf(int code) const {
  data::Card card = data::AsCard(code);
  double steps = _position.settings.DeckSize / 4 - 1;
  double fromTop = (13 - static_cast<int>(card.Value)) / steps;
  return 1 - 2 * fromTop + (card.Suit == _position.Trump() ? TrumpValue : 0);
}

/// Returns the value of the hand after it has changed and has been refilled from the deck.
double QuarnBot::EvaluateHand(double valueChange, int countChange) const {
  int count = static_cast<int>(_hand.size()) + countChange;
  int drawnCount = std::clamp(QuarnPosition::HandSize - count, 0, _position.table.DeckCount);
  int extraCards = std::max(count - QuarnPosition::HandSize, 0);
  return _handValue + valueChange + drawnCount * AverageCardValue + extraCards * ExtraCardValue +
         (_position.table.IsDeckEmpty() ? count * LateCardValue : 0);
}

}  // namespace service
