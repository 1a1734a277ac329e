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
  co_await Delay(1.16);
  co_await Component::Play(
      AnimateValue(0, 1, 0.57f, [this](float progress) { _progress = ApplyEase(Ease::OutCirc, progress); }));
  co_await Delay(7.5);
  Close();
}

GameGiftPopup::Side GameGiftPopup::FindSide(Point position) const {
  if ((_progress < 0.5f ? _fromId : _toId) == _profile->PlayerProfile().Id) {
    return Side::Face;
  }
  return position.x > GetStage().Root().Size().x / 2 ? Side::Left : Side::Right;
}

void GameGiftPopup::UpdatePosition() {
  auto* screen = _uiController->GetScreen<BaseGameScreen>();
  std::optional<Point> to = screen ? screen->GetPlayerPosition(_toId) : std::nullopt;
  std::optional<Point> from = _progress == 1 || !to ? to : screen->GetPlayerPosition(_fromId);
  if (from) {
    Point position = Mix(*from, *to, _progress);
    _animator->Set("Side", static_cast<float>(FindSide(position)));
    GetNode().SetPosition(GetNode().Parent()->ToStage().Inverse()(position));
  } else {
    Close();
  }
}

}  // namespace client
