/*
 * Gathers a snapshot of the machine from SDL, uname and Linux system files, and of the graphics
 * driver from OpenGL. A system file that can't be read yields an empty string instead of an error,
 * so callers must expect empty fields.
 */
#include "device_info.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <sys/utsname.h>

#include <fstream>

namespace device {

namespace {

std::string FirstLine(const char* path) {
  std::ifstream file(path);
  std::string line;
  std::getline(file, line);
  return line;
}

std::string ProcessorName() {
  std::ifstream file("/proc/cpuinfo");
  for (std::string line; std::getline(file, line);) {
    // The file repeats this line for each logical processor, so the first one is enough. Some
    // architectures don't have it, and then the name stays empty.
    if (line.starts_with("model name")) {
      return line.substr(line.find(": ") + 2);
    }
  }
  return "";
}

std::string GetGlString(GLenum name) {
  const GLubyte* text = glGetString(name);
  // A std::string must not be constructed from null, which glGetString returns on an error.
  return text ? reinterpret_cast<const char*>(text) : "";
}

}  // namespace

DeviceInfo DeviceInfo::Read() {
  utsname system{};
  uname(&system);
  DeviceInfo info{.platform = SDL_GetPlatform(),
                  .model = FirstLine("/sys/devices/virtual/dmi/id/product_name"),
                  .name = system.nodename,
                  .type = "Desktop",
                  .processor = ProcessorName(),
                  .processorCount = SDL_GetCPUCount(),
                  .memoryMegabytes = SDL_GetSystemRAM(),
                  .language = "en"};
  if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
    // The list is sorted by preference and ends with an entry whose language is null, so an empty
    // list keeps "en".
    if (locales->language) {
      info.language = locales->language;
      info.region = locales->country ? locales->country : "";
    }
    // Must come after the assignments, which copy strings that belong to the list.
    SDL_free(locales);
  }
  return info;
}

GraphicsInfo GraphicsInfo::Read() {
  return {GetGlString(GL_VENDOR), GetGlString(GL_RENDERER), GetGlString(GL_VERSION)};
}

}  // namespace device
