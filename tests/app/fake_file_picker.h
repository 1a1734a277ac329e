/*
 * Stands in for the device's file picker by completing at once with a fixed path, and can write a
 * sample photo to pick.
 */
#pragma once

#include "engine/core/task.h"
#include "engine/device/file_picker.h"
#include "engine/draw/picture.h"

namespace client {

/// Picks the same file every time.
class FakeFilePicker : public device::FilePicker {
 public:
  explicit FakeFilePicker(std::string path) : _path(std::move(path)) {}

  core::Task<std::string> Choose(device::FileType, core::CancellationToken) override { co_return _path; }

  static void SavePhoto(const std::string& path) {
    std::vector<std::uint8_t> pixels;
    // Column 899 gives 224 and row 599 gives 199, so both gradients fit into a byte without
    // wrapping around.
    for (int i = 0; i < 900 * 600; ++i) {
      pixels.insert(pixels.end(), {std::uint8_t(i % 900 / 4), std::uint8_t(i / 900 / 3), 160, 255});
    }
    draw::Picture(900, 600, pixels).Save(path);
  }

 private:
  std::string _path;
};

}  // namespace client
