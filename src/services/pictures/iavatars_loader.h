#pragma once

#include "client.h"
#include "engine/core/task.h"
#include "engine/draw/picture.h"
#include "key_value_cache.h"

namespace client {

enum class AvatarSize { Small, Medium, Large };

/// Loads players' avatars and photos.
class IAvatarsLoader {
 public:
  virtual ~IAvatarsLoader() = default;

  /// Loads an avatar in one of the available sizes. `url` is the part of the URL that all sizes share.
  virtual Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string url, AvatarSize size,
                                                          CancellationToken token) = 0;
  virtual Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string fullUrl, CancellationToken token) = 0;
};

}  // namespace client
