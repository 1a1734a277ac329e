/*
 * Composes a card's face into picture parts when its value is set, and replays them at each draw,
 * scaled to the node.
 */
#include "mesh_card_drawer.h"

#include "quarn_presets_service.h"
#include "services/texts/localization_service.h"

namespace client {

void MeshCardDrawer::SetValue(data::Card card) {
  _parts = _presets->CardFaces().Compose(card, _localization->GetCurrentLanguageCode());
  GetNode().RequestRedraw();
}

void MeshCardDrawer::SetDimVisible(bool isDimmed) {
  constexpr float FadeSeconds = 0.25f;
  // A repeated call with the same value must not restart a running fade.
  if (isDimmed != _isDimmed) {
    _isDimmed = isDimmed;
    _dimMotion.Kill();
    _dimMotion = Play(Fade(*_dimOverlay, isDimmed ? 1 : 0, FadeSeconds));
  }
}

void MeshCardDrawer::Draw(draw::Canvas& canvas) {
  Point size = GetNode().Size();
  Point designSize = _presets->CardFaces().Size();
  // Part positions count from the middle of the node. With design width 200 and node width 100, x
  // = 40 lands at 50 + 40 * 0.5 = 70.
  canvas.PushTransform(draw::Transform::Move(size * 0.5f) *
                       draw::Transform::Scale(size.x / designSize.x, size.y / designSize.y));
  for (const CardFaces::Part& part : _parts) {
    canvas.PushTransform(draw::Transform::Move(part.centre) * draw::Transform::Rotate(part.angle));
    canvas.DrawPicture(*part.picture, part.bounds, {.tint = part.tint});
    canvas.Pop();
  }
  canvas.Pop();
}

}  // namespace client
