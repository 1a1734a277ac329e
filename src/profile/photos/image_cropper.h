#pragma once

#include "engine/ui/controls.h"
#include "net/rest/methods/avatars_server_methods.h"
#include "ui/framework/screen_base.h"

namespace client {

/// Lets the player select a square part of a picture. They can drag the square, and resize it by its corner.
class ImageCropper : public ScreenBase {
 public:
  ImageCropper();

  /// Returns nullopt if the player closes the screen.
  Task<std::optional<AvatarCropData>> SelectCrop(Sprite image);

  void OnRemove() override;
  void OnLayout() override { ShowSelection(); }
  bool OnGrab(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

 private:
  Rect PictureArea() const;
  Rect AreaOf(const AvatarCropData& crop) const;
  void Resize(Point cornerOffset);
  void Move(Point offset);
  void SelectSquare(Point corner, float side);
  void ShowSelection();

  Child<Picture> _picture{"picture"};
  Child<Node> _selection{"selection"};
  Child<Button> _doneButton{"done"};
  CompletionSource<std::optional<AvatarCropData>> _result;
  AvatarCropData _crop;
  AvatarCropData _startCrop;
  bool _isResizing = false;
};

}  // namespace client
