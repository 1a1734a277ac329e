#include <gtest/gtest.h>

#include <thread>

#include "engine/device/file_dialog.h"

/// Without a desktop service, the toolkit's own dialog opens.
TEST(FileDialog, WaitsForThePlayer) {
  setenv("DBUS_SESSION_BUS_ADDRESS", "", 1);
  auto dialog = device::FileDialog::Open(device::FileType::Picture);
  for (int i = 0; i < 20; ++i) {
    EXPECT_FALSE(dialog->Poll());
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}
