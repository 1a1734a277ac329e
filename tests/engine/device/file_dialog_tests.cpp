#include <gtest/gtest.h>

#include <thread>

#include "engine/device/file_dialog.h"

/// Without the desktop's own there is that of the toolkit.
TEST(FileDialog, WaitsForThePlayer) {
  setenv("DBUS_SESSION_BUS_ADDRESS", "", 1);
  auto dialog = device::FileDialog::Open(device::FileType::Picture);
  for (int i = 0; i < 20; ++i) {
    EXPECT_FALSE(dialog->Step());
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}
