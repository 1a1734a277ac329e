#pragma once

#include "cards_movement_presets.h"
#include "data/card.h"
#include "engine/scene/animator.h"
#include "engine/scene/graphics.h"
#include "engine/scene/piece.h"
#include "mesh_card_drawer.h"

namespace client {

class CardsZone;
class QuarnPresetsService;

/// Options for moving a card to another zone.
struct CardMove {
  bool immediate = false;
  const MovementPreset* preset = nullptr;  // null for the default preset of the two zones
  float delay = 0;                         // before the card moves
  float makeRoomDelay = 0;                 // before the other cards make room
};

/// A playing card on the table. Its value is unknown until the local player may see it.
class GameCard : public Piece {
 public:
  const std::optional<data::Card>& Card() const { return _card; }
  void SetCard(data::Card card);
  void ClearCard(Sprite back);  // makes the value unknown
  void UpdateCardVisual();      // must be called when the language changes

  /// Returns the code that the server uses for the card, or 0 if its value is unknown.
  int Code() const { return _card ? AsInt(*_card) : 0; }

  CardsZone* CurrentZone() const { return _currentZone; }
  void MoveCard(CardsZone& zone, const CardMove& move = {});
  void ReturnToZone(const MovementPreset& preset);

  /// Removes the card from its zone and destroys it.
  void DestroyCard();

  // The local player's moves are shown immediately. The card returns to the hand if the server rejects the move or
  // doesn't respond in time.
  bool MovePending() const { return _pendingMoveTimer.IsPlaying(); }
  int SetMovePending();  // returns a number for RollbackPendingMove
  void ConfirmPendingMove() { ResetMovePending(/*isConfirmed=*/true); }
  void RollbackPendingMove() { ResetMovePending(/*isConfirmed=*/false); }
  void RollbackPendingMove(int number);                   // does nothing if the move is no longer pending
  void CancelMovePending() { _pendingMoveTimer.Kill(); }  // leaves the card where it is

  // Hints on the card. While the card is selected, only the hint for a bad move is visible.
  void SetTransferHintVisible(bool isVisible);
  void SetTrumpHintVisible(bool isVisible);
  void SetBadMoveHintVisible(bool isVisible);
  void SetCardSelected(bool isSelected);
  void SetSelectionModeDimVisible(bool isVisible) { _drawer->SetDimVisible(isVisible); }
  void OnRemovedFromZone();

  /// Describes the card and its last move, for error messages.
  std::string DebugData() const;

 private:
  void ResetMovePending(bool isConfirmed);
  const MovementPreset& ChoosePreset(const CardsZone& target) const;
  void FlyToCurrentZone(CardsZone* previousZone, const MovementPreset& preset, float delay);
  void CountAsDisplayedIn(CardsZone* zone);
  void UpdateHints();

  Inject<QuarnPresetsService> _presets;
  Child<MeshCardDrawer> _drawer{"face"};
  Child<Picture> _backPicture{"backPicture"};
  Child<Animator> _hints{"hints"};
  std::optional<data::Card> _card;
  CardsZone* _currentZone = nullptr;
  CardsZone* _zoneShowingCard = nullptr;  // where the player sees the card; null while it flies
  std::string _lastMoveDescription;
  Motion _pendingMoveTimer;
  int _lastMoveNumber = 0;
  bool _hasTransferHint = false;
  bool _hasTrumpHint = false;
  bool _hasBadMoveHint = false;
  bool _isSelected = false;
};

}  // namespace client
