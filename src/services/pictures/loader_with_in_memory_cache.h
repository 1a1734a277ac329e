#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "key_value_cache.h"
#include "runtime/application_memory_watcher.h"

namespace client {

/// Loads things by their addresses and keeps the last of them. All who want the same wait for one load, which stops
/// when nobody does any more.
template <class T>
class LoaderWithInMemoryCache : public Service {
 public:
  explicit LoaderWithInMemoryCache(std::size_t cacheSize) : _cache(cacheSize) {
    if (_memory) {
      _memory->LowMemory.Add(this, [this] { ClearCache(); });
    }
  }

  /// None if there is nothing to be had at this address, or no address.
  Task<CacheEntryHandle<T>> Load(std::string url, CancellationToken token) {
    CacheEntryHandle<T> item = _cache.Find(url);
    if (item || url.empty()) {
      co_return item;
    }
    std::shared_ptr<Loading> loading = _loads[url];
    if (!loading) {
      loading = _loads[url] = std::make_shared<Loading>();
      Start(Fetch(url, loading));
    }
    ++loading->waiting;
    try {
      co_return co_await loading->item.Wait(token);
    } catch (const OperationCancelled&) {
      if (--loading->waiting == 0) {
        Forget(url, loading);
        loading->end.Cancel();
      }
      throw;
    }
  }

  /// What somebody holds stays whole.
  void ClearCache() { _cache.Clear(); }

  std::string DumpCache() const { return _cache.DumpCacheKeys(); }

 protected:
  virtual Task<CacheEntryHandle<T>> LoadItem(std::string url, CancellationToken token) = 0;

 private:
  struct Loading {
    CompletionSource<CacheEntryHandle<T>> item;
    CancellationSource end;
    int waiting = 0;
  };

  Task<> Fetch(std::string url, std::shared_ptr<Loading> loading) {
    CacheEntryHandle<T> item;
    try {
      item = co_await LoadItem(url, loading->end);
    } catch (...) {
      LogFailure(std::current_exception());
    }
    if (Forget(url, loading) && item) {
      _cache.Add(url, item);
    }
    loading->item.Set(item);
  }

  /// Tells whether this was still the load of that address.
  bool Forget(const std::string& url, const std::shared_ptr<Loading>& loading) {
    auto found = _loads.find(url);
    bool isCurrent = found != _loads.end() && found->second == loading;
    if (isCurrent) {
      _loads.erase(found);
    }
    return isCurrent;
  }

  InjectIfAny<ApplicationMemoryWatcher> _memory;
  KeyValueCache<T> _cache;
  std::map<std::string, std::shared_ptr<Loading>> _loads;
};

}  // namespace client
