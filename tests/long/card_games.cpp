// Plays complete card games with taps and drags, with random rules. Usage: card_games [GAMES]

#include "full_game_test.h"
#include "game/cards/game_cards_controller.h"
#include "game/cards/quarn_action_buttons_controller.h"
#include "game/cards/quarn_game_cards_input_controller.h"
#include "services/saves/player_storage_service.h"

namespace client {

namespace {

class CardGames : public FullGameTest {
 protected:
  std::string ChooseRules() override {
    data::RoomSettingsOf<data::QuarnGame> settings;
    settings.Bet = 100;
    data::QuarnSettings& game = settings.SpecificGameSettings;
    game.DeckSize = Any(std::array{24, 36, 52});
    // Leaves at least six cards in the deck for each seat, with six seats at most: 24 cards allow
    // 2 to 4 players, 36 and 52 cards allow 2 to 6.
    game.Seats = random.Integer(2, std::min(6, game.DeckSize / 6) + 1);
    game.Mode = data::QuarnGameMode(random.Integer(0, 2));
    game.ThrowInMode = data::ThrowInMode(random.Integer(0, 2));
    // The scope is taken from the lobby screen, so that screen must exist when the rules are
    // chosen.
    Find<LobbyScreen>()->GetScope()->Get<QuarnPlayerStorageService>().SetLastRoomSettings(settings);
    // The two modes are written as adjacent digits: "mode 10" is Mode 1 with ThrowInMode 0.
    return std::to_string(game.DeckSize) + " cards, " + std::to_string(game.Seats) + " players, mode " +
           std::to_string(static_cast<int>(game.Mode)) + std::to_string(static_cast<int>(game.ThrowInMode));
  }

  /// Returns a point on the card that no other card covers.
  static Point PositionOf(const GameCardsController& cards, const GameCard& card) {
    // The offset is in the card's own coordinates, so the point follows the card when it is moved
    // or turned.
    return cards.ToStage(card.WorldPose()({-92, 20, 0}));
  }

  static Point PositionOf(const GameCardsController& cards, const TableCardsZoneSlot& slot) {
    return cards.ToStage(slot.WorldPose().position);
  }

  void Act() override {
    if (auto* cards = Find<GameCardsController>()) {
      Act(*cards);
    }
  }

  // Makes at most one move per call. With no playable card and no usable button it usually does
  // nothing, and a later call tries again.
  void Act(GameCardsController& cards) {
    auto& input = *Find<QuarnGameCardsInputController>();
    const std::vector<GameCard*>& hand = cards.SelfPlayerZone().Cards();
    std::vector<GameCard*> playable;
    std::ranges::copy_if(hand, std::back_inserter(playable),
                         [&](auto* card) { return !input.GetTargets(*card).empty(); });
    Button* button = nullptr;
    Find<QuarnActionButtonsController>()->GetNode().ForEachInTree<Button>(
        [&](Button& other) { button = other.GetNode().IsShown() && other.IsInteractable() ? &other : button; });
    // Selection mode is checked first, because a slot on the table has to be picked then, whatever
    // the hand holds.
    if (input.IsSelectionModeActive()) {
      Tap(PositionOf(cards, *Any(cards.TableZone().GetSlots())));
    } else if (!hand.empty() && random.Integer(0, 10) == 0) {
      Drag(PositionOf(cards, *Any(hand)), {random.Number(100, 980), random.Number(500, 1700)});
    } else if (button && (playable.empty() || random.Integer(0, 4) == 0)) {
      driver->Tap(button->GetNode());
    } else if (!playable.empty() && random.Integer(0, 2) == 0) {
      Tap(PositionOf(cards, *Any(playable)));
    } else if (!playable.empty()) {
      GameCard& card = *Any(playable);
      // There is a target to choose from, as only cards with targets got into the playable list.
      Drag(PositionOf(cards, card), PositionOf(cards, *Any(input.GetTargets(card)).slot));
    }
  }

  // False means that the table can't be compared yet. A mismatch is recorded as a test failure,
  // but still returns true.
  bool CheckTable() override {
    auto* cards = Find<GameCardsController>();
    // A card in motion has no final place yet, so comparing it with the update would report false
    // mismatches.
    auto isResting = [](auto* card) { return card->IsSettled() && !card->MovePending(); };
    if (!cards || !std::ranges::all_of(cards->Cards(), isResting)) {
      return false;
    }
    auto update = GetSettledUpdate<data::QuarnGame>(*cards->GetScope());
    std::optional<GameCardsController::Mismatch> mismatch = update ? cards->FindMismatch(update) : std::nullopt;
    // GoogleTest evaluates the streamed part only on failure, so the empty optional isn't
    // dereferenced.
    EXPECT_FALSE(mismatch) << mismatch->text;
    return update != nullptr;
  }
};

TEST_F(CardGames, ArePlayedToTheEnd) { PlayGames(); }

}  // namespace

}  // namespace client

int main(int count, char** arguments) { return client::FullGameTest::Run(count, arguments); }
