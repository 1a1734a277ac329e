#pragma once

#include "scroll.h"

namespace ui {

using namespace scene;

/// Shows any number of rows, one below the other, of which only those in view exist. With several columns it is a grid:
/// each item has a cell, and those side by side are as high as the highest. What a template has inside is the head: it
/// comes first, as wide as the list, and scrolls along.
class List : public Scroller {
 public:
  using ShowRow = std::function<Component&(std::size_t index)>;

  List();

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

  /// The same for rows of several classes. `show` is called for every row that comes into view, one after the other
  /// however fast the list is flung, and returns it. Rows come from Take, and are hidden until `show` has filled them.
  void ShowRows(std::size_t count, ShowRow show, int shift = 0);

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

  /// Puts a row at the top, or as near as the end allows.
  void JumpTo(std::size_t index);

  void ScrollBy(float distance) override;
  float Overshoot() const override;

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
  bool HasOneRow() const { return RowOf(_cells.front().index) == RowOf(_cells.back().index); }
  void Begin(std::size_t index, float start);
  void Fill();
  void Add(std::size_t index, Place place);
  void Remove(Place place);
  void RemoveHidden();
  void SetWidth(const Cell& cell) const;

  Setting<Margins> _padding{"padding"};
  Setting<float> _spacing{"spacing"};
  const std::size_t _columns = Setting<int>("columns", 1);
  Node* const _head;
  const std::size_t _headCount;
  ShowRow _show;
  std::size_t _count = _headCount;
  std::vector<Cell> _cells;            // in view
  std::vector<core::Ref<Node>> _free;  // hidden, the last one is used first
  std::size_t _first = 0;              // the cell to begin with while there are none, and its start
  float _start = _padding->top;
};

}  // namespace ui
