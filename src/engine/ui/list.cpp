#include "list.h"

#include "engine/scene/stage.h"

namespace ui {

List::List()
    : Scroller(Height),
      _header(GetNode().Children().empty() ? nullptr : GetNode().Children().front()),
      _headerCount(_header ? 1 : 0),
      _headings(_headerCount, 0) {}

void List::ShowRows(std::size_t count, RowProvider provider, int shift, std::vector<std::size_t> headings) {
  bool staysAtEnd = _keepsEnd && DistanceToEnd() < 1;
  _itemCount = _headerCount + count;
  _rowProvider = std::move(provider);
  _headings = std::move(headings);
  if (_header) {
    std::ranges::for_each(_headings, [](std::size_t& heading) { ++heading; });
    _headings.insert(_headings.begin(), 0);
  }
  if (_cells.empty()) {
    ResetCells(staysAtEnd ? _itemCount : 0, _padding->top);
  } else {
    auto first = static_cast<int>(_cells.front().index);
    auto headerCount = static_cast<int>(_headerCount);
    ResetCells(first < headerCount ? first : std::max(first + shift, headerCount), _cells.front().start);
  }
  if (staysAtEnd && count > 0) {
    JumpTo(count - 1, {1, 1});
  } else {
    Scrolled.Raise();
  }
}

void List::JumpTo(std::size_t index, ScrollAlignment alignment) {
  GetStage().LayOut();
  Stop();
  if (GetNode().Size(Height) <= 0) {
    _pendingJump = {index, alignment};
    return;
  }
  ApplyJump(index, alignment);
}

void List::ApplyJump(std::size_t index, ScrollAlignment alignment) {
  if (!Find<Component>(index)) {
    ResetCells(_headerCount + index, _padding->top);
  }
  ScrollBy(DistanceTo(index, alignment));
  ScrollBy(-Overshoot());
}

/// If the item is far away, first jumps to a point two view heights away from it.
Motion List::ScrollTo(std::size_t index, float seconds, ScrollAlignment alignment) {
  GetStage().LayOut();
  float animatedDistance = 2 * GetNode().Size(Height);
  float distance = DistanceTo(index, alignment);
  if (std::abs(distance) > 2 * animatedDistance) {
    JumpTo(index, alignment);
    ScrollBy(distance > 0 ? -animatedDistance : animatedDistance);
    ScrollBy(-Overshoot());
  }
  return AnimateScroll(seconds, [this, index, alignment]() -> float {
    return std::clamp(DistanceTo(index, alignment), std::min(-DistanceToStart(), 0.0f),
                      std::max(DistanceToEnd(), 0.0f));
  });
}

float List::DistanceTo(std::size_t index, ScrollAlignment alignment) const {
  if (_cells.empty()) {
    return 0;
  }
  index += _headerCount;
  auto found = std::ranges::lower_bound(_cells, index, {}, &Cell::index);
  const Cell& nearest = found == _cells.end() ? _cells.back() : *found;
  float rows = (static_cast<float>(index) - static_cast<float>(nearest.index)) / static_cast<float>(_columns);
  float start = nearest.start + rows * RowHeight();
  float viewHeight = GetNode().Size(Height) - _padding->top - _padding->bottom;
  return start + (nearest.end - nearest.start) * alignment.itemFraction - _padding->top -
         viewHeight * alignment.viewFraction;
}

void List::SetPadding(const Margins& padding) {
  float distanceToStart = std::max(DistanceToStart(), 0.0f);
  bool staysAtEnd = _keepsEnd && DistanceToEnd() < 1;
  float paddingChange = padding.top - _padding->top;
  _padding = padding;
  GetNode().RequestLayout();
  if (_cells.empty()) {
    _firstItemStart += paddingChange;
    return;
  }
  GetStage().LayOut();
  ScrollBy(staysAtEnd ? DistanceToEnd() : distanceToStart == 0 ? -DistanceToStart() : 0);
  ScrollBy(-Overshoot());
}

void List::SetColumns(int columns) {
  if (_columns == static_cast<std::size_t>(columns)) {
    return;
  }
  _columns = static_cast<std::size_t>(columns);
  if (!_cells.empty()) {
    ResetCells(_cells.front().index, _cells.front().start);
  }
}

void List::ScrollBy(float distance) {
  for (Cell& cell : _cells) {
    cell.start -= distance;
    cell.end -= distance;
  }
  FillView();
  if (distance != 0) {
    Scrolled.Raise();
  }
}

float List::DistanceToStart() const {
  if (_cells.empty()) {
    return 0;
  }
  auto rows = static_cast<float>((_cells.front().index + _columns - 1) / _columns);
  return _padding->top - _cells.front().start + rows * RowHeight();
}

float List::DistanceToEnd() const {
  if (_cells.empty()) {
    return 0;
  }
  auto rows = static_cast<float>((_itemCount - 1 - _cells.back().index + _columns - 1) / _columns);
  return _cells.back().end + rows * RowHeight() + _padding->bottom - GetNode().Size(Height);
}

/// Returns the first item in the same row.
std::size_t List::FirstInRow(std::size_t index) const {
  auto next = std::ranges::upper_bound(_headings, index);
  if (next == _headings.begin()) {
    return index - index % _columns;
  }
  std::size_t heading = *std::prev(next);
  return index == heading ? index : index - (index - heading - 1) % _columns;
}

/// Recreates the cells, starting with the item at `index`. Frees the old rows in reverse order, so that each is reused
/// for the same item and stays active.
void List::ResetCells(std::size_t index, float start) {
  for (; !_cells.empty(); _cells.pop_back()) {
    FreeRow(_cells.back());
  }
  _firstItem = index;
  _firstItemStart = start;
  FillView();
  for (const core::WeakRef<Node>& node : std::vector(_freeRows)) {
    if (node) {
      node->SetActive(false);
    }
  }
  if (_header && (_cells.empty() || _cells.front().index > 0)) {
    _header->SetActive(false);
  }
  GetNode().RequestLayout();
}

/// Adds cells one by one until they fill the view, and removes the rows that have left it.
void List::FillView() {
  float height = GetNode().Size(Height);
  if (_itemCount == 0 || height <= 0) {
    return;
  }
  if (_cells.empty()) {
    AddCell(FirstInRow(std::min(_firstItem, _itemCount - 1)), _cells.end());
  }
  RemoveHiddenCells();
  while (_cells.back().index + 1 < _itemCount &&
         (!BeginsRow(_cells.back().index + 1) || _cells.back().end + _spacing < height)) {
    AddCell(_cells.back().index + 1, _cells.end());
    RemoveHiddenCells();
  }
  while (_cells.front().index > 0 && (!BeginsRow(_cells.front().index) || _cells.front().start - _spacing > 0)) {
    AddCell(_cells.front().index - 1, _cells.begin());
    RemoveHiddenCells();
  }
  for (const Cell& cell : _cells) {
    if (cell.node) {
      cell.node->SetBounds(Height, cell.start, cell.end - cell.start);
    }
  }
  for (std::size_t index : std::exchange(_newlyShownItems, {})) {
    RowShown.Raise(index);
  }
}

void List::AddCell(std::size_t index, CellIterator position) {
  if (index >= _headerCount) {
    _newlyShownItems.push_back(index - _headerCount);
  }
  Node& node = index < _headerCount ? *_header : _rowProvider(index - _headerCount).GetNode();
  node.SetActive(true);
  Cell cell{&node, index, _firstItemStart, _firstItemStart};
  SetCellWidth(cell);
  node.LayOut();
  float height = node.Size(Height);
  const Cell* neighbour = _cells.empty() ? nullptr : position == _cells.end() ? &_cells.back() : &_cells.front();
  if (neighbour && FirstInRow(neighbour->index) == FirstInRow(index)) {
    cell.start = neighbour->start;
    cell.end = neighbour->end;
  } else {
    if (neighbour) {
      cell.start = position == _cells.end() ? neighbour->end + _spacing : neighbour->start - _spacing - height;
    }
    cell.end = cell.start + height;
    _totalRowHeight += height;
    ++_measuredRowCount;
  }
  _cells.insert(position, cell);
}

void List::FreeRow(const Cell& cell) {
  if (cell.node && cell.node.Get() != _header) {
    _freeRows.push_back(cell.node);
  }
}

void List::RemoveCell(CellIterator position) {
  core::WeakRef<Node> node = position->node;
  FreeRow(*position);
  _cells.erase(position);
  if (node) {
    node->SetActive(false);
  }
}

void List::RemoveHiddenCells() {
  while (_cells.front().end < 0 && !HasOneRow()) {
    RemoveCell(_cells.begin());
  }
  while (_cells.back().start > GetNode().Size(Height) && !HasOneRow()) {
    RemoveCell(_cells.end() - 1);
  }
}

void List::SetCellWidth(const Cell& cell) const {
  float width = GetNode().Size(Width);
  if (cell.index < _headerCount) {
    cell.node->SetBounds(Width, 0, width);
    return;
  }
  float availableWidth = width - _padding->left - _padding->right;
  if (std::ranges::binary_search(_headings, cell.index)) {
    cell.node->SetBounds(Width, _padding->left, availableWidth);
    return;
  }
  float step = (availableWidth + _spacing) / static_cast<float>(_columns);
  float start = _padding->left + step * static_cast<float>(cell.index - FirstInRow(cell.index));
  cell.node->SetBounds(Width, start, step - _spacing);
}

/// With `keepsEnd`, the list also stays at its end when the view shrinks, for example when the keyboard opens.
void List::Arrange(Axis axis) {
  std::erase_if(_cells, [](const Cell& cell) { return !cell.node; });  // something else has destroyed these rows
  if (axis == Width) {
    if (_cellWidth > 0) {
      float availableWidth = GetNode().Size(Width) - _padding->left - _padding->right + _spacing;
      SetColumns(std::max(static_cast<int>(availableWidth / (_cellWidth + _spacing)), 1));
    }
    std::ranges::for_each(_cells, [this](const Cell& cell) { SetCellWidth(cell); });
    return;
  }
  float height = GetNode().Size(Height);
  bool staysAtEnd =
      _keepsEnd && _lastViewHeight > 0 && _lastViewHeight != height && DistanceToEnd() + height - _lastViewHeight < 1;
  _lastViewHeight = height;
  float start = _cells.empty() ? 0 : _cells.front().start;
  for (auto first = _cells.begin(); first != _cells.end();) {
    auto isInSameRow = [&](const Cell& other) { return FirstInRow(other.index) == FirstInRow(first->index); };
    auto rowEnd = std::find_if_not(first, _cells.end(), isInSameRow);
    float rowHeight = 0;
    std::for_each(first, rowEnd,
                  [&](const Cell& cell) { rowHeight = std::max(rowHeight, cell.node->PreferredSize(Height)); });
    for (; first != rowEnd; ++first) {
      first->start = start;
      first->end = start + rowHeight;
    }
    start += rowHeight + _spacing;
  }
  FillView();
  if (staysAtEnd && _itemCount > _headerCount) {
    ApplyJump(_itemCount - _headerCount - 1,
              {1, 1});  // the last item may have left the view, and be taller than estimated
  }
  if (_pendingJump && height > 0) {
    auto [index, alignment] = *std::exchange(_pendingJump, {});
    ApplyJump(index, alignment);
  }
}

}  // namespace ui
