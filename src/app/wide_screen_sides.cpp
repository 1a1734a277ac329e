/*
 * Passes on to another canvas only square-cornered boxes that span the stage's width. The pushes
 * stack a transform and an opacity, DrawBox reads the top state, and Pop drops one, so a push must
 * add exactly one.
 */
#include "wide_screen_sides.h"

namespace client {

/// None for what is turned.
draw::Rect WideScreenSides::OnStage(const draw::Rect& place) const {
  const draw::Transform& toStage = _states.back().toStage;
  if (!toStage.IsUpright()) {
    return {};
  }
  draw::Point from = toStage({place.x, place.y});
  draw::Point to = toStage({place.Right(), place.Bottom()});
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

void WideScreenSides::DrawBox(const draw::Rect& place, const draw::Box& box) {
  draw::Rect area = OnStage(place);
  if (_states.back().opacity == 0 || box.radius > 0 || !FillsWidth(area)) {
    return;
  }
  // With a stage of 1080 and 200 beside it, the box now runs from -200 to 1280. A radial fill or a
  // border would change its shape, so it keeps its area.
  if (!box.fill.isRadial && box.border.width == 0) {
    area.x = -_beside;
    area.width = _stage.x + 2 * _beside;
  }
  _canvas.PushOpacity(_states.back().opacity);
  _canvas.DrawBox(area, {.fill = box.fill, .border = box.border});
  _canvas.Pop();
}

void WideScreenSides::PushTransform(const draw::Transform& transform) {
  State state = _states.back();
  state.toStage = state.toStage * transform;
  _states.push_back(state);
}

/// Nothing gets out of a part of the stage.
void WideScreenSides::PushClip(const draw::Rect& place, float /*radius*/) {
  // Opacities multiply, so a 0 here hides everything up to the matching Pop.
  PushOpacity(FillsWidth(OnStage(place)) ? 1.0f : 0.0f);
}

void WideScreenSides::PushOpacity(float opacity) {
  State state = _states.back();
  state.opacity *= opacity;
  _states.push_back(state);
}

}  // namespace client
