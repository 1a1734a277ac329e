#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "key_value_cache.h"
#include "runtime/application_memory_watcher.h"

namespace client {

/// Loads items by URL and caches them. Concurrent requests for the same URL share one download, which is cancelled if
/// all of these requests are cancelled.
template <class T>
class LoaderWithInMemoryCache : public Service {
 public:
  explicit LoaderWithInMemoryCache(std::size_t cacheSize) : _cache(cacheSize) {
    if (_memoryWatcher) {
      _memoryWatcher->LowMemory.Add(this, [this] { ClearCache(); });
    }
  }

  /// Returns the item at this URL. Returns null if `url` is empty or the item cannot be loaded.
  Task<CacheEntryHandle<T>> Load(std::string url, CancellationToken token) {
    CacheEntryHandle<T> item = _cache.Find(url);
    if (item || url.empty()) {
      co_return item;
    }
    std::shared_ptr<PendingLoad> load = _pendingLoads[url];
    if (!load) {
      load = std::make_shared<PendingLoad>();
      _pendingLoads[url] = load;
      Start(Fetch(url, load));
    }
    ++load->waiterCount;
    try {
      co_return co_await load->item.Wait(token);
    } catch (const OperationCancelled&) {
      if (--load->waiterCount == 0) {
        RemoveIfCurrent(url, load);
        load->cancellation.Cancel();
      }
      throw;
    }
  }

  /// Removes all items from the cache. Existing handles stay valid.
  void ClearCache() { _cache.Clear(); }

  std::string DumpCache() const { return _cache.DumpCacheKeys(); }

 protected:
  virtual Task<CacheEntryHandle<T>> LoadItem(std::string url, CancellationToken token) = 0;

 private:
  struct PendingLoad {
    CompletionSource<CacheEntryHandle<T>> item;
    CancellationSource cancellation;
    int waiterCount = 0;
  };

  Task<> Fetch(std::string url, std::shared_ptr<PendingLoad> load) {
    CacheEntryHandle<T> item;
    try {
      item = co_await LoadItem(url, load->cancellation);
    } catch (...) {
      LogException(std::current_exception());
    }
    bool isCurrent = RemoveIfCurrent(url, load);
    if (isCurrent && item) {
      _cache.Add(url, item);
    }
    load->item.Set(item);
  }

  /// Removes a pending load. Returns false if a newer load for the same URL has already replaced it.
  bool RemoveIfCurrent(const std::string& url, const std::shared_ptr<PendingLoad>& load) {
    auto found = _pendingLoads.find(url);
    bool isCurrent = found != _pendingLoads.end() && found->second == load;
    if (isCurrent) {
      _pendingLoads.erase(found);
    }
    return isCurrent;
  }

  InjectOptional<ApplicationMemoryWatcher> _memoryWatcher;
  KeyValueCache<T> _cache;
  std::map<std::string, std::shared_ptr<PendingLoad>> _pendingLoads;
};

}  // namespace client
