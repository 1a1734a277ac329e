#pragma once

#include "ui/widgets/remote_picture.h"

namespace client {

class ICollectionsLoader;

/// Provides the images of the hats that players can wear.
class IDecorCatalogue {
 public:
  virtual ~IDecorCatalogue() = default;

  /// Returns an empty string if the hat is unknown.
  virtual std::string FindImageUrl(const std::string& decorId) const = 0;

  /// Raised after the hats are reloaded, because their image URLs may have changed.
  Event<> DecorUpdated;
};

/// Shows the hat on an avatar. Hat images are 1.5 times as wide and high as the avatar.
class DecorDisplayer : public RemotePicture {
 public:
  DecorDisplayer();

  /// An empty id removes the hat.
  void SetDecor(const std::string& decorId);

 private:
  void Load();

  Inject<ICollectionsLoader> _loader;
  InjectOptional<IDecorCatalogue> _catalogue;
  std::string _decorId;
  std::string _url;  // of the image that is shown or being loaded
};

}  // namespace client
