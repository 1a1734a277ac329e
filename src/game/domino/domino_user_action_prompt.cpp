/*
 * Works out which request to show the player from flags set by room updates, turn notifications
 * and the input. The setters store their flags and pass through ResetPrompt, which ranks them, and
 * UpdatePrompt then sets the animator, position and text. The boneyard request skips the ranking
 * and goes straight to UpdatePrompt.
 */
#include "domino_user_action_prompt.h"

namespace client {

void DominoUserActionPrompt::OnCreate() {
  _processor->TilesActionsHandlers.Add(this);
  _presentedRoom->Updated.Add(this, &DominoUserActionPrompt::OnPresentedRoomDataUpdated);
}

/// Hides the prompt. If it is still the player's turn, OnSelfPlayerMoveWaitingStarted shows it again.
void DominoUserActionPrompt::OnPresentedRoomDataUpdated() {
  _movePrompted = false;
  _leaderMove = false;
  _repeatedMove = false;
  ResetPrompt();
}

void DominoUserActionPrompt::OnSelfPlayerMoveWaitingStarted(bool leaderMove, bool repeatedMove) {
  _leaderMove = leaderMove;
  _repeatedMove = repeatedMove;
  _movePrompted = true;
  ResetPrompt();
}

void DominoUserActionPrompt::SetMovePending(bool isPending) {
  _movePending = isPending;
  ResetPrompt();
}

void DominoUserActionPrompt::SetParentTileSelectionActive(bool isActive, bool isParentSelected) {
  _parentTileSelectionActive = isActive;
  if (!isParentSelected) {  // otherwise, the move becomes pending now, which updates the prompt
    ResetPrompt();
  }
}

void DominoUserActionPrompt::ResetPrompt() {
  // Comes first because _movePrompted can still be true while the player chooses a parent tile.
  if (_parentTileSelectionActive) {
    UpdatePrompt(ActionType::ParentTileSelection);
  } else if (_movePrompted && !_movePending) {
    UpdatePrompt(ActionType::Move);
  } else {
    UpdatePrompt(ActionType::None);  // if the player has to draw, OnBoneyardShow follows
  }
}

void DominoUserActionPrompt::UpdatePrompt(ActionType type) {
  _animator->Set("Active", type != ActionType::None);
  if (type == ActionType::None) {
    return;
  }
  // None returns above without being recorded, so "Reset" fires when the kind of prompt changes,
  // not when the same kind reappears after being hidden.
  if (_lastActiveActionType != type) {
    _lastActiveActionType = type;
    _animator->Fire("Reset");
  }
  GetNode().SetPosition(_leaderMove ? _leaderMovePosition : _normalPosition);
  if (type == ActionType::ParentTileSelection) {
    _text->SetText("ui.game_table.bubble.domino_choose_parent_tile");
  } else if (type == ActionType::BoneyardPick) {
    _text->SetText("ui.game_table.bubble.domino_pick_boneyard_tile");
  } else {
    _text->SetText(_repeatedMove ? "ui.game_table.bubble.play_again" : "ui.game_table.bubble.your_turn");
  }
}

}  // namespace client
