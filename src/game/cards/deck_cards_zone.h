#pragma once

#include "cards_counter.h"
#include "cards_zone.h"
#include "data/card.h"
#include "engine/scene/graphics.h"

namespace client {

class QuarnPresetsService;

/// The cards that have not been dealt yet, face down, with the trump card face up below them.
class DeckCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::Deck; }

  /// Moves all cards of the game into the deck. The first card in `cards` is the trump card. The deck is invisible
  /// until the trump is known.
  void Fill(const std::vector<GameCard*>& cards, std::optional<data::Card> trump);

  /// Returns the next card to deal, or null if the deck is empty.
  GameCard* GetTopCard() const { return _cards.empty() ? nullptr : _cards.back(); }

  void AddCard(GameCard& card, float delay) override;
  void RemoveCard(GameCard& card) override;
  void PlaceCard(GameCard& card) override;

 protected:
  void UpdateCounter() override;

 private:
  void RestackCards();
  void ShowTrumpSuit();
  void HideInnerCards() const;

  Inject<QuarnPresetsService> _presets;
  Child<CardsCounter> _counter{"counter"};
  Child<Node> _suitPlate{"suitPlate"};
  Child<Picture> _suitPicture{"suit"};
  Setting<float> _cardThickness{"cardThickness", 1.6f};
  Setting<Vector> _trumpPosition{"trumpPosition"};
  std::optional<data::Card> _trump;
};

}  // namespace client
