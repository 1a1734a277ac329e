/*
 * Polls the dialog once per frame until it has an answer or the token is cancelled, so that
 * waiting doesn't block the client.
 */
#include "file_picker.h"

namespace device {

core::Task<std::string> DesktopFilePicker::Choose(FileType type, core::CancellationToken token) {
  std::unique_ptr<FileDialog> dialog = FileDialog::Open(type);
  std::optional<std::string> path = dialog->Poll();
  while (!path && !token.IsCancelled()) {
    co_await core::NextFrame();
    path = dialog->Poll();
  }
  co_return path.value_or("");
}

}  // namespace device
