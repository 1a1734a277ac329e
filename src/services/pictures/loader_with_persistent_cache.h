#pragma once

#include "disk_cache.h"
#include "engine/device/folders.h"
#include "loader_with_in_memory_cache.h"
#include "net/rest/rest_http_client.h"
#include "net/rest/rest_service.h"

namespace client {

/// A loader that also keeps on the disk what it has loaded. It asks the server until there is an answer.
template <class T>
class LoaderWithPersistentCache : public LoaderWithInMemoryCache<T> {
 public:
  /// Makes an item of what has been downloaded, on any thread. None if that is none.
  using Reader = CacheEntryHandle<T> (*)(const std::string& bytes);

  LoaderWithPersistentCache(std::size_t cacheSize, const std::string& cacheName, std::chrono::seconds expiration,
                            Reader read)
      : LoaderWithInMemoryCache<T>(cacheSize), _disk(_folders->cache / cacheName, expiration), _read(read) {}

  void ClearPersistentCache() {
    Start(OnWorker([disk = _disk] { disk.Clear(); }));
  }

 private:
  static constexpr double RetrySeconds = 1;
  static constexpr int DiskAttempts = 3;

  Task<CacheEntryHandle<T>> LoadItem(std::string url, CancellationToken token) override {
    CacheEntryHandle<T> item = co_await LoadFromDisk(url, token);
    while (!item) {
      RestAnswer answer = co_await _rest->Download(url, token);
      if (answer.HasContent()) {
        auto bytes = std::make_shared<const std::string>(std::move(answer.body));
        item = co_await OnWorker([bytes, read = _read] { return read(*bytes); });
        if (item) {
          Start(OnWorker([=, disk = _disk] { disk.Write(url, *bytes); }));
        }
        break;
      }
      if (answer.IsRefused()) {
        break;
      }
      co_await Delay(RetrySeconds, token);
    }
    co_return item;
  }

  Task<CacheEntryHandle<T>> LoadFromDisk(std::string url, CancellationToken token) {
    for (int attempt = 1; attempt <= DiskAttempts; ++attempt) {
      try {
        co_return co_await OnWorker([=, disk = _disk, read = _read] { return ReadFrom(disk, url, read); });
      } catch (const std::filesystem::filesystem_error& error) {
        LogWarning("Failed to load item from persistent cache (attempt {0}/{1}): {2}", attempt, DiskAttempts,
                   error.what());
      }
      co_await Delay(RetrySeconds, token);
    }
    co_return nullptr;
  }

  static CacheEntryHandle<T> ReadFrom(const DiskCache& disk, const std::string& url, Reader read) {
    std::optional<std::string> bytes = disk.Read(url);
    CacheEntryHandle<T> item = bytes ? read(*bytes) : nullptr;
    if (bytes && !item) {
      disk.Remove(url);
    }
    return item;
  }

  Inject<device::Folders> _folders;
  Inject<RestService> _rest;
  const DiskCache _disk;
  const Reader _read;
};

}  // namespace client
