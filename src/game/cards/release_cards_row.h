#pragma once

#include "engine/scene/layout.h"
#include "release_card_preview.h"

namespace client {

/// The cards of a suit, from the lowest to the ace.
class ReleaseCardsRow : public Component {
 public:
  /// They take their room, but are not seen until they get an alpha.
  void SetCards(data::CardSuit suit, int deckSize);
  void ForEach(const std::function<void(ReleaseCardPreview& card)>& visit) const;
  void SetHighlight(bool isTrump) { _trumps->SetActive(isTrump); }

 private:
  Child<Node> _trumps{"trumps"};
  Child<Row> _cards{"cards"};
};

}  // namespace client
