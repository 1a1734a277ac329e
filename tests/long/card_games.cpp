// Plays whole games of cards by taps and drags, in every mode: card_games [GAMES] [SEED]

#include <sanitizer/allocator_interface.h>

#include <iostream>
#include <thread>

#include "app/app_test.h"
#include "engine/core/random.h"
#include "game/cards/game_cards_controller.h"
#include "game/cards/quarn_action_buttons_controller.h"
#include "game/cards/quarn_game_cards_input_controller.h"
#include "game/room/delayable_action_queue.h"
#include "lobby/lobby_screen.h"
#include "services/saves/player_storage_service.h"

namespace client {

namespace {

int games = 5;
int seed = Random().Integer(0, 100000);

class CardGames : public AppTest {
 protected:
  static constexpr double Frame = 1 / 60.0;

  CardGames() {
    width = 270;  // so that drawing takes no time
    height = 480;
  }
  ~CardGames() override { End(); }

  /// Frames follow each other faster than for players.
  void Wait(double seconds) {
    for (; seconds > 0; seconds -= Frame) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      visitor->Wait(Frame);
    }
  }

  template <class T>
  T* Find() {
    return app->GetStage().Root().FindBelow<T>();
  }

  data::RoomSettingsOf<data::QuarnGame> AnySettings() {
    data::RoomSettingsOf<data::QuarnGame> settings;
    settings.Bet = 100;
    data::QuarnSettings& game = settings.SpecificGameSettings;
    game.DeckSize = std::array{24, 36, 52}[random.Integer(0, 3)];
    game.Seats = random.Integer(2, std::min(6, game.DeckSize / 6) + 1);
    game.Mode = data::QuarnGameMode(random.Integer(0, 2));
    game.ThrowInMode = data::ThrowInMode(random.Integer(0, 2));
    return settings;
  }

  // The finger.

  void Touch(device::FingerPhase phase, Point place) {
    Point size = app->GetStage().Root().Size();
    app->OnFinger(phase, 0, place.x / size.x, place.y / size.y);
  }

  void Tap(Point place) {
    Touch(device::FingerPhase::Down, place);
    Wait(0.05);
    Touch(device::FingerPhase::Up, place);
  }

  void Drag(Point from, Point to) {
    Touch(device::FingerPhase::Down, from);
    constexpr int steps = 8;
    for (int i = 1; i <= steps; ++i) {
      Wait(Frame);
      Touch(device::FingerPhase::Move, Mix(from, to, static_cast<float>(i) / steps));
    }
    Touch(device::FingerPhase::Up, to);
  }

  /// A part of the card that no other one covers.
  static Point PlaceOf(const GameCardsController& cards, const GameCard& card) {
    return cards.Show(card.ToSpace()({-92, 20, 0}));
  }

  static Point PlaceOf(const GameCardsController& cards, const TableCardsZoneSlot& slot) {
    return cards.Show(slot.ToSpace().position);
  }

  // The game.

  /// Does something that a player could do now, and sometimes something useless.
  void Act(GameCardsController& cards) {
    auto& input = *Find<QuarnGameCardsInputController>();
    auto any = [this](const auto& list) { return list[random.Integer(0, static_cast<int>(list.size()))]; };
    const std::vector<GameCard*>& hand = cards.SelfPlayerZone().Cards();
    std::vector<GameCard*> playable;
    std::ranges::copy_if(hand, std::back_inserter(playable),
                         [&](auto* card) { return !input.GetTargets(*card).empty(); });
    Button* button = nullptr;
    Find<QuarnActionButtonsController>()->GetNode().ForEachBelow<Button>(
        [&](Button& other) { button = other.GetNode().IsShown() && other.IsInteractable() ? &other : button; });
    if (input.IsSelectionModeActive()) {
      Tap(PlaceOf(cards, *any(cards.TableZone().GetSlots())));
    } else if (!hand.empty() && random.Integer(0, 10) == 0) {
      Drag(PlaceOf(cards, *any(hand)), {random.Number(100, 980), random.Number(500, 1700)});
    } else if (button && (playable.empty() || random.Integer(0, 4) == 0)) {
      visitor->Tap(button->GetNode());
    } else if (!playable.empty() && random.Integer(0, 2) == 0) {
      Tap(PlaceOf(cards, *any(playable)));
    } else if (!playable.empty()) {
      GameCard& card = *any(playable);
      Drag(PlaceOf(cards, card), PlaceOf(cards, *any(input.GetTargets(card)).slot));
    }
  }

  /// Whether all has come to rest. Then the table shows what the server has told last.
  void CheckTable(const GameCardsController& cards) {
    auto& room = cards.Home()->Get<RoomDataModelOf<data::QuarnGame>>();
    bool isResting =
        !cards.Home()->Get<ProcessingGameActionsQueue>().Any() &&
        std::ranges::all_of(cards.Cards(), [](auto* card) { return card->IsSettled() && !card->MovePending(); });
    const RoomUpdate<data::QuarnGame>& update = room.SpecificRoomUpdateData();
    if (isResting && update && update->IsInGame() && !update->IsGameOver() && update->GameData) {
      std::optional<GameCardsController::Fault> fault = cards.FindFault(update);
      EXPECT_FALSE(fault) << fault->text;
      ++checks;
    }
  }

  void PlayGame() {
    auto end = std::chrono::steady_clock::now() + std::chrono::minutes(3);
    while (!visitor->Sees("Results") && !HasFailure()) {
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "the game does not end";
      Wait(random.Number(0.02f, 0.6f));
      if (auto* cards = Find<GameCardsController>()) {
        CheckTable(*cards);
        Act(*cards);
      }
    }
  }

  LogListener log{[](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Error) {
      ADD_FAILURE() << line;
    }
  }};
  Random random{static_cast<std::uint64_t>(seed)};
  int checks = 0;
};

TEST_F(CardGames, ArePlayedToTheEnd) {
  constexpr int warmUp = 3;  // games, until all that is kept is there
  Change(R"({"opponentDelay":0.2,"opponentWhims":0,"roomPause":0,"tableChanges":0,"seed":)" + std::to_string(seed) +
         "}");
  Start().WaitFor("·");
  std::size_t memory = 0;
  for (int game = 0; game < games && !HasFailure(); ++game) {
    auto& storage = Find<LobbyScreen>()->Home()->Get<QuarnPlayerStorageService>();
    auto settings = AnySettings();
    const data::QuarnSettings& rules = settings.SpecificGameSettings;
    std::cout << "game " << game << ": " << rules.DeckSize << " cards, " << rules.Seats << " players, mode "
              << static_cast<int>(rules.Mode) << static_cast<int>(rules.ThrowInMode) << std::endl;
    storage.SetLastRoomSettings(settings);
    visitor->Tap(visitor->Find("Play"));
    visitor->WaitFor("Ready!");
    visitor->Tap(visitor->Find("Ready!"));
    PlayGame();
    visitor->WaitFor("Ready!");
    visitor->Tap(visitor->Find("✕"));
    visitor->WaitFor("·");
    if (game == warmUp) {
      memory = __sanitizer_get_current_allocated_bytes();
    }
  }
  EXPECT_GT(checks, games);
  if (games > warmUp + 1 && !HasFailure()) {
    EXPECT_LT(__sanitizer_get_current_allocated_bytes(), memory + memory / 50);
  }
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  if (count > 1) {
    client::games = std::stoi(arguments[1]);
  }
  if (count > 2) {
    client::seed = std::stoi(arguments[2]);
  }
  std::cout << client::games << " games, seed " << client::seed << std::endl;
  return RUN_ALL_TESTS();
}
