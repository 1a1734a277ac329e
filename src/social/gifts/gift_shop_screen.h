#pragma once

#include "data/chats.h"
#include "ui/framework/dialog_base.h"

namespace client {

class GiftsService;

/// The shop where the player buys a gift for another player.
class GiftShopScreen : public DialogBase {
 public:
  /// If `isFriend` is true, does not mention the extra chat message that some gifts include, because friends can chat
  /// without a limit.
  void Initialize(const data::PlayerPublic& player, bool isFriend) { Start(Load(player, isFriend)); }

 protected:
  std::optional<SoundType> OpenSound() const override { return {}; }  // the button that opens it has a sound of its own

 private:
  Task<> Load(data::PlayerPublic player, bool isFriend);

  Inject<GiftsService> _giftsService;
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  Child<Node> _noResults{"noResults"};
};

}  // namespace client
