#pragma once

#include "scroll_view.h"

namespace ui {

using namespace scene;

/// Defines where an item ends up after scrolling to it. The point at `itemFraction` of its height is placed at
/// `viewFraction` of the view's height.
struct ScrollAlignment {
  float viewFraction = 0;
  float itemFraction = 0;
};
inline constexpr ScrollAlignment AtEnd{.viewFraction = 1, .itemFraction = 1};

/// For the first item: the list stops at its start, where its header is visible.
inline constexpr ScrollAlignment BelowHeader{.viewFraction = 1};

/// A list that creates only the rows in view. The content of its template, if any, is used as a header. The header is
/// as wide as the list and scrolls with it.
///
/// With several `columns`, or with a `cellWidth` from which their number is computed, the list is a grid. Each row is
/// as tall as its tallest cell. With `keepsEnd`, as in a chat, the list opens at its end, and stays there when items
/// are added.
class List : public Scroller {
 public:
  using RowProvider = std::function<Component&(std::size_t index)>;

  List();

  /// Raised with the index of an item when it comes into view, and again when Show replaces the items in view. The
  /// player can't scroll so fast that an item is skipped, but JumpTo and ScrollTo may skip some.
  core::Event<std::size_t> RowShown;

  /// Shows each item in a row of class T, by calling T::Show. The list stores its own copy of a vector, while a span
  /// refers to the original items, which may change later. If items were added above those in view, pass how many as
  /// `itemsAddedAbove`, so that the same items stay in view.
  template <class T, std::ranges::random_access_range Items>
  void Show(Items items, int itemsAddedAbove = 0) {
    std::size_t count = items.size();
    auto show = [this, items = std::move(items)](std::size_t index) -> Component& {
      T& row = TakeRow<T>();
      row.Show(items[index]);
      return row;
    };
    ShowRows(count, std::move(show), itemsAddedAbove);
  }

  /// Like Show, but the rows can have different classes. `provider` is called for each item that comes into view. It
  /// must get a row from TakeRow, fill it and return it. Rows in view stay active and get the same items again. In a
  /// grid, `headings` are the indices of the items that take up a whole row.
  void ShowRows(std::size_t count, RowProvider provider, int itemsAddedAbove = 0,
                std::vector<std::size_t> headings = {});

  /// Compares the old items with the new ones. Returns how many items were added above those in view. The number is
  /// negative if items were removed. Returns 0 if the list is at its start, so that new items appear there.
  template <class Item>
  int CountItemsAddedAbove(const std::vector<Item>& shownItems, const std::vector<Item>& newItems) const {
    if (DistanceToStart() <= 0) {
      return 0;
    }
    for (const Cell& cell : _cells) {
      if (cell.index < _headerCount || cell.index >= _headerCount + shownItems.size()) {
        continue;
      }
      std::size_t oldIndex = cell.index - _headerCount;
      auto newItem = std::ranges::find(newItems, shownItems[oldIndex]);
      if (newItem != newItems.end()) {
        return static_cast<int>(newItem - newItems.begin()) - static_cast<int>(oldIndex);
      }
    }
    return 0;
  }

  /// Reuses a row that has left the view, or creates a new one.
  template <class T>
  T& TakeRow() {
    for (std::size_t i = _freeRows.size(); i-- > 0;) {
      Node* node = _freeRows[i].Get();
      if (T* row = node ? node->Find<T>() : nullptr) {
        _freeRows.erase(_freeRows.begin() + static_cast<std::ptrdiff_t>(i));
        return *row;
      }
    }
    return Make<T>(GetNode());
  }

  /// Returns the row that shows this item, or null if the item is not in view.
  template <class T>
  T* Find(std::size_t index) const {
    T* found = nullptr;
    ForEachVisible<T>([&](T& row, std::size_t rowIndex) {
      if (rowIndex == index) {
        found = &row;
      }
    });
    return found;
  }

  /// Calls `visit` for each row of class T in view, with the index of its item.
  template <class T>
  void ForEachVisible(const std::function<void(T& row, std::size_t index)>& visit) const {
    for (const Cell& cell : std::vector(_cells)) {  // a copy, because `visit` may change the list
      bool hasItem = cell.node && cell.index >= _headerCount;
      if (T* row = hasItem ? cell.node->Find<T>() : nullptr) {
        visit(*row, cell.index - _headerCount);
      }
    }
  }

  /// Scrolls to an item immediately, as far as the ends of the list allow.
  void JumpTo(std::size_t index, ScrollAlignment alignment = {});
  Motion ScrollTo(std::size_t index, float seconds, ScrollAlignment alignment = {});

  const Margins& Padding() const { return _padding; }
  void SetPadding(const Margins& padding);
  void SetColumns(int columns);

  // These distances are estimates, because rows out of view may not exist yet.
  float DistanceToStart() const override;
  float DistanceToEnd() const override;
  void ScrollBy(float distance) override;

  void Arrange(Axis axis) override;

 private:
  struct Cell {
    core::WeakRef<Node> node;
    std::size_t index;  // of its item, where the header counts as the first
    float start = 0;    // of its row, like `end`
    float end = 0;
  };
  using CellIterator = std::vector<Cell>::iterator;

  bool ShouldStayAtEnd() const { return _keepsEnd && DistanceToEnd() < 1; }
  std::size_t FirstInRow(std::size_t index) const;
  bool BeginsRow(std::size_t index) const { return FirstInRow(index) == index; }
  bool HasOneRow() const { return FirstInRow(_cells.front().index) == FirstInRow(_cells.back().index); }
  float EstimateHeight(std::size_t itemCount) const;
  float AverageRowHeight() const;
  float DistanceTo(std::size_t index, ScrollAlignment alignment) const;
  void ApplyJump(std::size_t index, ScrollAlignment alignment);
  void ResetCells(std::size_t index, float start);
  void FillView();
  bool HasGapBefore() const;
  bool HasGapAfter() const;
  void AddCell(std::size_t index);
  float StartOfNewRow(CellIterator position, float height) const;
  void FreeRow(const Cell& cell);
  void RemoveCell(CellIterator position);
  void RemoveHiddenCells();
  void SetHorizontalBounds(const Cell& cell) const;
  void ArrangeColumns();
  void ArrangeRows();
  void StackRows();

  Setting<Margins> _padding{"padding"};
  Setting<float> _spacing{"spacing"};
  Setting<float> _minCellWidth{"cellWidth"};
  Setting<bool> _keepsEnd{"keepsEnd"};
  std::size_t _columns = std::max<int>(Setting<int>("columns", 1), 1);
  Node* const _header;
  const std::size_t _headerCount;
  RowProvider _rowProvider;
  std::size_t _totalCount = _headerCount;      // of the header and all items
  std::vector<std::size_t> _headings;          // indices of the cells that have a row of their own, such as the header
  std::vector<Cell> _cells;                    // in view
  std::vector<core::WeakRef<Node>> _freeRows;  // hidden; the last one is reused first
  std::vector<std::size_t> _newlyShownItems;   // items for which RowShown has not been raised yet
  // Where to begin while there are no cells: the first one shows this item at this position, with the others around it.
  std::size_t _firstItem = 0;
  float _firstItemStart = _padding->top;
  float _lastViewHeight = 0;                                            // at the last layout
  std::optional<std::pair<std::size_t, ScrollAlignment>> _pendingJump;  // JumpTo was called before the list had a size
  float _totalRowHeight = 0;  // sum of all rows created so far, to estimate the others
  float _measuredRowCount = 0;
};

}  // namespace ui
