#include "picture_files.h"

#include "file_dialog.h"

namespace device {

core::Task<std::string> DesktopPictureFiles::Choose() {
  std::unique_ptr<FileDialog> dialog = FileDialog::Open();
  std::optional<std::string> path = dialog->Step();
  while (!path) {
    co_await core::NextFrame();
    path = dialog->Step();
  }
  co_return *path;
}

}  // namespace device
