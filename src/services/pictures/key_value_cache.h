#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/log.h"

namespace client {

/// Holds on to something that a cache keeps. Whoever shows it holds it for as long.
template <class T>
using CacheEntryHandle = std::shared_ptr<const T>;

/// Keeps the things that were used last, by their names. What somebody holds is never let go, so there can be more than
/// the cache is meant for.
template <class T>
class KeyValueCache {
 public:
  explicit KeyValueCache(std::size_t maxItemsCount) : _maxItemsCount(maxItemsCount) {}

  /// None if it is not there.
  CacheEntryHandle<T> Find(const std::string& key) {
    auto found = std::ranges::find(_entries, key, &Entry::key);
    if (found == _entries.end()) {
      return nullptr;
    }
    std::rotate(found, found + 1, _entries.end());
    return _entries.back().item;
  }

  void Add(std::string key, CacheEntryHandle<T> item) {
    MakeRoom();
    _entries.push_back({std::move(key), std::move(item)});
  }

  void Clear() { _entries.clear(); }

  /// Who is held how often, for those who look for leaks.
  std::string DumpCacheKeys() const {
    std::multimap<long, std::string, std::greater<>> lines;
    for (const Entry& entry : _entries) {
      std::size_t end = entry.key.rfind('/');
      std::size_t begin = end == 0 || end == std::string::npos ? end : entry.key.rfind('/', end - 1);
      lines.emplace(HoldersOf(entry), begin == std::string::npos ? entry.key : entry.key.substr(begin + 1));
    }
    std::string text = "Cache size: " + std::to_string(_entries.size());
    for (const auto& [count, name] : lines) {
      text += '\n' + name + ": " + std::to_string(count);
    }
    return text;
  }

 private:
  static constexpr std::size_t Reserve = 2;  // free places that are left after an item is added

  struct Entry {
    std::string key;
    CacheEntryHandle<T> item;
  };

  static long HoldersOf(const Entry& entry) { return entry.item.use_count() - 1; }

  void MakeRoom() {
    std::size_t needed = _entries.size() + 1 + Reserve;
    std::size_t surplus = needed > _maxItemsCount ? needed - _maxItemsCount : 0;
    std::erase_if(_entries, [&](const Entry& entry) { return surplus > 0 && HoldersOf(entry) == 0 && surplus-- > 0; });
    if (_entries.size() > _maxItemsCount) {
      core::LogWarning("Cache size {0} exceeds max items count {1}", _entries.size(), _maxItemsCount);
    }
  }

  std::size_t _maxItemsCount;
  std::vector<Entry> _entries;  // the one that was used last is the last
};

}  // namespace client
