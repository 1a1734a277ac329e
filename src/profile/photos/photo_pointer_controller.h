#pragma once

#include <map>

#include "client.h"
#include "engine/device/input.h"
#include "engine/ui/keyboard.h"
#include "engine/ui/pager.h"

namespace client {

class ScreenBase;

/// Handles all touches in the photo viewer. Dragging sideways or tapping near an edge turns the page. Dragging up or
/// down, or tapping beside the photo, closes the viewer. Two fingers zoom. A double tap likes the photo.
class PhotoPointerController : public Component {
 public:
  PhotoPointerController();

  Event<Point> DoubleTapped;  // in stage coordinates

  void OnCreate() override;
  void OnClick(const Pointer& pointer) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

 private:
  /// After zooming, WaitForReset ignores the remaining finger until the player lifts it.
  enum class Gesture { None, ScrollHorizontal, ScrollVertical, Zoom, WaitForReset };

  struct Pinch {
    float distance = 0;
    Point middle;  // relative to the centre of the page
  };

  void TurnPages(int pages);
  bool TryTurnPage(Point position);
  void OnKey(device::Key key);
  Picture* Image() const;
  void OnPhotoTap(Point position);
  void ChooseGesture(const Pointer& pointer);
  void SaveGestureStart();
  Pinch MeasurePinch() const;
  void Zoom();
  void ScrollVertically(float distance);
  void EndVerticalScroll();
  void SpringBack();

  Inject<Keyboard> _keyboard;
  Child<Pager> _photos{"photos"};
  ScreenBase* _screen = nullptr;
  std::map<int, Point> _fingers;  // positions of the dragging fingers on the stage
  Gesture _gesture = Gesture::None;
  Pinch _startPinch;
  float _startScale = 1;
  Point _startPosition;
  double _startTime = 0;
  double _lastTapTime = 0;
  Point _lastTapPosition;
  Motion _springMotion;
};

}  // namespace client
