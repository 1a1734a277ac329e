/*
 * Builds the URL for an avatar's size and passes it to the inherited Load, which caches by full
 * URL, so the sizes are separate entries.
 */
#include "avatars_loader_with_cache.h"

namespace client {

std::string AvatarsLoaderWithCache::GetUrlWithSize(const std::string& url, AvatarSize size) {
  // Indexed by AvatarSize, so the order must match the enum.
  constexpr const char* SizeSuffixes[] = {"/s", "/m", "/l"};
  constexpr std::size_t JpegNameLength = 10;  // older avatars are JPEGs and have shorter names
  std::size_t nameLength = url.size() - (url.rfind('/') + 1);
  const char* extension = nameLength == JpegNameLength ? ".jpg" : ".webp";
  return url + SizeSuffixes[static_cast<int>(size)] + extension;
}

Task<CacheEntryHandle<draw::Picture>> AvatarsLoaderWithCache::GetAvatar(std::string url, AvatarSize size,
                                                                        CancellationToken token) {
  // An empty URL must stay empty for Load to return null; with a suffix it would become "/s.webp"
  // and be requested.
  return Load(url.empty() ? url : GetUrlWithSize(url, size), std::move(token));
}

Task<CacheEntryHandle<draw::Picture>> AvatarsLoaderWithCache::GetAvatar(std::string fullUrl, CancellationToken token) {
  return Load(std::move(fullUrl), std::move(token));
}

}  // namespace client
