#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "input.h"

namespace device {

/// A web page that is drawn into memory. What makes it is loaded with the first page, and its processes end with it.
class WebPage {
 public:
  struct Settings {
    std::vector<std::string> hosts;  // the only ones it may speak with, with their ports; *.name is all below a name
    std::string scheme;              // addresses that begin with it are for the client, and not opened
    std::string certificate{};       // by which a server on this machine is trusted, as PEM
  };

  struct Event {
    enum class Kind {
      Started,      // to load an address; one that had not finished is told no more
      Moved,        // to another address, also within a page
      Finished,     // with a status: 200 if all is well, 0 if there was no answer
      Called,       // an address of the client's own scheme
      Closed,       // by itself, or with its process
      ClosedOther,  // a window that it had opened
    };

    Kind kind;
    std::string url{};
    int status = 0;
  };

  /// Throws std::runtime_error where there can be none.
  static std::unique_ptr<WebPage> Open(const Settings& settings);

  virtual ~WebPage() = default;

  virtual void Load(const std::string& url) = 0;
  virtual void LoadHtml(const std::string& text) = 0;
  virtual void Reload() = 0;

  /// With so many pixels to one of the page.
  virtual void Resize(int width, int height, float scale) = 0;

  /// Lets the page go on, and tells what has happened to it.
  virtual std::vector<Event> Step() = 0;

  /// Four bytes for each, as draw::Picture has them. None if the page looks as it did the last time.
  virtual std::span<const std::uint8_t> TakePixels() = 0;

  // Places are in pixels.
  virtual void OnFinger(FingerPhase phase, float x, float y) = 0;
  virtual void OnWheel(float steps) = 0;
  virtual void OnKey(Key key, bool isShifted) = 0;
  virtual void OnText(const std::string& text) = 0;
};

}  // namespace device
