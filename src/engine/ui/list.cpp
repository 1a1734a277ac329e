#include "list.h"

#include "engine/scene/stage.h"

namespace ui {

List::List()
    : Scroller(Height),
      _head(GetNode().Children().empty() ? nullptr : GetNode().Children().front()),
      _headCount(_head ? 1 : 0),
      _headings(_headCount, 0) {}

void List::ShowRows(std::size_t count, ShowRow show, int shift, std::vector<std::size_t> headings) {
  bool staysAtEnd = _keepsEnd && After() < 1;
  _count = _headCount + count;
  _show = std::move(show);
  _headings = std::move(headings);
  if (_head) {
    std::ranges::for_each(_headings, [](std::size_t& heading) { ++heading; });
    _headings.insert(_headings.begin(), 0);
  }
  if (_cells.empty()) {
    Begin(staysAtEnd ? _count : 0, _padding->top);
  } else {
    auto first = static_cast<int>(_cells.front().index);
    auto headCount = static_cast<int>(_headCount);
    Begin(first < headCount ? first : std::max(first + shift, headCount), _cells.front().start);
  }
  if (staysAtEnd && count > 0) {
    JumpTo(count - 1, {1, 1});
  } else {
    Scrolled.Raise();
  }
}

void List::JumpTo(std::size_t index, Spot spot) {
  GetStage().LayOut();
  Stop();
  if (GetNode().Size(Height) <= 0) {
    _goal = {index, spot};
    return;
  }
  Go(index, spot);
}

void List::Go(std::size_t index, Spot spot) {
  if (!Find<Component>(index)) {
    Begin(_headCount + index, _padding->top);
  }
  ScrollBy(DistanceTo(index, spot));
  ScrollBy(-Overshoot());
}

/// What is far away is not passed row by row: it begins two views from its goal.
Motion List::ScrollTo(std::size_t index, float seconds, Spot spot) {
  GetStage().LayOut();
  float near = 2 * GetNode().Size(Height);
  float distance = DistanceTo(index, spot);
  if (std::abs(distance) > 2 * near) {
    JumpTo(index, spot);
    ScrollBy(distance > 0 ? -near : near);
    ScrollBy(-Overshoot());
  }
  return Glide(seconds, [this, index, spot]() -> float {
    return std::clamp(DistanceTo(index, spot), std::min(-Before(), 0.0f), std::max(After(), 0.0f));
  });
}

float List::DistanceTo(std::size_t index, Spot spot) const {
  if (_cells.empty()) {
    return 0;
  }
  index += _headCount;
  auto found = std::ranges::lower_bound(_cells, index, {}, &Cell::index);
  const Cell& nearest = found == _cells.end() ? _cells.back() : *found;
  float rows = (static_cast<float>(index) - static_cast<float>(nearest.index)) / static_cast<float>(_columns);
  float start = nearest.start + rows * RowHeight();
  float room = GetNode().Size(Height) - _padding->top - _padding->bottom;
  return start + (nearest.end - nearest.start) * spot.ofItem - _padding->top - room * spot.ofView;
}

void List::SetPadding(const Margins& padding) {
  float before = std::max(Before(), 0.0f);
  bool staysAtEnd = _keepsEnd && After() < 1;
  float more = padding.top - _padding->top;
  _padding = padding;
  GetNode().MarkLayout();
  if (_cells.empty()) {
    _start += more;
    return;
  }
  GetStage().LayOut();
  ScrollBy(staysAtEnd ? After() : before == 0 ? -Before() : 0);
  ScrollBy(-Overshoot());
}

void List::SetColumns(int columns) {
  if (_columns == static_cast<std::size_t>(columns)) {
    return;
  }
  _columns = static_cast<std::size_t>(columns);
  if (!_cells.empty()) {
    Begin(_cells.front().index, _cells.front().start);
  }
}

void List::ScrollBy(float distance) {
  for (Cell& cell : _cells) {
    cell.start -= distance;
    cell.end -= distance;
  }
  Fill();
  if (distance != 0) {
    Scrolled.Raise();
  }
}

float List::Before() const {
  if (_cells.empty()) {
    return 0;
  }
  auto rows = static_cast<float>((_cells.front().index + _columns - 1) / _columns);
  return _padding->top - _cells.front().start + rows * RowHeight();
}

float List::After() const {
  if (_cells.empty()) {
    return 0;
  }
  auto rows = static_cast<float>((_count - 1 - _cells.back().index + _columns - 1) / _columns);
  return _cells.back().end + rows * RowHeight() + _padding->bottom - GetNode().Size(Height);
}

/// The first item of its row.
std::size_t List::RowOf(std::size_t index) const {
  auto next = std::ranges::upper_bound(_headings, index);
  if (next == _headings.begin()) {
    return index - index % _columns;
  }
  std::size_t heading = *std::prev(next);
  return index == heading ? index : index - (index - heading - 1) % _columns;
}

/// The first row is used first, so that each gets its item again. Those that do stay active all the time.
void List::Begin(std::size_t index, float start) {
  for (; !_cells.empty(); _cells.pop_back()) {
    Free(_cells.back());
  }
  _first = index;
  _start = start;
  Fill();
  for (const core::Ref<Node>& node : std::vector(_free)) {
    if (node) {
      node->SetActive(false);
    }
  }
  if (_head && (_cells.empty() || _cells.front().index > 0)) {
    _head->SetActive(false);
  }
  GetNode().MarkLayout();
}

/// Adds cells one by one until they fill the view, and removes the rows that have left it.
void List::Fill() {
  float height = GetNode().Size(Height);
  if (_count == 0 || height <= 0) {
    return;
  }
  if (_cells.empty()) {
    Add(RowOf(std::min(_first, _count - 1)), _cells.end());
  }
  RemoveHidden();
  while (_cells.back().index + 1 < _count &&
         (!BeginsRow(_cells.back().index + 1) || _cells.back().end + _spacing < height)) {
    Add(_cells.back().index + 1, _cells.end());
    RemoveHidden();
  }
  while (_cells.front().index > 0 && (!BeginsRow(_cells.front().index) || _cells.front().start - _spacing > 0)) {
    Add(_cells.front().index - 1, _cells.begin());
    RemoveHidden();
  }
  for (const Cell& cell : _cells) {
    if (cell.node) {
      cell.node->Put(Height, cell.start, cell.end - cell.start);
    }
  }
  for (std::size_t index : std::exchange(_shown, {})) {
    RowShown.Raise(index);
  }
}

void List::Add(std::size_t index, Place place) {
  if (index >= _headCount) {
    _shown.push_back(index - _headCount);
  }
  Node& node = index < _headCount ? *_head : _show(index - _headCount).GetNode();
  node.SetActive(true);
  Cell cell{&node, index, _start, _start};
  SetWidth(cell);
  node.LayOut();
  float height = node.Size(Height);
  const Cell* next = _cells.empty() ? nullptr : place == _cells.end() ? &_cells.back() : &_cells.front();
  if (next && RowOf(next->index) == RowOf(index)) {
    cell.start = next->start;
    cell.end = next->end;
  } else {
    if (next) {
      cell.start = place == _cells.end() ? next->end + _spacing : next->start - _spacing - height;
    }
    cell.end = cell.start + height;
    _rowHeights += height;
    ++_rowCount;
  }
  _cells.insert(place, cell);
}

void List::Free(const Cell& cell) {
  if (cell.node && cell.node.Get() != _head) {
    _free.push_back(cell.node);
  }
}

void List::Remove(Place place) {
  core::Ref<Node> node = place->node;
  Free(*place);
  _cells.erase(place);
  if (node) {
    node->SetActive(false);
  }
}

void List::RemoveHidden() {
  while (_cells.front().end < 0 && !HasOneRow()) {
    Remove(_cells.begin());
  }
  while (_cells.back().start > GetNode().Size(Height) && !HasOneRow()) {
    Remove(_cells.end() - 1);
  }
}

void List::SetWidth(const Cell& cell) const {
  float width = GetNode().Size(Width);
  if (cell.index < _headCount) {
    cell.node->Put(Width, 0, width);
    return;
  }
  float room = width - _padding->left - _padding->right;
  if (std::ranges::binary_search(_headings, cell.index)) {
    cell.node->Put(Width, _padding->left, room);
    return;
  }
  float step = (room + _spacing) / static_cast<float>(_columns);
  float start = _padding->left + step * static_cast<float>(cell.index - RowOf(cell.index));
  cell.node->Put(Width, start, step - _spacing);
}

/// One that keeps its end also does when its view becomes smaller, as it does for a keyboard.
void List::Arrange(Axis axis) {
  std::erase_if(_cells, [](const Cell& cell) { return !cell.node; });  // somebody has destroyed them
  if (axis == Width) {
    if (_cellWidth > 0) {
      float room = GetNode().Size(Width) - _padding->left - _padding->right + _spacing;
      SetColumns(std::max(static_cast<int>(room / (_cellWidth + _spacing)), 1));
    }
    std::ranges::for_each(_cells, [this](const Cell& cell) { SetWidth(cell); });
    return;
  }
  float height = GetNode().Size(Height);
  bool staysAtEnd = _keepsEnd && _height > 0 && _height != height && After() + height - _height < 1;
  _height = height;
  float start = _cells.empty() ? 0 : _cells.front().start;
  for (auto first = _cells.begin(); first != _cells.end();) {
    auto isBeside = [&](const Cell& other) { return RowOf(other.index) == RowOf(first->index); };
    auto next = std::find_if_not(first, _cells.end(), isBeside);
    float rowHeight = 0;
    std::for_each(first, next, [&](const Cell& cell) { rowHeight = std::max(rowHeight, cell.node->Fit(Height)); });
    for (; first != next; ++first) {
      first->start = start;
      first->end = start + rowHeight;
    }
    start += rowHeight + _spacing;
  }
  Fill();
  if (staysAtEnd && _count > _headCount) {
    Go(_count - _headCount - 1, {1, 1});  // which may have left the view, and be higher than others
  }
  if (_goal && height > 0) {
    auto [index, spot] = *std::exchange(_goal, {});
    Go(index, spot);
  }
}

}  // namespace ui
