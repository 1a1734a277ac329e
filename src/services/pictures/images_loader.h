/*
 * Combines the in-memory cache with picture downloads, without a disk copy.
 */
#pragma once

#include "engine/draw/picture.h"
#include "loader_with_in_memory_cache.h"

namespace client {

class RestService;

/// Loads pictures of gifts, offers and shop items.
class ImagesLoader : public LoaderWithInMemoryCache<draw::Picture> {
 public:
  static constexpr std::size_t CacheSize = 40;

  // Derived loaders can pass their own limit, as AvatarsLoaderWithCache does with 60 instead of
  // 40.
  explicit ImagesLoader(std::size_t cacheSize = CacheSize) : LoaderWithInMemoryCache(cacheSize) {}

 private:
  Task<CacheEntryHandle<draw::Picture>> LoadItem(std::string url, CancellationToken token) override;

  Inject<RestService> _rest;
};

}  // namespace client
