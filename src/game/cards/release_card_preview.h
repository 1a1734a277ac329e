/*
 * Declares a component that draws one card from two pictures and remembers which card it is.
 */
#pragma once

#include "client.h"
#include "data/card.h"
#include "engine/scene/graphics.h"

namespace client {

class QuarnPresetsService;

/// A small, flat card in the ReleaseCardsPopup.
class ReleaseCardPreview : public Component {
 public:
  void SetCard(data::Card card);
  // ReleaseCardsPopup reads this back to decide whether the card is shown, dimmed or marked as a
  // trump.
  const data::Card& Card() const { return _card; }

  void SetAlpha(float alpha) const { GetNode().SetOpacity(alpha); }
  void SetTrumpBorder(bool isShown) { _trumpBorder->SetActive(isShown); }

 private:
  Inject<QuarnPresetsService> _presets;
  Child<Picture> _value{"value"};
  Child<Picture> _suit{"suit"};
  Child<Node> _trumpBorder{"trumpBorder"};
  data::Card _card;
};

}  // namespace client
