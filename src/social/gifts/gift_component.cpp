#include "gift_component.h"

#include "services/pictures/images_loader.h"

namespace client {

/// Accepts only HTTPS, because other players can influence the URL.
void GiftComponent::SetImage(const std::string& imageUrl) {
  if (imageUrl.starts_with("https://")) {
    Start(LoadImage(imageUrl));
  } else {
    _picture->Clear();
    _loader->SetActive(true);  // as if loading had failed
  }
}

Task<> GiftComponent::LoadImage(std::string url) {
  bool isShown =
      co_await _picture->Show([this, &url](const CancellationToken& token) { return _imagesLoader->Load(url, token); });
  _loader->SetActive(!isShown);
}

}  // namespace client
