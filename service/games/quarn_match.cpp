#include "quarn_match.h"

#include <algorithm>
#include <ranges>

#include "quarn_bot.h"

namespace service {

namespace {

constexpr int MaxPlayoutMoves = 300;

// How long clients take to show each event.
constexpr double DealCardsSeconds = 2;
constexpr double LayCardSeconds = 0.5;
constexpr double DiscardSeconds = 2;
constexpr double TakeCardsSeconds = 0.5;
constexpr double SecondsPerCard = 0.1;  // for each card that is taken or drawn
constexpr double MaxDrawSeconds = 1;

std::vector<int> MakeShuffledDeck(int cardCount, core::Random& random) {
  constexpr int SuitCount = 4;
  constexpr int HighestValue = static_cast<int>(data::CardValue::Ace);
  int cardsPerSuit = cardCount / SuitCount;
  int lowestValue = HighestValue - cardsPerSuit + 1;
  std::vector<int> deck;
  for (int suit = 1; suit <= SuitCount; ++suit) {
    for (int value = lowestValue; value <= HighestValue; ++value) {
      deck.push_back(AsInt(data::Card(data::CardSuit(suit), data::CardValue(value))));
    }
  }
  random.Shuffle(deck);
  return deck;
}

}  // namespace

QuarnMatch::QuarnMatch(const data::QuarnSettings& settings, core::Random& random)
    : QuarnMatch(settings, MakeShuffledDeck(settings.DeckSize, random)) {}

QuarnMatch::QuarnMatch(const data::QuarnSettings& settings, std::vector<int> deck)
    : _position{.settings = settings, .players = std::vector<data::QuarnRoomPlayerGameData>(settings.Seats)},
      _deck(std::move(deck)),
      _isRevealed(_deck.size()),
      _canSeeDiscardPile(settings.Seats) {
  _position.table.TrumpCard = _deck.back();
  _isRevealed.back() = true;
  _position.table.DeckCount = static_cast<int>(_deck.size());
  _position.table.ReleaseVisibilityPrice = DiscardPilePrice;
  for (auto& player : _position.players) {
    player.Cards.emplace();
  }
  for (int round = 0; round < QuarnPosition::HandSize; ++round) {
    for (int seat = 0; seat < settings.Seats; ++seat) {
      DrawCard(seat);
    }
  }
  int leader = FindFirstLeader();
  StartAttack(leader, _position.NextSeat(leader));
  _pauseSeconds = DealCardsSeconds;
}

std::string QuarnMatch::MakeMove(int seat, const QuarnMove& move) {
  std::string errorKey(_position.FindError(seat, move));
  if (!errorKey.empty()) {
    return errorKey;
  }
  switch (move.kind) {
    case QuarnMove::Transfer:
      StartAttack(seat, _position.NextSeat(seat));
      [[fallthrough]];
    case QuarnMove::Attack:
    case QuarnMove::ThrowIn:
      LayAttack(seat, move.card);
      break;
    case QuarnMove::Defend:
      LayDefence(seat, move.attackCard, move.card);
      break;
    case QuarnMove::Take:
      _position.players[seat].State = State::Taker;
      AllowThrowIns();
      _pauseSeconds = 0;
      break;
    case QuarnMove::Pass:
      if (_position.table.State == data::QuarnRoomGameplayState::OneAttacks) {
        AllowThrowIns();
      }
      _position.players[seat].State = State::Passer;  // after AllowThrowIns, which includes this player
      _pauseSeconds = 0;
  }
  MakeForcedMoves();
  return "";
}

data::QuarnRoomGameData QuarnMatch::GetTableView(int viewer) const {
  data::QuarnRoomGameData table = _position.table;
  table.ReleaseVisibility = viewer != Spectator && _canSeeDiscardPile[viewer];
  if (!table.ReleaseVisibility) {
    table.Release.clear();  // but not ReleaseOrdinals, so that clients can show the cards face down
  }
  return table;
}

data::QuarnRoomPlayerGameData QuarnMatch::GetSeatView(int seat, int viewer) const {
  data::QuarnRoomPlayerGameData player = _position.players[seat];
  if (seat != viewer) {
    player.Cards.reset();  // but not CardsOrdinals, so that clients can show the cards face down
  }
  return player;
}

data::GameReplayStep QuarnMatch::MakeReplayStep() const {
  data::GameReplayStep step{.Deck = {_deck.end() - _position.table.DeckCount, _deck.end()},
                            .Release = _position.table.Release,
                            .Table = _position.table.Table};
  for (const data::QuarnRoomPlayerGameData& player : _position.players) {
    step.Players.push_back({.Role = player.State, .Cards = player.Cards.value_or(std::vector<int>())});
  }
  return step;
}

std::vector<int> QuarnMatch::ActiveSeats() const {
  if (_result || _position.IsDecided()) {
    return {};
  }
  bool mustDefend = _position.CountUnbeaten() > 0 && !_position.IsTaking();
  if (mustDefend) {
    // Attackers may throw in more cards in the meantime, but nobody waits for that.
    return {_position.defender};
  }
  if (!_position.CanAttackContinue()) {
    return {};
  }
  std::vector<int> activeSeats;
  for (int seat = 0; seat < std::ssize(_position.players); ++seat) {
    if (_position.players[seat].State == State::Attacker) {
      activeSeats.push_back(seat);
    }
  }
  return activeSeats;
}

bool QuarnMatch::IsActive(int seat) const {
  std::vector<int> activeSeats = ActiveSeats();
  return std::ranges::find(activeSeats, seat) != activeSeats.end();
}

bool QuarnMatch::ContinueAfterPause() {
  if (_result || !ActiveSeats().empty()) {
    return false;
  }
  bool hasEverybodyFinished = _finishedSeats.size() == _position.players.size();
  if (!_position.IsDecided()) {
    EndAttack();
  } else if (hasEverybodyFinished) {
    // The last players have run out of cards in the same attack, so none of them has lost.
    End(/*rankedCount=*/_finishedCountBeforeAttack, data::PlayerGameResultType::Draw, data::GameOverOutcome::Draw);
  } else {
    End(/*rankedCount=*/_finishedSeats.size(), data::PlayerGameResultType::Lose, data::GameOverOutcome::Normal);
  }
  return true;
}

bool QuarnMatch::HasFinishedBeforeAttack(int seat) const {
  return std::ranges::count(_finishedSeats | std::views::take(_finishedCountBeforeAttack), seat) > 0;
}

bool QuarnMatch::CanOnlyPass(int seat) const {
  std::vector<QuarnMove> moves = _position.FindMoves(seat);
  return moves.size() == 1 && moves.front().kind == QuarnMove::Pass;
}

/// Passes if possible. Otherwise takes the cards or, if the player has to lead, plays the lowest card.
void QuarnMatch::PlayDefaultMove(int seat, core::Random&) {
  bool hasMoved = TryMove(seat, {QuarnMove::Pass}) || TryMove(seat, {QuarnMove::Take});
  if (!hasMoved) {
    MakeMove(seat, QuarnBot(_position, seat).ChooseMove());
  }
}

void QuarnMatch::Leave(int seat, bool isTimeout) {
  if (_result || _position.IsOut(seat)) {
    return;
  }
  if (isTimeout && TryMove(seat, {QuarnMove::Pass})) {  // nobody loses for not throwing in cards
    return;
  }
  using Type = data::PlayerGameResultType;
  Type othersResult = _finishedSeats.empty() ? Type::Win : Type::Finish;
  End(/*rankedCount=*/_finishedSeats.size(), othersResult,
      isTimeout ? data::GameOverOutcome::Timeout : data::GameOverOutcome::Surrender);
  int lastPlace = static_cast<int>(_position.players.size());
  (*_result)[seat] = {isTimeout ? Type::Timeout : Type::Surrender, lastPlace};
}

/// Follows simple rules while there are cards to draw. Once the deck is empty, guesses the other hands at random and
/// looks ahead.
bool QuarnMatch::PlayFor(int seat, core::Random& random) {
  if (!IsActive(seat)) {
    return false;
  }
  QuarnMove move = _position.table.IsDeckEmpty() ? CopyWithShuffledHiddenCards(seat, random).FindBestMove(seat)
                                                 : QuarnBot(_position, seat).ChooseMove();
  return TryMove(seat, move);
}

bool QuarnMatch::PlayCarelessly(int seat, core::Random&) {
  return IsActive(seat) && TryMove(seat, QuarnBot(_position, seat).ChooseCarelessMove());
}

/// Returns a copy of the match in which all cards that the player can't know are shuffled.
QuarnMatch QuarnMatch::CopyWithShuffledHiddenCards(int seat, core::Random& random) const {
  QuarnMatch match = *this;
  const std::vector<int>& ownOrdinals = _position.players[seat].CardsOrdinals;
  std::vector<int> hiddenOrdinals;
  for (int ordinal = 0; ordinal < std::ssize(_deck); ++ordinal) {
    if (!_isRevealed[ordinal] && std::ranges::find(ownOrdinals, ordinal) == ownOrdinals.end()) {
      hiddenOrdinals.push_back(ordinal);
    }
  }
  std::vector<int> shuffledOrdinals = hiddenOrdinals;
  random.Shuffle(shuffledOrdinals);
  for (std::size_t i = 0; i < hiddenOrdinals.size(); ++i) {
    match._deck[hiddenOrdinals[i]] = _deck[shuffledOrdinals[i]];
  }
  for (auto& player : match._position.players) {
    std::ranges::transform(player.CardsOrdinals, player.Cards->begin(),
                           [&](int ordinal) { return match._deck[ordinal]; });
  }
  return match;
}

/// Returns the move with the best result, assuming that QuarnBot chooses all moves after it.
QuarnMove QuarnMatch::FindBestMove(int seat) const {
  QuarnMove bestMove = QuarnBot(_position, seat).ChooseMove();
  int bestScore = PlayOut(seat, bestMove);
  for (const QuarnMove& move : _position.FindMoves(seat)) {
    int score = PlayOut(seat, move);
    if (score > bestScore) {
      bestScore = score;
      bestMove = move;
    }
  }
  return bestMove;
}

/// Plays a copy of the match to its end, starting with this move. Returns a score for the player's result: the more
/// players finish behind them, the higher it is.
int QuarnMatch::PlayOut(int seat, const QuarnMove& move) const {
  QuarnMatch match = *this;
  match.MakeMove(seat, move);
  for (int count = 0; !match._result && count < MaxPlayoutMoves; ++count) {
    std::vector<int> activeSeats = match.ActiveSeats();
    if (activeSeats.empty()) {
      match.ContinueAfterPause();
    } else {
      int nextSeat = activeSeats.front();
      match.MakeMove(nextSeat, QuarnBot(match._position, nextSeat).ChooseMove());
    }
  }
  if (!match._result) {
    return 0;
  }
  const Outcome& outcome = (*match._result)[seat];
  int playersBehind = static_cast<int>(_position.players.size()) - outcome.place;
  bool isDraw = outcome.type == data::PlayerGameResultType::Draw;
  int drawPenalty = isDraw ? 1 : 0;  // less than the difference between two places
  return 2 * playersBehind - drawPenalty;
}

/// Moves the next card of the deck, if there is one, to a player's hand.
void QuarnMatch::DrawCard(int seat) {
  if (_position.table.IsDeckEmpty()) {
    return;
  }
  int ordinal = static_cast<int>(_deck.size()) - _position.table.DeckCount;
  --_position.table.DeckCount;
  data::QuarnRoomPlayerGameData& player = _position.players[seat];
  player.Cards->push_back(_deck[ordinal]);
  player.CardsOrdinals.push_back(ordinal);
  ++player.CardsCount;
}

/// Returns the seat of the player with the lowest trump or, if nobody has one, with the lowest card.
int QuarnMatch::FindFirstLeader() const {
  int leader = 0;
  std::optional<data::Card> lowestCard;
  for (int seat = 0; seat < std::ssize(_position.players); ++seat) {
    for (int code : *_position.players[seat].Cards) {
      data::Card card = data::AsCard(code);
      if (!lowestCard || ShouldLeadBefore(card, *lowestCard)) {
        lowestCard = card;
        leader = seat;
      }
    }
  }
  return leader;
}

/// Returns true if the owner of `card` starts the game rather than the owner of `other`.
bool QuarnMatch::ShouldLeadBefore(data::Card card, data::Card other) const {
  bool isTrump = card.Suit == _position.Trump();
  bool isOtherTrump = other.Suit == _position.Trump();
  return isTrump == isOtherTrump ? card.Value < other.Value : isTrump;
}

void QuarnMatch::StartAttack(int leader, int defender) {
  for (auto& player : _position.players) {
    if (player.State != State::Finisher) {
      player.State = QuarnPosition::WaitingState;
    }
  }
  _leader = leader;
  _position.defender = defender;
  _position.players[leader].State = State::Attacker;
  _position.players[defender].State = State::Defender;
  _position.table.State = data::QuarnRoomGameplayState::OneAttacks;
}

/// Lets all permitted players throw in cards, even those who have passed.
void QuarnMatch::AllowThrowIns() {
  _position.table.State = data::QuarnRoomGameplayState::AllAttacks;
  for (int seat = 0; seat < std::ssize(_position.players); ++seat) {
    bool isPermitted = _position.settings.ThrowInMode == data::ThrowInMode::All || _position.IsNextToDefender(seat);
    if (isPermitted && seat != _position.defender && _position.players[seat].CardsCount > 0) {
      _position.players[seat].State = State::Attacker;
    }
  }
}

/// If nobody has to act any more, shows all attackers as passing. If that is because the game is decided, shows a
/// defender who hasn't beaten all cards as taking them.
void QuarnMatch::MakeForcedMoves() {
  bool canAnybodyAct = !ActiveSeats().empty();
  if (canAnybodyAct) {
    return;
  }
  for (data::QuarnRoomPlayerGameData& player : _position.players) {
    if (player.State == State::Attacker) {
      player.State = State::Passer;
    } else if (player.State == State::Defender && _position.CountUnbeaten() > 0) {
      player.State = State::Taker;
    }
  }
}

/// Removes a card from a player's hand and reveals it to everybody. The caller must put it on the table. Returns the
/// card's ordinal.
int QuarnMatch::PlayFromHand(int seat, int card) {
  data::QuarnRoomPlayerGameData& player = _position.players[seat];
  auto index = std::ranges::find(*player.Cards, card) - player.Cards->begin();
  int ordinal = player.CardsOrdinals[index];
  player.Cards->erase(player.Cards->begin() + index);
  player.CardsOrdinals.erase(player.CardsOrdinals.begin() + index);
  --player.CardsCount;
  _isRevealed[ordinal] = true;
  _pauseSeconds = LayCardSeconds;
  FinishOrPassIfHandIsEmpty(seat);
  return ordinal;
}

void QuarnMatch::LayAttack(int seat, int card) {
  int ordinal = PlayFromHand(seat, card);
  _position.table.Table.push_back({.Down = card, .DownOrdinal = ordinal});
  bool canLeaderContinue = _position.players[_leader].CardsCount > 0;
  if (_position.table.State == data::QuarnRoomGameplayState::OneAttacks && !canLeaderContinue) {
    AllowThrowIns();
  }
}

void QuarnMatch::LayDefence(int seat, int attackCard, int card) {
  auto slot = std::ranges::find(_position.table.Table, attackCard, &data::TableSlot::Down);
  slot->Up = card;
  slot->UpOrdinal = PlayFromHand(seat, card);
  if (_position.table.State == data::QuarnRoomGameplayState::AllAttacks) {
    AllowThrowIns();  // players who have passed may be able to throw in cards with the new value
  }
}

/// A player without cards is out of the game if the deck is empty. Otherwise, an attacker without cards passes.
void QuarnMatch::FinishOrPassIfHandIsEmpty(int seat) {
  data::QuarnRoomPlayerGameData& player = _position.players[seat];
  if (player.CardsCount > 0 || player.State == State::Finisher) {
    return;
  }
  if (_position.table.IsDeckEmpty()) {
    player.State = State::Finisher;
    _finishedSeats.push_back(seat);
  } else if (player.State == State::Attacker) {
    player.State = State::Passer;
  }
}

void QuarnMatch::EndAttack() {
  bool isTaken = _position.IsTaking();
  int tableCardCount = _position.table.GetTableCardsCount();
  SweepTable();
  int drawnCardCount = RefillHands();
  double sweepSeconds = isTaken ? TakeCardsSeconds + tableCardCount * SecondsPerCard : DiscardSeconds;
  double drawSeconds = std::min(drawnCardCount * SecondsPerCard, MaxDrawSeconds);
  _pauseSeconds = drawSeconds + sweepSeconds;
  _finishedCountBeforeAttack = _finishedSeats.size();
  bool canDefenderLead = !isTaken && !_position.IsOut(_position.defender);
  int leader = canDefenderLead ? _position.defender : _position.NextSeat(_position.defender);
  StartAttack(leader, _position.NextSeat(leader));
}

/// Moves the cards on the table to the defender who takes them, or to the discard pile.
void QuarnMatch::SweepTable() {
  data::QuarnRoomPlayerGameData& defender = _position.players[_position.defender];
  bool isTaken = _position.IsTaking();
  std::vector<int>& cards = isTaken ? *defender.Cards : _position.table.Release;
  std::vector<int>& ordinals = isTaken ? defender.CardsOrdinals : _position.table.ReleaseOrdinals;
  int& cardCount = isTaken ? defender.CardsCount : _position.table.ReleaseCount;
  for (const data::TableSlot& slot : _position.table.Table) {
    cards.push_back(slot.Down);
    ordinals.push_back(slot.DownOrdinal);
    if (slot.Up) {
      cards.push_back(*slot.Up);
      ordinals.push_back(*slot.UpOrdinal);
    }
  }
  cardCount = static_cast<int>(cards.size());
  _position.table.Table.clear();
}

/// Refills the hands from the deck, starting with the leader and ending with the defender. Returns the number of drawn
/// cards.
int QuarnMatch::RefillHands() {
  int previousDeckCount = _position.table.DeckCount;
  int seatCount = static_cast<int>(_position.players.size());
  std::vector<int> seatOrder;
  for (int i = 0; i < seatCount; ++i) {
    int seat = (_leader + i) % seatCount;
    if (seat != _position.defender) {
      seatOrder.push_back(seat);
    }
  }
  seatOrder.push_back(_position.defender);
  for (int seat : seatOrder) {
    while (_position.players[seat].CardsCount < QuarnPosition::HandSize && !_position.table.IsDeckEmpty()) {
      DrawCard(seat);
    }
  }
  for (int seat : seatOrder) {
    FinishOrPassIfHandIsEmpty(seat);
  }
  return previousDeckCount - _position.table.DeckCount;
}

/// Ends the game. Each of the first `rankedCount` players who have finished gets their own place, and all others share
/// the next one. In a draw, nobody wins, not even those who finished early.
void QuarnMatch::End(std::size_t rankedCount, data::PlayerGameResultType othersResult,
                     data::GameOverOutcome endReason) {
  using Type = data::PlayerGameResultType;
  int othersPlace = static_cast<int>(rankedCount) + 1;
  _result.emplace(_position.players.size(), Outcome{othersResult, othersPlace});
  bool isDraw = othersResult == Type::Draw;
  for (int place = 1; place < othersPlace; ++place) {
    Type resultWithoutDraw = place == 1 ? Type::Win : Type::Finish;
    int seat = _finishedSeats[place - 1];
    (*_result)[seat] = {isDraw ? Type::Draw : resultWithoutDraw, place};
  }
  for (auto& player : _position.players) {
    player.State = State::Finisher;
  }
  _endReason = endReason;
  _pauseSeconds = 0;
}

}  // namespace service
