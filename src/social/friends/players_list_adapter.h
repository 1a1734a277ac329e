#pragma once

#include "engine/ui/list.h"
#include "player_table_cell.h"

namespace client {

/// Shows players under the headings of their categories. One without players is not shown.
///
///   _players->SetCells<PlayerInviteTableCell>();
///   _players->AddCategory(friends, "ui.friends.separator.friends", true);
///   _players->InitAndResetData();  // when all has been changed
///
/// RowShown tells which rows have come into view. Headings count as rows.
class PlayersListAdapter : public List {
 public:
  using Players = std::vector<data::PlayerPublic>;

  /// In what players are shown: a PlayerTableCell.
  template <class Cell>
  void SetCells() {
    _take = [this]() -> PlayerTableCell& { return Take<Cell>(); };
  }

  /// Those who are online come first. The name is the key of a text. `openChatByClick` is for friends.
  void AddCategory(const Players& players, const std::string& name, bool openChatByClick);

  // These keep the order of the players. One who is there already moves. A category that is not there takes nobody.
  void InsertAtCategoryEnd(const std::string& name, const Players& players);
  void InsertAtStart(const Players& players, std::size_t category = 0);
  void InsertAtEnd(const Players& players, std::optional<std::size_t> category = {});  // the last one, without any

  void DeletePlayerById(std::int64_t playerId);

  /// Shows at once whether a player is a friend now. He stays in his category.
  void SetOpenChatByClick(std::int64_t playerId, bool openChatByClick);

  /// Shows nothing any more, at once.
  void Clear();

  void InitAndResetData();

  /// All rows that InitAndResetData has shown, with the headings.
  std::size_t Count() const { return _rows.size(); }

 private:
  /// A player or, without one, the heading of a category.
  struct Row {
    std::string heading;
    data::PlayerPublic player;
    bool openChatByClick = false;
  };
  using Rows = std::vector<std::shared_ptr<Row>>;

  struct Category {
    std::string name;
    bool openChatByClick;
    Rows players;
  };

  void Insert(Category& category, bool isAtStart, const Players& players);
  Component& ShowRow(const Row& row);

  std::function<PlayerTableCell&()> _take;
  std::vector<Category> _categories;
  Rows _rows;
};

}  // namespace client
