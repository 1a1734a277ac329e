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
  Follow();
  Start(Fly());
}

Task<> GameGiftPopup::Fly() {
  co_await Delay(1.16);
  co_await Component::Play(Count(0, 1, 0.57f, [this](float way) { _way = Eased(Ease::OutCirc, way); }));
  co_await Delay(7.5);
  Close();
}

GameGiftPopup::Side GameGiftPopup::FindSide(Point place) const {
  if ((_way < 0.5f ? _fromId : _toId) == _profile->PlayerProfile().Id) {
    return Side::Face;
  }
  return place.x > GetStage().Root().Size().x / 2 ? Side::Left : Side::Right;
}

void GameGiftPopup::Follow() {
  auto* screen = _uiController->GetScreen<BaseGameScreen>();
  std::optional<Point> to = screen ? screen->GetPlayerPosition(_toId) : std::nullopt;
  std::optional<Point> from = _way == 1 || !to ? to : screen->GetPlayerPosition(_fromId);
  if (from) {
    Point place = Mix(*from, *to, _way);
    _animator->Set("Side", static_cast<float>(FindSide(place)));
    GetNode().SetPosition(GetNode().Parent()->ToStage().Inverse()(place));
  } else {
    Close();
  }
}

}  // namespace client
