#pragma once

#include "scroll_view.h"

namespace ui {

/// Shows panels side by side, with one of them in the centre. They follow the finger, then snap to a panel. Panels that
/// are stretched horizontally are as wide as the pager.
class Pager : public Scroller {
 public:
  Pager() : Scroller(Width) {}

  core::Event<std::size_t> PanelSelected;  // raised when the pager comes to rest at a panel

  /// Raised for each panel that moves. The number is its distance from the centre, measured in panels. It is negative
  /// on the left.
  core::Event<Node*, float> PanelMoved;

  template <class T>
  T& AddPanel() {
    return Make<T>(GetNode());
  }
  void RemoveLastPanel() { GetNode().Children().back()->Destroy(); }

  std::size_t Count() const { return GetNode().Children().size(); }
  std::size_t CentredPanel() const { return PanelAt(_position); }
  void GoToPanel(std::size_t index, float seconds = 0.3f);

  float DistanceToStart() const override { return _position; }
  float DistanceToEnd() const override { return _panelCentres.empty() ? 0 : _panelCentres.back() - _position; }
  void ScrollBy(float distance) override;

  bool OnInterceptPress(const Pointer&) override { return _motion.IsPlaying(); }
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

  float PreferredSize(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  std::size_t PanelAt(float position) const;
  void MovePanels();

  Setting<float> _spacing{"spacing"};
  std::vector<float> _panelCentres;  // the first is 0
  std::size_t _selectedPanel = 0;
  float _position = 0;
  bool _isDragged = false;
  Motion _motion;
};

}  // namespace ui
