#pragma once

#include "engine/scene/layout.h"
#include "release_card_preview.h"

namespace client {

/// A row of the ReleaseCardsPopup, with the cards of one suit from the lowest to the ace.
class ReleaseCardsRow : public Component {
 public:
  /// Adds all cards of a suit. Each card takes up space, but is invisible until its SetAlpha method is called.
  void SetCards(data::CardSuit suit, int deckSize);
  void ForEachCard(const std::function<void(ReleaseCardPreview& card)>& visit) const;
  void SetHighlight(bool isTrump) { _trumpHighlight->SetActive(isTrump); }

 private:
  Child<Node> _trumpHighlight{"trumps"};
  Child<Row> _cards{"cards"};
};

}  // namespace client
