#include "file_picker.h"

namespace device {

core::Task<std::string> DesktopFilePicker::Choose(FileType type) {
  std::unique_ptr<FileDialog> dialog = FileDialog::Open(type);
  std::optional<std::string> path = dialog->Poll();
  while (!path) {
    co_await core::NextFrame();
    path = dialog->Poll();
  }
  co_return *path;
}

}  // namespace device
