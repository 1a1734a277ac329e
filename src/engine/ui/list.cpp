#include "list.h"

#include "engine/scene/stage.h"

namespace ui {

List::List()
    : Scroller(Height),
      _header(GetNode().Children().empty() ? nullptr : GetNode().Children().front()),
      _headerCount(_header ? 1 : 0) {}

void List::ShowRows(std::size_t count, RowProvider provider, int itemsAddedAbove, std::vector<std::size_t> headings) {
  bool staysAtEnd = ShouldStayAtEnd();
  _totalCount = _headerCount + count;
  _rowProvider = std::move(provider);
  _headings = std::move(headings);
  if (_header) {
    for (std::size_t& heading : _headings) {
      ++heading;
    }
    _headings.insert(_headings.begin(), 0);
  }
  if (_cells.empty()) {
    ResetCells(staysAtEnd ? _totalCount : 0, _padding->top);
  } else {
    std::size_t firstIndex = _cells.front().index;
    bool isHeaderInView = firstIndex < _headerCount;
    if (!isHeaderInView) {
      int newIndex = static_cast<int>(firstIndex) + itemsAddedAbove;
      firstIndex = static_cast<std::size_t>(std::max(newIndex, static_cast<int>(_headerCount)));
    }
    ResetCells(firstIndex, _cells.front().start);
  }
  if (staysAtEnd && count > 0) {
    JumpTo(count - 1, AtEnd);
  } else {
    Scrolled.Raise();  // because the distances to both ends may have changed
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
  bool isInView = Find<Component>(index) != nullptr;
  if (!isInView) {
    ResetCells(_headerCount + index, _padding->top);
  }
  ScrollBy(DistanceTo(index, alignment));
  RemoveOvershoot();
}

/// Scrolls to an item. If it is far away, first jumps closer, so that only the last part of the way is animated.
Motion List::ScrollTo(std::size_t index, float seconds, ScrollAlignment alignment) {
  GetStage().LayOut();
  float viewHeight = GetNode().Size(Height);
  float distance = DistanceTo(index, alignment);
  bool isTooFarToAnimate = std::abs(distance) > 4 * viewHeight;
  if (isTooFarToAnimate) {
    float animatedDistance = 2 * viewHeight;
    JumpTo(index, alignment);
    ScrollBy(distance > 0 ? -animatedDistance : animatedDistance);
    RemoveOvershoot();
  }
  return AnimateScroll(seconds, [this, index, alignment] {
    float minDistance = std::min(-DistanceToStart(), 0.0f);
    float maxDistance = std::max(DistanceToEnd(), 0.0f);
    return std::clamp(DistanceTo(index, alignment), minDistance, maxDistance);
  });
}

/// Returns how far to scroll to an item. This is an estimate if the item is not in view.
float List::DistanceTo(std::size_t index, ScrollAlignment alignment) const {
  if (_cells.empty()) {
    return 0;
  }
  std::size_t cellIndex = _headerCount + index;
  auto found = std::ranges::lower_bound(_cells, cellIndex, {}, &Cell::index);
  const Cell& nearest = found == _cells.end() ? _cells.back() : *found;
  float cellsBetween = static_cast<float>(cellIndex) - static_cast<float>(nearest.index);
  float rowsBetween = cellsBetween / static_cast<float>(_columns);
  float estimatedStart = nearest.start + rowsBetween * AverageRowHeight();
  float estimatedHeight = nearest.end - nearest.start;
  float viewHeight = GetNode().Size(Height) - _padding->top - _padding->bottom;
  float distanceToTop = estimatedStart + estimatedHeight * alignment.itemFraction - _padding->top;
  return distanceToTop - viewHeight * alignment.viewFraction;
}

void List::SetPadding(const Margins& padding) {
  bool staysAtStart = DistanceToStart() <= 0;
  bool staysAtEnd = ShouldStayAtEnd();
  float paddingChange = padding.top - _padding->top;
  _padding = padding;
  GetNode().RequestLayout();
  if (_cells.empty()) {
    _firstItemStart += paddingChange;  // there is nothing to scroll yet
    return;
  }
  GetStage().LayOut();
  if (staysAtEnd) {
    ScrollBy(DistanceToEnd());
  } else if (staysAtStart) {
    ScrollBy(-DistanceToStart());
  }
  RemoveOvershoot();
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
  const Cell& first = _cells.front();
  return _padding->top - first.start + EstimateHeight(first.index);
}

float List::DistanceToEnd() const {
  if (_cells.empty()) {
    return 0;
  }
  const Cell& last = _cells.back();
  return last.end + EstimateHeight(_totalCount - 1 - last.index) + _padding->bottom - GetNode().Size(Height);
}

/// Estimates the height of items that are not in view, based on the rows created so far.
float List::EstimateHeight(std::size_t itemCount) const {
  std::size_t rowCount = (itemCount + _columns - 1) / _columns;
  return static_cast<float>(rowCount) * AverageRowHeight();
}

/// Includes the spacing.
float List::AverageRowHeight() const {
  return _measuredRowCount > 0 ? _totalRowHeight / _measuredRowCount + _spacing : 0;
}

/// Returns the index of the first item in the same row.
std::size_t List::FirstInRow(std::size_t index) const {
  auto nextHeading = std::ranges::upper_bound(_headings, index);
  if (nextHeading == _headings.begin()) {
    return index - index % _columns;
  }
  std::size_t heading = *std::prev(nextHeading);
  if (index == heading) {
    return index;
  }
  std::size_t itemsSinceHeading = index - heading - 1;
  return index - itemsSinceHeading % _columns;
}

/// Recreates the cells, starting with the item at `index`.
void List::ResetCells(std::size_t index, float start) {
  // In reverse order, so that TakeRow gives each item its old row again, which stays active.
  while (!_cells.empty()) {
    FreeRow(_cells.back());
    _cells.pop_back();
  }
  _firstItem = index;
  _firstItemStart = start;
  FillView();
  for (const core::WeakRef<Node>& node : std::vector(_freeRows)) {
    if (node) {
      node->SetActive(false);
    }
  }
  bool isHeaderInView = !_cells.empty() && _cells.front().index == 0;
  if (_header && !isHeaderInView) {
    _header->SetActive(false);
  }
  GetNode().RequestLayout();
}

/// Adds cells until they fill the view. Removes hidden ones after each, so that scrolling far needs only a few rows.
void List::FillView() {
  if (_totalCount == 0 || GetNode().Size(Height) <= 0) {
    return;
  }
  if (_cells.empty()) {
    AddCell(FirstInRow(std::min(_firstItem, _totalCount - 1)));
  }
  RemoveHiddenCells();
  while (HasGapAfter()) {
    AddCell(_cells.back().index + 1);
    RemoveHiddenCells();
  }
  while (HasGapBefore()) {
    AddCell(_cells.front().index - 1);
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

/// Returns true if there is space for another cell before the first one, in its row or above it.
bool List::HasGapBefore() const {
  const Cell& first = _cells.front();
  if (first.index == 0) {
    return false;
  }
  bool isRowIncomplete = !BeginsRow(first.index);
  return isRowIncomplete || first.start - _spacing > 0;
}

/// Returns true if there is space for another cell after the last one, in its row or below it.
bool List::HasGapAfter() const {
  const Cell& last = _cells.back();
  std::size_t next = last.index + 1;
  if (next >= _totalCount) {
    return false;
  }
  bool isRowIncomplete = !BeginsRow(next);
  return isRowIncomplete || last.end + _spacing < GetNode().Size(Height);
}

void List::AddCell(std::size_t index) {
  bool isHeader = index < _headerCount;
  if (!isHeader) {
    _newlyShownItems.push_back(index - _headerCount);
  }
  Node& node = isHeader ? *_header : _rowProvider(index - _headerCount).GetNode();
  node.SetActive(true);
  Cell cell{&node, index};
  SetHorizontalBounds(cell);
  node.LayOut();
  float height = node.Size(Height);
  bool isBeforeOthers = !_cells.empty() && index < _cells.front().index;
  auto position = isBeforeOthers ? _cells.begin() : _cells.end();
  const Cell* neighbour = nullptr;
  if (!_cells.empty()) {
    neighbour = position == _cells.end() ? &_cells.back() : &_cells.front();
  }
  bool isInSameRow = neighbour && FirstInRow(neighbour->index) == FirstInRow(index);
  if (isInSameRow) {  // if the cell is taller than its row, the next layout adjusts the row
    cell.start = neighbour->start;
    cell.end = neighbour->end;
  } else {
    cell.start = StartOfNewRow(position, height);
    cell.end = cell.start + height;
    _totalRowHeight += height;
    ++_measuredRowCount;
  }
  _cells.insert(position, cell);
}

float List::StartOfNewRow(CellIterator position, float height) const {
  if (_cells.empty()) {
    return _firstItemStart;
  }
  return position == _cells.end() ? _cells.back().end + _spacing : _cells.front().start - _spacing - height;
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
    node->SetActive(false);  // last, because its hooks may change the list
  }
}

/// Removes the rows that have left the view. Keeps at least one, because new ones are placed beside it.
void List::RemoveHiddenCells() {
  while (_cells.front().end < 0 && !HasOneRow()) {
    RemoveCell(_cells.begin());
  }
  while (_cells.back().start > GetNode().Size(Height) && !HasOneRow()) {
    RemoveCell(_cells.end() - 1);
  }
}

void List::SetHorizontalBounds(const Cell& cell) const {
  float width = GetNode().Size(Width);
  if (cell.index < _headerCount) {
    cell.node->SetBounds(Width, 0, width);
    return;
  }
  float availableWidth = width - _padding->left - _padding->right;
  bool isHeading = std::ranges::binary_search(_headings, cell.index);
  if (isHeading) {
    cell.node->SetBounds(Width, _padding->left, availableWidth);
    return;
  }
  float columnStep = (availableWidth + _spacing) / static_cast<float>(_columns);
  auto column = static_cast<float>(cell.index - FirstInRow(cell.index));
  cell.node->SetBounds(Width, _padding->left + columnStep * column, columnStep - _spacing);
}

void List::Arrange(Axis axis) {
  std::erase_if(_cells, [](const Cell& cell) { return !cell.node; });  // something else has destroyed these rows
  if (axis == Width) {
    ArrangeColumns();
  } else {
    ArrangeRows();
  }
}

void List::ArrangeColumns() {
  if (_minCellWidth > 0) {
    float availableWidth = GetNode().Size(Width) - _padding->left - _padding->right;
    SetColumns(std::max(static_cast<int>((availableWidth + _spacing) / (_minCellWidth + _spacing)), 1));
  }
  for (const Cell& cell : _cells) {
    SetHorizontalBounds(cell);
  }
}

/// Places the rows in view one below the other. All cells of a row get the height of the tallest.
void List::StackRows() {
  float start = _cells.empty() ? 0 : _cells.front().start;
  for (auto rowBegin = _cells.begin(); rowBegin != _cells.end();) {
    std::size_t firstInRow = FirstInRow(rowBegin->index);
    auto rowEnd = rowBegin;
    float rowHeight = 0;
    for (; rowEnd != _cells.end() && FirstInRow(rowEnd->index) == firstInRow; ++rowEnd) {
      rowHeight = std::max(rowHeight, rowEnd->node->PreferredSize(Height));
    }
    for (Cell& cell : std::ranges::subrange(rowBegin, rowEnd)) {
      cell.start = start;
      cell.end = start + rowHeight;
    }
    start += rowHeight + _spacing;
    rowBegin = rowEnd;
  }
}

/// Arranges the rows. With `_keepsEnd`, a list that is at its end stays there when the view shrinks, for example when
/// the keyboard opens.
void List::ArrangeRows() {
  float height = GetNode().Size(Height);
  bool isResized = _lastViewHeight > 0 && _lastViewHeight != height;
  float previousDistanceToEnd = DistanceToEnd() + height - _lastViewHeight;
  bool staysAtEnd = _keepsEnd && isResized && previousDistanceToEnd < 1;
  _lastViewHeight = height;
  StackRows();
  FillView();
  if (staysAtEnd && _totalCount > _headerCount) {
    std::size_t lastItem = _totalCount - _headerCount - 1;
    ApplyJump(lastItem, AtEnd);  // it may have left the view, and be taller than estimated
  }
  if (_pendingJump && height > 0) {
    auto [index, alignment] = *_pendingJump;
    _pendingJump.reset();
    ApplyJump(index, alignment);
  }
}

}  // namespace ui
