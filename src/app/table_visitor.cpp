/*
 * Makes at most one move per call of Act, at whichever table is on the stage. A card is dragged to
 * a slot, or a button is tapped if no card has a target; tiles are tapped, if need be after
 * scrolling the hand. With nothing to do, Act returns without any input.
 */
#include "table_visitor.h"

#include "game/cards/game_cards_controller.h"
#include "game/cards/quarn_action_buttons_controller.h"
#include "game/cards/quarn_game_cards_input_controller.h"
#include "game/domino/domino_game_tiles_input_controller.h"
#include "game/domino/tile_controller.h"
#include "room/base_game_screen.h"

namespace client {

bool TableVisitor::IsGameOver() const { return _app.GetStage().Root().FindBelow<BaseGameOverScreen>(); }

void TableVisitor::Act() {
  if (auto* cards = _app.GetStage().Root().FindBelow<GameCardsController>()) {
    PlayCards(*cards);
  } else if (auto* tiles = _app.GetStage().Root().FindBelow<TileController>()) {
    PlayTiles(*tiles);
  }
}

void TableVisitor::PlayCards(GameCardsController& cards) {
  auto& input = *cards.GetNode().Find<QuarnGameCardsInputController>();
  for (const GameCard* card : cards.SelfPlayerZone().Cards()) {
    std::vector<TableSlotTurnAction> targets = input.GetTargets(*card);
    // The first card with a target goes to the first of its targets, which ends the move.
    if (!targets.empty()) {
      constexpr Vector Free{-92, 20, 0};  // where no other card covers it
      return Carry(cards.Show(card->ToSpace()(Free)), cards.Show(targets.front().slot->ToSpace().position));
    }
  }
  const Button* button = nullptr;
  // Keeps the last button that is shown and enabled, or null if there is none.
  _app.GetStage().Root().FindBelow<QuarnActionButtonsController>()->GetNode().ForEachBelow<Button>(
      [&](const Button& each) { button = each.GetNode().IsShown() && each.IsInteractable() ? &each : button; });
  if (button) {
    _visitor.Tap(button->GetNode());
  }
}

void TableVisitor::PlayTiles(TileController& tiles) {
  auto& input = *tiles.GetNode().Find<DominoGameTilesInputController>();
  auto placeOf = [&](const Body& body) { return tiles.Show(body.ToSpace().position); };
  if (tiles.BoneyardZone().CanSelectTile()) {
    _visitor.Wait(0.4);  // until it has opened
    return _visitor.Tap(placeOf(*tiles.BoneyardZone().Tiles().front()));
  }
  if (const auto& hints = input.MoveHints(); !hints.empty()) {
    return _visitor.Tap(placeOf(*hints[_taps++ % hints.size()]));  // another one, should the last have been covered
  }
  for (const Tile* tile : tiles.SelfPlayerZone().Tiles()) {
    if (input.CanBePlayed(*tile)) {
      Point place = placeOf(*tile);
      Point middle{_app.GetStage().Root().Size().x / 2, place.y};
      // True beyond either edge. At a width of 400, a tile at 500 is 300 from the middle, so the
      // drag runs from 200 to -100, as far as the tile has to move.
      if (std::abs(place.x - middle.x) > middle.x) {  // the hand is wider than the screen
        Carry(middle, middle + (middle - place));
      }
      // The place is worked out again, because scrolling moves the tile.
      return _visitor.Tap(placeOf(*tile));
    }
  }
}

void TableVisitor::Carry(Point from, Point to) {
  _visitor.Press(from);
  _visitor.Drag(to - from, 0.4);
  _visitor.Release();
}

}  // namespace client
