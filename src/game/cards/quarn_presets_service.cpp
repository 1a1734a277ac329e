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

void QuarnPresetsService::SetCardsVisualPresets() {
  const std::string* id = _localization->Find("system.name.table_cards_lang_id");
  if (!id) {
    LogError("Missing table cards lang id!");
  }
  std::string name = "CardsVisualPresets_" + (id ? *id : "ru") + ".json";
  _visualPresets = ReadAsset<client::CardsVisualPresets>(_folder / "CardsVisualPresets" / name);
  CardsVisualPresetsChanged.Raise();
}

}  // namespace client
