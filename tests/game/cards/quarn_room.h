#pragma once

#include <random>

#include "../table/table_room.h"
#include "game/cards/game_table_quarn.h"
#include "game/cards/quarn_game_cards_input_controller.h"
#include "game/cards/quarn_presets_service.h"
#include "game/cards/register_cards.h"
#include "room/quarn_game_actions.h"

namespace client {

/// Writes down the player's moves, and answers them when a test does.
class Actions : public QuarnBaseGameActions {
 public:
  std::string story;
  std::deque<CompletionSource<bool>> answers;

  Task<bool> TakeCards() override { return Tell("take"); }
  Task<bool> Pass() override { return Tell("pass"); }
  Task<bool> Attack(int card) override { return Tell("attack", card); }
  Task<bool> Defend(int downCard, int card) override { return Tell("defend", downCard, card); }
  Task<bool> ThrowIn(int card) override { return Tell("throw", card); }
  Task<bool> Transfer(int card) override { return Tell("transfer", card); }
  Task<bool> PurchaseReleaseCardsVisibility() override { return Tell("purchase"); }

 private:
  template <class... Cards>
  Task<bool> Tell(std::string word, Cards... cards) {
    ((word += " " + ToText(data::AsCard(cards))), ...);
    story += word + "; ";
    return answers.emplace_back(this, false).Wait();
  }
};

/// Plays the server of a room: a test changes what lies where, and sends it.
struct Dealer {
  using State = data::QuarnRoomPlayerGameplayState;
  using Update = data::LobbyRoomUpdateData<data::QuarnGame>;

  data::QuarnSettings settings;
  std::vector<int> deck;  // codes by their ordinals
  int dealt = 0;
  std::vector<std::vector<int>> hands;  // ordinals, by seats
  std::vector<State> states;
  std::vector<int> released;
  std::vector<data::TableSlot> table;
  data::LobbyRoomState room = data::LobbyRoomState::Checking;
  int number = 0;
  bool isReleaseVisible = false;
  bool isOver = false;

  Dealer(int seats, int deckSize, unsigned seed = 1) : hands(seats), states(seats) {
    settings.Seats = seats;
    settings.DeckSize = deckSize;
    for (int suit = 1; suit <= 4; ++suit) {
      for (int value = 14 - deckSize / 4; value <= 13; ++value) {
        deck.push_back(AsInt(data::Card{data::CardSuit(suit), data::CardValue(value)}));
      }
    }
    std::ranges::shuffle(deck, std::mt19937(seed));
  }

  void Draw(int seat, int count) {
    for (; count > 0 && dealt < std::ssize(deck); --count) {
      hands[seat].push_back(dealt++);
    }
  }

  void Start(int cards = 6) {
    room = data::LobbyRoomState::Gameplay;
    for (std::size_t seat = 0; seat < hands.size(); ++seat) {
      Draw(static_cast<int>(seat), cards);
      states[seat] = State::Cuckold;
    }
    states[0] = State::Attacker;
    states[1] = State::Defender;
  }

  /// Lays a card of a hand: beside the others, or on the one in a slot.
  int Lay(int seat, int index, std::optional<int> slot = {}) {
    int ordinal = hands[seat].at(index);
    hands[seat].erase(hands[seat].begin() + index);
    if (slot) {
      table.at(*slot).Up = deck[ordinal];
      table.at(*slot).UpOrdinal = ordinal;
    } else {
      table.push_back({.Down = deck[ordinal], .DownOrdinal = ordinal});
    }
    return deck[ordinal];
  }

  /// All on the table goes to a hand, or to the discard pile.
  void Sweep(std::optional<int> taker = {}) {
    std::vector<int>& to = taker ? hands[*taker] : released;
    for (const data::TableSlot& slot : std::exchange(table, {})) {
      to.push_back(slot.DownOrdinal);
      if (slot.UpOrdinal) {
        to.push_back(*slot.UpOrdinal);
      }
    }
  }

  std::shared_ptr<Update> Tell() {
    auto update = MakeUpdate<data::QuarnGame>(room, ++number, hands.size());
    if (room == data::LobbyRoomState::Gameplay) {
      if (isOver) {
        update->GameOver.emplace();
      }
      update->GameData = data::QuarnRoomGameData{.TrumpCard = deck.back(),
                                                 .DeckCount = static_cast<int>(deck.size()) - dealt,
                                                 .ReleaseCount = static_cast<int>(released.size()),
                                                 .ReleaseOrdinals = released,
                                                 .Table = table,
                                                 .ReleaseVisibilityPrice = 30,
                                                 .ReleaseVisibility = isReleaseVisible};
      for (int ordinal : isReleaseVisible ? released : std::vector<int>()) {
        update->GameData->Release.push_back(deck[ordinal]);
      }
    }
    for (std::size_t seat = 0; seat < hands.size(); ++seat) {
      auto& player = update->Players[seat];
      player.GameData = data::QuarnRoomPlayerGameData{
          .CardsCount = static_cast<int>(hands[seat].size()), .CardsOrdinals = hands[seat], .State = states[seat]};
      if (seat == 0) {
        player.GameData->Cards.emplace();
        std::ranges::transform(hands[0], std::back_inserter(*player.GameData->Cards),
                               [this](int i) { return deck[i]; });
      }
    }
    return update;
  }
};

/// A room of the card game with its table, but without a server. The player has the first seat.
class QuarnRoom : public TableRoom<data::QuarnGame> {
 public:
  /// `scope` has all that views need.
  QuarnRoom(Scope& scope, int seats, int deckSize) : TableRoom(scope, AddServices), dealer(seats, deckSize) {
    RegisterCardsRoom(scope);
    actions = &room->Get<Actions>();
    SetSettings();
    Node& table = Make<GameTable_Quarn>(*room, RootOf(*room)).GetNode();
    cards = table.FindBelow<GameCardsController>();
    input = table.FindBelow<QuarnGameCardsInputController>();
    MakeNode(*room, "QuarnFront", RootOf(*room));
  }

  void SetSettings() { TableRoom::SetSettings(dealer.settings); }
  void Send() { TableRoom::Send(dealer.Tell()); }

  Dealer dealer;
  Actions* actions = nullptr;
  GameCardsController* cards = nullptr;
  QuarnGameCardsInputController* input = nullptr;

 private:
  static void AddServices(Scope& scope) {
    RegisterCardsServices(scope, "assets", "made");
    scope.Singleton<QuarnGameRoomUpdateProcessor>().As<GameRoomUpdateProcessor<data::QuarnGame>>();
    scope.Singleton<Actions>().As<QuarnBaseGameActions>();
  }
};

}  // namespace client
