#include "self_player_cards_zone.h"

#include "cards_fan.h"
#include "game_card.h"
#include "hand_sorting_comparer_helper.h"
#include "services/saves/player_storage_service.h"

namespace client {

constexpr float WidthOfPhone = 1080;  // on wider screens the hand is larger, but no flatter

void SelfPlayerCardsZone::OnCreate() {
  _playerStorage->Changed.Add(this, [this] { Arrange(); });  // maybe the order
}

GameCard* SelfPlayerCardsZone::GetCardById(int card) const {
  auto found = std::ranges::find_if(_cards, [card](const GameCard* own) { return own->Is(card); });
  return found == _cards.end() ? nullptr : *found;
}

void SelfPlayerCardsZone::LayAt(Point place) {
  constexpr float MostScale = 1.12f;
  constexpr float Lift = 220;  // lest it covers what is below
  float scale = std::min(GetSpace().GetNode().Size(Width) / WidthOfPhone, MostScale);
  Pose pose = GetSpace().Raise(place - Point{0, (scale - 1) * Lift}, _height);
  _room = WidthOfPhone * pose.scale;  // as it is nearer to the eye, it looks larger
  pose.scale = scale;
  SetPose(pose);
}

void SelfPlayerCardsZone::SetTrump(std::optional<data::CardSuit> trumpSuit) {
  _trumpSuit = trumpSuit;
  for (GameCard* card : _cards) {
    card->SetTrumpHintVisible(trumpSuit && card->Card() && card->Card()->Suit == trumpSuit);
  }
  Arrange();
}

void SelfPlayerCardsZone::ShowTransfers(const std::vector<data::Card>& cards) {
  for (GameCard* card : _cards) {
    card->SetTransferHintVisible(card->Card() && std::ranges::find(cards, *card->Card()) != cards.end());
  }
}

void SelfPlayerCardsZone::ShowPlayable(const std::function<bool(const GameCard&)>& isPlayable) {
  std::vector<const GameCard*> playable;
  std::ranges::copy_if(_cards, std::back_inserter(playable), [&](const GameCard* card) { return isPlayable(*card); });
  if (playable != _playable) {
    _playable = std::move(playable);
    Arrange();
  }
}

void SelfPlayerCardsZone::AddCard(GameCard& card, float delay) {
  PlayerCardsZone::AddCard(card, delay);
  card.SetTrumpHintVisible(_trumpSuit && card.Card() && card.Card()->Suit == _trumpSuit);
}

void SelfPlayerCardsZone::RemoveCard(GameCard& card) {
  std::erase(_playable, &card);
  PlayerCardsZone::RemoveCard(card);
}

void SelfPlayerCardsZone::EnterSelectionMode(GameCard& card) { ShowSelection(&card); }

void SelfPlayerCardsZone::ExitSelectionMode() { ShowSelection(nullptr); }

void SelfPlayerCardsZone::ShowSelection(const GameCard* selected) {
  _selectedCard = selected;
  for (GameCard* card : _cards) {
    card->SetSelectionModeDimVisible(selected && card != selected);
  }
  Arrange();
}

std::vector<GameCard*> SelfPlayerCardsZone::CardsInOrder() const {
  std::vector<GameCard*> cards = _cards;
  if (_trumpSuit) {
    data::PlayerSortSettings settings = _playerStorage->Value().PlayerSortSettings.value_or(data::PlayerSortSettings());
    std::ranges::sort(cards, [&](const GameCard* a, const GameCard* b) {
      return StandsBefore(a->Card(), b->Card(), *_trumpSuit, settings);
    });
  }
  return cards;
}

Pose SelfPlayerCardsZone::PlaceOf(const GameCard& card, int index, int count) const {
  CardsFan fan({}, count, _room);
  bool isPlayable = std::ranges::find(_playable, &card) != _playable.end();
  return fan.Place(index, &card == _selectedCard ? _selectedCardOffset : isPlayable ? _playableCardOffset : 0);
}

}  // namespace client
