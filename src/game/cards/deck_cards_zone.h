#pragma once

#include "cards_counter.h"
#include "cards_zone.h"
#include "data/card.h"
#include "engine/scene/graphics.h"

namespace client {

class QuarnPresetsService;

/// The stock: a pile of cards that nobody knows, and below it, to be seen by all, the trump card.
class DeckCardsZone : public CardsZone {
 public:
  CardsZoneType ZoneType() const override { return CardsZoneType::Deck; }

  /// Takes all cards of the deck. The first one is the trump card, without which there is nothing to be seen yet.
  void Fill(const std::vector<GameCard*>& cards, std::optional<data::Card> trump);

  /// The next one to be dealt. None if the stock is empty.
  GameCard* GetTopCard() const { return _cards.empty() ? nullptr : _cards.back(); }

  void AddCard(GameCard& card, float delay) override;
  void RemoveCard(GameCard& card) override;
  void PlaceCard(GameCard& card) override;

 protected:
  void OnApparentCardCountChanged() override;

 private:
  void ShowOutermostCards() const;

  Inject<QuarnPresetsService> _presets;
  Child<CardsCounter> _counter{"counter"};
  Child<Node> _suitPlate{"suitPlate"};
  Child<Picture> _suit{"suit"};
  Setting<float> _cardThickness{"cardThickness", 1.6f};
  Setting<Vector> _trumpAt{"trumpAt"};
  std::optional<data::Card> _trump;
};

}  // namespace client
