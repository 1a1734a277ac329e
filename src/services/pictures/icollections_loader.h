#pragma once

#include "client.h"
#include "engine/core/task.h"
#include "engine/draw/picture.h"
#include "key_value_cache.h"

namespace client {

/// Loads what the collections of players consist of.
class ICollectionsLoader {
 public:
  virtual ~ICollectionsLoader() = default;

  virtual Task<CacheEntryHandle<draw::Picture>> LoadCollectionImage(std::string url, CancellationToken token) = 0;

  /// A Lottie animation, as its JSON text.
  virtual Task<CacheEntryHandle<std::string>> LoadCollectionAnimationData(std::string url, CancellationToken token) = 0;
};

}  // namespace client
