#include "release_cards_popup.h"

#include "net/hubs/iconnection_watcher.h"
#include "release_visibility_controller.h"
#include "runtime/time_service.h"
#include "services/saves/client_settings_service.h"
#include "services/saves/player_storage_service.h"

namespace client {

namespace {

constexpr data::CardSuit SuitsOrder[] = {data::CardSuit::Hearts, data::CardSuit::Clubs, data::CardSuit::Diamonds,
                                         data::CardSuit::Spades};

}  // namespace

ReleaseCardsPopup::ReleaseCardsPopup() {
  auto bindMode = [this](const Child<Toggle>& toggle, data::ReleaseVisibilityMode mode) {
    toggle->Changed.Add(this, [this, mode](bool isOn) {
      if (isOn) {
        SetMode(mode);
      }
    });
  };
  bindMode(_releaseCards, data::ReleaseVisibilityMode::Release);
  bindMode(_handCards, data::ReleaseVisibilityMode::Hand);
}

void ReleaseCardsPopup::OnActivate() {
  PopupBase::OnActivate();
  bool isHandMode = _playerStorage->Value().ReleaseVisibilityMode == data::ReleaseVisibilityMode::Hand;
  _releaseCards->SetWithoutNotify(!isHandMode);
  _handCards->SetWithoutNotify(isHandMode);
  for (std::size_t i = 0; _room->GameSettings() && i < std::min(_rows.size(), std::size(SuitsOrder)); ++i) {
    _rows[i]->SetCards(SuitsOrder[i], _room->GameSettings()->DeckSize);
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

/// The cards arrive with the first update after the player pays for them.
void ReleaseCardsPopup::UpdateState() {
  const Update* update = GetPresentedUpdate();
  bool isVisible = update && update->GameData && update->GameData->ReleaseVisibility;
  if (isVisible && !std::exchange(_haveCardsBeenShown, true)) {
    _loader->SetActive(false);
    Start(CloseWhenUnavailable());
  } else if (!isVisible && _haveCardsBeenShown) {
    CloseAndBlockTaps();
  }
  UpdateGrid();
}

bool ReleaseCardsPopup::AreCardsVisible() const {
  const Update* update = GetPresentedUpdate();
  if (!update || !update->GameData || !update->GameData->ReleaseVisibility) {
    return false;
  }
  const data::RoomUpdatePlayerData* player = update->GetPlayerRoomDataById(_room->SelfPlayerId());
  return !player || CanViewDiscardPile(*update, *player, _timeService->ServerTimestampSeconds());
}

Task<> ReleaseCardsPopup::CloseWhenUnavailable() {
  constexpr double PollIntervalSeconds = 0.5;
  while (AreCardsVisible()) {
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
  _advice->SetText(_handCards->IsOn()     ? "ui.discard.text.right_state_advice"
                   : data.Release.empty() ? "ui.discard.text.nothing_yet"
                                          : "ui.discard.text.left_state_advice");
  auto contains = [](const auto& cards, auto card) { return std::ranges::find(cards, card) != cards.end(); };
  const data::QuarnRoomPlayerGameData* self = update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  const std::vector<int> ownCards = self && self->Cards ? *self->Cards : std::vector<int>();
  const std::vector<data::Card> tableCards = data.GetTableCards();
  for (ReleaseCardsRow* row : _rows) {
    bool hasTrumps = false;
    row->ForEachCard([&](ReleaseCardPreview& preview) {
      data::Card card = preview.Card();
      bool isShown = contains(data.Release, AsInt(card)) == _releaseCards->IsOn();
      bool isKnown = _handCards->IsOn() && (contains(ownCards, AsInt(card)) || contains(tableCards, card));
      bool isTrump = data.TrumpCard && data::AsCard(*data.TrumpCard).Suit == card.Suit;
      preview.SetAlpha(!isShown ? 0 : isKnown ? *_handCardsOpacity : 1);
      preview.SetTrumpBorder(isTrump);
      hasTrumps |= isShown && isTrump;
    });
    row->SetHighlight(hasTrumps);
  }
}

}  // namespace client
