#pragma once

#include "scroll.h"

namespace ui {

using namespace scene;

/// Where an item is to lie: this share of the item at that share of the view.
struct Spot {
  float ofView = 0;
  float ofItem = 0;
};
inline constexpr Spot AtEnd{.ofView = 1, .ofItem = 1};

/// Shows any number of rows, one below the other, of which only those in view exist. What a template has inside is the
/// head: it comes first, as wide as the list, and scrolls along.
///
/// With several `columns`, or as many as there is room for with a `cellWidth`, it is a grid: each item has a cell, and
/// those side by side are as high as the highest. One that `keepsEnd`, as a chat does, begins at its end, and stays
/// there when that moves.
class List : public Scroller {
 public:
  using ShowRow = std::function<Component&(std::size_t index)>;

  List();

  /// An item has got its row. All that pass are told, however fast the list is flung.
  core::Event<std::size_t> RowShown;

  /// Shows each item in a T, with T::Show. The list keeps a vector; a span refers to items that live elsewhere and may
  /// change. Where there are rows already the place is kept; `shift` tells how many items have been added before those
  /// in view.
  template <class T, std::ranges::random_access_range Items>
  void Show(Items items, int shift = 0) {
    std::size_t count = items.size();
    auto show = [this, items = std::move(items)](std::size_t index) -> Component& {
      T& row = Take<T>();
      row.Show(items[index]);
      return row;
    };
    ShowRows(count, std::move(show), shift);
  }

  /// Shows rows of several classes. `show` is called for every row that comes into view, one after the other
  /// however fast the list is flung, and returns it. Rows come from Take: those in view get their items again and stay
  /// active, others are hidden until `show` has filled them. In a grid the `headings` are items that have a row of
  /// their own.
  void ShowRows(std::size_t count, ShowRow show, int shift = 0, std::vector<std::size_t> headings = {});

  /// The shift with which whoever has scrolled sees the same items as before, of those that are shown and those to
  /// come.
  template <class Item>
  int ShiftOf(const std::vector<Item>& shown, const std::vector<Item>& next) const {
    for (const Cell& cell : _cells) {
      if (Before() > 0 && cell.index >= _headCount && cell.index - _headCount < shown.size()) {
        auto before = shown.begin() + static_cast<std::ptrdiff_t>(cell.index - _headCount);
        if (auto now = std::ranges::find(next, *before); now != next.end()) {
          return static_cast<int>((now - next.begin()) - (before - shown.begin()));
        }
      }
    }
    return 0;
  }

  /// A row that has left the view, or else a new one.
  template <class T>
  T& Take() {
    for (auto free = _free.rbegin(); free != _free.rend(); ++free) {
      if (T* row = *free ? (*free)->Find<T>() : nullptr) {
        _free.erase(std::next(free).base());
        return *row;
      }
    }
    return Make<T>(GetNode());
  }

  /// The T that shows an item now. None if it is not in view.
  template <class T>
  T* Find(std::size_t index) const {
    T* found = nullptr;
    ForEach<T>([&](T& row, std::size_t its) { found = its == index ? &row : found; });
    return found;
  }

  /// Calls `visit` for each T in view, with the number of its item.
  template <class T>
  void ForEach(const std::function<void(T& row, std::size_t index)>& visit) const {
    for (const Cell& cell : std::vector(_cells)) {
      if (T* row = cell.node && cell.index >= _headCount ? cell.node->Find<T>() : nullptr) {
        visit(*row, cell.index - _headCount);
      }
    }
  }

  /// Puts an item there, or as near as the ends allow.
  void JumpTo(std::size_t index, Spot spot = {});
  Motion ScrollTo(std::size_t index, float seconds, Spot spot = {});

  const Margins& Padding() const { return _padding; }
  void SetPadding(const Margins& padding);
  void SetColumns(int columns);

  // Estimated where rows do not exist.
  float Before() const override;
  float After() const override;
  void ScrollBy(float distance) override;

  void Arrange(Axis axis) override;

 private:
  struct Cell {
    core::Ref<Node> node;
    std::size_t index;  // of its item; the head counts as the first
    float start;        // of its row, as is the end
    float end;
  };
  using Place = std::vector<Cell>::iterator;

  std::size_t RowOf(std::size_t index) const;
  bool BeginsRow(std::size_t index) const { return RowOf(index) == index; }
  bool HasOneRow() const { return RowOf(_cells.front().index) == RowOf(_cells.back().index); }
  float RowHeight() const { return _rowCount > 0 ? _rowHeights / _rowCount + _spacing : 0; }
  float DistanceTo(std::size_t index, Spot spot) const;
  void Go(std::size_t index, Spot spot);
  void Begin(std::size_t index, float start);
  void Fill();
  void Add(std::size_t index, Place place);
  void Free(const Cell& cell);
  void Remove(Place place);
  void RemoveHidden();
  void SetWidth(const Cell& cell) const;

  Setting<Margins> _padding{"padding"};
  Setting<float> _spacing{"spacing"};
  Setting<float> _cellWidth{"cellWidth"};
  Setting<bool> _keepsEnd{"keepsEnd"};
  std::size_t _columns = Setting<int>("columns", 1);
  Node* const _head;
  const std::size_t _headCount;
  ShowRow _show;
  std::size_t _count = _headCount;
  std::vector<std::size_t> _headings;
  std::vector<Cell> _cells;            // in view
  std::vector<core::Ref<Node>> _free;  // hidden, the last one is used first
  std::vector<std::size_t> _shown;     // of which is still to be told
  std::size_t _first = 0;              // the cell to begin with while there are none, and its start
  float _start = _padding->top;
  float _height = 0;                                  // of the view, when it was last laid out
  std::optional<std::pair<std::size_t, Spot>> _goal;  // of a jump before it had a size
  float _rowHeights = 0;                              // of all rows that there have been
  float _rowCount = 0;
};

}  // namespace ui
