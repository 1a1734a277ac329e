/*
 * Connects a page of the device layer to a scene node: events and pixels come out of the page in
 * OnUpdate, while fingers, wheel steps, keys and text go into it. The picture is made only while a
 * page is open, so Draw and the input methods test for null first. A click takes the keyboard
 * focus, and OnFocus passes the change on to the screen.
 */
#include "web_view.h"

#include "engine/device/screen.h"
#include "keyboard.h"

namespace ui {

void WebView::Open(const device::WebPage::Settings& settings) {
  _page = device::WebPage::Open(settings);
  OnLayout();  // makes a picture for the page
}

void WebView::Close() {
  _page.reset();
  _picture.reset();
  GetNode().RequestRedraw();
}

void WebView::OnLayout() {
  // Rounds down but keeps at least one pixel per side, so a node that is 0.4 units wide still gets
  // a picture of width 1.
  int width = std::max(static_cast<int>(GetNode().Size(Width)), 1);
  int height = std::max(static_cast<int>(GetNode().Size(Height)), 1);
  bool isPictureValid = _picture && _picture->Width() == width && _picture->Height() == height;
  if (_page && !isPictureValid) {
    constexpr std::size_t BytesPerPixel = 4;
    std::vector<std::uint8_t> emptyPixels(BytesPerPixel * width * height);
    _picture = std::make_shared<draw::Picture>(width, height, std::move(emptyPixels));
    _page->Resize(width, height, _contentScale);
  }
}

/// Reports the page's events, and shows its new pixels. Stops early if an event handler closes the page or opens
/// another one.
void WebView::OnUpdate() {
  // The local copy keeps the page alive while the handlers run, even if one of them calls Close,
  // and shows afterwards whether `_page` is still the same page.
  std::shared_ptr<device::WebPage> page = _page;
  if (!page) {
    return;
  }
  for (const PageEvent& event : page->PollEvents()) {
    PageEventReceived.Raise(event);
    bool isStillOpen = _page == page;
    if (!isStillOpen) {
      return;
    }
  }
  std::span<const std::uint8_t> pixels = page->TakePixels();
  if (!pixels.empty()) {
    _picture->SetPixels(pixels);
    GetNode().RequestRedraw();
  }
}

void WebView::Draw(draw::Canvas& canvas) {
  if (_picture) {
    canvas.DrawPicture(*_picture, GetNode().Area(), {.radius = _radius});
  }
}

void WebView::OnRelease(const Pointer& pointer) {
  Send(pointer.isCancelled ? device::FingerPhase::Cancelled : device::FingerPhase::Up, pointer);
}

void WebView::OnClick(const Pointer&) { _keyboard->Focus(this); }

bool WebView::OnWheel(float steps) {
  if (_page) {
    _page->OnWheel(steps);
  }
  return _page != nullptr;
}

void WebView::OnDisable() {
  if (IsFocused()) {
    _keyboard->Hide();
  }
}

void WebView::OnFocus(bool isFocused) {
  Control::OnFocus(isFocused);
  if (_screen) {
    _screen->SetTextInput(isFocused ? std::optional(device::TextInput()) : std::nullopt);
  }
}

bool WebView::OnKey(device::Key key, bool isShifted) {
  if (_page) {
    _page->OnKey(key, isShifted);
  }
  return _page != nullptr;
}

void WebView::OnText(std::string_view text) {
  if (_page) {
    _page->OnText(std::string(text));
  }
}

void WebView::Send(device::FingerPhase phase, const Pointer& pointer) {
  if (_page) {
    // Pointers arrive in stage coordinates, so the inverse transform converts them to the node's
    // own before the page gets them.
    draw::Transform fromStage = GetNode().ToStage().Inverse();
    Point position = fromStage(pointer.position);
    _page->OnFinger(phase, position.x, position.y);
  }
}

}  // namespace ui
