#include "file_dialog.h"

#include <dlfcn.h>

#include <stdexcept>

namespace device {

/// Never unloads the module, because GTK does not support unloading.
std::unique_ptr<FileDialog> FileDialog::Open(FileType type) {
  void* module = dlopen("./file_dialog_module.so", RTLD_NOW);
  auto* open = module ? reinterpret_cast<FileDialog* (*)(FileType)>(dlsym(module, "OpenFileDialog")) : nullptr;
  if (!open) {
    throw std::runtime_error(std::string("Can't load the module for file dialogs: ") + dlerror());
  }
  return std::unique_ptr<FileDialog>(open(type));
}

}  // namespace device
