/*
 * Declares a prompt that stores separate flags and combines them into one visible ActionType.
 */
#pragma once

#include "engine/scene/animator.h"
#include "room/domino_game_room_update_processor.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// The prompt that tells the player what to do next.
class DominoUserActionPrompt : public Component, public IDominoTilesActionsHandler {
 public:
  void SetMovePending(bool isPending);
  void SetParentTileSelectionActive(bool isActive, bool isParentSelected);

  void OnCreate() override;
  void OnSelfPlayerMoveWaitingStarted(bool leaderMove, bool repeatedMove) override;
  // No flag records this prompt, so the next call of ResetPrompt, for example after a room update,
  // replaces it.
  void OnBoneyardShow(const std::vector<data::DominoTileSchema>&) override { UpdatePrompt(ActionType::BoneyardPick); }

 private:
  enum class ActionType { None, Move, ParentTileSelection, BoneyardPick };

  void OnPresentedRoomDataUpdated();
  void ResetPrompt();
  void UpdatePrompt(ActionType type);

  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _text{"text"};
  Setting<Point> _normalPosition{"normalPosition"};
  Setting<Point> _leaderMovePosition{"leaderMovePosition"};
  bool _movePrompted = false;
  bool _leaderMove = false;
  bool _repeatedMove = false;
  // Unlike the three flags above, this one survives a room update; only SetMovePending changes it.
  bool _movePending = false;
  bool _parentTileSelectionActive = false;
  // The last type that was visible. It keeps its value while the prompt is hidden.
  ActionType _lastActiveActionType = ActionType::None;
};

}  // namespace client
