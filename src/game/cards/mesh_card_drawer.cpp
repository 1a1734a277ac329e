#include "mesh_card_drawer.h"

#include "quarn_presets_service.h"
#include "services/texts/localization_service.h"

namespace client {

void MeshCardDrawer::SetValue(data::Card card) {
  _parts = _presets->CardFaces().Compose(card, _localization->GetCurrentLanguageCode());
  GetNode().MarkPicture();
}

void MeshCardDrawer::SetDimVisible(bool isDimmed) {
  constexpr float Seconds = 0.25f;
  if (std::exchange(_isDimmed, isDimmed) != isDimmed) {
    _dimming.Kill();
    _dimming = Play(Fade(*_dim, isDimmed ? 1 : 0, Seconds));
  }
}

void MeshCardDrawer::Draw(draw::Canvas& canvas) {
  Point size = GetNode().Size();
  Point designed = _presets->CardFaces().Size();
  canvas.PushTransform(draw::Transform::Move(size * 0.5f) *
                       draw::Transform::Scale(size.x / designed.x, size.y / designed.y));
  for (const CardFaces::Part& part : _parts) {
    canvas.PushTransform(draw::Transform::Move(part.centre) * draw::Transform::Rotate(part.turn));
    canvas.DrawPicture(*part.picture, part.place, {.tint = part.tint});
    canvas.Pop();
  }
  canvas.Pop();
}

}  // namespace client
