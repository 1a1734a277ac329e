#include "image_cropper.h"

#include "engine/scene/stage.h"

namespace client {

namespace {

constexpr float LeastPixels = 100;  // what servers take
constexpr float LeastSide = 160;    // for a finger
constexpr float CornerReach = 110;

}  // namespace

ImageCropper::ImageCropper() {
  _done->Clicked.Add(this, [this] {
    _answer.Set(_crop);
    Close();
  });
}

Task<std::optional<AvatarCropData>> ImageCropper::Choose(Sprite image) {
  _picture->SetPicture(image);
  GetStage().LayOut();
  Rect area = Area();
  float side = std::min(area.width, area.height);
  Select({area.Centre().x - side / 2, area.Centre().y - side / 2, side, side});
  return _answer.Wait();
}

void ImageCropper::OnRemove() {
  _answer.Set(std::nullopt);
  ScreenBase::OnRemove();
}

/// Where the picture is to be seen here.
Rect ImageCropper::Area() const {
  Rect area = _picture->PictureArea();
  Point start = GetNode().ToStage().Inverse()(_picture->GetNode().ToStage()({area.x, area.y}));
  return {start.x, start.y, area.width, area.height};
}

Rect ImageCropper::AreaOf(const AvatarCropData& crop) const {
  Rect area = Area();
  float side = crop.Size * area.width;
  return {area.x + crop.X * area.width, area.y + crop.Y * area.height, side, side};
}

void ImageCropper::Select(Rect selected) {
  Rect area = Area();
  _crop = {.X = (selected.x - area.x) / area.width,
           .Y = (selected.y - area.y) / area.height,
           .Size = selected.width / area.width};
  ShowSelection();
}

void ImageCropper::ShowSelection() {
  Rect selected = AreaOf(_crop);
  _selection->SetSize(Width, selected.width);
  _selection->SetSize(Height, selected.height);
  _selection->SetPosition(selected.Centre() - GetNode().Area().Centre());
}

bool ImageCropper::OnGrab(const Pointer& pointer) {
  _before = _crop;
  Rect selected = AreaOf(_crop);
  Point toCorner = pointer.position - Point{selected.Right(), selected.Bottom()};
  _isSizing = std::hypot(toCorner.x, toCorner.y) < CornerReach;
  return pointer.fingers == 1 && (_isSizing || selected.Contains(pointer.position));
}

void ImageCropper::OnDrag(const Pointer& pointer) {
  Rect area = Area();
  Rect selected = AreaOf(_before);
  Point way = pointer.position - pointer.pressedAt;
  if (_isSizing) {
    float most = std::min(area.Right() - selected.x, area.Bottom() - selected.y);
    float least = std::max(LeastSide, LeastPixels * area.width / _picture->Fit(Width));
    selected.width = std::min(std::max(selected.width + std::max(way.x, way.y), least), most);
  } else {
    selected.x = std::clamp(selected.x + way.x, area.x, std::max(area.Right() - selected.width, area.x));
    selected.y = std::clamp(selected.y + way.y, area.y, std::max(area.Bottom() - selected.width, area.y));
  }
  Select(selected);
}

}  // namespace client
