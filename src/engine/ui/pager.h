#pragma once

#include "scroll.h"

namespace ui {

/// Panels side by side, one of them in the middle. It follows the finger, and comes to rest at a panel. Those that fill
/// it are as wide as it is.
class Pager : public Scroller {
 public:
  Pager() : Scroller(Width) {}

  core::Event<std::size_t> PanelSelected;  // it has come to rest there

  /// How far a panel now is from the middle, where one panel is 1. It is less than 0 on the left.
  core::Event<Node*, float> PanelMoved;

  template <class T>
  T& AddPanel() {
    return Make<T>(GetNode());
  }
  void RemovePanel() { GetNode().Children().back()->Destroy(); }  // the last one

  std::size_t Count() const { return GetNode().Children().size(); }
  std::size_t CentredPanel() const { return PanelAt(_position); }
  void GoToPanel(std::size_t index, float seconds = 0.3f);

  float Before() const override { return _position; }
  float After() const override { return _centres.empty() ? 0 : _centres.back() - _position; }
  void ScrollBy(float distance) override;

  bool OnCatch(const Pointer&) override { return _motion.IsPlaying(); }
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

  float Fit(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  std::size_t PanelAt(float position) const;
  void MovePanels();

  Setting<float> _spacing{"spacing"};
  std::vector<float> _centres;  // the first is 0
  std::size_t _selected = 0;
  float _position = 0;
  bool _isDragged = false;
  Motion _motion;
};

}  // namespace ui
