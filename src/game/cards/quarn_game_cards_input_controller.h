#pragma once

#include "engine/scene/pointer.h"
#include "room/quarn_game_room_update_processor.h"
#include "table_cards_zone.h"

namespace client {

class GameCardsController;
class InGameNotificationsScheduler;
class QuarnBaseGameActions;
class QuarnPlayerStorageService;
class SoundsAndVibrations;

/// Lets the player lay his cards with one finger: he taps one, or takes it to the table. Where a tapped card has
/// several places, he then taps the one he means. A card leaves the hand at once, and comes back if the server refuses
/// it. How far the finger has to go says CardDrag.
///
/// It stands in the GameCardsController and takes the fingers there.
class QuarnGameCardsInputController : public Attachment,
                                      public IQuarnCardsActionsHandler,
                                      public IRoomStateActionsHandler<data::QuarnGame> {
 public:
  using Update = RoomUpdate<data::QuarnGame>;

  bool IsSelectionModeActive() const { return _isSelectionModeActive; }
  GameCard* CurrentCard() const { return _card.Get(); }

  /// Where the player may lay a card now, as the table shows it.
  std::vector<TableSlotTurnAction> GetTargets(const GameCard& card) const;

  void OnCreate() override;
  void OnUpdate() override;

  bool OnGrab(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

  void OnCardMove(data::Card card, std::optional<data::Card> downCard, std::int64_t playerId) override;
  void OnCardsRelease(const std::vector<DealtCard>&) override { CancelSelectionMode(); }
  void OnPlayerTake(const std::vector<DealtCard>&, int, std::int64_t) override { CancelSelectionMode(); }
  void OnGameOver(const Update&) override { CancelSelectionMode(); }

 private:
  using Role = data::QuarnRoomPlayerGameplayState;

  // The finger.
  void SelectCard(GameCard& card, const Pointer& pointer);
  void Follow(Point finger);
  void LookThroughHand(const Pointer& pointer);
  GameCard* FindOwnCard(Point finger) const;
  GameCard* FindInHand(Point finger) const;
  bool IsTapped() const;

  // What may be done.
  std::optional<Role> GetRole() const;
  std::vector<TurnAction> GetActions(Role role) const;
  void UpdateTargets();
  void ChooseTarget(std::optional<TableSlotTurnAction> target);
  std::optional<TableSlotTurnAction> FindTarget() const;
  void ShowPlayable();

  // What is done.
  void TryMakeTurn();
  void MakeTurn(TableSlotTurnAction target);
  Task<> Send(TurnAction action, Ref<GameCard> card, int moveNumber, int downCard);
  void ReleaseCard();
  void DeselectCard();

  // The choice of a place for a card that was tapped.
  void EnterSelectionMode();
  void ExitSelectionMode();
  void CancelSelectionMode();
  TableCardsZoneSlot* FindSlot(Point finger) const;
  void SelectPlace(Point finger);

  Inject<InGameNotificationsScheduler> _notifications;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnBaseGameActions> _gameActions;
  Inject<QuarnGameRoomUpdateProcessor> _processor;
  Inject<QuarnPlayerStorageService> _playerStorage;
  Inject<QuarnPresetsService> _presets;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<SoundsAndVibrations> _sounds;
  Child<Body> _air{"air"};  // is always under the finger, and the card lies in it
  GameCardsController* _cards = nullptr;

  Ref<GameCard> _card;
  int _finger = 0;
  Point _position;
  Point _pickedAt;
  Point _tail;            // is drawn along a little behind the finger
  bool _isTaken = false;  // or else it goes back when the finger slides on to another one
  bool _isDraggedOutside = false;
  bool _hasDraggedOutsideOnce = false;
  std::vector<double> _taps;  // the last of them
  bool _isTapDone = false;    // the last one has played a card, or has asked or told where to put it

  std::vector<TableSlotTurnAction> _targets;
  std::optional<TableSlotTurnAction> _target;
  bool _isSelectionModeActive = false;
  std::tuple<const void*, int, int, bool, bool> _shown;  // for which it has shown what can be played
};

}  // namespace client
