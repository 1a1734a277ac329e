#include "quarn_opponent.h"

#include <algorithm>

namespace service {

namespace {

// What makes a hand good, where the cards of a suit have values from -1 to 1.
constexpr double Trump = 2;
constexpr double AverageCard = Trump / 4;
constexpr double CardTooMany = -0.5;  // that is, more than one gets
constexpr double LateCard = -4;       // any, when there are none to draw

constexpr double Initiative = 1;  // what it is worth to let others defend

}  // namespace

QuarnOpponent::QuarnOpponent(const QuarnPosition& now, int seat)
    : _now(now), _seat(seat), _hand(*now.players[seat].Cards) {
  auto value = [this](int card) { return ValueOf(card); };
  std::ranges::sort(_hand, {}, value);
  for (int card : _hand) {
    _value += value(card);
  }
}

QuarnMove QuarnOpponent::Choose() const {
  if (_seat == _now.defender) {
    return Defend();
  }
  return _now.table.HasAnyAttackCard() ? ThrowIn() : QuarnMove{QuarnMove::Attack, _hand.front()};
}

QuarnMove QuarnOpponent::ChooseCasually() const {
  if (_seat == _now.defender) {
    std::vector<QuarnMove> plan = PlanDefence();
    return plan.empty() ? QuarnMove{QuarnMove::Take} : plan.front();
  }
  if (!_now.table.HasAnyAttackCard()) {
    return {QuarnMove::Attack, _hand.front()};
  }
  auto isSpare = [this](int card) {
    return data::AsCard(card).Suit != _now.Trump() && _now.Check(_seat, {QuarnMove::ThrowIn, card}).empty();
  };
  auto card = std::ranges::find_if(_hand, isSpare);
  return card == _hand.end() ? QuarnMove{QuarnMove::Pass} : QuarnMove{QuarnMove::ThrowIn, *card};
}

QuarnMove QuarnOpponent::ThrowIn() const {
  auto fits = [this](int card) { return _now.Check(_seat, {QuarnMove::ThrowIn, card}).empty(); };
  auto card = std::ranges::find_if(_hand, fits);
  if (card != _hand.end() && Judge(-ValueOf(*card), -1) + (_now.IsTaking() ? 0 : Initiative) > Judge(0, 0)) {
    return {QuarnMove::ThrowIn, *card};
  }
  return {QuarnMove::Pass};
}

QuarnMove QuarnOpponent::Defend() const {
  double taken = 0;
  for (data::Card card : _now.table.GetTableCards()) {
    taken += ValueOf(AsInt(card));
  }
  QuarnMove best{QuarnMove::Take};
  double most = Judge(taken, _now.table.GetTableCardsCount()) - Initiative;
  auto consider = [&](const QuarnMove& move, double worth) {
    if (worth > most) {
      most = worth;
      best = move;
    }
  };
  if (std::vector<QuarnMove> plan = PlanDefence(); !plan.empty()) {
    double spent = 0;
    for (const QuarnMove& move : plan) {
      spent += ValueOf(move.card);
    }
    consider(plan.front(), Judge(-spent, -static_cast<int>(plan.size())));
  }
  for (int card : _hand) {
    if (QuarnMove move{QuarnMove::Transfer, card}; _now.Check(_seat, move).empty()) {
      consider(move, Judge(-ValueOf(card), -1));
    }
  }
  return best;
}

/// Beats all that is open, the highest first, with the lowest cards that do. Empty if that can't be done.
std::vector<QuarnMove> QuarnOpponent::PlanDefence() const {
  std::vector<QuarnMove> plan;
  for (const data::TableSlot& slot : _now.table.Table) {
    if (!slot.Up) {
      plan.push_back({QuarnMove::Defend, 0, slot.Down});
    }
  }
  std::ranges::sort(plan, std::greater(), [this](const QuarnMove& move) { return ValueOf(move.attacked); });
  std::vector<int> hand = _hand;
  for (QuarnMove& move : plan) {
    auto beats = [&](int card) { return CanBeat(data::AsCard(card), data::AsCard(move.attacked), _now.Trump()); };
    auto card = std::ranges::find_if(hand, beats);
    if (card == hand.end()) {
      return {};
    }
    move.card = *card;
    hand.erase(card);
  }
  return plan;
}

double QuarnOpponent::ValueOf(int code) const {
  data::Card card = data::AsCard(code);
  double steps = _now.settings.DeckSize / 4 - 1;
  double fromTop = (13 - static_cast<int>(card.Value)) / steps;
  return 1 - 2 * fromTop + (card.Suit == _now.Trump() ? Trump : 0);
}

/// What the hand is worth once it has changed, and is full again as far as the stock allows.
double QuarnOpponent::Judge(double valueChange, int countChange) const {
  int count = static_cast<int>(_hand.size()) + countChange;
  int drawn = std::clamp(QuarnPosition::HandSize - count, 0, _now.table.DeckCount);
  int tooMany = std::max(count - QuarnPosition::HandSize, 0);
  return _value + valueChange + drawn * AverageCard + tooMany * CardTooMany +
         (_now.table.IsDeckEmpty() ? count * LateCard : 0);
}

}  // namespace service
