#include "quarn_bot.h"

#include <algorithm>

namespace service {

namespace {

// Weights for rating a hand. A card is worth from -1 (the lowest) to 1 (an ace), and a trump TrumpValue more.
constexpr double TrumpValue = 2;
constexpr double AverageCardValue = TrumpValue / 4;  // one card in four is a trump
constexpr double ExtraCardValue = -0.5;              // for each card above the size of a full hand
constexpr double LateCardValue = -4;                 // for each card when the deck is empty

constexpr double InitiativeValue = 1;  // for the right to attack next

}  // namespace

QuarnBot::QuarnBot(const QuarnPosition& position, int seat)
    : _position(position), _seat(seat), _sortedHand(*position.players[seat].Cards) {
  std::ranges::sort(_sortedHand, {}, [this](int card) { return ValueOf(card); });
  for (int card : _sortedHand) {
    _handValue += ValueOf(card);
  }
}

QuarnMove QuarnBot::ChooseMove() const {
  if (_seat == _position.defender) {
    return ChooseDefence();
  }
  if (_position.table.HasAnyAttackCard()) {
    return ChooseThrowIn();
  }
  return {QuarnMove::Attack, _sortedHand.front()};
}

QuarnMove QuarnBot::ChooseCarelessMove() const {
  if (_seat == _position.defender) {
    std::vector<QuarnMove> plan = PlanDefence();
    return plan.empty() ? QuarnMove{QuarnMove::Take} : plan.front();
  }
  if (!_position.table.HasAnyAttackCard()) {
    return {QuarnMove::Attack, _sortedHand.front()};
  }
  auto canThrowIn = [this](int card) {
    bool isTrump = data::AsCard(card).Suit == _position.Trump();
    return !isTrump && _position.IsAllowed(_seat, {QuarnMove::ThrowIn, card});
  };
  auto card = std::ranges::find_if(_sortedHand, canThrowIn);
  return card == _sortedHand.end() ? QuarnMove{QuarnMove::Pass} : QuarnMove{QuarnMove::ThrowIn, *card};
}

/// Throws in the lowest card that fits, or passes if it is better to keep that card.
QuarnMove QuarnBot::ChooseThrowIn() const {
  auto canThrowIn = [this](int card) { return _position.IsAllowed(_seat, {QuarnMove::ThrowIn, card}); };
  auto card = std::ranges::find_if(_sortedHand, canThrowIn);
  if (card == _sortedHand.end()) {
    return {QuarnMove::Pass};
  }
  double valueAfterPass = EvaluateHand();
  // If the defender isn't taking yet, another card may make them take, so that they don't lead the next attack.
  double valueAfterThrowIn = EvaluateHandWithout(*card) + (_position.IsTaking() ? 0 : InitiativeValue);
  return valueAfterThrowIn > valueAfterPass ? QuarnMove{QuarnMove::ThrowIn, *card} : QuarnMove{QuarnMove::Pass};
}

/// Takes the cards, beats them or transfers the attack, whichever leaves the best hand.
QuarnMove QuarnBot::ChooseDefence() const {
  QuarnMove bestMove{QuarnMove::Take};
  double bestValue = EvaluateTaking();
  auto consider = [&](const QuarnMove& move, double value) {
    if (value > bestValue) {
      bestValue = value;
      bestMove = move;
    }
  };
  if (std::vector<QuarnMove> plan = PlanDefence(); !plan.empty()) {
    consider(plan.front(), EvaluateDefence(plan));
  }
  for (int card : _sortedHand) {
    QuarnMove transfer{QuarnMove::Transfer, card};
    if (_position.IsAllowed(_seat, transfer)) {
      consider(transfer, EvaluateHandWithout(card));
    }
  }
  return bestMove;
}

double QuarnBot::EvaluateTaking() const {
  std::vector<data::Card> takenCards = _position.table.GetTableCards();
  double takenValue = 0;
  for (data::Card card : takenCards) {
    takenValue += ValueOf(AsInt(card));
  }
  return EvaluateHand(takenValue, static_cast<int>(takenCards.size())) - InitiativeValue;
}

double QuarnBot::EvaluateDefence(const std::vector<QuarnMove>& plan) const {
  double spentValue = 0;
  for (const QuarnMove& move : plan) {
    spentValue += ValueOf(move.card);
  }
  return EvaluateHand(-spentValue, -static_cast<int>(plan.size()));
}

double QuarnBot::EvaluateHandWithout(int card) const { return EvaluateHand(-ValueOf(card), -1); }

/// Plans to beat all cards that are not beaten yet, the highest first, each with the lowest possible card. Returns an
/// empty plan if that is impossible.
std::vector<QuarnMove> QuarnBot::PlanDefence() const {
  std::vector<QuarnMove> plan;
  for (const data::TableSlot& slot : _position.table.Table) {
    if (!slot.Up) {
      plan.push_back({.kind = QuarnMove::Defend, .attackCard = slot.Down});
    }
  }
  std::ranges::sort(plan, std::greater(), [this](const QuarnMove& move) { return ValueOf(move.attackCard); });
  std::vector<int> remainingHand = _sortedHand;
  for (QuarnMove& move : plan) {
    auto beats = [&](int card) {
      return CanBeat(data::AsCard(card), data::AsCard(move.attackCard), _position.Trump());
    };
    auto card = std::ranges::find_if(remainingHand, beats);
    if (card == remainingHand.end()) {
      return {};
    }
    move.card = *card;
    remainingHand.erase(card);
  }
  return plan;
}

double QuarnBot::ValueOf(int code) const {
  data::Card card = data::AsCard(code);
  int cardsPerSuit = _position.settings.DeckSize / 4;
  double maxStepsBelowAce = cardsPerSuit - 1;
  int stepsBelowAce = static_cast<int>(data::CardValue::Ace) - static_cast<int>(card.Value);
  bool isTrump = card.Suit == _position.Trump();
  double rankValue = 1 - 2 * (stepsBelowAce / maxStepsBelowAce);  // negative for cards that are worse than none
  return isTrump ? rankValue + TrumpValue : rankValue;
}

/// Estimates the value of the hand after cards worth `valueChange` have been added or removed, and the hand has been
/// refilled from the deck.
double QuarnBot::EvaluateHand(double valueChange, int countChange) const {
  int count = static_cast<int>(_sortedHand.size()) + countChange;
  int drawnCount = std::clamp(QuarnPosition::HandSize - count, 0, _position.table.DeckCount);
  int extraCount = std::max(count - QuarnPosition::HandSize, 0);
  double value = _handValue + valueChange + drawnCount * AverageCardValue + extraCount * ExtraCardValue;
  return _position.table.IsDeckEmpty() ? value + count * LateCardValue : value;
}

}  // namespace service
