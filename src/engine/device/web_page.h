#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "input.h"

namespace device {

/// A web page that is rendered into memory. The module that implements it is loaded on first use. Destroying a page
/// also ends its processes.
class WebPage {
 public:
  struct Settings {
    /// The only hosts that the page may access, for example "localhost:8080" or "*.example.com".
    std::vector<std::string> allowedHosts;
    std::string appScheme;      // URLs with this scheme are reported as OpenedAppLink instead of being loaded
    std::string certificate{};  // trusted for localhost, in PEM format
  };

  struct Event {
    enum class Kind {
      Started,            // loading `url`; an interrupted load never reports Finished
      Moved,              // to another URL, possibly within the same page
      Finished,           // loading, with the HTTP status, or 0 if there was no response
      OpenedAppLink,      // a URL with `appScheme`
      Closed,             // by the page itself or by a crash
      ClosedChildWindow,  // a window that the page had opened
    };

    Kind kind;
    std::string url{};
    int status = 0;
  };

  /// Throws std::runtime_error if this device cannot show web pages.
  static std::unique_ptr<WebPage> Open(const Settings& settings);

  virtual ~WebPage() = default;

  virtual void Load(const std::string& url) = 0;
  virtual void LoadHtml(const std::string& text) = 0;
  virtual void Reload() = 0;

  /// `width` and `height` are in pixels. `scale` is the number of pixels per CSS pixel.
  virtual void Resize(int width, int height, float scale) = 0;

  /// Returns the events since the last call. Must be called in every frame, because the page only runs during this
  /// call.
  virtual std::vector<Event> PollEvents() = 0;

  /// Returns the pixels in the format of draw::Picture, or nothing if the page has not changed since the last call.
  virtual std::span<const std::uint8_t> TakePixels() = 0;

  // Positions are in pixels.
  virtual void OnFinger(FingerPhase phase, float x, float y) = 0;
  virtual void OnWheel(float steps) = 0;
  virtual void OnKey(Key key, bool isShifted) = 0;
  virtual void OnText(const std::string& text) = 0;
};

}  // namespace device
