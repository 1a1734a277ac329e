#pragma once

#include <optional>

#include "client.h"
#include "data/card.h"
#include "data/presets.h"
#include "engine/json/json.h"

namespace client {

struct CardSuitPreset {
  data::CardSuit CardSuit{};
  draw::Colour Color;
  std::string Sprite;

  JSON(As<ByName>(CardSuit), As<data::HexColour>(Color), Sprite)
};

/// The names of the pictures on a small, flat card, and the colour of its suit.
struct CardVisualPreset {
  std::string SuitTexture;
  std::string ValueTexture;
  draw::Colour SuitColor;
};

/// The appearance of small, flat cards. Their letters depend on the language, so there are several JSON files.
struct CardsVisualPresets {
  std::string ValueLangPostfix;  // for the letters on jacks, queens, kings and aces
  std::vector<CardSuitPreset> CardSuitColors;

  JSON(ValueLangPostfix, CardSuitColors)

  /// Logs a warning and returns null if the suit is missing.
  const CardSuitPreset* GetSuitPreset(data::CardSuit suit) const;
  std::optional<CardVisualPreset> GetPreset(data::Card card) const;
};

}  // namespace client
