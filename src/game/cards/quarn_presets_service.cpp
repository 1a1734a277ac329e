#include "quarn_presets_service.h"

#include "card_faces_loader.h"
#include "services/texts/localization_service.h"
#include "util/asset.h"

namespace client {

QuarnPresetsService::QuarnPresetsService(std::filesystem::path folder)
    : CardsMovementPresets(ReadAsset<client::CardsMovementPresets>(folder / "CardsMovementPresets.json")),
      _folder(std::move(folder)) {
  SetCardsVisualPresets();
  _localization->Updated.Add(this, &QuarnPresetsService::SetCardsVisualPresets);
}

const CardFaces& QuarnPresetsService::CardFaces() { return _facesLoader->Faces(); }

/// Loads the presets for the player's language. Uses a fallback if there is no file for it, which can happen if the
/// localization is newer than the client.
void QuarnPresetsService::SetCardsVisualPresets() {
  constexpr const char* FallbackLanguageId = "ru";
  auto getPath = [this](const std::string& languageId) {
    return _folder / "CardsVisualPresets" / ("CardsVisualPresets_" + languageId + ".json");
  };
  const std::string* languageId = _localization->Find("system.name.table_cards_lang_id");
  std::error_code ignoredError;
  bool hasFile = languageId && std::filesystem::exists(getPath(*languageId), ignoredError);
  if (!hasFile) {
    LogError("Missing table cards lang id!");
  }
  _visualPresets = ReadAsset<client::CardsVisualPresets>(getPath(hasFile ? *languageId : FallbackLanguageId));
  CardsVisualPresetsChanged.Raise();
}

}  // namespace client
