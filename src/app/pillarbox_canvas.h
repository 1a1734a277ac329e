#pragma once

#include <vector>

#include "engine/draw/canvas.h"

namespace client {

/// Extends the background of the stage to the sides of a wider screen. Stretches boxes that fill the width of the
/// stage, such as the sky, the table or the backdrop of a dialog, and omits everything else.
class PillarboxCanvas : public draw::Canvas {
 public:
  /// `sideWidth` is the width of the area on each side of the stage.
  PillarboxCanvas(draw::Canvas& canvas, draw::Point stageSize, float sideWidth)
      : _canvas(canvas), _stageSize(stageSize), _sideWidth(sideWidth) {}

  void DrawBox(const draw::Rect& rect, const draw::Box& box) override;
  void DrawPicture(const draw::Picture&, const draw::Rect&, const draw::PictureStyle&) override {}
  void DrawText(const draw::Text&, draw::Point, const draw::TextEffect&) override {}
  void PushTransform(const draw::Transform& transform) override;
  void PushClip(const draw::Rect& rect, float radius) override;
  void PushOpacity(float opacity) override;
  void PushGroup(float opacity) override { PushOpacity(opacity); }
  void PushMask() override { PushOpacity(0); }
  void Pop() override { _states.pop_back(); }

 private:
  struct State {
    draw::Transform toStage{};
    float opacity = 1;
  };

  draw::Rect ToStageRect(const draw::Rect& rect) const;
  bool FillsWidth(const draw::Rect& area) const { return area.x <= 0 && area.Right() >= _stageSize.x; }

  draw::Canvas& _canvas;
  draw::Point _stageSize;
  float _sideWidth;
  std::vector<State> _states{{}};
};

}  // namespace client
