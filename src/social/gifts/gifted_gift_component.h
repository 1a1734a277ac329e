#pragma once

#include "data/gifts.h"
#include "engine/ui/controls.h"
#include "gift_component.h"
#include "players/badge/player_name_component.h"
#include "ui/widgets/localized_text.h"

namespace client {

class IProfileDialogs;
class IUIController;

/// A gift that a player has received, with its sender and its expiry date. Tapping it opens the sender's profile.
class GiftedGiftComponent : public Component {
 public:
  GiftedGiftComponent();

  void Show(const data::GiftedGiftFromPlayer& gift);

 private:
  void OpenProfile();

  Inject<IUIController> _uiController;
  InjectOptional<IProfileDialogs> _profiles;
  Child<Button> _openProfileButton{"openProfile"};
  Child<GiftComponent> _gift{"gift"};
  Child<PlayerNameComponent> _name{"name"};
  Child<LocalizedText> _expiration{"expiration"};
  std::int64_t _playerId = 0;
};

}  // namespace client
