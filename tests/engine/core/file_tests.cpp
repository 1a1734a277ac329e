#include <gtest/gtest.h>

#include <thread>

#include "engine/core/file.h"
#include "temporary_folder.h"

namespace core {

namespace {

/// For example, each game reads the secrets of the other, which may be running.
TEST(File, CanBeReadWhileItIsReplaced) {
  const std::string texts[] = {"short", "much longer"};
  TemporaryFolder folder;
  const std::filesystem::path path = folder / "file";
  WriteFile(path, texts[0]);
  std::jthread writer([&](const std::stop_token& stop) {
    for (int i = 1; !stop.stop_requested(); ++i) {
      WriteFile(path, texts[i % 2]);
    }
  });
  for (int i = 0; i < 10'000; ++i) {
    std::string text = ReadFile(path).value();
    ASSERT_TRUE(text == texts[0] || text == texts[1]) << text;
  }
}

}  // namespace

}  // namespace core
