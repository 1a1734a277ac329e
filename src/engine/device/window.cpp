#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <SDL.h>
#include <glib.h>

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>

#include "facts.h"
#include "memory.h"
#include "screen.h"

namespace device {

namespace {

void Check(bool isGood, const char* advice) {
  if (!isGood) {
    throw std::runtime_error(std::string(advice) + " (" + SDL_GetError() + ")");
  }
}

/// Ctrl with Alt is none: so some systems tell AltGr, with which many write letters.
bool IsShortcut(const SDL_Keysym& key) { return (key.mod & KMOD_CTRL) && !(key.mod & KMOD_ALT); }

std::optional<Key> KeyOf(const SDL_Keysym& key) {
  static const std::map<SDL_Keycode, Key> Keys = {
      {SDLK_AC_BACK, Key::Back},   {SDLK_ESCAPE, Key::Back}, {SDLK_RETURN, Key::Enter},
      {SDLK_KP_ENTER, Key::Enter}, {SDLK_TAB, Key::Tab},     {SDLK_BACKSPACE, Key::Backspace},
      {SDLK_DELETE, Key::Delete},  {SDLK_LEFT, Key::Left},   {SDLK_RIGHT, Key::Right},
      {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},   {SDLK_HOME, Key::Home},
      {SDLK_END, Key::End}};
  static const std::map<SDL_Keycode, Key> Shortcuts = {
      {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}};
  constexpr SDL_Keycode Greek = 0x370;  // from there on, keys count by the Latin letter that has their place
  bool isShortcut = IsShortcut(key);
  const auto& known = isShortcut ? Shortcuts : Keys;
  auto found = known.find(isShortcut && key.sym >= Greek ? key.scancode - SDL_SCANCODE_A + SDLK_a : key.sym);
  return found == known.end() ? std::nullopt : std::optional(found->second);
}

/// GLX in place of EGL. Its headers would bring in all of X11.
int AgeFromGlx() {
  constexpr int BackBufferAge = 0x20F4;
  auto find = [](const char* name) { return SDL_GL_GetProcAddress(name); };
  auto display = reinterpret_cast<void* (*)()>(find("glXGetCurrentDisplay"));
  auto drawable = reinterpret_cast<unsigned long (*)()>(find("glXGetCurrentDrawable"));
  auto query = reinterpret_cast<void (*)(void*, unsigned long, int, unsigned*)>(find("glXQueryDrawable"));
  unsigned age = 0;
  if (display && drawable && query && display()) {
    query(display(), drawable(), BackBufferAge, &age);
  }
  return static_cast<int>(age);
}

/// How many pixels take the place of a usual one. With Wayland the desktop enlarges all windows itself.
double PixelScale() {
  constexpr float UsualDensity = 96;
  float density = 0;  // stays so where nobody knows it
  if (SDL_strcmp(SDL_GetCurrentVideoDriver(), "x11") == 0) {
    SDL_GetDisplayDPI(0, &density, nullptr, nullptr);  // of the diagonal, as the display may be turned
  }
  return std::max(1.0f, density / UsualDensity);
}

class SdlWindow final : public Screen {
 public:
  SdlWindow(const std::string& title, int width, int height, int others) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");      // or without a display it draws where nobody sees it
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");         // so that the mouse is a finger, too
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // else a click that brings the window to the front is lost
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");    // the desktop decides when it goes dark, but for KeepAwake
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else it is cut after a few letters
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());         // by which the desktop tells whose sounds there are
    setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0);     // and whose windows, also with Wayland
    g_set_prgname(title.c_str());                          // and whose windows of GTK
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // else KDE draws no shadows anywhere
    Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "There is no display. Start the client where there is one.");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // nobody uses it, and with one the software driver is slower
    int left = SDL_WINDOWPOS_CENTERED;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) == 0) {  // as on a small one the window would be cut off
      constexpr double Most = 0.92;                   // its frame needs some, too
      double share = std::min({PixelScale(), Most * room.w / width, Most * room.h / height});
      width = static_cast<int>(width * share);
      height = static_cast<int>(height * share);
      left = room.x + std::min((room.w - width) / 2 + others * width, room.w - width);
    }
    _window = SDL_CreateWindow(title.c_str(), left, SDL_WINDOWPOS_CENTERED, width, height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    _context = _window ? SDL_GL_CreateContext(_window) : nullptr;
    Check(_context, "There is no OpenGL ES 3.0. Start with LIBGL_ALWAYS_SOFTWARE=1: that needs no graphics card.");
    SDL_GL_SetSwapInterval(1);
    _isCopied = GraphicsFacts::Read().device.starts_with("llvmpipe");
    SDL_StopTextInput();
  }

  ~SdlWindow() override {
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  void Show() override { SDL_GL_SwapWindow(_window); }
  void KeepAwake(bool isAwake) override { isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

  /// A driver that tells it knows it best, even if it works without a graphics card.
  int Age() const override {
    EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
    EGLint age = 0;
    if (surface && eglQuerySurface(eglGetCurrentDisplay(), surface, EGL_BUFFER_AGE_EXT, &age)) {
      return age;
    }
    return _isCopied ? 1 : surface ? 0 : AgeFromGlx();
  }

  int Width() const override { return Size().first; }
  int Height() const override { return Size().second; }

  float Density() const override {
    float density = 0;
    return SDL_GetDisplayDPI(std::max(SDL_GetWindowDisplayIndex(_window), 0), &density, nullptr, nullptr) == 0
               ? density
               : Screen::Density();
  }

  void SetIcon(std::span<const std::uint8_t> pixels, int width, int height) override {
    void* data = const_cast<std::uint8_t*>(pixels.data());  // which is only read
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(data, width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(_window, icon);
    SDL_FreeSurface(icon);
  }

  void TakeInput(InputListener& listener, double seconds) override {
    SDL_Event event;
    if (SDL_WaitEventTimeout(&event, static_cast<int>(seconds * 1000))) {
      do {
        Tell(listener, event);
      } while (SDL_PollEvent(&event));
    }
    Screen::TakeInput(listener, 0);
  }

  void SetWriting(const std::optional<Writing>& writing) override {
    Screen::SetWriting(writing);
    writing ? SDL_StartTextInput() : SDL_StopTextInput();
  }

  void SetCaret(float x, float y, float height) override {
    SDL_Point size{};
    SDL_GetWindowSize(_window, &size.x, &size.y);
    auto part = [](float share, int whole) { return static_cast<int>(share * static_cast<float>(whole)); };
    SDL_Rect caret{part(x, size.x), part(y, size.y), 1, part(height, size.y)};
    SDL_SetTextInputRect(&caret);
  }

  /// On Linux SDL_ClearComposition does nothing.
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

  void Tell(InputListener& listener, const SDL_Event& event) {
    switch (event.type) {
      case SDL_FINGERDOWN:
        return TellFinger(listener, FingerPhase::Down, event.tfinger);
      case SDL_FINGERMOTION:
        return TellFinger(listener, FingerPhase::Move, event.tfinger);
      case SDL_FINGERUP:
        return TellFinger(listener, FingerPhase::Up, event.tfinger);
      case SDL_MOUSEWHEEL:
        return TellWheel(listener, event.wheel);
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        return TellKey(listener, event.key);
      case SDL_TEXTINPUT:
        return _isLetterOfShortcut ? void() : listener.OnText(event.text.text);
      case SDL_TEXTEDITING:
        return listener.OnComposition(event.edit.text);
      case SDL_TEXTEDITING_EXT:
        listener.OnComposition(event.editExt.text);
        return SDL_free(event.editExt.text);
      case SDL_WINDOWEVENT:
        return TellWindow(listener, event.window.event);
      case SDL_APP_LOWMEMORY:
        return listener.OnLowMemory();
      case SDL_QUIT:
        return listener.OnQuit();
    }
  }

  static void TellFinger(InputListener& listener, FingerPhase phase, const SDL_TouchFingerEvent& finger) {
    int number = finger.touchId == SDL_MOUSE_TOUCHID ? 0 : static_cast<int>(finger.fingerId % 10);
    listener.OnFinger(phase, number, finger.x, finger.y);
  }

  void TellKey(InputListener& listener, const SDL_KeyboardEvent& event) {
    bool isDown = event.type == SDL_KEYDOWN;
    bool isLetter = event.keysym.sym < SDLK_SCANCODE_MASK;
    _isLetterOfShortcut = isDown && isLetter && IsShortcut(event.keysym);
    if (std::optional<Key> key = KeyOf(event.keysym)) {
      listener.OnKey(*key, isDown, event.keysym.mod & KMOD_SHIFT);
    }
  }

  void TellWheel(InputListener& listener, const SDL_MouseWheelEvent& wheel) const {
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    listener.OnWheel(static_cast<float>(wheel.mouseX) / static_cast<float>(width),
                     static_cast<float>(wheel.mouseY) / static_cast<float>(height), wheel.preciseY);
  }

  static void TellWindow(InputListener& listener, std::uint8_t change) {
    switch (change) {
      case SDL_WINDOWEVENT_FOCUS_GAINED:
        return listener.OnFocus(true);
      case SDL_WINDOWEVENT_FOCUS_LOST:
        return listener.OnFocus(false);
      case SDL_WINDOWEVENT_EXPOSED:
        return listener.OnUncovered();
      case SDL_WINDOWEVENT_MINIMIZED:
        return listener.OnPause(true);
      case SDL_WINDOWEVENT_RESTORED:
        return listener.OnPause(false);
    }
  }

  SDL_Window* _window = nullptr;
  SDL_GLContext _context = nullptr;
  bool _isCopied = false;            // without a graphics card, the window gets a copy of what is drawn
  bool _isLetterOfShortcut = false;  // so the text that follows is none
};

}  // namespace

std::unique_ptr<Screen> Screen::Window(const std::string& title, int width, int height, int others) {
  KeepFreedMemory();
  return std::make_unique<SdlWindow>(title, width, height, others);
}

}  // namespace device
