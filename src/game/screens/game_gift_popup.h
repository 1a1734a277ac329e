#pragma once

#include "data/game_messages.h"
#include "social/gifts/gift_component.h"
#include "ui/framework/popup_base.h"

namespace client {

class PlayerProfileService;

/// A gift that flies from one player at the table to another, and stays beside the recipient for a while.
class GameGiftPopup : public PopupBase {
 public:
  GameGiftPopup() : PopupBase(ScreenLayer::GameScreen) {}

  void Initialize(const data::GameGift& gift);

  void OnActivate() override;
  void OnLateUpdate() override { UpdatePosition(); }

 private:
  /// Where the gift is shown relative to a player. `AboveBalance` is for the local player.
  enum class Side { Right, Left, AboveBalance };

  Task<> Fly();
  Side FindSide(Point position) const;

  /// Positions the gift between the two players, who may change seats. Closes the popup if the recipient leaves, or if
  /// the sender leaves before the gift has arrived.
  void UpdatePosition();

  Inject<PlayerProfileService> _profile;
  Child<Animator> _animator{"animator"};
  Child<GiftComponent> _gift{"gift"};
  std::int64_t _fromId = 0;
  std::int64_t _toId = 0;
  float _progress = 0;  // of the flight, from 0 to 1
};

}  // namespace client
