/*
 * Displays one slot of the pool and lets the player join the table in it. The widget stores a slot
 * index and a table id, not the table itself, and looks the table up again on each refresh.
 * Comparing the stored id with the current one tells an update of the same table from a new table
 * in the slot, both when redrawing and after the wait in Join.
 */
#include "table_widget.h"

#include "engine/scene/stage.h"
#include "runtime/igame_room_actions.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/presets_service.h"
#include "services/texts/localization_service.h"
#include "tables_pool.h"
#include "util/table_colors_helper.h"

namespace client {

TableWidget::TableWidget() {
  _pool->SlotChanged.Add(this, [this](std::size_t slotIndex) {
    if (slotIndex == _slotIndex) {
      Refresh();
    }
  });
  _localization->Updated.Add(this, &TableWidget::Refresh);
  Clicked.Add(this, &TableWidget::Join);
}

void TableWidget::Show(std::size_t slotIndex) {
  _slotIndex = slotIndex;
  Refresh();
}

void TableWidget::Refresh() {
  const LobbyTable* table = _pool->At(_slotIndex);
  // An update of the same table keeps the seats as they are, so that changes can animate. A free
  // slot resets the id to an empty string, so the next table there counts as new.
  bool isNewTable = table && table->Id != _tableId;
  _tableId = table ? table->Id : "";
  SetInteractable(table != nullptr);
  if (isNewTable) {
    std::ranges::for_each(_seats, &TableWidgetSeat::Clear);
    GetStage().GetPointerInput().CancelInput(GetNode());  // a tap on the previous table must not join this one
  }
  if (table) {  // otherwise, the previous table fades out
    Fill(*table);
  }
  _animator->Set("Open", table != nullptr);
}

void TableWidget::Fill(const LobbyTable& table) {
  const std::string group = GetTableColorGroup(_configsKeeper->LobbyConfig(), table.Bet);
  const data::TablePreset& preset = _presets->GamePresets.GetTablePreset(group);
  _felt->SetFill({preset.WidgetColor, preset.WidgetGlowColor});
  _bet->SetCurrency({data::Currency::Chips, table.Bet});
  _rules->SetText(ToText(table.Rules, *_localization));
  _privateIcon->SetActive(table.IsPrivate);
  _debugLabel->SetActive(table.IsDebug);
  ShowPlayers(table);
}

/// Iterates over the seats in reverse, because every name except the last is followed by a comma.
void TableWidget::ShowPlayers(const LobbyTable& table) {
  // If seats 0 and 2 are taken by A and B, the loop meets B first and shows "B", then shows "A,".
  bool isLastPlayer = true;
  for (int i = static_cast<int>(_seats.size()) - 1; i >= 0; --i) {
    auto player = std::ranges::find(table.Players, i, &data::LobbyPlayerPreview::Seat);
    bool isTaken = player != table.Players.end();
    // A table for 2 hides the seats from index 2 on.
    _seats[i]->SetActive(i < table.Seats);
    _seats[i]->Show(isTaken ? &*player : nullptr);
    _names[i]->SetActive(isTaken);
    if (isTaken) {
      _names[i]->SetData(isLastPlayer ? player->Name : player->Name + ",", player->ProfileStatusId);
      isLastPlayer = false;
    }
  }
}

Task<> TableWidget::Join() {
  _settings->DismissPlayHint();
  SetInteractable(false);
  // A copy, because Refresh can change _tableId during the wait.
  std::string id = _tableId;
  OperationResult result = co_await _roomActions->EnterRoom(id);
  if (id == _tableId) {  // unless the widget shows another table by now
    // After a failure the player can tap again. After a success the button stays disabled.
    SetInteractable(!result.Success);
  }
}

}  // namespace client
