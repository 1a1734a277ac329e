#pragma once

#include "data/card.h"
#include "player_cards_zone.h"

namespace client {

class QuarnPlayerStorageService;

/// The local player's hand: an open fan of cards, which may be as wide as the screen. The cards are sorted according to
/// the player's settings.
class SelfPlayerCardsZone : public PlayerCardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::SelfPlayerHand; }

  /// Returns the card with this code, or null.
  GameCard* GetCardById(int cardCode) const;

  /// Sets the trump suit, which affects how the cards are sorted. Without a trump, they are not sorted.
  void SetTrump(std::optional<data::CardSuit> trumpSuit);

  /// Marks the cards that can transfer the attack to the next player.
  void ShowTransferHints(const std::vector<data::Card>& cards);

  /// Slightly raises the cards that can be played now.
  void HighlightPlayableCards(const std::function<bool(const GameCard&)>& isPlayable);

  // In selection mode, the player chooses a slot on the table for `card`. This card is raised, and the other cards are
  // dimmed.
  void EnterSelectionMode(GameCard& card);
  void ExitSelectionMode();

  SelfPlayerCardsZone() { _anchor = NodeAnchor("cardFanAlign"); }

  void OnCreate() override;
  void AddCard(GameCard& card, float delay) override;
  void RemoveCard(GameCard& card) override;

 protected:
  std::vector<GameCard*> CardsInOrder() const override;
  Pose GetCardPose(const GameCard& card, int index, int count) const override;
  void MoveTo(Point stagePoint) override;

 private:
  bool IsTrump(const GameCard& card) const;
  void ShowSelection(const GameCard* selectedCard);

  Inject<QuarnPlayerStorageService> _playerStorage;
  Setting<float> _height{"height", 215};  // above the table
  Setting<float> _selectedCardOffset{"selectedCardOffset", 60};
  Setting<float> _playableCardOffset{"playableCardOffset", 26};
  float _availableWidth = 0;  // for the fan
  std::optional<data::CardSuit> _trumpSuit;
  std::vector<const GameCard*> _playableCards;
  const GameCard* _selectedCard = nullptr;
};

}  // namespace client
