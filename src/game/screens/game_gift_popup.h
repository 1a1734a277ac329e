#pragma once

#include "data/game_messages.h"
#include "social/gifts/gift_component.h"
#include "ui/framework/popup_base.h"

namespace client {

class PlayerProfileService;

/// A gift at the table. It flies from one player to the other and stays with him for a while.
class GameGiftPopup : public PopupBase {
 public:
  GameGiftPopup() : PopupBase(ScreenLayer::GameScreen) {}

  void Initialize(const data::GameGift& gift);

  void OnActivate() override;
  void OnLateUpdate() override { Follow(); }

 private:
  /// Where it lies beside a player.
  enum class Side { Right, Left, Face };

  Task<> Fly();
  Side FindSide(Point place) const;

  /// Puts it between the two, wherever they sit now, on the side on which there is room. If one of them has left, it
  /// goes; but who has got it keeps it.
  void Follow();

  Inject<PlayerProfileService> _profile;
  Child<Animator> _animator{"animator"};
  Child<GiftComponent> _gift{"gift"};
  std::int64_t _fromId = 0;
  std::int64_t _toId = 0;
  float _way = 0;  // how far it has come, from 0 to 1
};

}  // namespace client
