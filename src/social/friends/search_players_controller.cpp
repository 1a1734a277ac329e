/*
 * Runs a paged player search for the search field and keeps the result list filled as the player
 * scrolls. Search() drops whatever is still loading and fetches page 0; after that, OnRowShown()
 * asks for the next page whenever a row near the end appears, until a page comes back empty. Both
 * paths load through LoadPageUntilSuccess() and end in AddPage(), which sorts the players into
 * friends and others. The loads share one cancellation scope, so a new search, a cleared search or
 * disabling the component stops them. Friendship events only change what a click on a listed
 * player does.
 */
#include "search_players_controller.h"

#include "player_from_search_table_cell.h"
#include "social_service.h"
#include "util/task_helper.h"
#include "util/text_helper.h"

namespace client {

namespace {

constexpr const char* FriendsCategoryName = "ui.friends.separator.friends";
constexpr const char* OthersCategoryName = "ui.friends.separator.other_players";
constexpr int FetchPlayersBatchSize = 50;
constexpr std::size_t LoadMorePlayersOnIndexFromLast = 10;

}  // namespace

SearchPlayersController::SearchPlayersController() {
  _searchFieldContainer->SetSearchHandler(this);
  _playersScroll->SetCellType<PlayerFromSearchTableCell>();
  _playersScroll->Scrolled.Add(this, &SearchPlayersController::UpdateScrollWidgets);
  _playersScroll->RowShown.Add(this, &SearchPlayersController::OnRowShown);
  _scrollToTopButton->Clicked.Add(this, [this] {
    constexpr float Seconds = 0.75f;
    _playersScroll->ScrollTo(0, Seconds);
  });
}

void SearchPlayersController::OnEnable() {
  // This resets the field and its buttons but does not itself call the search handler, so the
  // results are cleared separately below.
  _searchFieldContainer->ClearSearch();
  ClearSearch();
  _socialService->SocialActionsHandlers.Add(this);
}

void SearchPlayersController::OnDisable() {
  _socialService->SocialActionsHandlers.Remove(this);
  // Without this, the retries in LoadPageUntilSuccess() could go on while the component is
  // disabled.
  CancelSearch();
}

void SearchPlayersController::Search(const std::string& query) {
  CancelSearch();
  Start(LoadFirstPage(query));
}

void SearchPlayersController::CancelSearch() {
  _searchCancellation.CancelPending();
  _isMorePlayersLoading = false;  // because a cancelled LoadMorePlayers() does not reset it
}

Task<> SearchPlayersController::LoadFirstPage(std::string query) {
  // Kept in a member because later pages are requested with the same text.
  _query = query;
  // This also sets _allLoaded, which keeps OnRowShown() from asking for another page before page 0
  // has arrived.
  ClearPlayers();
  _searchPreviewContainer->SetActive(false);
  _noSearchResultsContainer->SetActive(false);
  _loadingSpinner->SetActive(true);
  auto page = co_await LoadPageUntilSuccess(0);
  _loadingSpinner->SetActive(false);
  AddPage(0, page.Item);
  _noSearchResultsContainer->SetActive(_foundPlayerIds.empty());
  // The query is text the player typed, so its markup is escaped before it goes into the title.
  _noSearchResultsTitle->SetText("ui.friends.subtitle.search_no_results", {EscapeMarkup(query)});
}

void SearchPlayersController::OnRowShown(std::size_t index) {
  // The margin is added to the index instead of subtracted from Count(), because an unsigned
  // subtraction would wrap around for lists shorter than the margin. With a count of 50, index 40
  // is the first to qualify (40 + 10 >= 50).
  bool isNearEnd = index + LoadMorePlayersOnIndexFromLast >= _playersScroll->Count();
  if (isNearEnd && !_allLoaded && !_isMorePlayersLoading) {
    Start(LoadMorePlayers());
  }
}

Task<> SearchPlayersController::LoadMorePlayers() {
  LogInfo("Load more players triggered");
  _isMorePlayersLoading = true;
  // _loadedPageNumber advances only in AddPage(), so a cancelled load does not skip a page.
  int nextPage = _loadedPageNumber + 1;
  auto page = co_await LoadPageUntilSuccess(nextPage);
  // Reset before AddPage(), so that rows shown as a result of the new data can trigger the next
  // load.
  _isMorePlayersLoading = false;
  AddPage(nextPage, page.Item);
}

/// Stops if another search begins.
Task<OperationResultOf<SearchPlayersController::Players>> SearchPlayersController::LoadPageUntilSuccess(int page) {
  // Taken once, so that all retries for this page belong to the search that was current when
  // loading began.
  CancellationToken token = _searchCancellation.Token();
  return RetryUntilSuccess(
      *this, [=, this] { return _socialService->SearchPlayers(_query, page, FetchPlayersBatchSize, token); }, token);
}

void SearchPlayersController::AddPage(int page, const Players& players) {
  _loadedPageNumber = page;
  // Only an empty page marks the end, not a short one. With 60 matches, the pages hold 50, 10 and
  // 0 players, and the third stops the loading.
  _allLoaded = players.empty();
  for (bool isFriendCategory : {true, false}) {
    AddToCategory(players, isFriendCategory);
  }
  _playersScroll->InitAndResetData();
}

/// Adds the players who belong in a category. Skips those who have already been found, because pages may overlap.
void SearchPlayersController::AddToCategory(const Players& players, bool isFriendCategory) {
  const char* category = isFriendCategory ? FriendsCategoryName : OthersCategoryName;
  PlayersListAdapter::Players newPlayers;
  for (const data::PlayerPublicFromSearchResponse& player : players) {
    bool isNew = !_foundPlayerIds.contains(player.Id);
    if (isNew && player.IsFriend == isFriendCategory) {
      // Ids are recorded for both categories together, so a player found as a friend is not added
      // again under the others if a later page repeats them.
      _foundPlayerIds.insert(player.Id);
      newPlayers.push_back(player);
    }
  }
  if (_playersScroll->HasCategory(category)) {
    // A category is created only once it has a player, so no heading appears above an empty group.
    _playersScroll->InsertAtCategoryEnd(category, newPlayers);
  } else if (!newPlayers.empty()) {
    bool openChatByClick = isFriendCategory;
    _playersScroll->AddCategory(newPlayers, category, openChatByClick);
  }
}

void SearchPlayersController::ClearSearch() {
  CancelSearch();
  _searchPreviewContainer->SetActive(true);
  _noSearchResultsContainer->SetActive(false);
  _loadingSpinner->SetActive(false);
  ClearPlayers();
}

void SearchPlayersController::ClearPlayers() {
  _foundPlayerIds.clear();
  // No search means nothing more to load. AddPage() sets the flag again from the first page's
  // contents.
  _allLoaded = true;
  _playersScroll->Clear();
}

void SearchPlayersController::OnFriendshipAccepted(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    _playersScroll->SetOpenChatByClick(data.FriendPublicData->Id, true);
  }
}

void SearchPlayersController::OnFriendshipAborted(const data::FriendshipAbortedData& data) {
  _playersScroll->SetOpenChatByClick(data.PlayerId, false);
}

void SearchPlayersController::UpdateScrollWidgets() {
  constexpr float MinScrollDistance = 1000;
  constexpr float FadeInDistance = 400;
  _scrollToTopButton->SetActive(_playersScroll->DistanceToStart() > MinScrollDistance);
  // The distance to the end turns negative when the list is pulled past it. Being 200 past the end
  // gives an opacity of 200 / 400 = 0.5; anywhere before the end clamps to 0.
  float distancePastEnd = -_playersScroll->DistanceToEnd();
  float loaderOpacity = std::clamp(distancePastEnd / FadeInDistance, 0.0f, 1.0f);
  _moreLoader->SetOpacity(_isMorePlayersLoading ? loaderOpacity : 0);
}

}  // namespace client
