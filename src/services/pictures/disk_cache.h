#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>

namespace client {

/// Files that were loaded from the net, in a folder, for some days. What it can't write is as if it had never been
/// there. It may be used and copied on any thread.
class DiskCache {
 public:
  DiskCache(std::filesystem::path folder, std::chrono::seconds expiration)
      : _folder(std::move(folder)), _expiration(expiration) {}

  /// None if it is not there any more. Throws std::filesystem::filesystem_error if the disk does not give it.
  std::optional<std::string> Read(const std::string& url) const;
  void Write(const std::string& url, const std::string& bytes) const;
  void Remove(const std::string& url) const;
  void Clear() const;

 private:
  std::filesystem::path PathOf(const std::string& url) const;
  bool IsExpired(const std::filesystem::path& file) const;
  void RemoveExpired() const;

  std::filesystem::path _folder;
  std::chrono::seconds _expiration;
};

}  // namespace client
