#pragma once

#include "engine/ui/list.h"
#include "photos_service.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "util/cancellation_scope.h"

namespace client {

class SoundsAndVibrations;

/// A panel in the photo viewer that lists all players who like a photo.
class PhotoLikesDialog : public Component {
 public:
  PhotoLikesDialog();

  void OpenDialog(int photoId);
  void HideDialog();
  bool IsOpen() const { return _photoId.has_value(); }

 private:
  Task<> LoadLikes(int photoId);
  Task<> LoadMoreLikes(int photoId);
  void OnItemRendered(std::size_t index);
  void ShowLikes();

  Inject<PhotosService> _photosService;
  Inject<SoundsAndVibrations> _sounds;
  Child<Animator> _dialogAnimator{"animator"};
  Child<Button> _backgroundButton{"background"};
  Child<Button> _closeButton{"close"};
  Child<List> _list{"likes"};
  Child<Node> _loader{"loader"};
  std::optional<int> _photoId;  // empty while the dialog is closed
  CancellationScope _loadCancellation;
  std::vector<data::PhotoLikeResponse> _likes;
  std::size_t _countAtLastLoad = 0;  // prevents loading the same page twice
};

}  // namespace client
