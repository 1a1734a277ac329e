#pragma once

#include <filesystem>

#include "card_faces.h"
#include "cards_movement_presets.h"
#include "cards_visual_presets.h"
#include "engine/core/scope.h"

namespace client {

class CardFacesReader;
class LocalizationService;

/// How cards look and move.
class QuarnPresetsService : public Service {
 public:
  /// The documents lie in `folder`.
  explicit QuarnPresetsService(std::filesystem::path folder);

  const client::CardsMovementPresets CardsMovementPresets;

  /// Whoever asks for them before they are read has to wait.
  const client::CardFaces& CardFaces();

  /// In the language of the player.
  const client::CardsVisualPresets& CardsVisualPresets() const { return _visualPresets; }

  /// Faces have other letters now.
  Event<> CardsVisualPresetsChanged;

 private:
  void SetCardsVisualPresets();

  Inject<CardFacesReader> _faces;
  Inject<LocalizationService> _localization;
  std::filesystem::path _folder;
  client::CardsVisualPresets _visualPresets;
};

}  // namespace client
