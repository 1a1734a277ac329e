#pragma once

#include "engine/ui/controls.h"
#include "net/rest/methods/avatars_server_methods.h"
#include "ui/framework/screen_base.h"

namespace client {

/// Lets the player choose a square part of a picture: it is moved with a finger, and a corner makes it larger or
/// smaller.
class ImageCropper : public ScreenBase {
 public:
  ImageCropper();

  /// Gives none if the player closes the screen.
  Task<std::optional<AvatarCropData>> Choose(Sprite image);

  void OnRemove() override;
  void OnLayout() override { ShowSelection(); }
  bool OnGrab(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

 private:
  Rect Area() const;
  Rect AreaOf(const AvatarCropData& crop) const;
  void Select(Rect selected);
  void ShowSelection();

  Child<Picture> _picture{"picture"};
  Child<Node> _selection{"selection"};
  Child<Button> _done{"done"};
  CompletionSource<std::optional<AvatarCropData>> _answer;
  AvatarCropData _crop;
  AvatarCropData _before;  // what was selected when the finger came
  bool _isSizing = false;
};

}  // namespace client
