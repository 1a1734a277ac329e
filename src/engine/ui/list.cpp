#include "list.h"

namespace ui {

List::List()
    : Scroller(Height),
      _head(GetNode().Children().empty() ? nullptr : GetNode().Children().front()),
      _headCount(_head ? 1 : 0) {}

void List::ShowRows(std::size_t count, ShowRow show, int shift) {
  _count = _headCount + count;
  _show = std::move(show);
  if (_cells.empty()) {
    Begin(0, _padding->top);
  } else {
    std::size_t first = _cells.front().index;
    Begin(first < _headCount ? first : first + shift, _cells.front().start);
  }
}

void List::JumpTo(std::size_t index) {
  Stop();
  Begin(_headCount + index, _padding->top);
  ScrollBy(-Overshoot());
}

void List::ScrollBy(float distance) {
  for (Cell& cell : _cells) {
    cell.start -= distance;
    cell.end -= distance;
  }
  Fill();
}

std::size_t List::RowOf(std::size_t index) const {
  return index < _headCount ? 0 : _headCount + (index - _headCount) / _columns;
}

void List::Begin(std::size_t index, float start) {
  while (!_cells.empty()) {
    Remove(_cells.end() - 1);  // so that the first one is used first, and each gets its item again
  }
  _first = index;
  _start = start;
  Fill();
}

/// Adds cells one by one until they fill the view, and removes the rows that have left it.
void List::Fill() {
  float height = GetNode().Size(Height);
  if (_count == 0 || height <= 0) {
    return;
  }
  auto beginsRow = [this](std::size_t index) { return index == 0 || RowOf(index) != RowOf(index - 1); };
  if (_cells.empty()) {
    std::size_t first = std::min(_first, _count - 1);
    while (!beginsRow(first)) {
      --first;
    }
    Add(first, _cells.end());
  }
  RemoveHidden();
  while (_cells.back().index + 1 < _count &&
         (!beginsRow(_cells.back().index + 1) || _cells.back().end + _spacing < height)) {
    Add(_cells.back().index + 1, _cells.end());
    RemoveHidden();
  }
  while (_cells.front().index > 0 && (!beginsRow(_cells.front().index) || _cells.front().start - _spacing > 0)) {
    Add(_cells.front().index - 1, _cells.begin());
    RemoveHidden();
  }
  for (const Cell& cell : _cells) {
    if (cell.node) {
      cell.node->Put(Height, cell.start, cell.end - cell.start);
    }
  }
}

void List::Add(std::size_t index, Place place) {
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
  }
  _cells.insert(place, cell);
}

void List::Remove(Place place) {
  core::Ref<Node> node = place->node;
  _cells.erase(place);
  if (!node) {
    return;
  }
  if (node.Get() != _head) {
    _free.push_back(node);
  }
  node->SetActive(false);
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
  float step = (width - _padding->left - _padding->right + _spacing) / static_cast<float>(_columns);
  float start = _padding->left + step * static_cast<float>((cell.index - _headCount) % _columns);
  cell.node->Put(Width, start, step - _spacing);
}

float List::Overshoot() const {
  if (_cells.empty()) {
    return 0;
  }
  constexpr float Far = std::numeric_limits<float>::infinity();
  float atBegin = _cells.front().index == 0 ? _padding->top - _cells.front().start : Far;
  float atEnd =
      _cells.back().index + 1 == _count ? GetNode().Size(Height) - _padding->bottom - _cells.back().end : -Far;
  float overshoot = atBegin < 0 ? atBegin : std::max(std::min(atBegin, atEnd), 0.0f);
  return std::abs(overshoot) < 0.1f ? 0 : overshoot;  // what is left by rounding
}

void List::Arrange(Axis axis) {
  std::erase_if(_cells, [](const Cell& cell) { return !cell.node; });  // somebody has destroyed them
  if (axis == Width) {
    std::ranges::for_each(_cells, [this](const Cell& cell) { SetWidth(cell); });
    return;
  }
  float start = _cells.empty() ? 0 : _cells.front().start;
  for (auto first = _cells.begin(); first != _cells.end();) {
    auto isBeside = [&](const Cell& other) { return RowOf(other.index) == RowOf(first->index); };
    auto next = std::find_if_not(first, _cells.end(), isBeside);
    float height = 0;
    std::for_each(first, next, [&](const Cell& cell) { height = std::max(height, cell.node->Fit(Height)); });
    for (; first != next; ++first) {
      first->start = start;
      first->end = start + height;
    }
    start += height + _spacing;
  }
  Fill();
}

}  // namespace ui
