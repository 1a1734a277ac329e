#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/log.h"

namespace client {

/// A reference to a cached item. The cache doesn't evict an item while there are handles to it.
template <class T>
using CacheEntryHandle = std::shared_ptr<const T>;

/// An LRU cache. It never evicts items that are still in use, so it can exceed its maximum size.
template <class T>
class KeyValueCache {
 public:
  explicit KeyValueCache(std::size_t maxItemsCount) : _maxItemsCount(maxItemsCount) {}

  /// Returns the cached item with this key, or null if there is none.
  CacheEntryHandle<T> Find(const std::string& key) {
    auto found = std::ranges::find(_entries, key, &Entry::key);
    if (found == _entries.end()) {
      return nullptr;
    }
    std::rotate(found, found + 1, _entries.end());
    return _entries.back().item;
  }

  void Add(std::string key, CacheEntryHandle<T> item) {
    EvictUnused();
    _entries.push_back({std::move(key), std::move(item)});
  }

  void Clear() { _entries.clear(); }

  /// Returns a list of all items with their number of handles, for finding leaks.
  std::string DumpCacheKeys() const {
    std::multimap<long, std::string, std::greater<>> lines;
    for (const Entry& entry : _entries) {
      lines.emplace(CountHolders(entry), LastTwoSegments(entry.key));
    }
    std::string text = "Cache size: " + std::to_string(_entries.size());
    for (const auto& [count, name] : lines) {
      text += '\n' + name + ": " + std::to_string(count);
    }
    return text;
  }

 private:
  static constexpr std::size_t ReservedSlots = 2;  // number of slots that stay free after an item has been added

  struct Entry {
    std::string key;
    CacheEntryHandle<T> item;
  };

  static long CountHolders(const Entry& entry) { return entry.item.use_count() - 1; }

  /// Shortens "https://host/avatars/1/s.webp" to "1/s.webp".
  static std::string LastTwoSegments(const std::string& url) {
    std::size_t slash = url.rfind('/');
    if (slash != std::string::npos && slash > 0) {
      slash = url.rfind('/', slash - 1);
    }
    return slash == std::string::npos ? url : url.substr(slash + 1);
  }

  void EvictUnused() {
    std::size_t requiredSize = _entries.size() + 1 + ReservedSlots;
    std::size_t surplus = requiredSize > _maxItemsCount ? requiredSize - _maxItemsCount : 0;
    std::erase_if(_entries, [&](const Entry& entry) {
      if (surplus == 0 || CountHolders(entry) > 0) {
        return false;
      }
      --surplus;
      return true;
    });
    if (_entries.size() > _maxItemsCount) {
      core::LogWarning("Cache size {0} exceeds max items count {1}", _entries.size(), _maxItemsCount);
    }
  }

  std::size_t _maxItemsCount;
  std::vector<Entry> _entries;  // least recently used first
};

}  // namespace client
