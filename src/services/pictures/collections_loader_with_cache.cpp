/*
 * Configures one loader for images and one for animation text, each with its own memory limit,
 * disk folder and decoder.
 */
#include "collections_loader_with_cache.h"

namespace client {

namespace {

constexpr std::chrono::days Expiration{7};
constexpr std::size_t MaxImagesInMemory = 50;
constexpr std::size_t MaxAnimationsInMemory = 20;

CacheEntryHandle<draw::Picture> ReadPicture(const std::string& bytes) {
  return draw::Picture::Decode(std::as_bytes(std::span(bytes)));
}

CacheEntryHandle<std::string> ReadText(const std::string& bytes) {
  // Null marks the bytes as invalid, so LoaderWithPersistentCache neither saves an empty download
  // nor keeps an empty file.
  return bytes.empty() ? nullptr : std::make_shared<const std::string>(bytes);
}

}  // namespace

CollectionsImagesLoader::CollectionsImagesLoader()
    : LoaderWithPersistentCache(MaxImagesInMemory, "CollectionsImages", Expiration, ReadPicture) {}

CollectionsAnimationsLoader::CollectionsAnimationsLoader()
    : LoaderWithPersistentCache(MaxAnimationsInMemory, "CollectionsAnimations", Expiration, ReadText) {}

// Clears memory only. The files stay, so the next load can still avoid a download.
void CollectionsLoaderWithCache::ClearCache() {
  _animations->ClearCache();
  _images->ClearCache();
}

void CollectionsLoaderWithCache::ClearPersistentCache() {
  _animations->ClearPersistentCache();
  _images->ClearPersistentCache();
}

}  // namespace client
