#include "release_cards_popup.h"

#include "net/hubs/iconnection_watcher.h"
#include "quarn_presets_service.h"
#include "release_visibility_controller.h"
#include "runtime/time_service.h"
#include "services/saves/player_storage_service.h"

namespace client {

namespace {

constexpr data::CardSuit SuitsOrder[] = {data::CardSuit::Hearts, data::CardSuit::Clubs, data::CardSuit::Diamonds,
                                         data::CardSuit::Spades};

/// How much room there is in a row for each size of the deck.
struct Spacing {
  float between;
  float around;  // above and below together
  float aside;
};
const std::map<int, Spacing> Spacings = {{24, {80, 60, 40}}, {36, {30, 60, 30}}, {52, {20, 50, 30}}};

}  // namespace

void ReleaseCardPreview::SetCard(data::Card card) {
  _card = card;
  if (std::optional<CardVisualPreset> preset = _presets->CardsVisualPresets().GetPreset(card)) {
    _value->SetPicture(_presets->CardFaces.Find(preset->ValueTexture));
    _value->SetTint(preset->SuitColor);
    _suit->SetPicture(_presets->CardFaces.Find(preset->SuitTexture));
    _suit->SetTint(preset->SuitColor);
  }
}

void ReleaseCardsRow::SetCards(data::CardSuit suit, int deckSize) {
  const Spacing& spacing = Spacings.at(deckSize);
  _cards->SetSpacing(spacing.between);
  _cards->SetPadding({spacing.aside, spacing.around / 2, spacing.aside, spacing.around / 2});
  _cards->GetNode().DestroyChildren();
  for (int value = 14 - deckSize / 4; value <= static_cast<int>(data::CardValue::Ace); ++value) {
    Make<ReleaseCardPreview>(*_cards).SetCard({suit, data::CardValue(value)});
  }
}

void ReleaseCardsRow::ForEach(const std::function<void(ReleaseCardPreview& card)>& visit) const {
  _cards->GetNode().ForEachBelow<ReleaseCardPreview>(visit);
}

ReleaseCardsPopup::ReleaseCardsPopup() {
  auto choose = [this](const Child<Toggle>& toggle, data::ReleaseVisibilityMode mode) {
    toggle->Changed.Add(this, [this, mode](bool isOn) {
      if (isOn) {
        SetMode(mode);
      }
    });
  };
  choose(_releaseCards, data::ReleaseVisibilityMode::Release);
  choose(_handCards, data::ReleaseVisibilityMode::Hand);
}

void ReleaseCardsPopup::OnActivate() {
  PopupBase::OnActivate();
  bool isHand = _playerStorage->Value().ReleaseVisibilityMode == data::ReleaseVisibilityMode::Hand;
  _releaseCards->SetQuietly(!isHand);
  _handCards->SetQuietly(isHand);
  _cardsGrids->SetActive(false);
  for (std::size_t i = 0; _room->GameSettings() && i < std::min(_rows.size(), std::size(SuitsOrder)); ++i) {
    _rows[i]->SetCards(SuitsOrder[i], _room->GameSettings()->DeckSize);
  }
  SetMode(_playerStorage->Value().ReleaseVisibilityMode);
  UpdateState();
  _presentedRoom->Updated.Add(this, &ReleaseCardsPopup::UpdateState);
  _connectionWatcher->ConnectionLost.Add(this, [this] { Close(); });
}

void ReleaseCardsPopup::SetMode(data::ReleaseVisibilityMode mode) {
  _advice->SetText(mode == data::ReleaseVisibilityMode::Hand ? "ui.discard.text.right_state_advice"
                                                             : "ui.discard.text.left_state_advice");
  _playerStorage->Set(&data::QuarnPlayerSave::ReleaseVisibilityMode, mode);
  UpdateGrid();
}

/// The cards come with the first update in which the player has paid for them.
void ReleaseCardsPopup::UpdateState() {
  const Update* update = Presented();
  bool isVisible = update && update->GameData && update->GameData->ReleaseVisibility;
  if (isVisible && !std::exchange(_isVisible, true)) {
    _cardsGrids->SetActive(true);
    _loader->SetActive(false);
    Start(CloseWhenUnavailable());
  } else if (!isVisible && _isVisible) {
    Close();
  }
  UpdateGrid();
}

bool ReleaseCardsPopup::IsVisible() const {
  const Update* update = Presented();
  if (!update || !update->GameData || !update->GameData->ReleaseVisibility) {
    return false;
  }
  const data::RoomUpdatePlayerData* player = update->GetPlayerRoomDataById(_room->SelfPlayerId());
  return !player || IsReleaseVisibleByTimer(*update, *player, _timeService->ServerTimestampSeconds());
}

Task<> ReleaseCardsPopup::CloseWhenUnavailable() {
  constexpr double seconds = 0.5;
  while (IsVisible()) {
    co_await Delay(seconds);
  }
  Close();
}

void ReleaseCardsPopup::UpdateGrid() {
  const Update* update = Presented();
  if (!update || !update->GameData || !update->GameData->ReleaseVisibility) {
    return;
  }
  const data::QuarnRoomGameData& data = *update->GameData;
  auto has = [](const auto& cards, auto card) { return std::ranges::find(cards, card) != cards.end(); };
  const data::QuarnRoomPlayerGameData* self = update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  const std::vector<int> own = self && self->Cards ? *self->Cards : std::vector<int>();
  const std::vector<data::Card> table = data.GetTableCards();
  for (ReleaseCardsRow* row : _rows) {
    bool hasTrumps = false;
    row->ForEach([&](ReleaseCardPreview& preview) {
      data::Card card = preview.Card();
      bool isShown = has(data.Release, AsInt(card)) == _releaseCards->IsOn();
      bool isKnown = _handCards->IsOn() && (has(own, AsInt(card)) || has(table, card));
      bool isTrump = data.TrumpCard && data::AsCard(*data.TrumpCard).Suit == card.Suit;
      preview.SetAlpha(!isShown ? 0 : isKnown ? *_handCardsOpacity : 1);
      preview.SetTrumpBorder(isTrump);
      hasTrumps |= isShown && isTrump;
    });
    row->SetHighlight(hasTrumps);
  }
}

}  // namespace client
