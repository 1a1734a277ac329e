#include "pager.h"

#include "engine/scene/stage.h"

namespace ui {

void Pager::GoToPanel(std::size_t index, float seconds) {
  GetStage().LayOut();
  if (_centres.empty()) {
    return;
  }
  _selected = std::min(index, _centres.size() - 1);
  _motion = Glide(seconds, [this] { return _centres[_selected] - _position; });
  _motion.Then([this] { PanelSelected.Raise(_selected); });
  if (seconds <= 0) {
    _motion.Complete();
  }
}

void Pager::ScrollBy(float distance) {
  _position += distance;
  MovePanels();
  Scrolled.Raise();
}

bool Pager::OnDragBegin(const Pointer& pointer) {
  _isDragged = Scroller::OnDragBegin(pointer);
  if (_isDragged) {
    Stop();
  }
  return _isDragged;
}

/// A flick goes on to the next panel, however short it was.
void Pager::OnDragEnd(const Pointer& pointer) {
  constexpr float FlickSpeed = 400;
  Scroller::OnDragEnd(pointer);
  std::size_t goal = CentredPanel();
  if (goal == _selected && std::abs(Speed()) > FlickSpeed) {
    goal = Speed() > 0 ? goal + 1 : goal - std::min<std::size_t>(goal, 1);
  }
  GoToPanel(goal);
  _isDragged = false;  // not before, or a new layout would take it back to the last panel
}

std::size_t Pager::PanelAt(float position) const {
  auto distance = [position](float centre) { return std::abs(centre - position); };
  return static_cast<std::size_t>(std::ranges::min_element(_centres, {}, distance) - _centres.begin());
}

float Pager::Fit(Axis axis) {
  float size = 0;
  for (Node* panel : GetNode().Children()) {
    size = std::max(size, panel->Fit(axis));
  }
  return size;
}

void Pager::Arrange(Axis axis) {
  const auto& panels = GetNode().Children();
  if (axis == Height) {
    for (Node* panel : panels) {
      panel->Place(Height, 0, GetNode().Size(Height));
    }
    return;
  }
  _centres.clear();
  float end = 0;
  for (Node* panel : panels) {
    bool isAsWide = panel->GetPlacement().axes[Width].IsStretched();
    float width = isAsWide ? GetNode().Size(Width) : panel->Fit(Width);
    panel->Put(Width, 0, width);
    _centres.push_back(_centres.empty() ? 0 : end + _spacing + width / 2);
    end = _centres.back() + width / 2;
  }
  if (_centres.empty()) {
    return;
  }
  _selected = std::min(_selected, _centres.size() - 1);
  if (!_isDragged && !_motion.IsPlaying()) {
    _position = _centres[_selected];
  }
  MovePanels();
}

void Pager::MovePanels() {
  std::vector<Node*> panels = GetNode().Children();
  for (std::size_t i = 0; i < std::min(panels.size(), _centres.size()); ++i) {
    float width = panels[i]->Size(Width);
    float distance = _centres[i] - _position;
    panels[i]->Put(Width, (GetNode().Size(Width) - width) / 2 + distance, width);
    PanelMoved.Raise(panels[i], distance / (width + _spacing));
  }
}

}  // namespace ui
