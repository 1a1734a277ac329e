#pragma once

#include "client.h"
#include "ui/states/states.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class ImagesLoader;

/// The picture of a gift on a coloured card. Shows a spinner until the picture has loaded, or indefinitely if loading
/// fails.
class GiftComponent : public Component {
 public:
  /// Can be called while the previous picture is still loading.
  void SetImage(const std::string& imageUrl);

  /// Sets the colour of the card. `tileType` is a colour name from the gift shop.
  void SetTileType(const std::string& tileType) { _look->ApplyItems(tileType); }

 private:
  Task<> LoadImage(std::string url);

  Inject<ImagesLoader> _imagesLoader;
  Child<States> _look{"look"};
  Child<RemotePicture> _picture{"picture"};
  Child<Node> _loader{"loader"};
};

}  // namespace client
