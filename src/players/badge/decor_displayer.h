#pragma once

#include "ui/widgets/remote_picture.h"

namespace client {

class ICollectionsLoader;

/// Knows which hats there are.
class IDecorCatalogue {
 public:
  virtual ~IDecorCatalogue() = default;

  /// Where the picture of a hat lies. Empty for a hat that is unknown.
  virtual std::string FindImageUrl(const std::string& decorId) const = 0;

  /// The hats have been loaded anew: pictures may be elsewhere now.
  Event<> DecorUpdated;
};

/// The hat on a player's head. Its picture is a square around the face, half as large again.
class DecorDisplayer : public RemotePicture {
 public:
  DecorDisplayer();

  /// An empty id takes it off.
  void SetDecor(const std::string& decorId);

 private:
  void Load();

  Inject<ICollectionsLoader> _loader;
  InjectIfAny<IDecorCatalogue> _catalogue;
  std::string _decorId;
  std::string _url;  // of what is shown or on its way
};

}  // namespace client
