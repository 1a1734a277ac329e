#include "pillarbox_canvas.h"

namespace client {

/// Converts a rect to stage coordinates. Returns an empty rect if the content is rotated.
draw::Rect PillarboxCanvas::ToStageRect(const draw::Rect& rect) const {
  const draw::Transform& toStage = _states.back().toStage;
  if (!toStage.IsUpright()) {
    return {};
  }
  draw::Point from = toStage({rect.x, rect.y});
  draw::Point to = toStage({rect.Right(), rect.Bottom()});
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

/// Draws a box if it is at least as wide as the stage. Only its parts beside the stage stay visible, because the stage
/// is drawn over the rest.
void PillarboxCanvas::DrawBox(const draw::Rect& rect, const draw::Box& box) {
  draw::Rect stageRect = ToStageRect(rect);
  bool isBackground = FillsWidth(stageRect) && box.radius == 0;  // panels have round corners
  if (_states.back().opacity == 0 || !isBackground) {
    return;
  }
  // Stretching would move a glow or a border away from its visible part on the stage.
  bool canBeStretched = !box.fill.isRadial && box.border.width == 0;
  if (canBeStretched) {
    stageRect.x = -_sideWidth;
    stageRect.width = _stageSize.x + 2 * _sideWidth;
  }
  _canvas.PushOpacity(_states.back().opacity);
  _canvas.DrawBox(stageRect, {.fill = box.fill, .border = box.border});
  _canvas.Pop();
}

void PillarboxCanvas::PushTransform(const draw::Transform& transform) {
  State state = _states.back();
  state.toStage = state.toStage * transform;
  _states.push_back(state);
}

/// Hides content that is clipped to less than the full width of the stage, because it can't extend to the sides.
void PillarboxCanvas::PushClip(const draw::Rect& rect, float /*radius*/) {
  PushOpacity(FillsWidth(ToStageRect(rect)) ? 1.0f : 0.0f);
}

void PillarboxCanvas::PushOpacity(float opacity) {
  State state = _states.back();
  state.opacity *= opacity;
  _states.push_back(state);
}

}  // namespace client
