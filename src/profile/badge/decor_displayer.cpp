/*
 * Loads the picture of a decor item by its id, or clears it if there is no catalogue, id or URL.
 */
#include "decor_displayer.h"

#include "services/pictures/icollections_loader.h"

namespace client {

void DecorDisplayer::SetDecor(const std::string& decorId) {
  std::string url = _catalogue && !decorId.empty() ? _catalogue->FindImageUrl(decorId) : "";
  if (url.empty()) {
    Clear();
  } else {
    Start(Show([&](CancellationToken token) { return _loader->LoadCollectionImage(url, token); }));
  }
}

}  // namespace client
