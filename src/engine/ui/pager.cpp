/*
 * Keeps the panels on a line where the first centre is at 0, and shows the part of it around a
 * single position. Arrange computes the centres, and MovePanels derives each panel's place from
 * its centre and that position. A drag shifts the position through ScrollBy, and when it ends,
 * GoToPanel animates it to the chosen centre.
 */
#include "pager.h"

#include "engine/scene/stage.h"

namespace ui {

void Pager::GoToPanel(std::size_t index, float seconds) {
  GetStage().LayOut();
  if (_panelCentres.empty()) {
    return;
  }
  _selectedPanel = std::min(index, _panelCentres.size() - 1);
  // The distance is computed anew on each call, so the motion still ends on the centre if a layout
  // moves it on the way.
  _motion = AnimateScroll(seconds, [this] { return _panelCentres[_selectedPanel] - _position; });
  _motion.Then([this] { PanelSelected.Raise(_selectedPanel); });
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

/// Even a short flick moves on to the next panel.
void Pager::OnDragEnd(const Pointer& pointer) {
  constexpr float MinFlickSpeed = 400;
  Scroller::OnDragEnd(pointer);
  std::size_t targetPanel = CentredPanel();
  if (targetPanel == _selectedPanel) {
    // Speed counts only if the drag has not reached another panel. At the last panel the index
    // goes one too far here, and GoToPanel limits it.
    if (Speed() > MinFlickSpeed) {
      ++targetPanel;
    } else if (Speed() < -MinFlickSpeed && targetPanel > 0) {
      --targetPanel;
    }
  }
  GoToPanel(targetPanel);
  _isDragged = false;  // only now, because GoToPanel updates the layout, which would jump back to the previous panel
}

std::size_t Pager::PanelAt(float position) const {
  auto distance = [position](float centre) { return std::abs(centre - position); };
  return static_cast<std::size_t>(std::ranges::min_element(_panelCentres, {}, distance) - _panelCentres.begin());
}

float Pager::PreferredSize(Axis axis) {
  float size = 0;
  for (Node* panel : GetNode().Children()) {
    size = std::max(size, panel->PreferredSize(axis));
  }
  return size;
}

void Pager::Arrange(Axis axis) {
  if (axis == Height) {
    for (Node* panel : GetNode().Children()) {
      panel->PlaceByAnchors(Height, 0, GetNode().Size(Height));
    }
    return;
  }
  _panelCentres.clear();
  float end = 0;
  for (Node* panel : GetNode().Children()) {
    bool isFullWidth = panel->GetPlacement().axes[Width].IsStretched();
    float width = isFullWidth ? GetNode().Size(Width) : panel->PreferredSize(Width);
    panel->SetBounds(Width, 0, width);  // MovePanels sets the position
    // With widths of 300 and 200 and a spacing of 20, the first panel ends at 150 and the second
    // has its centre at 150 + 20 + 100 = 270.
    float centre = _panelCentres.empty() ? 0 : end + _spacing + width / 2;
    _panelCentres.push_back(centre);
    end = centre + width / 2;
  }
  if (_panelCentres.empty()) {
    return;
  }
  _selectedPanel = std::min(_selectedPanel, _panelCentres.size() - 1);
  // After a change of size the selected panel returns to the centre, unless a finger or a motion
  // controls the position.
  if (!_isDragged && !_motion.IsPlaying()) {
    _position = _panelCentres[_selectedPanel];
  }
  MovePanels();
}

void Pager::MovePanels() {
  std::vector<Node*> panels = GetNode().Children();
  // New panels have no centre until the next layout.
  for (std::size_t i = 0; i < std::min(panels.size(), _panelCentres.size()); ++i) {
    float width = panels[i]->Size(Width);
    float distance = _panelCentres[i] - _position;
    panels[i]->SetBounds(Width, (GetNode().Size(Width) - width) / 2 + distance, width);
    PanelMoved.Raise(panels[i], distance / (width + _spacing));
  }
}

}  // namespace ui
