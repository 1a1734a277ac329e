#include "system.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <thread>

#include "engine/core/log.h"

extern char** environ;

namespace device {

namespace {

std::string clipboard;  // where there is no display

bool IsPage(const std::string& url) {
  bool isWeb = url.starts_with("https://") || url.starts_with("http://");
  return isWeb && std::ranges::none_of(url, [](unsigned char c) { return c <= ' ' || c == 127; });
}

}  // namespace

std::string GetClipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) {
    return clipboard;
  }
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  SDL_free(text);
  return copy;
}

void SetClipboard(const std::string& text) {
  clipboard = text;
  if (SDL_WasInit(SDL_INIT_VIDEO)) {
    SDL_SetClipboardText(text.c_str());
  }
}

bool OpenUrl(const std::string& url) {
  if (!IsPage(url)) {
    core::LogError("This is no page to open.");
    return false;
  }
  std::string program = "xdg-open";
  std::string page = url;
  char* arguments[] = {program.data(), page.data(), nullptr};
  pid_t process = 0;
  if (posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
    core::LogError("There is no browser to open a page with.");
    return true;
  }
  std::thread([process] { waitpid(process, nullptr, 0); }).detach();
  return true;
}

void Vibrate(int) {}

}  // namespace device
