#pragma once

#include <map>

#include "client.h"
#include "engine/device/input.h"
#include "engine/ui/keyboard.h"
#include "engine/ui/pager.h"

namespace client {

class ScreenBase;

/// What fingers do to a photo in the viewer. One goes on to the next photo or, upwards and downwards, throws the viewer
/// away; two zoom. A tap at a side goes on, too, one beside the photo closes the viewer, and two on it mean that the
/// player likes it. The pager inside leaves all fingers to this.
class PhotoPointerController : public Component {
 public:
  PhotoPointerController();

  Event<Point> DoubleTapped;  // on the stage

  void OnCreate() override;
  void OnPress(const Pointer&) override {}
  void OnClick(const Pointer& pointer) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

 private:
  enum class Gesture { None, ScrollHorizontal, ScrollVertical, Zoom, WaitForReset };

  struct Pinch {
    float distance = 0;
    Point middle;  // around the middle of the page
  };

  void GoBy(int pages);
  bool TapSide(Point place);
  void OnKey(device::Key key);
  Picture* Image() const;
  void ChooseGesture(const Pointer& pointer);
  Pinch Measure() const;
  void Zoom();
  void EndScrollVertical();
  void SpringBack();

  Inject<Keyboard> _keyboard;
  Child<Pager> _photos{"photos"};
  ScreenBase* _screen = nullptr;
  std::map<int, Point> _fingers;  // that drag, on the stage
  Gesture _gesture = Gesture::None;
  Pinch _pinch;  // these as they were in the beginning of the gesture
  float _scale = 1;
  Point _position;
  double _startTime = 0;
  double _lastTapTime = 0;
  Point _lastTap;
  Motion _springing;
};

}  // namespace client
