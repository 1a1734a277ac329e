/*
 * Stores each URL's bytes in a file whose name is derived from the URL and whose age is its last
 * write time. There is no index: Read, Write and Remove find the file again through PathOf, so
 * changing that mapping orphans existing files.
 */
#include "disk_cache.h"

#include <functional>

#include "engine/core/file.h"
#include "engine/core/log.h"

namespace client {

namespace fs = std::filesystem;

namespace {

constexpr const char* Extension = ".cache";
constexpr std::size_t MaxNameLength = 200;  // file systems allow 255 bytes; longer names are split into folders

// Searches from the start each time, so matches formed by an erasure go too. The substring must
// not be empty, or the loop never ends.
void EraseAll(std::string& text, std::string_view substring) {
  std::size_t position = text.find(substring);
  while (position != std::string::npos) {
    text.erase(position, substring.size());
    position = text.find(substring);
  }
}

void TryOrLog(const std::function<void()>& action) {
  try {
    action();
  } catch (const fs::filesystem_error& error) {
    core::LogWarning("Disk cache error: {0}", error.what());
  }
}

}  // namespace

fs::path DiskCache::PathOf(const std::string& url) const {
  std::string name = url;
  for (std::string_view substring : {"https://", "http://", "/", "?", "&", "=", ":", "%"}) {
    EraseAll(name, substring);
  }
  fs::path folder = _folder;
  // A name of 450 characters becomes two nested folders of 200 and a file name of 50 plus the
  // extension.
  while (name.size() > MaxNameLength) {
    folder /= name.substr(0, MaxNameLength);
    name.erase(0, MaxNameLength);
  }
  return folder / (name + Extension);
}

std::optional<std::string> DiskCache::Read(const std::string& url) const {
  fs::path path = PathOf(url);
  // last_write_time throws for a missing file, so existence is checked first.
  if (fs::exists(path) && IsExpired(path)) {
    RemoveAllExpired();  // also this file, so that there is nothing to read
  }
  return core::ReadFile(path);
}

void DiskCache::Write(const std::string& url, const std::string& bytes) const {
  TryOrLog([&] { core::WriteFile(PathOf(url), bytes); });
}

void DiskCache::Remove(const std::string& url) const {
  TryOrLog([&] { fs::remove(PathOf(url)); });
}

void DiskCache::Clear() const {
  TryOrLog([&] { fs::remove_all(_folder); });
}

bool DiskCache::IsExpired(const fs::path& file) const {
  return fs::file_time_type::clock::now() - fs::last_write_time(file) > _expiration;
}

void DiskCache::RemoveAllExpired() const {
  for (const auto& file : fs::recursive_directory_iterator(_folder)) {
    // Wrapped per file, so that one failure doesn't end the sweep.
    TryOrLog([&] {
      if (file.path().extension() == Extension && IsExpired(file)) {
        fs::remove(file);
      }
    });
  }
}

}  // namespace client
