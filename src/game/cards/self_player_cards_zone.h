#pragma once

#include "data/card.h"
#include "player_cards_zone.h"

namespace client {

class QuarnPlayerStorageService;

/// The player's own hand: an open fan, in the order that he likes and as wide as the screen allows.
class SelfPlayerCardsZone : public PlayerCardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::SelfPlayerHand; }

  /// By its code, or none.
  GameCard* GetCardById(int card) const;

  /// Without one, the cards stay in the order in which they have come.
  void SetTrump(std::optional<data::CardSuit> trumpSuit);

  /// Shows by which cards the attack can be handed on.
  void ShowTransfers(const std::vector<data::Card>& cards);

  /// Lets those cards stand out a little that can be played now.
  void ShowPlayable(const std::function<bool(const GameCard&)>& isPlayable);

  // While the player chooses a place for this card, it stands out and the others are dim.
  void EnterSelectionMode(GameCard& card);
  void ExitSelectionMode();

  SelfPlayerCardsZone() { _place = InterfacePlace("cardFanAlign"); }

  void OnCreate() override;
  void AddCard(GameCard& card, float delay) override;
  void RemoveCard(GameCard& card) override;

 protected:
  std::vector<GameCard*> CardsInOrder() const override;
  Pose PlaceOf(const GameCard& card, int index, int count) const override;
  void LayAt(Point place) override;

 private:
  void ShowSelection(const GameCard* card);

  Inject<QuarnPlayerStorageService> _playerStorage;
  Setting<float> _height{"height", 215};  // above the table
  Setting<float> _selectedCardOffset{"selectedCardOffset", 120};
  Setting<float> _playableCardOffset{"playableCardOffset", 26};
  float _room = 0;  // from one side to the other
  std::optional<data::CardSuit> _trumpSuit;
  std::vector<const GameCard*> _playable;
  const GameCard* _selectedCard = nullptr;
};

}  // namespace client
