#include "web_page.h"

#include <dlfcn.h>

#include <stdexcept>

namespace device {

/// The module stays in memory: GTK can't be unloaded.
std::unique_ptr<WebPage> WebPage::Open(const Settings& settings) {
  void* module = dlopen("./web_page_module.so", RTLD_NOW);
  auto* open = module ? reinterpret_cast<WebPage* (*)(const Settings&)>(dlsym(module, "OpenWebPage")) : nullptr;
  if (!open) {
    throw std::runtime_error(std::string("There are no web pages on this device: ") + dlerror());
  }
  return std::unique_ptr<WebPage>(open(settings));
}

}  // namespace device
