/*
 * Offers collection images and animations through one service that forwards each request to the
 * loader for its type. Both loaders check memory, then disk, then the network.
 */
#pragma once

#include "icollections_loader.h"
#include "loader_with_persistent_cache.h"

namespace client {

class CollectionsImagesLoader : public LoaderWithPersistentCache<draw::Picture> {
 public:
  CollectionsImagesLoader();
};

class CollectionsAnimationsLoader : public LoaderWithPersistentCache<std::string> {
 public:
  CollectionsAnimationsLoader();
};

class CollectionsLoaderWithCache : public Service, public ICollectionsLoader {
 public:
  Task<CacheEntryHandle<draw::Picture>> LoadCollectionImage(std::string url, CancellationToken token) override {
    return _images->Load(std::move(url), std::move(token));
  }
  Task<CacheEntryHandle<std::string>> LoadCollectionAnimationData(std::string url, CancellationToken token) override {
    return _animations->Load(std::move(url), std::move(token));
  }

  void ClearCache();
  // Deletes the files but leaves the items in memory, so a full reset needs ClearCache too.
  void ClearPersistentCache();

 private:
  Inject<CollectionsImagesLoader> _images;
  Inject<CollectionsAnimationsLoader> _animations;
};

}  // namespace client
