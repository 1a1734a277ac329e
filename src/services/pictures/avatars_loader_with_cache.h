#pragma once

#include "iavatars_loader.h"
#include "images_loader.h"

namespace client {

class AvatarsLoaderWithCache : public ImagesLoader, public IAvatarsLoader {
 public:
  static constexpr std::size_t CacheSize = 60;

  AvatarsLoaderWithCache() : ImagesLoader(CacheSize) {}

  /// Returns the avatar URL for a given size. Older avatars are JPEGs and have shorter names.
  static std::string GetUrlWithSize(const std::string& url, AvatarSize size);

  Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string url, AvatarSize size, CancellationToken token) override;
  Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string fullUrl, CancellationToken token) override;
};

}  // namespace client
