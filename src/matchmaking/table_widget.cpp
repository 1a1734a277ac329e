#include "table_widget.h"

#include "runtime/igame_room_actions.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/presets_service.h"
#include "services/texts/localization_service.h"
#include "tables_pool.h"
#include "util/table_colors_helper.h"

namespace client {

TableWidget::TableWidget() {
  _pool->PlaceChanged.Add(this, &TableWidget::OnPlaceChanged);
  _localization->Updated.Add(this, &TableWidget::Refresh);
  Clicked.Add(this, &TableWidget::Join);
}

void TableWidget::Show(std::size_t place) {
  _place = place;
  OnPlaceChanged(place);
}

void TableWidget::OnPlaceChanged(std::size_t place) {
  if (place != _place) {
    return;
  }
  const LobbyTable* table = _pool->At(place);
  bool isAnother = table && table->Id != _tableId;
  _tableId = table ? table->Id : "";
  SetInteractable(table);
  if (isAnother) {
    std::ranges::for_each(_seats, [](const auto& seat) { seat->Clear(); });
  }
  if (table) {
    Fill(*table);
  }
  _animator->Set("Open", table != nullptr);
}

void TableWidget::Fill(const LobbyTable& table) {
  const std::string group = GetTableColorGroup(_configsKeeper->LobbyConfig(), table.Bet);
  const data::TablePreset& preset = _presets->GamePresets.GetTablePreset(group);
  _felt->SetFill({preset.WidgetColor, preset.WidgetGlowColor});
  _stake->SetCurrency({data::Currency::Chips, table.Bet}, true);
  _rules->SetText(ToText(table.Rules, *_localization));
  _private->SetActive(table.IsPrivate);
  _debug->SetActive(table.IsDebug);
  const char* comma = "";  // but for the last name
  for (int i = static_cast<int>(_seats.size()) - 1; i >= 0; --i) {
    auto player = std::ranges::find(table.Players, i, &data::LobbyPlayerPreview::Seat);
    bool isTaken = player != table.Players.end();
    _seats[i]->SetActive(i < table.Seats);
    _seats[i]->Show(isTaken ? &*player : nullptr);
    _names[i]->SetActive(isTaken);
    if (isTaken) {
      _names[i]->SetData(player->Name + comma, player->ProfileStatusId);
      comma = ",";
    }
  }
}

Task<> TableWidget::Join() {
  _settings->LearnToPlay();
  SetInteractable(false);
  std::string id = _tableId;
  bool isThere = co_await _roomActions->EnterRoom(id);
  if (id == _tableId) {  // else it shows another table by now
    SetInteractable(!isThere);
  }
}

}  // namespace client
