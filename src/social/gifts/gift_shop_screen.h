#pragma once

#include "data/chats.h"
#include "ui/framework/dialog_base.h"

namespace client {

class GiftsService;

/// What one can give to another player.
class GiftShopScreen : public DialogBase {
 public:
  /// Friends write without a limit, so that no gift is said to bring them a message more.
  void Initialize(const data::PlayerPublic& player, bool isFriend) { Start(Load(player, isFriend)); }

 protected:
  std::optional<SoundType> OpenSound() const override { return {}; }  // as one hears the button that opens it

 private:
  Task<> Load(data::PlayerPublic player, bool isFriend);

  Inject<GiftsService> _giftsService;
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  Child<Node> _noResults{"noResults"};
};

}  // namespace client
