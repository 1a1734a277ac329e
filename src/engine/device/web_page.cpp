#include "web_page.h"

#include <dlfcn.h>

#include <stdexcept>

namespace device {

/// Loads the module only now, because WebKitGTK is large and few players ever open a page. Never unloads it, because
/// GTK does not support that.
std::unique_ptr<WebPage> WebPage::Open(const Settings& settings) {
  void* module = dlopen("./web_page_module.so", RTLD_NOW);
  auto* open = module ? reinterpret_cast<WebPage* (*)(const Settings&)>(dlsym(module, "OpenWebPage")) : nullptr;
  if (!open) {
    throw std::runtime_error(std::string("Can't load the module for web pages: ") + dlerror());
  }
  return std::unique_ptr<WebPage>(open(settings));
}

}  // namespace device
