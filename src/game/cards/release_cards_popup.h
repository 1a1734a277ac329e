/*
 * Declares the popup for viewing the discard pile. Its contents come from the presented room's
 * updates, while the game settings and the local player's id come from the room model.
 */
#pragma once

#include "data/player_save.h"
#include "engine/ui/controls.h"
#include "release_cards_row.h"
#include "room/room_data_model.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/localized_text.h"

namespace client {

class IConnectionWatcher;
class QuarnClientSettingsService;
class QuarnPlayerStorageService;
class TimeService;

/// The popup that shows either the discarded cards, or those that are still in play.
class ReleaseCardsPopup : public PopupBase {
 public:
  ReleaseCardsPopup();

  void OnActivate() override;

 private:
  using Update = data::RoomUpdateDataOf<data::QuarnGame>;

  // Null if there is no update yet, so callers check both this and its GameData.
  const Update* GetPresentedUpdate() const { return _presentedRoom->RoomUpdateData().get(); }
  bool CanViewCards() const;
  void SetMode(data::ReleaseVisibilityMode mode);
  void UpdateState();
  void UpdateGrid();
  void ShowAdvice(const data::QuarnRoomGameData& data);
  std::vector<int> GetOwnAndTableCards(const Update& update) const;
  Task<> CloseAfterTimeLimit();

  Inject<IConnectionWatcher> _connectionWatcher;
  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<QuarnPlayerStorageService> _playerStorage;
  InjectOptional<QuarnClientSettingsService> _clientSettings;  // null only in tests
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Inject<TimeService> _timeService;
  Child<Toggle> _discardedCardsToggle{"releaseCards"};
  Child<Toggle> _cardsInPlayToggle{"handCards"};
  Child<LocalizedText> _advice{"advice"};
  Child<Node> _loader{"loader"};
  // Their order decides which suit each row gets.
  Children<ReleaseCardsRow> _rows{"cardsGrids"};
  // For cards in the player's own hand or on the table, in the view of cards in play.
  Setting<float> _handCardsOpacity{"handCardsOpacity", 0.5f};
  // Tells the wait for the first cards, when the loader is visible, from a later loss of access,
  // which closes the popup.
  bool _hasShownCards = false;
};

}  // namespace client
