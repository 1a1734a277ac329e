/*
 * Runs the game's card table against a simulated server. Tests change the plain fields of the
 * dealer, and `Send` packs them into a numbered update for the room. In the other direction, the
 * player's moves end up in the fake actions, which log them and leave each one waiting for a
 * result. The two sides are not connected: a logged move changes no cards at the dealer until the
 * test plays the same card there, and the dealer does not check the rules of the game.
 */
#pragma once

#include <random>

#include "../table/room_fixture.h"
#include "game/cards/game_table_quarn.h"
#include "game/cards/quarn_game_cards_input_controller.h"
#include "game/cards/quarn_presets_service.h"
#include "game/cards/register_cards.h"
#include "room/quarn_game_actions.h"

namespace client {

/// Records the player's moves. They complete when the test sets their result.
class FakeQuarnActions : public QuarnBaseGameActions {
 public:
  std::string eventLog;
  // One entry for each move, oldest first. A deque does not relocate its elements when it grows at
  // the end, so a waiting move keeps its source while others are added.
  std::deque<CompletionSource<bool>> pendingResults;

  Task<bool> TakeCards() override { return RecordCall("take"); }
  Task<bool> Pass() override { return RecordCall("pass"); }
  Task<bool> Attack(int card) override { return RecordCall("attack", card); }
  Task<bool> Defend(int downCard, int card) override { return RecordCall("defend", downCard, card); }
  Task<bool> ThrowIn(int card) override { return RecordCall("throw", card); }
  Task<bool> Transfer(int card) override { return RecordCall("transfer", card); }
  Task<bool> PurchaseReleaseCardsVisibility() override { return RecordCall("purchase"); }

 private:
  // Turns card codes into text, so that beating 9♣ with Q♠ is logged as "defend 9♣ Q♠; ". Moves
  // without cards log just the word.
  template <class... Cards>
  Task<bool> RecordCall(std::string word, Cards... cards) {
    ((word += " " + ToText(data::AsCard(cards))), ...);
    eventLog += word + "; ";
    return pendingResults.emplace_back(this, false).Wait();
  }
};

/// Simulates the server of a room. Tests change the cards and then send an update.
struct QuarnDealer {
  using State = data::QuarnRoomPlayerGameplayState;
  using Update = data::LobbyRoomUpdateData<data::QuarnGame>;

  data::QuarnSettings settings;
  std::vector<int> deck;  // card codes; the index of a card is its ordinal
  // Also the ordinal of the next card to deal. Cards from here to the end of `deck` are still
  // undealt.
  int dealtCount = 0;
  std::vector<std::vector<int>> hands;  // ordinals by seat
  std::vector<State> states;
  std::vector<int> discardPile;
  std::vector<data::TableSlot> table;
  data::LobbyRoomState room = data::LobbyRoomState::Checking;
  int number = 0;  // of the last update
  bool isReleaseVisible = false;
  bool isOver = false;

  // A deck of 36 has nine values in each suit, from Ace - 8, the six, up to the ace. The fixed
  // seed makes the shuffle repeatable, so a failing test fails again with the same cards.
  QuarnDealer(int seats, int deckSize, unsigned seed = 1) : hands(seats), states(seats) {
    settings.Seats = seats;
    settings.DeckSize = deckSize;
    constexpr int SuitCount = 4;
    constexpr int Ace = static_cast<int>(data::CardValue::Ace);
    for (int suit = 1; suit <= SuitCount; ++suit) {
      for (int value = Ace + 1 - deckSize / SuitCount; value <= Ace; ++value) {
        deck.push_back(AsInt(data::Card{data::CardSuit(suit), data::CardValue(value)}));
      }
    }
    std::ranges::shuffle(deck, std::mt19937(seed));
  }

  // Stops without an error when the deck runs out, so a seat may get fewer cards than requested.
  void Draw(int seat, int count) {
    for (; count > 0 && dealtCount < std::ssize(deck); --count) {
      hands[seat].push_back(dealtCount++);
    }
  }

  // Deals seat by seat, not in turns: with 4 cards each, seat 0 gets the ordinals 0 to 3 and seat
  // 1 gets 4 to 7. At least two seats are needed for the attacker and the defender.
  void Start(int cards = 6) {
    room = data::LobbyRoomState::Gameplay;
    for (std::size_t seat = 0; seat < hands.size(); ++seat) {
      Draw(static_cast<int>(seat), cards);
      states[seat] = State::Cuckold;
    }
    states[0] = State::Attacker;
    states[1] = State::Defender;
  }

  /// Plays a card from a hand, either as an attack or, if `slot` is set, to beat the attack in that slot.
  int PlayCard(int seat, int index, std::optional<int> slot = {}) {
    // `index` is the position in the hand, not an ordinal. It shifts as cards leave, so playing
    // index 0 repeatedly empties the hand from the front.
    int ordinal = hands[seat].at(index);
    hands[seat].erase(hands[seat].begin() + index);
    if (slot) {
      // The slot must already hold an attack; `at` throws if there is no such slot.
      table.at(*slot).Up = deck[ordinal];
      table.at(*slot).UpOrdinal = ordinal;
    } else {
      table.push_back({.Down = deck[ordinal], .DownOrdinal = ordinal});
    }
    return deck[ordinal];
  }

  /// Moves all cards on the table to the hand of `taker` or, without one, to the discard pile.
  void ClearTable(std::optional<int> taker = {}) {
    std::vector<int>& target = taker ? hands[*taker] : discardPile;
    for (const data::TableSlot& slot : table) {
      target.push_back(slot.DownOrdinal);
      // An attack that was not beaten has only its lower card.
      if (slot.UpOrdinal) {
        target.push_back(*slot.UpOrdinal);
      }
    }
    table.clear();
  }

  // Each call takes the next number, so building an update counts as an event on the server even
  // if nothing has changed.
  std::shared_ptr<Update> BuildUpdate() {
    auto update = MakeUpdate<data::QuarnGame>(room, ++number, hands.size());
    if (room == data::LobbyRoomState::Gameplay) {
      if (isOver) {
        update->GameOver.emplace();
      }
      // The last card of the deck shows the trump suit and is dealt last. It stays in `deck` after
      // that, so the trump remains known to the end.
      update->GameData = data::QuarnRoomGameData{.TrumpCard = deck.back(),
                                                 .DeckCount = static_cast<int>(deck.size()) - dealtCount,
                                                 .ReleaseCount = static_cast<int>(discardPile.size()),
                                                 .ReleaseOrdinals = discardPile,
                                                 .Table = table,
                                                 .ReleaseVisibilityPrice = 30,
                                                 .ReleaseVisibility = isReleaseVisible};
      // The ordinals of discarded cards are in each gameplay update, but their faces follow only
      // once the player may see them.
      if (isReleaseVisible) {
        for (int ordinal : discardPile) {
          update->GameData->Release.push_back(deck[ordinal]);
        }
      }
    }
    for (std::size_t seat = 0; seat < hands.size(); ++seat) {
      auto& player = update->Players[seat];
      player.GameData = data::QuarnRoomPlayerGameData{
          .CardsCount = static_cast<int>(hands[seat].size()), .CardsOrdinals = hands[seat], .State = states[seat]};
      // Only the first seat, the player's own, receives card faces. For the others the client
      // learns just the count and the ordinals.
      if (seat == 0) {
        player.GameData->Cards.emplace();
        std::ranges::transform(hands[0], std::back_inserter(*player.GameData->Cards),
                               [this](int i) { return deck[i]; });
      }
    }
    return update;
  }
};

/// A card game room with its table, but without a server. The player has the first seat.
class QuarnRoom : public RoomFixture<data::QuarnGame> {
 public:
  /// `scope` must provide everything that views need.
  QuarnRoom(Scope& scope, int seats, int deckSize) : RoomFixture(scope, AddServices), dealer(seats, deckSize) {
    RegisterCardsInRoom(scope);
    // The same singleton that the game receives as `QuarnBaseGameActions`, so moves made on the
    // table appear in its log.
    actions = &room->Get<FakeQuarnActions>();
    // The room gets its settings before the table is created in it.
    SetSettings();
    Node& table = Make<GameTable_Quarn>(*room, GetStageRoot(*room)).GetNode();
    cards = table.FindInTree<GameCardsController>();
    input = table.FindInTree<QuarnGameCardsInputController>();
    MakeNode(*room, "QuarnHandArea", GetStageRoot(*room));
  }

  // Must be called again when a test changes `dealer.settings`, because updates do not contain
  // them.
  void SetSettings() { RoomFixture::SetSettings(dealer.settings); }
  void Send() { RoomFixture::Send(dealer.BuildUpdate()); }

  QuarnDealer dealer;
  FakeQuarnActions* actions = nullptr;
  GameCardsController* cards = nullptr;
  QuarnGameCardsInputController* input = nullptr;

 private:
  // Static because it is passed to the base class constructor, which runs before the members of
  // this class exist.
  static void AddServices(Scope& scope) {
    RegisterCardsServices(scope, "assets", "made");
    scope.Singleton<QuarnGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::QuarnGame>>();
    scope.Singleton<FakeQuarnActions>().As<QuarnBaseGameActions>();
  }
};

}  // namespace client
