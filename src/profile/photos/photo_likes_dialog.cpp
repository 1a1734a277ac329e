/*
 * Lists the likes of one photo and loads them page by page while the player scrolls. Opening
 * empties the list and requests the first page. Showing a row near the end requests the next page,
 * which continues from the timestamp of the last like.
 */
#include "photo_likes_dialog.h"

#include "photo_like_player_tile.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "util/task_helper.h"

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
  // Without an id, rows that are still rendered during closing don't request more pages.
  _photoId.reset();
  _loadCancellation.CancelPending();
  _backgroundButton->GetNode().SetTouchable(false);
  _sounds->Play(SoundType::DialogBaseClose);
  _dialogAnimator->Set("IsShow", false);
}

void PhotoLikesDialog::ShowLikes() {
  _list->Show<PhotoLikePlayerTile>(std::span<const data::PhotoLikeResponse>(_likes));
}

Task<> PhotoLikesDialog::LoadLikes(int photoId) {
  _likes.clear();
  _countAtLastLoad = 0;
  // Removes the rows of the previous photo before the request starts.
  ShowLikes();
  _loader->SetActive(true);
  co_await _loadCancellation.Await(LoadMoreLikes(photoId));
  _loader->SetActive(false);
}

void PhotoLikesDialog::OnItemRendered(std::size_t index) {
  // With 30 likes loaded, row 20 requests the next page, because 20 + 10 == 30.
  bool isNearEnd = index + LoadMoreLikesOnIndexFromLast == _likes.size();  // a shorter list has no second page
  // Stays true until a page makes the list longer. If the page after 30 likes is empty, both
  // counts remain 30 and nothing more is requested.
  bool isPageRequested = _countAtLastLoad == _likes.size();
  if (_photoId && isNearEnd && !isPageRequested) {
    _countAtLastLoad = _likes.size();
    Start(LoadMoreLikes(*_photoId));
  }
}

/// Loads the next page of likes. Closing the dialog cancels this, because it may then open for another photo.
Task<> PhotoLikesDialog::LoadMoreLikes(int photoId) {
  CancellationToken token = _loadCancellation.Token();
  std::optional<std::int64_t> lastTimestamp =
      _likes.empty() ? std::nullopt : std::optional(_likes.back().LikeTimestamp);
  // Each retry asks for the same page, because the lambda holds a copy of the timestamp.
  auto result = co_await RetryUntilSuccess(
      *this, [=, this] { return _photosService->GetPhotoLikes(photoId, LikesCountLimit, lastTimestamp, token); },
      token);
  std::ranges::move(result.Item.Likes, std::back_inserter(_likes));
  ShowLikes();
}

}  // namespace client
