#pragma once

#include "disk_cache.h"
#include "engine/device/folders.h"
#include "loader_with_in_memory_cache.h"
#include "net/rest/rest_http_client.h"
#include "net/rest/rest_service.h"

namespace client {

/// Also caches the loaded items on disk. Retries until the server responds.
template <class T>
class LoaderWithPersistentCache : public LoaderWithInMemoryCache<T> {
 public:
  /// Decodes downloaded bytes on a worker thread. Returns null if they are invalid.
  using Decoder = CacheEntryHandle<T> (*)(const std::string& bytes);

  LoaderWithPersistentCache(std::size_t cacheSize, const std::string& cacheName, std::chrono::seconds expiration,
                            Decoder decode)
      : LoaderWithInMemoryCache<T>(cacheSize), _disk(_folders->cache / cacheName, expiration), _decode(decode) {}

  void ClearPersistentCache() {
    Start(RunOnWorker([disk = _disk] { disk.Clear(); }));
  }

 private:
  static constexpr double RetrySeconds = 1;
  static constexpr int MaxDiskAttempts = 3;

  Task<CacheEntryHandle<T>> LoadItem(std::string url, CancellationToken token) override {
    CacheEntryHandle<T> item = co_await LoadFromDisk(url, token);
    while (!item) {
      RestResponse response = co_await _rest->Download(url, token);
      if (response.IsSuccess()) {
        auto bytes = std::make_shared<const std::string>(std::move(response.body));
        item = co_await RunOnWorker([bytes, decode = _decode] { return decode(*bytes); });
        if (item) {
          Start(RunOnWorker([=, disk = _disk] { disk.Write(url, *bytes); }));
        }
        break;
      }
      if (response.IsClientError()) {
        break;
      }
      co_await Delay(RetrySeconds, token);
    }
    co_return item;
  }

  Task<CacheEntryHandle<T>> LoadFromDisk(std::string url, CancellationToken token) {
    for (int attempt = 1; attempt <= MaxDiskAttempts; ++attempt) {
      try {
        co_return co_await RunOnWorker([=, disk = _disk, decode = _decode] { return ReadFromDisk(disk, url, decode); });
      } catch (const std::filesystem::filesystem_error& error) {
        LogWarning("Failed to load item from persistent cache (attempt {0}/{1}): {2}", attempt, MaxDiskAttempts,
                   error.what());
      }
      co_await Delay(RetrySeconds, token);
    }
    co_return nullptr;
  }

  static CacheEntryHandle<T> ReadFromDisk(const DiskCache& disk, const std::string& url, Decoder decode) {
    std::optional<std::string> bytes = disk.Read(url);
    CacheEntryHandle<T> item = bytes ? decode(*bytes) : nullptr;
    if (bytes && !item) {
      disk.Remove(url);
    }
    return item;
  }

  Inject<device::Folders> _folders;
  Inject<RestService> _rest;
  const DiskCache _disk;
  const Decoder _decode;
};

}  // namespace client
