#pragma once

#include <vector>

#include "engine/draw/canvas.h"

namespace client {

/// Shows what lies beside the client, on a screen that is wider. What fills the stage from side to side, as the sky, a
/// table's ground or the shade below a dialog, goes on there, and all else is left out.
class WideScreenSides : public draw::Canvas {
 public:
  /// `beside` is how much there is on each side.
  WideScreenSides(draw::Canvas& canvas, draw::Point stage, float beside)
      : _canvas(canvas), _stage(stage), _beside(beside) {}

  void DrawBox(const draw::Rect& place, const draw::Box& box) override;
  void DrawPicture(const draw::Picture&, const draw::Rect&, const draw::PictureStyle&) override {}
  void DrawText(const draw::Text&, draw::Point, const draw::TextEffect&) override {}
  void PushTransform(const draw::Transform& transform) override;
  void PushClip(const draw::Rect& place, float radius) override;
  void PushOpacity(float opacity) override;
  void PushGroup(float opacity) override { PushOpacity(opacity); }
  void PushMask() override { PushOpacity(0); }
  void Pop() override { _states.pop_back(); }

 private:
  struct State {
    draw::Transform toStage{};
    float opacity = 1;
  };

  draw::Rect OnStage(const draw::Rect& place) const;
  bool FillsWidth(const draw::Rect& area) const { return area.x <= 0 && area.Right() >= _stage.x; }

  draw::Canvas& _canvas;
  draw::Point _stage;
  float _beside;
  std::vector<State> _states{{}};
};

}  // namespace client
