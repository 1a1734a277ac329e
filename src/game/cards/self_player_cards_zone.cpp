/*
 * Lays out the local player's hand as a fan and decides the order, height and hints of its cards.
 * Changes of trump, selection, playable cards or saved settings are stored first and then applied
 * by Arrange. CardsInOrder and GetCardPose supply the order and the poses from that stored state,
 * so it must be up to date before Arrange is called.
 */
#include "self_player_cards_zone.h"

#include "card_fan.h"
#include "game_card.h"
#include "hand_sorting_comparer_helper.h"
#include "services/saves/player_storage_service.h"

namespace client {

void SelfPlayerCardsZone::OnCreate() {
  _playerStorage->Changed.Add(this, [this] { Arrange(); });  // the sort settings may have changed
}

GameCard* SelfPlayerCardsZone::GetCardById(int cardCode) const {
  // The code is wrapped in an optional because a card's face may be unknown; such a card never
  // matches.
  auto found = std::ranges::find(_cards, std::optional(data::AsCard(cardCode)), &GameCard::Card);
  return found == _cards.end() ? nullptr : *found;
}

void SelfPlayerCardsZone::MoveTo(Point stagePoint) {
  constexpr float PhoneWidth = 1080;  // on wider screens, the hand is scaled up, not spread out
  constexpr float MaxScale = 1.12f;
  constexpr float Lift = 220;  // keeps a larger hand from covering what is below it
  // A stage 1188 wide gives 1188 / 1080 = 1.1, and so a lift of 0.1 * 220 = 22. From about 1210
  // on, the scale stays at 1.12.
  float handScale = std::min(GetSpace().GetNode().Size(Width) / PhoneWidth, MaxScale);
  Point liftedPoint = stagePoint - Point{0, (handScale - 1) * Lift};
  Pose pose = GetSpace().PoseAtStagePoint(liftedPoint, _height);
  float perspectiveScale = pose.scale;  // less than 1, because the hand is closer to the camera than the table
  // Must be read before pose.scale is overwritten with the scale of the hand.
  _availableWidth = PhoneWidth * perspectiveScale;
  pose.scale = handScale;
  SetPose(pose);
}

void SelfPlayerCardsZone::SetTrump(std::optional<data::CardSuit> trumpSuit) {
  _trumpSuit = trumpSuit;
  for (GameCard* card : _cards) {
    card->SetTrumpHintVisible(IsTrump(*card));
  }
  Arrange();
}

bool SelfPlayerCardsZone::IsTrump(const GameCard& card) const {
  // False without a trump suit, and for a card whose face is unknown.
  return _trumpSuit && card.Card() && card.Card()->Suit == _trumpSuit;
}

void SelfPlayerCardsZone::ShowTransferHints(const std::vector<data::Card>& cards) {
  for (GameCard* card : _cards) {
    card->SetTransferHintVisible(card->Card() && std::ranges::find(cards, *card->Card()) != cards.end());
  }
}

void SelfPlayerCardsZone::HighlightPlayableCards(const std::function<bool(const GameCard&)>& isPlayable) {
  std::vector<const GameCard*> playableCards;
  std::ranges::copy_if(_cards, std::back_inserter(playableCards),
                       [&](const GameCard* card) { return isPlayable(*card); });
  // Arranges the hand only if the set has changed. The lists can be compared directly, because
  // both follow the order of _cards.
  if (playableCards != _playableCards) {
    _playableCards = std::move(playableCards);
    Arrange();
  }
}

void SelfPlayerCardsZone::AddCard(GameCard& card, float delay) {
  PlayerCardsZone::AddCard(card, delay);
  card.SetTrumpHintVisible(IsTrump(card));
}

void SelfPlayerCardsZone::RemoveCard(GameCard& card) {
  // Forgets the pointer before the base class lets the card go, so that no later layout compares
  // against a card that has left.
  std::erase(_playableCards, &card);
  PlayerCardsZone::RemoveCard(card);
}

void SelfPlayerCardsZone::EnterSelectionMode(GameCard& card) { ShowSelection(&card); }

void SelfPlayerCardsZone::ExitSelectionMode() { ShowSelection(nullptr); }

void SelfPlayerCardsZone::ShowSelection(const GameCard* selectedCard) {
  _selectedCard = selectedCard;
  for (GameCard* card : _cards) {
    // With null, this is false for every card, which ends the dimming.
    card->SetSelectionModeDimVisible(selectedCard && card != selectedCard);
  }
  Arrange();
}

std::vector<GameCard*> SelfPlayerCardsZone::CardsInOrder() const {
  // Sorts a copy, so _cards keeps its own order and an unsorted hand is still available when there
  // is no trump.
  std::vector<GameCard*> cards = _cards;
  if (_trumpSuit) {
    data::PlayerSortSettings settings = _playerStorage->Value().PlayerSortSettings.value_or(data::PlayerSortSettings());
    std::ranges::sort(cards, [&](const GameCard* a, const GameCard* b) {
      return ComesBefore(a->Card(), b->Card(), *_trumpSuit, settings);
    });
  }
  return cards;
}

Pose SelfPlayerCardsZone::GetCardPose(const GameCard& card, int index, int count) const {
  float radialOffset = 0;
  // Selection comes before playability, and the offsets don't add up: with the default settings, a
  // selected playable card is raised by 60, not 86.
  if (&card == _selectedCard) {
    radialOffset = _selectedCardOffset;
  } else if (std::ranges::find(_playableCards, &card) != _playableCards.end()) {
    radialOffset = _playableCardOffset;
  }
  return CardFan({}, count, _availableWidth).GetCardPose(index, radialOffset);
}

}  // namespace client
