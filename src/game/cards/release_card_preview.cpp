/*
 * Draws a card's value and suit with the current visual presets, both tinted in the suit's colour.
 */
#include "release_card_preview.h"

#include "quarn_presets_service.h"

namespace client {

void ReleaseCardPreview::SetCard(data::Card card) {
  _card = card;
  // Without a preset, the pictures stay as they were.
  if (std::optional<CardVisualPreset> preset = _presets->CardsVisualPresets().GetPreset(card)) {
    _value->SetPicture(_presets->CardFaces().FindPicture(preset->ValueTexture));
    _value->SetTint(preset->SuitColor);
    _suit->SetPicture(_presets->CardFaces().FindPicture(preset->SuitTexture));
    _suit->SetTint(preset->SuitColor);
  }
}

}  // namespace client
