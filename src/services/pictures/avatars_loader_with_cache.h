#pragma once

#include "iavatars_loader.h"
#include "images_loader.h"

namespace client {

class AvatarsLoaderWithCache : public ImagesLoader, public IAvatarsLoader {
 public:
  static constexpr std::size_t CacheSize = 60;

  AvatarsLoaderWithCache() : ImagesLoader(CacheSize) {}

  /// Returns the URL of an avatar in this size. `url` is the part that all sizes share.
  static std::string GetUrlWithSize(const std::string& url, AvatarSize size);

  Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string url, AvatarSize size, CancellationToken token) override;
  Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string fullUrl, CancellationToken token) override;
};

}  // namespace client
