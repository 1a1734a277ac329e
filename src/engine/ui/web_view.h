#pragma once

#include "controls.h"
#include "engine/device/web_page.h"
#include "scroll_view.h"

namespace device {
class Screen;
}  // namespace device

namespace ui {

class Keyboard;

/// Shows a web page that fills its node. Never log the URLs of pages, because they may contain secrets.
class WebView : public Control, public WheelHandler {
 public:
  using PageEvent = device::WebPage::Event;

  core::Event<PageEvent> PageEventReceived;

  /// Replaces any open page with an empty one. Throws std::runtime_error if this device cannot show web pages.
  void Open(const device::WebPage::Settings& settings);
  void Close();

  /// The open page, or null.
  device::WebPage* Page() const { return _page.get(); }

  void OnUpdate() override;
  void OnLayout() override;
  void OnDisable() override;
  void OnDestroy() override { Close(); }
  void Draw(draw::Canvas& canvas) override;

  void OnPress(const Pointer& pointer) override { Send(device::FingerPhase::Down, pointer); }
  void OnDrag(const Pointer& pointer) override { Send(device::FingerPhase::Move, pointer); }
  void OnRelease(const Pointer& pointer) override;
  void OnClick(const Pointer&) override;

  bool OnWheel(float steps) override;

  bool AcceptsText() const override { return true; }
  void OnFocus(bool isFocused) override;
  bool OnKey(device::Key key, bool isShifted) override;
  void OnText(std::string_view text) override;

 private:
  void Send(device::FingerPhase phase, const Pointer& pointer);

  core::Inject<Keyboard> _keyboard;
  core::InjectOptional<device::Screen> _screen;
  Setting<float> _contentScale{"scale", 2};  // units per CSS pixel
  Setting<float> _radius{"radius"};
  std::shared_ptr<device::WebPage> _page;
  std::shared_ptr<draw::Picture> _picture;  // with one pixel per unit
};

}  // namespace ui
