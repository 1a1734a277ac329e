#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>

namespace client {

/// Caches downloaded files in a folder for a limited time. Write errors are logged, but not reported to the caller.
/// Thread-safe.
class DiskCache {
 public:
  DiskCache(std::filesystem::path folder, std::chrono::seconds expiration)
      : _folder(std::move(folder)), _expiration(expiration) {}

  /// Returns nullopt if the file is missing or has expired. Throws std::filesystem::filesystem_error if the file cannot
  /// be read.
  std::optional<std::string> Read(const std::string& url) const;
  void Write(const std::string& url, const std::string& bytes) const;
  void Remove(const std::string& url) const;
  void Clear() const;

 private:
  std::filesystem::path PathOf(const std::string& url) const;
  bool IsExpired(const std::filesystem::path& file) const;
  void RemoveAllExpired() const;

  std::filesystem::path _folder;
  std::chrono::seconds _expiration;
};

}  // namespace client
