/*
 * Puts a disk cache between the in-memory cache and the network. When memory has no item, the base
 * class calls LoadItem, which tries the disk and then downloads, decodes and saves. Disk access
 * and decoding run on worker threads, with copies of the DiskCache and the decoder, so that they
 * don't depend on the loader's lifetime.
 */
#pragma once

#include "disk_cache.h"
#include "engine/device/folders.h"
#include "loader_with_in_memory_cache.h"
#include "net/rest/rest_http_client.h"
#include "net/rest/rest_service.h"

namespace client {

/// Loads items by URL and caches them both in memory and on disk. Retries until the server responds.
template <class T>
class LoaderWithPersistentCache : public LoaderWithInMemoryCache<T> {
 public:
  /// A function that converts downloaded bytes to an item. It runs on a worker thread, and returns null if the bytes
  /// are invalid.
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
    CacheEntryHandle<T> cachedItem = co_await LoadFromDisk(url, token);
    if (cachedItem) {
      co_return cachedItem;
    }
    for (;;) {
      RestResponse response = co_await _rest->Download(url, token);
      if (response.IsSuccess()) {
        co_return co_await DecodeAndSave(url, std::move(response.body));
      }
      // A client error is final and gives null. Other failures are retried after a second, without
      // a limit on attempts.
      if (response.IsClientError()) {
        co_return nullptr;
      }
      co_await Delay(RetrySeconds, token);
    }
  }

  Task<CacheEntryHandle<T>> DecodeAndSave(std::string url, std::string body) {
    // Shared, because the disk write below may still need the bytes after this coroutine has
    // finished.
    auto bytes = std::make_shared<const std::string>(std::move(body));
    CacheEntryHandle<T> item = co_await RunOnWorker([bytes, decode = _decode] { return decode(*bytes); });
    if (item) {
      // Not awaited, so the caller gets the item without waiting for the disk. Bytes that don't
      // decode are never written.
      Start(RunOnWorker([=, disk = _disk] { disk.Write(url, *bytes); }));
    }
    co_return item;
  }

  Task<CacheEntryHandle<T>> LoadFromDisk(std::string url, CancellationToken token) {
    // Only file system errors are retried; a missing or expired file returns null at once. After
    // the third error the result is also null, so LoadItem falls back to the download.
    for (int attempt = 1; attempt <= MaxDiskAttempts; ++attempt) {
      try {
        co_return co_await RunOnWorker([=, disk = _disk, decode = _decode] { return ReadFromDisk(disk, url, decode); });
      } catch (const std::filesystem::filesystem_error& error) {
        LogWarning("Failed to load item from persistent cache (attempt {0}/{1}): {2}", attempt, MaxDiskAttempts,
                   error.what());
      }
      // Outside the handler because C++ doesn't allow co_await inside a catch block.
      co_await Delay(RetrySeconds, token);
    }
    co_return nullptr;
  }

  static CacheEntryHandle<T> ReadFromDisk(const DiskCache& disk, const std::string& url, Decoder decode) {
    std::optional<std::string> bytes = disk.Read(url);
    if (!bytes) {
      return nullptr;
    }
    CacheEntryHandle<T> item = decode(*bytes);
    if (!item) {
      // Without this, the same undecodable file would be read again on later loads until it
      // expired.
      disk.Remove(url);
    }
    return item;
  }

  // Must be declared before _disk, whose initializer reads _folders; members are initialized in
  // declaration order.
  Inject<device::Folders> _folders;
  Inject<RestService> _rest;
  const DiskCache _disk;
  const Decoder _decode;
};

}  // namespace client
