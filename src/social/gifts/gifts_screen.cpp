/*
 * Fills the list of received gifts page by page. Initialize() starts the first load, which retries
 * until it succeeds. After that, the list reports each row it shows to OnGiftShown(), which
 * requests the next page before the player reaches the end. Loaded gifts collect in _gifts, from
 * which ShowGifts() redraws the list.
 */
#include "gifts_screen.h"

#include "gifts_service.h"
#include "runtime/iui_controller.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr int FetchBatchSize = 30;
constexpr std::size_t LoadMoreOnIndexFromLast = 10;

}  // namespace

void GiftsScreen::Initialize(std::int64_t playerId) {
  _playerId = playerId;
  _list->RowShown.Add(this, &GiftsScreen::OnGiftShown);
  Start(LoadGifts());
}

Task<> GiftsScreen::LoadGifts() {
  _loader->SetActive(true);
  auto showFailure = [this](const OperationResult& failure) { _uiController->EnqueueResultPopup(failure); };
  auto page = co_await RetryUntilSuccess(
      *this, [this] { return _giftsService->LoadGifts(_playerId, FetchBatchSize, Lifetime()); }, /*token=*/{},
      showFailure);
  _loader->SetActive(false);
  _gifts = std::move(page.Item);
  _giftCountAtLastLoad = 0;
  ShowGifts();
}

void GiftsScreen::OnGiftShown(std::size_t index) {
  // With 30 gifts loaded, row 20 starts the next load, because 30 - 20 = 10.
  bool isNearEnd = _gifts.size() - index == LoadMoreOnIndexFromLast;  // never true in shorter lists, which are complete
  bool hasRequestedMore = _giftCountAtLastLoad == _gifts.size();
  if (isNearEnd && !hasRequestedMore) {
    _giftCountAtLastLoad = _gifts.size();
    Start(LoadMoreUntilSuccess());
  }
}

Task<> GiftsScreen::LoadMoreUntilSuccess() {
  _loader->SetActive(true);
  auto page = co_await RetryUntilSuccess(
      *this, [this] { return _giftsService->LoadMoreGifts(_playerId, FetchBatchSize, Lifetime()); });
  _loader->SetActive(false);
  // After an empty page, _gifts.size() still equals _giftCountAtLastLoad, so OnGiftShown()
  // requests nothing more.
  if (!page.Item.empty()) {
    std::ranges::move(page.Item, std::back_inserter(_gifts));
    ShowGifts();
  }
}

void GiftsScreen::ShowGifts() {
  _noResults->SetActive(_gifts.empty());
  _list->Show<GiftedGiftComponent>(std::span<const data::GiftedGiftFromPlayer>(_gifts));
}

}  // namespace client
