#include "table_driver.h"

#include "game/cards/game_cards_controller.h"
#include "game/cards/quarn_action_buttons_controller.h"
#include "game/cards/quarn_game_cards_input_controller.h"
#include "game/domino/domino_game_tiles_input_controller.h"
#include "game/domino/tile_controller.h"
#include "room/base_game_screen.h"

namespace client {

bool TableDriver::IsGameOver() const { return _app.GetStage().Root().FindDescendant<BaseGameOverScreen>(); }

void TableDriver::PlayTurn() {
  if (auto* cards = _app.GetStage().Root().FindDescendant<GameCardsController>()) {
    PlayCards(*cards);
  } else if (auto* tiles = _app.GetStage().Root().FindDescendant<TileController>()) {
    PlayTiles(*tiles);
  }
}

void TableDriver::PlayCards(GameCardsController& cards) {
  auto& input = *cards.GetNode().Find<QuarnGameCardsInputController>();
  for (const GameCard* card : cards.SelfPlayerZone().Cards()) {
    std::vector<TableSlotTurnAction> targets = input.GetTargets(*card);
    if (!targets.empty()) {
      constexpr Vector UncoveredPoint{-92, 20, 0};  // where no other card covers it
      return Drag(cards.ToStage(card->PoseInSpace()(UncoveredPoint)),
                  cards.ToStage(targets.front().slot->PoseInSpace().position));
    }
  }
  const Button* button = nullptr;
  _app.GetStage().Root().FindDescendant<QuarnActionButtonsController>()->GetNode().ForEachDescendant<Button>(
      [&](const Button& candidate) {
        button = candidate.GetNode().IsShown() && candidate.IsInteractable() ? &candidate : button;
      });
  if (button) {
    _driver.Tap(button->GetNode());
  }
}

void TableDriver::PlayTiles(TileController& tiles) {
  auto& input = *tiles.GetNode().Find<DominoGameTilesInputController>();
  auto positionOf = [&](const Body& body) { return tiles.ToStage(body.PoseInSpace().position); };
  if (tiles.BoneyardZone().CanSelectTile()) {
    _driver.Wait(0.4);  // until the boneyard has opened
    return _driver.Tap(positionOf(*tiles.BoneyardZone().Tiles().front()));
  }
  // Tap a different hint each time, because the last one may have been covered.
  if (const auto& hints = input.MoveHints(); !hints.empty()) {
    return _driver.Tap(positionOf(*hints[_nextHint++ % hints.size()]));
  }
  for (const Tile* tile : tiles.SelfPlayerZone().Tiles()) {
    if (input.CanBePlayed(*tile)) {
      Point position = positionOf(*tile);
      Point middle{_app.GetStage().Root().Size().x / 2, position.y};
      if (std::abs(position.x - middle.x) > middle.x) {  // the tile is off screen, so scroll the hand
        Drag(middle, middle + (middle - position));
      }
      return _driver.Tap(positionOf(*tile));
    }
  }
}

void TableDriver::Drag(Point from, Point to) {
  _driver.Press(from);
  _driver.Drag(to - from, 0.4);
  _driver.Release();
}

}  // namespace client
