#include "photo_likes_dialog.h"

#include "photo_like_player_tile.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

constexpr int LikesCountLimit = 30;
constexpr std::size_t LoadMoreLikesOnIndexFromLast = 10;

}  // namespace

PhotoLikesDialog::PhotoLikesDialog() {
  for (Button* button : {&*_backgroundButton, &*_closeButton}) {
    button->Clicked.Add(this, &PhotoLikesDialog::HideDialog);
  }
  _list->RowShown.Add(this, &PhotoLikesDialog::OnItemRendered);
}

void PhotoLikesDialog::OpenDialog(int photoId) {
  _photoId = photoId;
  _sounds->Play(SoundType::DialogBaseOpen);
  _backgroundButton->GetNode().SetTouchable(true);
  _dialogAnimator->Set("IsShow", true);
  Start(LoadLikes(photoId));
}

void PhotoLikesDialog::HideDialog() {
  _photoId.reset();
  _loadCancellation.Restart();
  _backgroundButton->GetNode().SetTouchable(false);
  _sounds->Play(SoundType::DialogBaseClose);
  _dialogAnimator->Set("IsShow", false);
}

void PhotoLikesDialog::ShowLikes() {
  _list->Show<PhotoLikePlayerTile>(std::span<const data::PhotoLikeResponse>(_likes));
}

Task<> PhotoLikesDialog::LoadLikes(int photoId) {
  CancellationToken token = _loadCancellation.Token();
  _likes.clear();
  _countAtLastLoad = 0;
  ShowLikes();
  _loader->SetActive(true);
  co_await LoadMoreLikes(photoId);
  if (!token.IsCancelled()) {
    _loader->SetActive(false);
  }
}

void PhotoLikesDialog::OnItemRendered(std::size_t index) {
  bool isNearEnd = index + LoadMoreLikesOnIndexFromLast == _likes.size();  // RowShown skips no item
  bool isPageRequested = _countAtLastLoad == _likes.size();
  if (_photoId && isNearEnd && !isPageRequested) {
    _countAtLastLoad = _likes.size();
    Start(LoadMoreLikes(*_photoId));
  }
}

/// Loads the next page of likes, and retries until it succeeds. If the dialog is closed in the meantime, ignores the
/// response, because the dialog may show another photo by then.
Task<> PhotoLikesDialog::LoadMoreLikes(int photoId) {
  constexpr double RetrySeconds = 0.5;
  CancellationToken token = _loadCancellation.Token();
  std::optional<std::int64_t> lastTimestamp =
      _likes.empty() ? std::nullopt : std::optional(_likes.back().LikeTimestamp);
  while (!token.IsCancelled()) {
    auto result = co_await _photosService->GetPhotoLikes(photoId, LikesCountLimit, lastTimestamp, token);
    if (token.IsCancelled()) {
      co_return;
    }
    if (result.Success) {
      std::ranges::move(result.Item.Likes, std::back_inserter(_likes));
      ShowLikes();
      co_return;
    }
    co_await Delay(RetrySeconds, token);
  }
}

}  // namespace client
