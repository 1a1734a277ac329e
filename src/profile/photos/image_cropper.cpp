/*
 * Lets the player pick a square of a picture by dragging, and hands the choice to whoever awaits
 * SelectCrop(). The selection is stored as fractions of the picture's shown area, so a new layout
 * only has to draw it again. Each drag is applied to the selection saved at the grab, not to the
 * previous step, so clamped movements don't add up.
 */
#include "image_cropper.h"

#include "engine/scene/stage.h"

namespace client {

namespace {

constexpr float MinPixelsForServer = 100;
constexpr float MinSideForFinger = 160;
constexpr float CornerTouchRadius = 110;

}  // namespace

ImageCropper::ImageCropper() {
  _doneButton->Clicked.Add(this, [this] {
    // Must come before Close(), because removing the screen sets an empty result.
    _result.Set(_crop);
    Close();
  });
}

Task<std::optional<AvatarCropData>> ImageCropper::SelectCrop(Sprite image) {
  _picture->SetPicture(image);
  // The first square is computed from the picture's area, which depends on the new picture's
  // layout.
  GetStage().LayOut();
  Rect area = PictureArea();
  float side = std::min(area.width, area.height);
  SelectSquare({area.Centre().x - side / 2, area.Centre().y - side / 2}, side);
  return _result.Wait();
}

void ImageCropper::OnRemove() {
  _result.Set(std::nullopt);
  ScreenBase::OnRemove();
}

/// Returns the picture's area in this node's coordinates.
Rect ImageCropper::PictureArea() const {
  Rect area = _picture->PictureArea();
  Point start = GetNode().ToStage().Inverse()(_picture->GetNode().ToStage()({area.x, area.y}));
  return {start.x, start.y, area.width, area.height};
}

Rect ImageCropper::AreaOf(const AvatarCropData& crop) const {
  Rect area = PictureArea();
  float side = crop.Size * area.width;
  return {area.x + crop.X * area.width, area.y + crop.Y * area.height, side, side};
}

// Size is a fraction of the width only. In an area of 400 x 200, a square of side 100 at offset
// (200, 50) becomes X 0.5, Y 0.25 and Size 0.25.
void ImageCropper::SelectSquare(Point corner, float side) {
  Rect area = PictureArea();
  _crop = {.X = (corner.x - area.x) / area.width, .Y = (corner.y - area.y) / area.height, .Size = side / area.width};
  ShowSelection();
}

void ImageCropper::ShowSelection() {
  Rect selected = AreaOf(_crop);
  _selection->SetSize(Width, selected.width);
  _selection->SetSize(Height, selected.height);
  _selection->SetPosition(selected.Centre() - GetNode().Area().Centre());
}

// The corner can also be grabbed from outside the square. Within its radius, resizing takes
// precedence over moving.
bool ImageCropper::OnGrab(const Pointer& pointer) {
  _startCrop = _crop;
  Rect selected = AreaOf(_crop);
  Point cornerOffset = pointer.position - Point{selected.Right(), selected.Bottom()};
  _isResizing = std::hypot(cornerOffset.x, cornerOffset.y) < CornerTouchRadius;
  return pointer.fingerCount == 1 && (_isResizing || selected.Contains(pointer.position));
}

void ImageCropper::OnDrag(const Pointer& pointer) {
  Point offset = pointer.position - pointer.pressPosition;
  if (_isResizing) {
    Resize(offset);
  } else {
    Move(offset);
  }
}

void ImageCropper::Resize(Point cornerOffset) {
  Rect area = PictureArea();
  Rect startArea = AreaOf(_startCrop);
  // Converts the minimum to shown units. A picture with a preferred width of 200 that is shown 400
  // wide needs a side of 200.
  float minSideForServer = MinPixelsForServer * area.width / _picture->PreferredSize(Width);
  float minSide = std::max(MinSideForFinger, minSideForServer);
  float maxSide = std::min(area.Right() - startArea.x, area.Bottom() - startArea.y);
  float side = startArea.width + std::max(cornerOffset.x, cornerOffset.y);
  side = std::min(std::max(side, minSide), maxSide);  // small pictures may have maxSide < minSide
  SelectSquare({startArea.x, startArea.y}, side);
}

void ImageCropper::Move(Point offset) {
  Rect area = PictureArea();
  Rect startArea = AreaOf(_startCrop);
  // Rounding could put the upper limit below the lower one, which std::clamp doesn't allow.
  float maxX = std::max(area.Right() - startArea.width, area.x);
  float maxY = std::max(area.Bottom() - startArea.height, area.y);
  float x = std::clamp(startArea.x + offset.x, area.x, maxX);
  float y = std::clamp(startArea.y + offset.y, area.y, maxY);
  SelectSquare({x, y}, startArea.width);
}

}  // namespace client
