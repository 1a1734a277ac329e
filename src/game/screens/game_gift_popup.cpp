/*
 * Moves a gift along the line between two players who may themselves move. Fly only advances
 * _progress over time, while UpdatePosition, on activation and on each late update, asks the
 * screen where both players are now and mixes the two points. Initialize has to come before
 * activation, because it sets the ids for these lookups.
 */
#include "game_gift_popup.h"

#include "engine/scene/stage.h"
#include "room/base_game_screen.h"
#include "services/player/player_profile_service.h"

namespace client {

void GameGiftPopup::Initialize(const data::GameGift& gift) {
  _gift->SetImage(gift.ImageUrl);
  _gift->SetTileType(gift.TileType);
  _fromId = gift.FromPlayerId;
  _toId = gift.ToPlayerId;
}

void GameGiftPopup::OnActivate() {
  PopupBase::OnActivate();
  UpdatePosition();
  Start(Fly());
}

Task<> GameGiftPopup::Fly() {
  constexpr double SecondsBesideSender = 1.16;
  constexpr float FlightSeconds = 0.57f;
  constexpr double SecondsBesideRecipient = 7.5;
  co_await Delay(SecondsBesideSender);
  co_await Component::Play(
      AnimateValue(0, 1, FlightSeconds, [this](float progress) { _progress = ApplyEase(Ease::OutCirc, progress); }));
  co_await Delay(SecondsBesideRecipient);
  Close();
}

GameGiftPopup::Side GameGiftPopup::FindSide(Point position) const {
  // This is half of the distance, not of the time. The easing starts fast, so the side changes
  // after about 13% of the flight.
  std::int64_t closestPlayerId = _progress < 0.5f ? _fromId : _toId;
  if (closestPlayerId == _profile->PlayerProfile().Id) {
    return Side::AboveBalance;
  }
  bool hasMoreRoomOnLeft = position.x > GetStage().Root().Size().x / 2;
  return hasMoreRoomOnLeft ? Side::Left : Side::Right;
}

void GameGiftPopup::UpdatePosition() {
  auto* screen = _uiController->GetScreen<BaseGameScreen>();
  if (!screen) {
    Close();
    return;
  }
  bool hasArrived = _progress == 1;  // from then on, the sender may leave
  std::optional<Point> to = screen->GetPlayerPosition(_toId);
  std::optional<Point> from = hasArrived ? to : screen->GetPlayerPosition(_fromId);
  if (!from || !to) {
    Close();
    return;
  }
  Point position = Mix(*from, *to, _progress);
  _animator->Set("Side", static_cast<float>(FindSide(position)));
  // The players' positions are in stage coordinates, but a node is placed relative to its parent.
  draw::Transform stageToParent = GetNode().Parent()->ToStage().Inverse();
  GetNode().SetPosition(stageToParent(position));
}

}  // namespace client
