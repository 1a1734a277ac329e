#include "table_driver.h"

#include "game/cards/game_cards_controller.h"
#include "game/cards/quarn_action_buttons_controller.h"
#include "game/cards/quarn_game_cards_input_controller.h"
#include "game/domino/domino_game_tiles_input_controller.h"
#include "game/domino/tile_controller.h"
#include "room/base_game_screen.h"

namespace client {

bool TableDriver::IsGameOver() const { return _app.GetStage().Root().FindInTree<BaseGameOverScreen>(); }

void TableDriver::PlayTurn() {
  if (auto* cards = _app.GetStage().Root().FindInTree<GameCardsController>()) {
    PlayCard(*cards);
  } else if (auto* tiles = _app.GetStage().Root().FindInTree<TileController>()) {
    PlayTile(*tiles);
  }
}

/// Drags the first playable card to its first target. If no card can be played, taps "Take", "Pass" or "Done".
void TableDriver::PlayCard(GameCardsController& cards) {
  constexpr Vector UncoveredPoint{-92, 20, 0};  // a point on the card that its neighbours in the hand don't cover
  auto& input = *cards.GetNode().Find<QuarnGameCardsInputController>();
  for (const GameCard* card : cards.SelfPlayerZone().Cards()) {
    std::vector<TableSlotTurnAction> targets = input.GetTargets(*card);
    if (!targets.empty()) {
      Pose cardPose = card->WorldPose();
      Vector slotPosition = targets.front().slot->WorldPose().position;
      Drag(cards.ToStage(cardPose(UncoveredPoint)), cards.ToStage(slotPosition));
      return;
    }
  }
  TapActionButton();
}

void TableDriver::TapActionButton() {
  const Button* enabledButton = nullptr;  // at most one is enabled at a time
  const Node& buttons = _app.GetStage().Root().FindInTree<QuarnActionButtonsController>()->GetNode();
  buttons.ForEachInTree<Button>([&](const Button& button) {
    if (button.GetNode().IsShown() && button.IsInteractable()) {
      enabledButton = &button;
    }
  });
  if (enabledButton) {
    _driver.Tap(enabledButton->GetNode());
  }
}

void TableDriver::PlayTile(TileController& tiles) {
  auto& input = *tiles.GetNode().Find<DominoGameTilesInputController>();
  auto positionOf = [&](const Body& body) { return tiles.ToStage(body.WorldPose().position); };
  if (tiles.BoneyardZone().CanSelectTile()) {
    _driver.Wait(0.4);  // until the boneyard has opened
    _driver.Tap(positionOf(*tiles.BoneyardZone().Tiles().front()));
    return;
  }
  if (const auto& hints = input.MoveHints(); !hints.empty()) {
    // The chosen tile fits at several places, and hints mark them. Tap a different hint each time, because the last one
    // may have been covered.
    std::size_t hint = _nextHint++ % hints.size();
    _driver.Tap(positionOf(*hints[hint]));
    return;
  }
  for (const Tile* tile : tiles.SelfPlayerZone().Tiles()) {
    if (input.CanBePlayed(*tile)) {
      Point position = positionOf(*tile);
      float stageWidth = _app.GetStage().Root().Size().x;
      bool isOffScreen = position.x < 0 || position.x > stageWidth;
      if (isOffScreen) {
        Point middle{stageWidth / 2, position.y};
        Point tileToMiddle = middle - position;
        Drag(middle, middle + tileToMiddle);  // scrolls the hand
      }
      _driver.Tap(positionOf(*tile));
      return;
    }
  }
}

void TableDriver::Drag(Point from, Point to) {
  _driver.Press(from);
  _driver.Drag(to - from, 0.4);
  _driver.Release();
}

}  // namespace client
