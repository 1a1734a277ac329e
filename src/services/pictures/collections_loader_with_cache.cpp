#include "collections_loader_with_cache.h"

namespace client {

namespace {

constexpr std::chrono::days Expiration{7};

CacheEntryHandle<draw::Picture> ReadPicture(const std::string& bytes) {
  return draw::Picture::Decode(std::as_bytes(std::span(bytes)));
}

CacheEntryHandle<std::string> ReadText(const std::string& bytes) {
  return bytes.empty() ? nullptr : std::make_shared<const std::string>(bytes);
}

}  // namespace

CollectionsImagesLoader::CollectionsImagesLoader()
    : LoaderWithPersistentCache(50, "CollectionsImages", Expiration, ReadPicture) {}

CollectionsAnimationsLoader::CollectionsAnimationsLoader()
    : LoaderWithPersistentCache(20, "CollectionsAnimations", Expiration, ReadText) {}

void CollectionsLoaderWithCache::ClearCache() {
  _animations->ClearCache();
  _images->ClearCache();
}

void CollectionsLoaderWithCache::ClearPersistentCache() {
  _animations->ClearPersistentCache();
  _images->ClearPersistentCache();
}

}  // namespace client
