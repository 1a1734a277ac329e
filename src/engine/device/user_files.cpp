/*
 * Steps a file dialog once per frame until it gives a path, so frames keep running meanwhile.
 */
#include "user_files.h"

namespace device {

core::Task<std::string> DesktopUserFiles::Choose(FileType type) {
  std::unique_ptr<FileDialog> dialog = FileDialog::Open(type);
  std::optional<std::string> path = dialog->Step();
  while (!path) {
    co_await core::NextFrame();
    path = dialog->Step();
  }
  co_return *path;
}

}  // namespace device
