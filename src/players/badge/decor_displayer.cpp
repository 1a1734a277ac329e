#include "decor_displayer.h"

#include "services/pictures/icollections_loader.h"

namespace client {

DecorDisplayer::DecorDisplayer() {
  if (_catalogue) {
    _catalogue->DecorUpdated.Add(this, &DecorDisplayer::Load);
  }
}

void DecorDisplayer::SetDecor(const std::string& decorId) {
  _decorId = decorId;
  _url.clear();  // so that a failed download is tried again
  Load();
}

void DecorDisplayer::Load() {
  std::string url;
  if (_catalogue && !_decorId.empty()) {
    url = _catalogue->FindImageUrl(_decorId);
  }
  if (url.empty()) {
    Clear();
  } else if (url != _url) {
    Start(Show([&](CancellationToken token) { return _loader->LoadCollectionImage(url, token); }));
  }
  _url = std::move(url);
}

}  // namespace client
