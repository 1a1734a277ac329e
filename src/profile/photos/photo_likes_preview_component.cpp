/*
 * Shows who likes the selected photo, using previews that are loaded for all of a player's photos
 * at once. The photo may be selected before or after the previews arrive, so both paths end in
 * UpdateLikesPreview(). When the local player's like changes, the loaded preview is edited in
 * place instead of being requested again.
 */
#include "photo_likes_preview_component.h"

#include "services/player/player_profile_service.h"

namespace client {

PhotoLikesPreviewComponent::PhotoLikesPreviewComponent() {
  _openPhotoLikesButton->Clicked.Add(this, [this] { Opened.Raise(); });
  _photosService->LikeChanged.Add(this, &PhotoLikesPreviewComponent::OnLikeChanged);
  // There is nobody to show until the previews have loaded.
  _openPhotoLikesButton->SetActive(false);
}

Task<> PhotoLikesPreviewComponent::LoadLikesPreview(std::int64_t playerId) {
  auto result = co_await _photosService->GetPlayerPhotosLikesPreview(playerId, Lifetime());
  if (!result.Success) {
    LogWarning("Failed to get player photo likes preview");
    co_return;
  }
  _likesPreview = std::move(result.Item);
  // The photo may have been selected during the request, when no preview could be found for it.
  UpdateLikesPreview(_selectedPhoto);
}

// Returns null if there is no preview for the photo. The pointer refers to an element of
// _likesPreview, so it is invalid once that is replaced.
data::PhotoLikesPreview* PhotoLikesPreviewComponent::FindPreview(const SharedPhoto& photo) {
  auto found = std::ranges::find(_likesPreview.Previews, photo ? photo->Id : 0, &data::PhotoLikesPreview::PhotoId);
  return found == _likesPreview.Previews.end() ? nullptr : &*found;
}

/// Shows some players who like the photo, and the name of one of them, preferably one with a profile status.
void PhotoLikesPreviewComponent::UpdateLikesPreview(const SharedPhoto& photo) {
  _selectedPhoto = photo;
  const data::PhotoLikesPreview* preview = FindPreview(photo);
  bool isShown = preview && !preview->LikedPlayers.empty();
  _openPhotoLikesButton->SetActive(isShown);
  if (!isShown) {
    return;
  }
  const std::vector<data::PlayerPublic>& players = preview->LikedPlayers;
  ShowAvatars(players);
  auto playerWithStatus =
      std::ranges::find_if(players, [](const auto& player) { return !player.ProfileStatusId.empty(); });
  _previewName->SetData(playerWithStatus == players.end() ? players.front() : *playerWithStatus);
  // Uses the photo's own count, because the preview may list fewer players than like the photo.
  _multipleLikesTextPart->SetActive(photo->Likes > 1);
}

void PhotoLikesPreviewComponent::ShowAvatars(const std::vector<data::PlayerPublic>& players) {
  // Hides the avatars that have no player. With three avatars and two players, the third is
  // hidden; players beyond the last avatar are left out.
  for (std::size_t i = 0; i < _previewAvatars.size(); ++i) {
    bool hasPlayer = i < players.size();
    _previewAvatars[i]->SetActive(hasPlayer);
    if (hasPlayer) {
      _previewAvatars[i]->SetAvatar(players[i].AvatarUrl);
      _previewAvatars[i]->SetOwner(players[i].Id);
    }
  }
}

void PhotoLikesPreviewComponent::OnLikeChanged(const SharedPhoto& photo) {
  data::PhotoLikesPreview* preview = FindPreview(photo);
  if (!preview) {
    return;
  }
  std::vector<data::PlayerPublic>& players = preview->LikedPlayers;
  data::PlayerPublic self = _playerProfileService->GetPlayerPublic();
  // Removing the player first covers both cases: an unlike is then complete, and a like can't list
  // them twice.
  std::erase_if(players, [&](const data::PlayerPublic& player) { return player.Id == self.Id; });
  if (photo->IsLiked) {
    players.insert(players.begin(), self);
  }
  if (photo == _selectedPhoto) {
    UpdateLikesPreview(photo);
  }
}

}  // namespace client
