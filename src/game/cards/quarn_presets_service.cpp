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

/// Falls back to Russian, because the localization may be newer than the client and refer to a file that doesn't exist.
void QuarnPresetsService::SetCardsVisualPresets() {
  auto fileOf = [this](const std::string& id) {
    return _folder / "CardsVisualPresets" / ("CardsVisualPresets_" + id + ".json");
  };
  const std::string* id = _localization->Find("system.name.table_cards_lang_id");
  std::error_code error;
  bool hasFile = id && std::filesystem::exists(fileOf(*id), error);
  if (!hasFile) {
    LogError("Missing table cards lang id!");
  }
  _visualPresets = ReadAsset<client::CardsVisualPresets>(fileOf(hasFile ? *id : "ru"));
  CardsVisualPresetsChanged.Raise();
}

}  // namespace client
