/*
 * Shows a grid with one row per suit, in which either the discarded cards or all others are
 * visible. Activation restores the saved mode and fills the rows; after that, each update of the
 * presented room goes through UpdateState to UpdateGrid, which only changes opacity, borders and
 * highlights. The first update with visible cards hides the loader and starts a task that closes
 * the popup when the viewing time ends. Losing the connection or the right to view closes it too.
 */
#include "release_cards_popup.h"

#include "net/hubs/iconnection_watcher.h"
#include "release_visibility_controller.h"
#include "runtime/time_service.h"
#include "services/saves/client_settings_service.h"
#include "services/saves/player_storage_service.h"

namespace client {

namespace {

// The position in this array is the index of the row: the first row gets hearts, the second clubs.
constexpr data::CardSuit SuitOrder[] = {data::CardSuit::Hearts, data::CardSuit::Clubs, data::CardSuit::Diamonds,
                                        data::CardSuit::Spades};

bool Contains(const std::vector<int>& cardCodes, int code) {
  return std::ranges::find(cardCodes, code) != cardCodes.end();
}

}  // namespace

ReleaseCardsPopup::ReleaseCardsPopup() {
  auto bindMode = [this](const Child<Toggle>& toggle, data::ReleaseVisibilityMode mode) {
    toggle->Changed.Add(this, [this, mode](bool isOn) {
      // The toggle that is turned off is ignored, so that only the newly chosen mode is saved.
      if (isOn) {
        SetMode(mode);
      }
    });
  };
  bindMode(_discardedCardsToggle, data::ReleaseVisibilityMode::Release);
  bindMode(_cardsInPlayToggle, data::ReleaseVisibilityMode::Hand);
}

void ReleaseCardsPopup::OnActivate() {
  PopupBase::OnActivate();
  bool isHandMode = _playerStorage->Value().ReleaseVisibilityMode == data::ReleaseVisibilityMode::Hand;
  // Changed must not be raised here, because its handler would save the mode that has just been
  // read.
  _discardedCardsToggle->SetWithoutNotifying(!isHandMode);
  _cardsInPlayToggle->SetWithoutNotifying(isHandMode);
  if (const data::QuarnSettings* settings = _room->GameSettings()) {
    // The previews must exist before UpdateState, because UpdateGrid only changes those it finds
    // in the rows.
    for (std::size_t i = 0; i < std::min(_rows.size(), std::size(SuitOrder)); ++i) {
      _rows[i]->SetCards(SuitOrder[i], settings->DeckSize);
    }
  }
  UpdateState();
  _presentedRoom->Updated.Add(this, &ReleaseCardsPopup::UpdateState);
  _connectionWatcher->ConnectionLost.Add(this, [this] { CloseAndBlockTaps(); });
}

void ReleaseCardsPopup::SetMode(data::ReleaseVisibilityMode mode) {
  _playerStorage->Set(&data::QuarnPlayerSave::ReleaseVisibilityMode, mode);
  if (_clientSettings) {
    Start(_clientSettings->Save(_clientSettings->GameKey()));
  }
  UpdateGrid();
}

/// Shows the cards as soon as the server sends them. This happens after the player has paid for them.
void ReleaseCardsPopup::UpdateState() {
  const Update* update = GetPresentedUpdate();
  bool hasCards = update && update->GameData && update->GameData->ReleaseVisibility;
  // The flag lets this branch run only once, so later updates don't start a second closing task.
  if (hasCards && !_hasShownCards) {
    _hasShownCards = true;
    _loader->SetActive(false);
    Start(CloseAfterTimeLimit());
  } else if (!hasCards && _hasShownCards) {  // the player has paid for a single game, which is over
    CloseAndBlockTaps();
  }
  UpdateGrid();
}

// Reads the current update on each call, so the polling in CloseAfterTimeLimit notices a new turn,
// a moved deadline or data that has gone.
bool ReleaseCardsPopup::CanViewCards() const {
  const Update* update = GetPresentedUpdate();
  if (!update || !update->GameData || !update->GameData->ReleaseVisibility) {
    return false;
  }
  const data::RoomUpdatePlayerData* player = update->GetPlayerRoomDataById(_room->SelfPlayerId());
  // Without a seat, there is no turn, and so no time limit.
  return !player || CanViewDiscardPile(*update, *player, _timeService->ServerTimestampSeconds());
}

/// Closes the popup when the time for viewing the cards ends. The server may send no update then.
Task<> ReleaseCardsPopup::CloseAfterTimeLimit() {
  constexpr double PollIntervalSeconds = 0.5;
  // Polling follows a deadline that changes while the popup is open. The price is that the popup
  // may close about half a second late.
  while (CanViewCards()) {
    co_await Delay(PollIntervalSeconds);
  }
  CloseAndBlockTaps();
}

void ReleaseCardsPopup::UpdateGrid() {
  const Update* update = GetPresentedUpdate();
  if (!update || !update->GameData || !update->GameData->ReleaseVisibility) {
    return;
  }
  const data::QuarnRoomGameData& data = *update->GameData;
  ShowAdvice(data);
  bool isShowingDiscarded = _discardedCardsToggle->IsOn();
  const std::vector<int> ownAndTableCards = GetOwnAndTableCards(*update);
  for (ReleaseCardsRow* row : _rows) {
    bool hasTrumps = false;
    row->ForEachCard([&](ReleaseCardPreview& preview) {
      data::Card card = preview.Card();
      bool isDiscarded = Contains(data.Release, AsInt(card));
      // True in two cases: a discarded card in the discarded view, or a card that isn't discarded
      // in the other view (false == false).
      bool isShown = isDiscarded == isShowingDiscarded;
      // Only the view of cards in play dims the cards that the player can already see elsewhere.
      bool isDimmed = !isShowingDiscarded && Contains(ownAndTableCards, AsInt(card));
      bool isTrump = data.TrumpCard && data::AsCard(*data.TrumpCard).Suit == card.Suit;
      float opacity = isDimmed ? *_handCardsOpacity : 1;
      preview.SetAlpha(isShown ? opacity : 0);
      preview.SetTrumpBorder(isTrump);
      // A hidden trump doesn't count, so the trump row stays dark while none of its cards are
      // visible.
      hasTrumps |= isShown && isTrump;
    });
    row->SetHighlight(hasTrumps);
  }
}

void ReleaseCardsPopup::ShowAdvice(const data::QuarnRoomGameData& data) {
  // Checked first, so the text for an empty pile appears only in the discarded view.
  if (_cardsInPlayToggle->IsOn()) {
    _advice->SetText("ui.discard.text.right_state_advice");
  } else if (data.Release.empty()) {
    _advice->SetText("ui.discard.text.nothing_yet");
  } else {
    _advice->SetText("ui.discard.text.left_state_advice");
  }
}

/// Returns the codes of the cards that the local player can see without this popup: their own hand and the cards on the
/// table.
std::vector<int> ReleaseCardsPopup::GetOwnAndTableCards(const Update& update) const {
  std::vector<int> cards;
  const data::QuarnRoomPlayerGameData* self = update.GetPlayerGameDataById(_room->SelfPlayerId());
  if (self && self->Cards) {
    cards = *self->Cards;
  }
  // Needs GameData, which UpdateGrid has checked. Order and duplicates don't matter, because the
  // result is only searched.
  std::ranges::transform(update.GameData->GetTableCards(), std::back_inserter(cards), data::AsInt);
  return cards;
}

}  // namespace client
