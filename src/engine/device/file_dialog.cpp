#include "file_dialog.h"

#include <dlfcn.h>

#include <stdexcept>

namespace device {

/// Loads the module only now, because GTK is large and most players never choose a file. Never unloads it, because GTK
/// does not support that.
std::unique_ptr<FileDialog> FileDialog::Open(FileType type) {
  void* module = dlopen("./file_dialog_module.so", RTLD_NOW);
  auto* open = module ? reinterpret_cast<FileDialog* (*)(FileType)>(dlsym(module, "OpenFileDialog")) : nullptr;
  if (!open) {
    throw std::runtime_error(std::string("Can't load the module for file dialogs: ") + dlerror());
  }
  return std::unique_ptr<FileDialog>(open(type));
}

}  // namespace device
