#pragma once

#include <filesystem>

#include "card_faces.h"
#include "cards_movement_presets.h"
#include "cards_visual_presets.h"
#include "engine/core/scope.h"

namespace client {

class CardFacesLoader;
class LocalizationService;

/// Presets for the appearance and movement of cards.
class QuarnPresetsService : public Service {
 public:
  /// `folder` contains the JSON files with the presets.
  explicit QuarnPresetsService(std::filesystem::path folder);

  const client::CardsMovementPresets CardsMovementPresets;

  /// Returns the pictures of the card faces. Blocks until they are loaded.
  const client::CardFaces& CardFaces();

  /// Returns the presets for the player's language.
  const client::CardsVisualPresets& CardsVisualPresets() const { return _visualPresets; }

  /// Raised when the visual presets are reloaded, for example because the language has changed.
  Event<> CardsVisualPresetsChanged;

 private:
  void SetCardsVisualPresets();

  Inject<CardFacesLoader> _facesLoader;
  Inject<LocalizationService> _localization;
  std::filesystem::path _folder;
  client::CardsVisualPresets _visualPresets;
};

}  // namespace client
