#pragma once

#include "engine/ui/controls.h"
#include "photos_service.h"
#include "players/badge/avatar_component.h"
#include "players/badge/player_name_component.h"
#include "ui/widgets/localized_text.h"

namespace client {

class PlayerProfileService;

/// Shows the avatars of some players who like the current photo, and the name of one of them.
class PhotoLikesPreviewComponent : public Component {
 public:
  PhotoLikesPreviewComponent();

  /// Raised when the player opens the list of everyone who likes the photo.
  Event<> Opened;

  /// Loads the players who like this player's photos.
  void Initialize(std::int64_t playerId) { Start(LoadLikesPreview(playerId)); }
  void UpdateLikesPreview(const SharedPhoto& photo);

 private:
  Task<> LoadLikesPreview(std::int64_t playerId);
  data::PhotoLikesPreview* FindPreview(const SharedPhoto& photo);
  void ShowAvatars(const std::vector<data::PlayerPublic>& players);
  void OnLikeChanged(const SharedPhoto& photo);

  Inject<PhotosService> _photosService;
  Inject<PlayerProfileService> _playerProfileService;
  Child<Button> _openPhotoLikesButton{"openPhotoLikes"};
  Children<AvatarComponent> _previewAvatars{"avatars"};
  Child<PlayerNameComponent> _previewName{"name"};
  Child<Node> _multipleLikesTextPart{"multipleLikes"};
  data::PhotosLikesPreviewResponse _likesPreview;
  SharedPhoto _selectedPhoto;
};

}  // namespace client
