/*
 * Resolves a hat id to an image URL through the optional catalogue, then downloads and shows that
 * image. Both a new id and a reload of the catalogue end in Load().
 */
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
  // After SetDecor() the previous URL is empty, so the image is loaded again. After a catalogue
  // reload it is the current one, and an unchanged URL causes no new download.
  std::string previousUrl = std::exchange(_url, {});
  if (_catalogue && !_decorId.empty()) {
    _url = _catalogue->FindImageUrl(_decorId);
  }
  if (_url.empty()) {
    Clear();
  } else if (_url != previousUrl) {
    Start(Show([this](CancellationToken token) { return _loader->LoadCollectionImage(_url, token); }));
  }
}

}  // namespace client
