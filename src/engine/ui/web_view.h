#pragma once

#include "controls.h"
#include "engine/device/web_page.h"
#include "scroll.h"

namespace device {
class Screen;
}  // namespace device

namespace ui {

class Keyboard;

/// Shows a web page, which fills its node. Its addresses may hold secrets, so keep them out of the log.
class WebView : public Control, public Turned {
 public:
  using PageEvent = device::WebPage::Event;

  core::Event<PageEvent> Happened;

  /// Begins anew, without a page. Throws std::runtime_error where there can be none.
  void Open(const device::WebPage::Settings& settings);
  void Close();

  /// What is open, if anything is.
  device::WebPage* Page() const { return _page.get(); }

  void OnUpdate() override;
  void OnLayout() override;
  void OnDisable() override;
  void OnDestroy() override { Close(); }
  void Draw(draw::Canvas& canvas) override;

  void OnPress(const Pointer& pointer) override { Send(device::FingerPhase::Down, pointer); }
  void OnRelease(const Pointer& pointer) override { Send(device::FingerPhase::Up, pointer); }
  void OnDrag(const Pointer& pointer) override { Send(device::FingerPhase::Move, pointer); }
  void OnClick(const Pointer&) override;

  bool Turn(float steps) override;

  bool TakesText() const override { return true; }
  void OnFocus(bool isFocused) override;
  bool OnKey(device::Key key, bool isShifted) override;
  void OnText(std::string_view text) override;

 private:
  void Send(device::FingerPhase phase, const Pointer& pointer);

  core::Inject<Keyboard> _keyboard;
  core::InjectIfAny<device::Screen> _screen;
  Setting<float> _scale{"scale", 2};  // units to one of the page
  Setting<float> _radius{"radius"};
  std::unique_ptr<device::WebPage> _page;
  std::shared_ptr<draw::Picture> _picture;  // with a pixel for each unit
};

}  // namespace ui
