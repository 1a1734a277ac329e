#include "file_dialog.h"

#include <dlfcn.h>

#include <stdexcept>

namespace device {

/// The module stays in memory: GTK can't be unloaded.
std::unique_ptr<FileDialog> FileDialog::Open() {
  void* module = dlopen("./file_dialog_module.so", RTLD_NOW);
  auto* open = module ? reinterpret_cast<FileDialog* (*)()>(dlsym(module, "OpenFileDialog")) : nullptr;
  if (!open) {
    throw std::runtime_error(std::string("There are no file dialogs on this device: ") + dlerror());
  }
  return std::unique_ptr<FileDialog>(open());
}

}  // namespace device
