#include "disk_cache.h"

#include <functional>

#include "engine/core/file.h"
#include "engine/core/log.h"

namespace client {

namespace fs = std::filesystem;

namespace {

constexpr const char* Extension = ".cache";
constexpr std::size_t LongestName = 200;  // of the 255 bytes that a disk takes; what is longer goes on in a folder

/// Does something with files. Tells the log if that fails, and goes on.
void Try(const std::function<void()>& action) {
  try {
    action();
  } catch (const fs::filesystem_error& error) {
    core::LogWarning("The cache on the disk fails: {0}", error.what());
  }
}

}  // namespace

fs::path DiskCache::PathOf(const std::string& url) const {
  std::string name = url;
  for (std::string_view removed : {"https://", "http://", "/", "?", "&", "=", ":", "%"}) {
    for (std::size_t at; (at = name.find(removed)) != std::string::npos;) {
      name.erase(at, removed.size());
    }
  }
  for (std::size_t at = LongestName; at < name.size(); at += LongestName + 1) {
    name.insert(at, "/");
  }
  return _folder / (name + Extension);
}

std::optional<std::string> DiskCache::Read(const std::string& url) const {
  fs::path path = PathOf(url);
  if (fs::exists(path) && IsExpired(path)) {
    RemoveExpired();
  }
  return core::ReadFile(path);
}

void DiskCache::Write(const std::string& url, const std::string& bytes) const {
  Try([&] { core::WriteFile(PathOf(url), bytes); });
}

void DiskCache::Remove(const std::string& url) const {
  Try([&] { fs::remove(PathOf(url)); });
}

void DiskCache::Clear() const {
  Try([&] { fs::remove_all(_folder); });
}

/// By the clock that has also stamped the file.
bool DiskCache::IsExpired(const fs::path& file) const {
  return fs::file_time_type::clock::now() - fs::last_write_time(file) > _expiration;
}

void DiskCache::RemoveExpired() const {
  for (const auto& file : fs::recursive_directory_iterator(_folder)) {
    Try([&] {
      if (file.path().extension() == Extension && IsExpired(file)) {
        fs::remove(file);
      }
    });
  }
}

}  // namespace client
