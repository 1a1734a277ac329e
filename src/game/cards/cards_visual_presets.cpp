/*
 * Combines the sprite and colour configured for a suit with a texture name for the value; without
 * the suit there is no preset at all.
 */
#include "cards_visual_presets.h"

#include "card_faces.h"

namespace client {

const CardSuitPreset* CardsVisualPresets::GetSuitPreset(data::CardSuit suit) const {
  auto found = std::ranges::find(CardSuitColors, suit, &CardSuitPreset::CardSuit);
  if (found == CardSuitColors.end()) {
    LogWarning("Suit preset for {0} not found", CardFaces::NameOf(suit));
    return nullptr;
  }
  return &*found;
}

std::optional<CardVisualPreset> CardsVisualPresets::GetPreset(data::Card card) const {
  const CardSuitPreset* suit = GetSuitPreset(card.Suit);
  if (!suit) {
    return {};
  }
  std::string value = CardFaces::NameOf(card.Value);
  // If the value's name is "J" and the postfix "en", the texture is "J_en".
  bool hasLetter = card.Value > data::CardValue::Ten;
  return CardVisualPreset{suit->Sprite, hasLetter ? value + "_" + ValueLangPostfix : value, suit->Color};
}

}  // namespace client
