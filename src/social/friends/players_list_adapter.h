#pragma once

#include "engine/ui/list.h"
#include "player_table_cell.h"

namespace client {

/// Shows players in categories, each with a heading. Empty categories are hidden.
///
///   _players->SetCellType<PlayerInviteTableCell>();
///   _players->AddCategory(friends, "ui.friends.separator.friends", true);
///   _players->InitAndResetData();  // shows all changes
///
/// Headings count as rows in Count() and in the indices of RowShown.
class PlayersListAdapter : public List {
 public:
  using Players = std::vector<data::PlayerPublic>;

  /// `Cell` displays one player, and must derive from PlayerTableCell.
  template <class Cell>
  void SetCellType() {
    _takeCell = [this]() -> PlayerTableCell& { return TakeRow<Cell>(); };
  }

  /// Sorts online players first. `name` is a localization key. If `openChatByClick` is true, tapping a player opens the
  /// chat instead of the profile.
  void AddCategory(const Players& players, const std::string& name, bool openChatByClick);
  bool HasCategory(const std::string& name) const;

  // These keep the order of `players`, and move players who are already in the list. They do nothing if the category
  // does not exist.
  void InsertAtCategoryEnd(const std::string& name, const Players& players);
  void InsertAtStart(const Players& players, std::size_t categoryIndex = 0);
  void InsertAtEnd(const Players& players, std::optional<std::size_t> categoryIndex = {});  // default: the last one

  void DeletePlayerById(std::int64_t playerId);

  /// Sets whether tapping the player opens the chat instead of the profile. The player stays in the same category.
  void SetOpenChatByClick(std::int64_t playerId, bool openChatByClick);

  void Clear();

  void InitAndResetData();

  /// The number of rows, including headings, after the last InitAndResetData().
  std::size_t Count() const { return _rows.size(); }

 private:
  /// A player, or the heading of a category if `heading` is not empty.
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

  enum class Position { Start, End };

  void Insert(const Players& players, Category& category, Position position);
  Component& ShowRow(const Row& row);

  std::function<PlayerTableCell&()> _takeCell;
  std::vector<Category> _categories;
  Rows _rows;
};

}  // namespace client
