#include "quarn_presets_service.h"

#include "card_faces_reader.h"
#include "services/texts/localization_service.h"
#include "util/asset.h"

namespace client {

QuarnPresetsService::QuarnPresetsService(std::filesystem::path folder)
    : CardsMovementPresets(ReadAsset<client::CardsMovementPresets>(folder / "CardsMovementPresets.json")),
      _folder(std::move(folder)) {
  SetCardsVisualPresets();
  _localization->Updated.Add(this, &QuarnPresetsService::SetCardsVisualPresets);
}

const CardFaces& QuarnPresetsService::CardFaces() { return _faces->Faces(); }

/// The texts may be newer than the client, and name letters that it lacks.
void QuarnPresetsService::SetCardsVisualPresets() {
  auto fileOf = [this](const std::string& id) {
    return _folder / "CardsVisualPresets" / ("CardsVisualPresets_" + id + ".json");
  };
  const std::string* id = _localization->Find("system.name.table_cards_lang_id");
  std::error_code isUnusable;
  bool isThere = id && std::filesystem::exists(fileOf(*id), isUnusable);
  if (!isThere) {
    LogError("Missing table cards lang id!");
  }
  _visualPresets = ReadAsset<client::CardsVisualPresets>(fileOf(isThere ? *id : "ru"));
  CardsVisualPresetsChanged.Raise();
}

}  // namespace client
