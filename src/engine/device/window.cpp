#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <SDL.h>
#include <fcntl.h>
#include <glib.h>

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>

#include "device_info.h"
#include "memory.h"
#include "screen.h"

namespace device {

namespace {

void Check(bool isSuccess, const char* advice) {
  if (!isSuccess) {
    throw std::runtime_error(std::string(advice) + " (" + SDL_GetError() + ")");
  }
}

/// True if Ctrl is pressed without Alt. Some systems report AltGr as Ctrl+Alt, and many keyboard layouts need AltGr to
/// type letters.
bool IsCtrlPressed(const SDL_Keysym& key) { return (key.mod & KMOD_CTRL) && !(key.mod & KMOD_ALT); }

/// Returns the letter that a key stands for in a shortcut. On keyboards without Latin letters, this depends on the
/// position of the key.
SDL_Keycode ShortcutLetterOf(const SDL_Keysym& key) {
  constexpr SDL_Keycode FirstNonLatinKey = 0x370;
  return key.sym < FirstNonLatinKey ? key.sym : key.scancode - SDL_SCANCODE_A + SDLK_a;
}

std::optional<Key> KeyOf(const SDL_Keysym& key) {
  static const std::map<SDL_Keycode, Key> Keys = {
      {SDLK_AC_BACK, Key::Back},   {SDLK_ESCAPE, Key::Back}, {SDLK_RETURN, Key::Enter},
      {SDLK_KP_ENTER, Key::Enter}, {SDLK_TAB, Key::Tab},     {SDLK_BACKSPACE, Key::Backspace},
      {SDLK_DELETE, Key::Delete},  {SDLK_LEFT, Key::Left},   {SDLK_RIGHT, Key::Right},
      {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},   {SDLK_HOME, Key::Home},
      {SDLK_END, Key::End}};
  static const std::map<SDL_Keycode, Key> Shortcuts = {
      {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}};
  bool isCtrlPressed = IsCtrlPressed(key);
  const auto& keyMap = isCtrlPressed ? Shortcuts : Keys;
  auto found = keyMap.find(isCtrlPressed ? ShortcutLetterOf(key) : key.sym);
  return found == keyMap.end() ? std::nullopt : std::optional(found->second);
}

/// Returns Screen::BufferAge if SDL uses GLX, and 0 otherwise. Avoids the GLX headers, which would include all of X11.
int GlxBufferAge() {
  constexpr int BackBufferAge = 0x20F4;
  auto find = [](const char* name) { return SDL_GL_GetProcAddress(name); };
  auto getDisplay = reinterpret_cast<void* (*)()>(find("glXGetCurrentDisplay"));
  auto getDrawable = reinterpret_cast<unsigned long (*)()>(find("glXGetCurrentDrawable"));
  auto queryDrawable = reinterpret_cast<void (*)(void*, unsigned long, int, unsigned*)>(find("glXQueryDrawable"));
  unsigned age = 0;
  if (getDisplay && getDrawable && queryDrawable && getDisplay()) {
    queryDrawable(getDisplay(), getDrawable(), BackBufferAge, &age);
  }
  return static_cast<int>(age);
}

/// Returns the scale factor for windows, relative to a display with 96 dpi. Always 1 on Wayland, where the desktop
/// scales windows itself.
double PixelScale() {
  constexpr float DefaultDpi = 96;
  float dpi = 0;  // stays 0 if it is unknown
  if (SDL_strcmp(SDL_GetCurrentVideoDriver(), "x11") == 0) {
    SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr);  // the diagonal one, because the display may be rotated
  }
  return std::max(1.0f, dpi / DefaultDpi);
}

void SetHints(const std::string& title) {
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");               // or SDL would run invisibly without a display
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");                  // the mouse counts as a finger
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");            // or the click that activates the window is lost
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");             // or SDL would always keep the screen awake
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");           // or long compositions are cut off
  SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());                  // the name in the desktop's volume control
  setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0);              // desktops group windows by it, also on Wayland
  g_set_prgname(title.c_str());                                   // the name of GTK windows
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // or KDE turns off all window shadows
}

/// Returns a place for the window that no other client of this user has: 0 is in the centre of the display, 1 to the
/// right of it, and so on. The place is free again when this process ends, even if it crashes.
int TakePlace() {
  // Each client locks one byte of this file, and keeps the file open until it ends.
  std::string path = std::string(g_get_user_runtime_dir()) + "/quarn-windows";
  int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
  struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = 0, .l_len = 1, .l_pid = 0};
  while (fcntl(file, F_OFD_SETLK, &lock) != 0 && errno == EAGAIN) {
    ++lock.l_start;
  }
  return static_cast<int>(lock.l_start);
}

/// Returns the position and size of a new window. It is larger on high-resolution displays, but always fits on the
/// display. Places are next to each other, as far as there is space.
SDL_Rect WindowBounds(int width, int height, int place) {
  SDL_Rect window{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height};
  SDL_Rect display;
  if (SDL_GetDisplayUsableBounds(0, &display) == 0) {
    constexpr double MaxFraction = 0.92;  // leaves room for the window frame
    double scale = std::min({PixelScale(), MaxFraction * display.w / width, MaxFraction * display.h / height});
    window.w = static_cast<int>(width * scale);
    window.h = static_cast<int>(height * scale);
    int maxX = display.w - window.w;
    int centredX = maxX / 2;
    window.x = display.x + std::min(centredX + place * window.w, maxX);
  }
  return window;
}

class SdlWindow final : public Screen {
 public:
  SdlWindow(const std::string& title, int width, int height) {
    SetHints(title);
    Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "No display found. Start the client in a desktop session.");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // unused, and it slows down the software renderer
    SDL_Rect bounds = WindowBounds(width, height, TakePlace());
    _window = SDL_CreateWindow(title.c_str(), bounds.x, bounds.y, bounds.w, bounds.h,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    _context = _window ? SDL_GL_CreateContext(_window) : nullptr;
    Check(_context, "OpenGL ES 3.0 is not available. Set LIBGL_ALWAYS_SOFTWARE=1 to render without a graphics card.");
    SDL_GL_SetSwapInterval(1);
    _isSoftwareRendered = GraphicsInfo::Read().device.starts_with("llvmpipe");
    SDL_StopTextInput();  // SDL has started it by itself
  }

  ~SdlWindow() override {
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  void Present() override { SDL_GL_SwapWindow(_window); }
  void KeepAwake(bool isAwake) override { isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

  /// With software rendering, the buffer keeps its content, so its age is 1 unless EGL reports another one.
  int BufferAge() const override {
    EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
    EGLint age = 0;
    if (surface && eglQuerySurface(eglGetCurrentDisplay(), surface, EGL_BUFFER_AGE_EXT, &age)) {
      return age;
    }
    if (_isSoftwareRendered) {
      return 1;
    }
    return surface ? 0 : GlxBufferAge();
  }

  int Width() const override { return Size().first; }
  int Height() const override { return Size().second; }

  float Dpi() const override {
    float dpi = 0;
    return SDL_GetDisplayDPI(std::max(SDL_GetWindowDisplayIndex(_window), 0), &dpi, nullptr, nullptr) == 0
               ? dpi
               : Screen::Dpi();
  }

  void SetIcon(std::span<const std::uint8_t> pixels, int width, int height) override {
    void* data = const_cast<std::uint8_t*>(pixels.data());  // SDL only reads it
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(data, width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(_window, icon);
    SDL_FreeSurface(icon);
  }

  void PollInput(InputListener& listener, double timeoutSeconds) override {
    SDL_Event event;
    if (SDL_WaitEventTimeout(&event, static_cast<int>(timeoutSeconds * 1000))) {
      do {
        DispatchEvent(listener, event);
      } while (SDL_PollEvent(&event));
    }
    Screen::PollInput(listener, 0);  // reports a simulated keyboard
  }

  void SetTextInput(const std::optional<TextInput>& textInput) override {
    Screen::SetTextInput(textInput);
    textInput ? SDL_StartTextInput() : SDL_StopTextInput();
  }

  void SetCaret(float x, float y, float height) override {
    SDL_Point size{};
    SDL_GetWindowSize(_window, &size.x, &size.y);
    auto toPixels = [](float fraction, int length) { return static_cast<int>(fraction * static_cast<float>(length)); };
    SDL_Rect caret{toPixels(x, size.x), toPixels(y, size.y), 1, toPixels(height, size.y)};
    SDL_SetTextInputRect(&caret);
  }

  /// Restarts text input, because SDL_ClearComposition does nothing on Linux.
  void EndComposition() override {
    SDL_StopTextInput();
    SDL_StartTextInput();
  }

 private:
  std::pair<int, int> Size() const {
    std::pair<int, int> size;
    SDL_GL_GetDrawableSize(_window, &size.first, &size.second);
    return size;
  }

  void DispatchEvent(InputListener& listener, const SDL_Event& event) {
    switch (event.type) {
      case SDL_FINGERDOWN:
        return DispatchFinger(listener, FingerPhase::Down, event.tfinger);
      case SDL_FINGERMOTION:
        return DispatchFinger(listener, FingerPhase::Move, event.tfinger);
      case SDL_FINGERUP:
        return DispatchFinger(listener, FingerPhase::Up, event.tfinger);
      case SDL_MOUSEWHEEL:
        return DispatchWheel(listener, event.wheel);
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        return DispatchKey(listener, event.key);
      case SDL_TEXTINPUT:
        return _shouldIgnoreText ? void() : listener.OnText(event.text.text);
      case SDL_TEXTEDITING:
        return listener.OnComposition(event.edit.text);
      case SDL_TEXTEDITING_EXT:
        listener.OnComposition(event.editExt.text);
        return SDL_free(event.editExt.text);
      case SDL_WINDOWEVENT:
        return DispatchWindowEvent(listener, event.window.event);
      case SDL_APP_LOWMEMORY:
        return listener.OnLowMemory();
      case SDL_QUIT:
        return listener.OnQuit();
    }
  }

  static void DispatchFinger(InputListener& listener, FingerPhase phase, const SDL_TouchFingerEvent& finger) {
    constexpr int MaxFingers = 10;  // SDL can use any number as an id
    int fingerIndex = finger.touchId == SDL_MOUSE_TOUCHID ? 0 : static_cast<int>(finger.fingerId % MaxFingers);
    listener.OnFinger(phase, fingerIndex, finger.x, finger.y);
  }

  void DispatchKey(InputListener& listener, const SDL_KeyboardEvent& event) {
    bool isDown = event.type == SDL_KEYDOWN;
    bool isLetter = event.keysym.sym < SDLK_SCANCODE_MASK;
    _shouldIgnoreText = isDown && isLetter && IsCtrlPressed(event.keysym);
    std::optional<Key> key = KeyOf(event.keysym);
    bool isIgnoredRepeat = event.repeat && (key == Key::Enter || key == Key::Back);  // one press is one click
    if (key && !isIgnoredRepeat) {
      listener.OnKey(*key, isDown, event.keysym.mod & KMOD_SHIFT);
    }
  }

  void DispatchWheel(InputListener& listener, const SDL_MouseWheelEvent& wheel) const {
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    listener.OnWheel(static_cast<float>(wheel.mouseX) / static_cast<float>(width),
                     static_cast<float>(wheel.mouseY) / static_cast<float>(height), wheel.preciseY);
  }

  static void DispatchWindowEvent(InputListener& listener, std::uint8_t eventType) {
    switch (eventType) {
      case SDL_WINDOWEVENT_FOCUS_GAINED:
        return listener.OnFocus(true);
      case SDL_WINDOWEVENT_FOCUS_LOST:
        return listener.OnFocus(false);
      case SDL_WINDOWEVENT_EXPOSED:
        return listener.OnExposed();
      case SDL_WINDOWEVENT_MINIMIZED:
        return listener.OnPause(true);
      case SDL_WINDOWEVENT_RESTORED:
        return listener.OnPause(false);
    }
  }

  SDL_Window* _window = nullptr;
  SDL_GLContext _context = nullptr;
  bool _isSoftwareRendered = false;  // if so, the window gets a copy of the buffer, which keeps its content
  bool _shouldIgnoreText = false;    // after a shortcut, whose letter SDL also reports as text
};

}  // namespace

std::unique_ptr<Screen> Screen::OpenWindow(const std::string& title, int width, int height) {
  KeepFreedMemory();
  return std::make_unique<SdlWindow>(title, width, height);
}

}  // namespace device
