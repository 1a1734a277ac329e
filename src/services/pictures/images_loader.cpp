/*
 * Supplies the download step behind ImagesLoader's memory cache, using RestService.
 */
#include "images_loader.h"

#include "net/rest/rest_service.h"

namespace client {

Task<CacheEntryHandle<draw::Picture>> ImagesLoader::LoadItem(std::string url, CancellationToken token) {
  return _rest->GetTexture(std::move(url), std::move(token));
}

}  // namespace client
