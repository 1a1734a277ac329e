#pragma once

#include "data/gifts.h"
#include "engine/ui/controls.h"
#include "gift_component.h"
#include "players/badge/player_name_component.h"
#include "ui/widgets/localized_text.h"

namespace client {

class IProfileDialogs;
class IUIController;

/// A gift that a player has got: what it is, from whom, and for how long. A tap shows who has given it.
class GiftedGiftComponent : public Component {
 public:
  GiftedGiftComponent();

  void Show(const data::GiftedGiftFromPlayer& gift);

 private:
  void OpenProfile();

  Inject<IUIController> _uiController;
  InjectIfAny<IProfileDialogs> _profiles;
  Child<Button> _openProfile{"openProfile"};
  Child<GiftComponent> _gift{"gift"};
  Child<PlayerNameComponent> _name{"name"};
  Child<LocalizedText> _expiration{"expiration"};
  std::int64_t _playerId = 0;
};

}  // namespace client
