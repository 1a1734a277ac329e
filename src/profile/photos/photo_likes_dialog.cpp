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
  _backgroundButton->GetNode().SetTouched(true);
  _dialogAnimator->Set("IsShow", true);
  Start(LoadLikes(photoId));
}

void PhotoLikesDialog::HideDialog() {
  _photoId.reset();
  std::exchange(_closed, {}).Cancel();
  _backgroundButton->GetNode().SetTouched(false);
  _sounds->Play(SoundType::DialogBaseClose);
  _dialogAnimator->Set("IsShow", false);
}

void PhotoLikesDialog::ShowLikes() {
  _list->Show<PhotoLikePlayerTile>(std::span<const data::PhotoLikeResponse>(_likes));
}

Task<> PhotoLikesDialog::LoadLikes(int photoId) {
  CancellationToken closed = _closed;
  _likes.clear();
  _countOnLoadMore = 0;
  ShowLikes();
  _loader->SetActive(true);
  co_await LoadMoreLikes(photoId);
  if (!closed.IsCancelled()) {
    _loader->SetActive(false);
  }
}

void PhotoLikesDialog::OnItemRendered(std::size_t index) {
  if (_photoId && index + LoadMoreLikesOnIndexFromLast == _likes.size() && _countOnLoadMore != _likes.size()) {
    _countOnLoadMore = _likes.size();
    Start(LoadMoreLikes(*_photoId));
  }
}

/// Tries until that succeeds. An answer that comes when the dialog has been closed belongs to another photo.
Task<> PhotoLikesDialog::LoadMoreLikes(int photoId) {
  constexpr double SecondsBetweenQuestions = 0.5;
  CancellationToken closed = _closed;
  std::optional<std::int64_t> last = _likes.empty() ? std::nullopt : std::optional(_likes.back().LikeTimestamp);
  while (!closed.IsCancelled()) {
    auto result = co_await _photosService->GetPhotoLikes(photoId, LikesCountLimit, last, closed);
    if (closed.IsCancelled()) {
      co_return;
    }
    if (result.Success) {
      std::ranges::move(result.Item.Likes, std::back_inserter(_likes));
      ShowLikes();
      co_return;
    }
    co_await Delay(SecondsBetweenQuestions, closed);
  }
}

}  // namespace client
