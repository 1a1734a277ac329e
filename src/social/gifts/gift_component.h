#pragma once

#include "client.h"
#include "ui/states/states.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class ImagesLoader;

/// The picture of a gift, on a card in one of several colours. It waits for a picture that does not come.
class GiftComponent : public Component {
 public:
  /// A row may get another gift while the picture of the one before is still on its way.
  void SetImage(const std::string& imageUrl);

  /// As the shop calls it.
  void SetTileType(const std::string& tileType) { _look->ApplyItems(tileType); }

 private:
  Task<> LoadImage(std::string url);

  Inject<ImagesLoader> _imagesLoader;
  Child<States> _look{"look"};
  Child<RemotePicture> _picture{"picture"};
  Child<Node> _loader{"loader"};
};

}  // namespace client
