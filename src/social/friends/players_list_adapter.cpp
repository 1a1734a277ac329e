/*
 * Keeps players in categories and flattens them into the rows that the list shows. Adding and
 * inserting change only the categories, and InitAndResetData() then rebuilds the rows.
 * DeletePlayerById(), SetOpenChatByClick() and Clear() call it themselves. Categories and rows
 * share the same Row objects. SetCellType() must be called before any player is shown, because
 * ShowRow() calls the function that it stores.
 */
#include "players_list_adapter.h"

#include <unordered_set>

#include "friend_cell_group_category.h"

namespace client {

void PlayersListAdapter::AddCategory(const Players& players, const std::string& name, bool openChatByClick) {
  auto isOnline = [](const data::PlayerPublic& player) { return player.IsOnline.value_or(false); };
  Players onlineFirst;
  // Two passes keep the given order within each group: A offline, B online, C online becomes B, C,
  // A.
  std::ranges::copy_if(players, std::back_inserter(onlineFirst), isOnline);
  std::ranges::copy_if(players, std::back_inserter(onlineFirst), std::not_fn(isOnline));
  Category& category = _categories.emplace_back(Category{.name = name, .openChatByClick = openChatByClick});
  Insert(onlineFirst, category, Position::End);
}

bool PlayersListAdapter::HasCategory(const std::string& name) const {
  return std::ranges::find(_categories, name, &Category::name) != _categories.end();
}

void PlayersListAdapter::InsertAtCategoryEnd(const std::string& name, const Players& players) {
  auto category = std::ranges::find(_categories, name, &Category::name);
  if (category != _categories.end()) {
    Insert(players, *category, Position::End);
  }
}

void PlayersListAdapter::InsertAtStart(const Players& players, std::size_t categoryIndex) {
  if (categoryIndex < _categories.size()) {
    Insert(players, _categories[categoryIndex], Position::Start);
  }
}

void PlayersListAdapter::InsertAtEnd(const Players& players, std::optional<std::size_t> categoryIndex) {
  std::size_t index = categoryIndex.value_or(_categories.size() - 1);  // out of range if there are no categories
  if (index < _categories.size()) {
    Insert(players, _categories[index], Position::End);
  }
}

/// Removes these players from the list first, because the server may send a player twice, even in different categories.
void PlayersListAdapter::Insert(const Players& players, Category& category, Position position) {
  std::unordered_set<std::int64_t> ids;
  Rows newRows;
  for (const data::PlayerPublic& player : players) {
    // The first entry with an id wins: ids 7, 9, 7 give two rows, for 7 and 9.
    bool isFirst = ids.insert(player.Id).second;
    if (isFirst) {
      newRows.push_back(std::make_shared<Row>(Row{.player = player, .openChatByClick = category.openChatByClick}));
    }
  }
  // This includes the target category, so a player who is already in it moves to the new position.
  for (Category& other : _categories) {
    std::erase_if(other.players, [&](const auto& row) { return ids.contains(row->player.Id); });
  }
  // Taken after the erasing above, which could have invalidated an iterator into this category.
  auto insertionPoint = position == Position::Start ? category.players.begin() : category.players.end();
  category.players.insert(insertionPoint, newRows.begin(), newRows.end());
}

void PlayersListAdapter::DeletePlayerById(std::int64_t playerId) {
  for (Category& category : _categories) {
    std::erase_if(category.players, [&](const auto& row) { return row->player.Id == playerId; });
  }
  InitAndResetData();
}

void PlayersListAdapter::SetOpenChatByClick(std::int64_t playerId, bool openChatByClick) {
  for (const auto& row : _rows) {  // shared with the categories
    if (row->player.Id == playerId) {
      row->openChatByClick = openChatByClick;
    }
  }
  InitAndResetData();
}

void PlayersListAdapter::Clear() {
  _categories.clear();
  InitAndResetData();
}

void PlayersListAdapter::InitAndResetData() {
  Rows rows;
  std::vector<std::size_t> headings;
  for (const Category& category : _categories) {
    if (!category.players.empty()) {
      // The index that the heading is about to get. Two players in the first category and one in
      // the second give headings at 0 and 3.
      headings.push_back(rows.size());
      rows.push_back(std::make_shared<Row>(Row{.heading = category.name}));
      rows.insert(rows.end(), category.players.begin(), category.players.end());
    }
  }
  // Compares the old rows with the new ones, so it must run before `_rows` is replaced.
  int rowsAddedAbove = CountItemsAddedAbove(_rows, rows);
  _rows = std::move(rows);
  // The callback reads `_rows` by index when it is called, so the new rows must already be in
  // place.
  ShowRows(
      _rows.size(), [this](std::size_t index) -> Component& { return ShowRow(*_rows[index]); }, rowsAddedAbove,
      std::move(headings));
}

Component& PlayersListAdapter::ShowRow(const Row& row) {
  // Category names must not be empty, because a heading without text would be taken for a player
  // here.
  if (!row.heading.empty()) {
    auto& heading = TakeRow<FriendCellGroupCategory>();
    heading.ShowHeader(row.heading);
    return heading;
  }
  PlayerTableCell& cell = _takeCell();
  cell.SetData(row.player, row.openChatByClick);
  return cell;
}

}  // namespace client
