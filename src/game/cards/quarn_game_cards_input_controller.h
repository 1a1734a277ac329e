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

/// Lets the player play cards by tapping or dragging them with one finger. If a tapped card can be played in several
/// slots, the player then taps one of them. The card leaves the hand immediately, and returns if the server rejects the
/// move.
///
/// Must be attached to the node of a GameCardsController, whose pointer input it handles.
class QuarnGameCardsInputController : public Attachment,
                                      public IQuarnCardsActionsHandler,
                                      public IRoomStateActionsHandler<data::QuarnGame> {
 public:
  using Update = RoomUpdate<data::QuarnGame>;

  bool IsSelectionModeActive() const { return _isSelectionModeActive; }
  GameCard* CurrentCard() const { return _card.Get(); }

  /// Returns the slots where the player may currently play `card`.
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

  /// Everything that determines which cards are highlighted.
  struct HighlightedState {
    Update update;
    int handVersion = 0;
    int tableVersion = 0;
    bool isTransferSlotLocked = false;
    bool hasCardsOfPreviousAttack = false;

    bool operator==(const HighlightedState&) const = default;
  };

  // Pointer input.
  void SelectCard(GameCard& card, const Pointer& pointer);  // picks it up
  void DragTo(Point stagePoint);
  void BrowseHand(const Pointer& pointer);
  void SwitchToCardUnderFinger(const Pointer& pointer, Point recentMovement);
  Point TrackMovement(Point fingerPosition);
  GameCard* FindOwnCard(Point stagePoint) const;
  GameCard* FindCardInHand(Point stagePoint) const;
  void RecordTapTime();
  std::ptrdiff_t CountTapsWithin(double seconds) const;
  bool IsCardTapped() const;

  // Available moves.
  std::optional<Role> GetRole() const;
  std::vector<TurnAction> GetActions(Role role) const;
  void UpdateTargets();
  void SetTarget(std::optional<TableSlotTurnAction> target);
  bool MustChooseSlot() const;
  std::optional<TableSlotTurnAction> FindTarget() const;
  void HighlightPlayableCards();

  // Making a move.
  void TryMakeTurn();
  void MakeTurn(TableSlotTurnAction target);
  Task<> Send(TurnAction action, WeakRef<GameCard> card, int moveNumber, int downCardCode);
  void ReleaseCard();
  void DeselectCard();

  // Choosing a slot for a tapped card.
  void EnterSelectionMode();
  void ShowArrows();
  void ExitSelectionMode();
  void CancelSelectionMode();
  const GameCard* FindTableCard(Point stagePoint) const;
  TableCardsZoneSlot* FindSlot(Point stagePoint) const;
  void HandleSelectionTap(Point stagePoint);

  Inject<InGameNotificationsScheduler> _notifications;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnBaseGameActions> _gameActions;
  Inject<QuarnGameRoomUpdateProcessor> _processor;
  Inject<QuarnPlayerStorageService> _playerStorage;
  Inject<QuarnPresetsService> _presets;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<SoundsAndVibrations> _sounds;
  Child<Body> _dragHolder{"dragHolder"};  // follows the finger and holds the dragged card
  GameCardsController* _cardsController = nullptr;

  WeakRef<GameCard> _card;
  int _fingerId = 0;
  Point _fingerPosition;
  Point _pickPosition;
  Point _recentMovementStart;     // follows the finger at a short distance
  bool _isCardPulledOut = false;  // if false, sliding to another card selects it
  bool _isOutsideHand = false;
  bool _hasBeenOutsideHand = false;     // since the card was selected
  std::vector<double> _tapTimes;        // when the latest taps began
  bool _shouldIgnoreSecondTap = false;  // of a double tap, because the first one had an effect

  std::vector<TableSlotTurnAction> _targets;
  std::optional<TableSlotTurnAction> _target;
  bool _isSelectionModeActive = false;
  HighlightedState _highlightedState;  // when HighlightPlayableCards last changed something
};

}  // namespace client
