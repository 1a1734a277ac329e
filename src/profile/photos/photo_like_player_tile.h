#pragma once

#include "photos_service.h"
#include "players/badge/player_info_component_with_profile_button.h"

namespace client {

/// A player who likes a photo.
class PhotoLikePlayerTile : public Component {
 public:
  void Show(const data::PhotoLikeResponse& like) { _player->SetPlayer(like.Player); }

 private:
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
};

}  // namespace client
