/*
 * Gives a test its own folder in the system's temporary directory, usable wherever a path is
 * expected.
 */
#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>

/// An empty folder that the destructor deletes.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "quarn-test-XXXXXX";
    // Replaces the six X in place to get an unused name, so it needs a writable string.
    _path = mkdtemp(name.data());
  }
  // A copy would delete the folder while the other object still uses it.
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;
  ~TemporaryFolder() { std::filesystem::remove_all(_path); }

  operator const std::filesystem::path&() const { return _path; }
  std::filesystem::path operator/(const std::filesystem::path& name) const { return _path / name; }

 private:
  std::filesystem::path _path;
};
