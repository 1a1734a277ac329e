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

/// A card where it is shown flat and small, by the names of its pictures.
struct CardVisualPreset {
  std::string SuitTexture;
  std::string ValueTexture;
  draw::Colour SuitColor;
};

/// How cards look off the table. Each language has such a file.
struct CardsVisualPresets {
  std::string ValueLangPostfix;  // of the letters on jacks, queens, kings and aces
  std::vector<CardSuitPreset> CardSuitColors;

  JSON(ValueLangPostfix, CardSuitColors)

  /// None, with a word in the log, for a suit that is not there.
  const CardSuitPreset* GetSuitPreset(data::CardSuit suit) const;
  std::optional<CardVisualPreset> GetPreset(data::Card card) const;
};

}  // namespace client
