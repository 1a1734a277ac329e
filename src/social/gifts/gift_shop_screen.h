#pragma once

#include "data/chats.h"
#include "services/sounds/sound_type.h"
#include "ui/framework/dialog_base.h"

namespace client {

class GiftsService;
class SocialService;

/// What one can give to another player.
class GiftShopScreen : public DialogBase {
 public:
  void Initialize(const data::PlayerPublic& player) { Start(Load(player)); }

 protected:
  std::optional<SoundType> OpenSound() const override { return SoundType::GeneralButton; }

 private:
  Task<> Load(data::PlayerPublic player);

  Inject<GiftsService> _giftsService;
  Inject<SocialService> _social;
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  Child<Node> _noResults{"noResults"};
};

}  // namespace client
