#include "system.h"

#include <SDL.h>
#include <sys/wait.h>

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "engine/core/loop.h"
#include "helper_process.h"

namespace device {

namespace {

std::string clipboardWithoutDisplay;

bool IsWebUrl(const std::string& url) {
  bool hasWebScheme = url.starts_with("https://") || url.starts_with("http://");
  return hasWebScheme && std::ranges::none_of(url, [](unsigned char c) { return c <= ' ' || c == 127; });
}

}  // namespace

std::string GetClipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) {
    return clipboardWithoutDisplay;
  }
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}

void SetClipboard(const std::string& text) {
  clipboardWithoutDisplay = text;
  if (SDL_WasInit(SDL_INIT_VIDEO)) {
    SDL_SetClipboardText(text.c_str());
  }
}

core::Task<bool> OpenUrl(std::string url) {
  if (!IsWebUrl(url)) {
    throw std::invalid_argument("only http and https URLs can be opened");
  }
  pid_t process = StartProgram("xdg-open", url);
  if (process < 0) {
    co_return false;
  }
  // If xdg-open finds no browser, it exits right away. Otherwise, it may run until the browser is closed.
  constexpr int MaxChecks = 20;
  for (int check = 0; check < MaxChecks; ++check) {
    co_await core::Delay(0.1);
    int status = 0;
    bool hasExited = waitpid(process, &status, WNOHANG) == process;
    if (hasExited) {
      co_return status == 0;
    }
  }
  std::thread([process] { waitpid(process, nullptr, 0); }).detach();  // or it would become a zombie when it exits
  co_return true;
}

}  // namespace device
