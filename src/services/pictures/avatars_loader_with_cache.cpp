#include "avatars_loader_with_cache.h"

namespace client {

std::string AvatarsLoaderWithCache::GetUrlWithSize(const std::string& url, AvatarSize size) {
  constexpr std::size_t OldNameLength = 10;
  constexpr const char* Sizes[] = {"/s", "/m", "/l"};
  std::size_t nameLength = url.size() - (url.rfind('/') + 1);
  return url + Sizes[static_cast<int>(size)] + (nameLength == OldNameLength ? ".jpg" : ".webp");
}

Task<CacheEntryHandle<draw::Picture>> AvatarsLoaderWithCache::GetAvatar(std::string url, AvatarSize size,
                                                                        CancellationToken token) {
  return Load(url.empty() ? url : GetUrlWithSize(url, size), std::move(token));
}

Task<CacheEntryHandle<draw::Picture>> AvatarsLoaderWithCache::GetAvatar(std::string fullUrl, CancellationToken token) {
  return Load(std::move(fullUrl), std::move(token));
}

}  // namespace client
