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

/// How a card goes to another zone.
struct CardMove {
  bool immediate = false;
  const MovementPreset* preset = nullptr;  // or else the one for these two zones
  float delay = 0;                         // before it starts
  float slotDelay = 0;                     // before its neighbours make room for it
};

/// A card on the table. There is one for each of the deck. What it is becomes known when this player may see it.
class GameCard : public Piece {
 public:
  const std::optional<data::Card>& Card() const { return _card; }
  void SetCard(data::Card card);
  void ClearCard(Sprite back);  // from now on nobody knows what it is
  void UpdateCardVisual();      // the faces have other letters

  /// Whether it is this one.
  bool Is(int code) const { return _card && AsInt(*_card) == code; }

  CardsZone* CurrentZone() const { return _currentZone; }
  void MoveCard(CardsZone& zone, const CardMove& move = {});
  void ReturnToZone(const MovementPreset& preset);

  /// Leaves its zone, and ends.
  void DestroyCard();

  // The player's own moves are shown at once and wait for the server. The card goes back if it refuses or is silent.
  bool MovePending() const { return _pendingTimeout.IsPlaying(); }
  int SetMovePending();  // gives a number to the move
  void CancelMovePending() { _pendingTimeout.Kill(); }
  void ResetMovePending(bool isConfirmed);
  void RollbackMove(int number);  // unless it has been settled already

  // What a player should know of it. While he holds it, only what he does wrong.
  void SetTransferHintVisible(bool isVisible);
  void SetTrumpHintVisible(bool isVisible);
  void SetBadMoveHintVisible(bool isVisible);
  void SetCardSelected(bool isSelected);
  void SetSelectionModeDimVisible(bool isVisible) { _drawer->SetDimVisible(isVisible); }
  void OnRemovedFromZone();

  /// For errors: what it is and where it was sent last.
  std::string DebugData() const;

 private:
  const MovementPreset& PresetFor(const CardsZone& target) const;
  void ShowIn(CardsZone* zone);
  void UpdateHints();

  Inject<QuarnPresetsService> _presets;
  Child<MeshCardDrawer> _drawer{"face"};
  Child<Picture> _back{"backPicture"};
  Child<Animator> _hints{"hints"};
  std::optional<data::Card> _card;
  CardsZone* _currentZone = nullptr;
  CardsZone* _apparentZone = nullptr;  // in which one sees it; none while it flies
  std::string _lastMove;
  Motion _pendingTimeout;
  int _lastMoveNumber = 0;
  bool _hasTransferHint = false;
  bool _hasTrumpHint = false;
  bool _hasBadMoveHint = false;
  bool _isSelected = false;
};

}  // namespace client
