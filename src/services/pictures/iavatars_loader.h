#pragma once

#include "client.h"
#include "engine/core/task.h"
#include "engine/draw/picture.h"
#include "key_value_cache.h"

namespace client {

enum class AvatarSize { Small, Medium, Large };

/// Loads the faces and photos of players.
class IAvatarsLoader {
 public:
  virtual ~IAvatarsLoader() = default;

  /// `url` is the beginning of the address, which all sizes have in common.
  virtual Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string url, AvatarSize size,
                                                          CancellationToken token) = 0;
  virtual Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string fullUrl, CancellationToken token) = 0;
};

}  // namespace client
