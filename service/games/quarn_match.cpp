#include "quarn_match.h"

#include <algorithm>
#include <tuple>

#include "quarn_opponent.h"

namespace service {

namespace {

constexpr int LongestThought = 300;  // in moves

// What clients show, and for how many seconds.
constexpr double DealingCards = 2;
constexpr double LayingCard = 0.5;
constexpr double Discarding = 2;
constexpr double Taking = 0.5;
constexpr double Moving = 0.1;  // each card that is taken or drawn
constexpr double MostDrawing = 1;

std::vector<int> Shuffle(int size, core::Random& random) {
  std::vector<int> deck;
  for (int suit = 1; suit <= 4; ++suit) {
    for (int value = 14 - size / 4; value <= 13; ++value) {
      deck.push_back(AsInt(data::Card(data::CardSuit(suit), data::CardValue(value))));
    }
  }
  random.Shuffle(deck);
  return deck;
}

}  // namespace

QuarnMatch::QuarnMatch(const data::QuarnSettings& settings, core::Random& random)
    : QuarnMatch(settings, Shuffle(settings.DeckSize, random)) {}

QuarnMatch::QuarnMatch(const data::QuarnSettings& settings, std::vector<int> deck)
    : _now{.settings = settings, .players{std::size_t(settings.Seats)}},
      _deck(std::move(deck)),
      _isKnown(_deck.size()),
      _seesRelease(settings.Seats) {
  _now.table.TrumpCard = _deck.back();
  _isKnown.back() = true;
  _now.table.DeckCount = static_cast<int>(_deck.size());
  _now.table.ReleaseVisibilityPrice = ReleasePrice;
  for (auto& player : _now.players) {
    player.Cards.emplace();
  }
  for (int i = 0; i < QuarnPosition::HandSize * settings.Seats; ++i) {
    Deal(i % settings.Seats);
  }
  int leader = FindFirstLeader();
  StartAttack(leader, _now.Next(leader));
  _pause = DealingCards;
}

std::string QuarnMatch::Make(int seat, const QuarnMove& move) {
  std::string refusal(_now.Check(seat, move));
  if (!refusal.empty()) {
    return refusal;
  }
  switch (move.kind) {
    case QuarnMove::Transfer:
      StartAttack(seat, _now.Next(seat));
      [[fallthrough]];
    case QuarnMove::Attack:
    case QuarnMove::ThrowIn:
      LayAttack(seat, move.card);
      break;
    case QuarnMove::Defend:
      LayDefence(seat, move.attacked, move.card);
      break;
    case QuarnMove::Take:
      _now.players[seat].State = State::Taker;
      LetAllAttack();
      _pause = 0;
      break;
    case QuarnMove::Pass:
      if (_now.table.State == data::QuarnRoomGameplayState::OneAttacks) {
        LetAllAttack();
      }
      _now.players[seat].State = State::Passer;
      _pause = 0;
  }
  SpeakForTheIdle();
  return refusal;
}

data::QuarnRoomGameData QuarnMatch::ShowTable(int receiver) const {
  data::QuarnRoomGameData table = _now.table;
  table.ReleaseVisibility = receiver >= 0 && _seesRelease[receiver];
  if (!table.ReleaseVisibility) {
    table.Release.clear();
  }
  return table;
}

data::QuarnRoomPlayerGameData QuarnMatch::ShowSeat(int seat, int receiver) const {
  data::QuarnRoomPlayerGameData player = _now.players[seat];
  if (seat != receiver) {
    player.Cards.reset();
  }
  return player;
}

data::GameReplayStep QuarnMatch::Write() const {
  data::GameReplayStep step{.Deck = {_deck.end() - _now.table.DeckCount, _deck.end()},
                            .Release = _now.table.Release,
                            .Table = _now.table.Table};
  for (const data::QuarnRoomPlayerGameData& player : _now.players) {
    step.Players.push_back({.Role = player.State, .Cards = player.Cards.value_or(std::vector<int>())});
  }
  return step;
}

std::vector<int> QuarnMatch::Acting() const {
  if (_result || _now.IsDecided()) {
    return {};
  }
  if (!_now.table.IsBeaten() && !_now.IsTaking()) {
    return {_now.defender};
  }
  std::vector<int> acting;
  for (int seat = 0; seat < std::ssize(_now.players) && _now.CanTakeAttack(); ++seat) {
    if (_now.players[seat].State == State::Attacker) {
      acting.push_back(seat);
    }
  }
  return acting;
}

bool QuarnMatch::GoOn() {
  if (_result || !Acting().empty()) {
    return false;
  }
  if (!_now.IsDecided()) {
    EndBout();
  } else if (_out.size() == _now.players.size()) {
    End(_outBefore, data::PlayerGameResultType::Draw, data::GameOverOutcome::Draw);
  } else {
    End(_out.size(), data::PlayerGameResultType::Lose, data::GameOverOutcome::Normal);
  }
  return true;
}

bool QuarnMatch::HasChoice(int seat) const {
  std::vector<QuarnMove> moves = _now.FindMoves(seat);
  return moves.size() != 1 || moves.front().kind != QuarnMove::Pass;
}

/// Passes, takes the cards, or leads with the lowest one.
bool QuarnMatch::Skip(int seat, core::Random&) {
  if (Pass(seat).empty()) {
    return false;
  }
  if (!Take(seat).empty()) {
    Make(seat, QuarnOpponent(_now, seat).Choose());
  }
  return true;
}

void QuarnMatch::Leave(int seat, bool isTimeout) {
  if (_result || _now.IsOut(seat) || (isTimeout && Pass(seat).empty())) {
    return;
  }
  using Type = data::PlayerGameResultType;
  End(_out.size(), _out.empty() ? Type::Win : Type::Finish,
      isTimeout ? data::GameOverOutcome::Timeout : data::GameOverOutcome::Surrender);
  (*_result)[seat] = {isTimeout ? Type::Timeout : Type::Surrender, static_cast<int>(_now.players.size())};
}

/// While there are cards to draw, nobody thinks far. Then he imagines how the cards that he has not seen may lie.
bool QuarnMatch::PlayFor(int seat, core::Random& random) {
  if (std::vector<int> acting = Acting(); std::ranges::find(acting, seat) == acting.end()) {
    return false;
  }
  QuarnMove move =
      _now.table.IsDeckEmpty() ? Imagine(seat, random).ThinkAhead(seat) : QuarnOpponent(_now, seat).Choose();
  return Make(seat, move).empty();
}

bool QuarnMatch::PlayCasually(int seat, core::Random&) {
  std::vector<int> acting = Acting();
  return std::ranges::find(acting, seat) != acting.end() &&
         Make(seat, QuarnOpponent(_now, seat).ChooseCasually()).empty();
}

/// The same game, in which all that the player can't know has changed its place.
QuarnMatch QuarnMatch::Imagine(int seat, core::Random& random) const {
  QuarnMatch match = *this;
  const std::vector<int>& own = _now.players[seat].CardsOrdinals;
  std::vector<int> places;
  for (int ordinal = 0; ordinal < std::ssize(_deck); ++ordinal) {
    if (!_isKnown[ordinal] && std::ranges::find(own, ordinal) == own.end()) {
      places.push_back(ordinal);
    }
  }
  std::vector<int> shuffled = places;
  random.Shuffle(shuffled);
  for (std::size_t i = 0; i < places.size(); ++i) {
    match._deck[places[i]] = _deck[shuffled[i]];
  }
  for (auto& player : match._now.players) {
    std::ranges::transform(player.CardsOrdinals, player.Cards->begin(),
                           [&](int ordinal) { return match._deck[ordinal]; });
  }
  return match;
}

/// The move that comes to the best end if all go on as they are used to.
QuarnMove QuarnMatch::ThinkAhead(int seat) const {
  QuarnMove best = QuarnOpponent(_now, seat).Choose();
  int most = PlayOut(seat, best);
  for (const QuarnMove& move : _now.FindMoves(seat)) {
    if (int worth = PlayOut(seat, move); worth > most) {
      most = worth;
      best = move;
    }
  }
  return best;
}

/// What the player gets from the game after this move: the more players are behind him, the more.
int QuarnMatch::PlayOut(int seat, const QuarnMove& move) const {
  QuarnMatch match = *this;
  match.Make(seat, move);
  for (int count = 0; !match._result && count < LongestThought; ++count) {
    if (std::vector<int> acting = match.Acting(); acting.empty()) {
      match.GoOn();
    } else {
      match.Make(acting[0], QuarnOpponent(match._now, acting[0]).Choose());
    }
  }
  if (!match._result) {
    return 0;
  }
  const Outcome& outcome = (*match._result)[seat];
  int behind = static_cast<int>(_now.players.size()) - outcome.place;
  return outcome.type == data::PlayerGameResultType::Draw ? 2 * behind - 1 : 2 * behind;
}

void QuarnMatch::Deal(int seat) {
  if (!_now.table.IsDeckEmpty()) {
    int ordinal = static_cast<int>(_deck.size()) - _now.table.DeckCount--;
    data::QuarnRoomPlayerGameData& player = _now.players[seat];
    player.Cards->push_back(_deck[ordinal]);
    player.CardsOrdinals.push_back(ordinal);
    ++player.CardsCount;
  }
}

/// The holder of the lowest trump or, if nobody has one, of the lowest card.
int QuarnMatch::FindFirstLeader() const {
  std::tuple best(true, data::CardValue::Ace, 0);
  for (int seat = 0; seat < std::ssize(_now.players); ++seat) {
    for (int code : *_now.players[seat].Cards) {
      data::Card card = data::AsCard(code);
      best = std::min(best, std::tuple(card.Suit != _now.Trump(), card.Value, seat));
    }
  }
  return std::get<int>(best);
}

void QuarnMatch::StartAttack(int leader, int defender) {
  for (auto& player : _now.players) {
    if (player.State != State::Finisher) {
      player.State = State::Cuckold;
    }
  }
  _leader = leader;
  _now.defender = defender;
  _now.players[leader].State = State::Attacker;
  _now.players[defender].State = State::Defender;
  _now.table.State = data::QuarnRoomGameplayState::OneAttacks;
}

void QuarnMatch::LetAllAttack() {
  _now.table.State = data::QuarnRoomGameplayState::AllAttacks;
  for (int seat = 0; seat < std::ssize(_now.players); ++seat) {
    bool mayThrowIn = _now.settings.ThrowInMode == data::ThrowInMode::All || _now.IsNeighbour(seat);
    if (mayThrowIn && seat != _now.defender && _now.players[seat].CardsCount > 0) {
      _now.players[seat].State = State::Attacker;
    }
  }
}

/// Where no more cards can come, nobody is asked: all others have passed at once, and a defender who can't save himself
/// any more takes the cards.
void QuarnMatch::SpeakForTheIdle() {
  if (!Acting().empty()) {
    return;
  }
  for (data::QuarnRoomPlayerGameData& player : _now.players) {
    if (player.State == State::Attacker) {
      player.State = State::Passer;
    } else if (player.State == State::Defender && !_now.table.IsBeaten()) {
      player.State = State::Taker;
    }
  }
}

/// Takes a card out of a hand, for all to see. Returns its ordinal.
int QuarnMatch::PutDown(int seat, int card) {
  data::QuarnRoomPlayerGameData& player = _now.players[seat];
  auto place = std::ranges::find(*player.Cards, card) - player.Cards->begin();
  int ordinal = player.CardsOrdinals[place];
  player.Cards->erase(player.Cards->begin() + place);
  player.CardsOrdinals.erase(player.CardsOrdinals.begin() + place);
  --player.CardsCount;
  _isKnown[ordinal] = true;
  _pause = LayingCard;
  NoteIfOut(seat);
  return ordinal;
}

void QuarnMatch::LayAttack(int seat, int card) {
  int ordinal = PutDown(seat, card);
  _now.table.Table.push_back({.Down = card, .DownOrdinal = ordinal});
  if (_now.table.State == data::QuarnRoomGameplayState::OneAttacks && _now.players[_leader].CardsCount == 0) {
    LetAllAttack();
  }
}

void QuarnMatch::LayDefence(int seat, int attacked, int card) {
  auto slot = std::ranges::find(_now.table.Table, attacked, &data::TableSlot::Down);
  slot->Up = card;
  slot->UpOrdinal = PutDown(seat, card);
  if (_now.table.State == data::QuarnRoomGameplayState::AllAttacks) {
    LetAllAttack();  // the new card can fit one of those who have passed
  }
}

/// Who has no cards is out once there are none to draw. Until then he has nothing to throw in.
void QuarnMatch::NoteIfOut(int seat) {
  data::QuarnRoomPlayerGameData& player = _now.players[seat];
  if (player.CardsCount > 0 || player.State == State::Finisher) {
    return;
  }
  if (_now.table.IsDeckEmpty()) {
    player.State = State::Finisher;
    _out.push_back(seat);
  } else if (player.State == State::Attacker) {
    player.State = State::Passer;
  }
}

void QuarnMatch::EndBout() {
  bool isTaken = _now.IsTaking();
  int cards = _now.table.GetTableCardsCount();
  SweepTable();
  double drawing = std::min(Refill() * Moving, MostDrawing);
  _pause = drawing + (isTaken ? Taking + cards * Moving : Discarding);
  _outBefore = _out.size();
  int leader = isTaken || _now.IsOut(_now.defender) ? _now.Next(_now.defender) : _now.defender;
  StartAttack(leader, _now.Next(leader));
}

/// Moves what lies on the table to the defender who takes it, or out of the game.
void QuarnMatch::SweepTable() {
  data::QuarnRoomPlayerGameData& defender = _now.players[_now.defender];
  bool isTaken = _now.IsTaking();
  std::vector<int>& cards = isTaken ? *defender.Cards : _now.table.Release;
  std::vector<int>& ordinals = isTaken ? defender.CardsOrdinals : _now.table.ReleaseOrdinals;
  for (const data::TableSlot& slot : _now.table.Table) {
    cards.push_back(slot.Down);
    ordinals.push_back(slot.DownOrdinal);
    if (slot.Up) {
      cards.push_back(*slot.Up);
      ordinals.push_back(*slot.UpOrdinal);
    }
  }
  (isTaken ? defender.CardsCount : _now.table.ReleaseCount) = static_cast<int>(cards.size());
  _now.table.Table.clear();
}

/// Fills the hands from the stock: first that of the leader, last that of the defender. Returns how many cards it took.
int QuarnMatch::Refill() {
  int before = _now.table.DeckCount;
  int count = static_cast<int>(_now.players.size());
  std::vector<int> order;
  for (int i = 0; i < count; ++i) {
    if (int seat = (_leader + i) % count; seat != _now.defender) {
      order.push_back(seat);
    }
  }
  order.push_back(_now.defender);
  for (int seat : order) {
    while (_now.players[seat].CardsCount < QuarnPosition::HandSize && !_now.table.IsDeckEmpty()) {
      Deal(seat);
    }
  }
  std::ranges::for_each(order, [this](int seat) { NoteIfOut(seat); });
  return before - _now.table.DeckCount;
}

/// Ends the game. The first `ranked` of those who are out have places of their own, the others share the next one. When
/// nobody has lost, nobody has won either, however early he was out.
void QuarnMatch::End(std::size_t ranked, data::PlayerGameResultType others, data::GameOverOutcome howItEnded) {
  using Type = data::PlayerGameResultType;
  int place = static_cast<int>(ranked) + 1;
  _result.emplace(_now.players.size(), Outcome{others, place});
  while (--place > 0) {
    Type type = others == Type::Draw ? Type::Draw : place == 1 ? Type::Win : Type::Finish;
    (*_result)[_out[place - 1]] = {type, place};
  }
  for (auto& player : _now.players) {
    player.State = State::Finisher;
  }
  _howItEnded = howItEnded;
  _pause = 0;
}

}  // namespace service
