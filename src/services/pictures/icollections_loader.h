#pragma once

#include "client.h"
#include "engine/core/task.h"
#include "engine/draw/picture.h"
#include "key_value_cache.h"

namespace client {

/// Loads the images and animations of the items in a player's collections, such as hats.
class ICollectionsLoader {
 public:
  virtual ~ICollectionsLoader() = default;

  virtual Task<CacheEntryHandle<draw::Picture>> LoadCollectionImage(std::string url, CancellationToken token) = 0;

  /// Loads a Lottie animation as JSON text.
  virtual Task<CacheEntryHandle<std::string>> LoadCollectionAnimationData(std::string url, CancellationToken token) = 0;
};

}  // namespace client
