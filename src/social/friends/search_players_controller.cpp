#include "search_players_controller.h"

#include "player_from_search_table_cell.h"
#include "social_service.h"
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
  _playersScroll->RowShown.Add(this, [this](std::size_t index) {
    if (index + LoadMorePlayersOnIndexFromLast >= _playersScroll->Count() && !_allLoaded && !_isMorePlayersLoading) {
      Start(LoadMorePlayers());
    }
  });
  _scrollToTopButton->Clicked.Add(this, [this] {
    constexpr float Seconds = 0.75f;
    _playersScroll->ScrollTo(0, Seconds);
  });
}

void SearchPlayersController::OnEnable() {
  _searchFieldContainer->ClearSearch();
  ClearSearch();
  _socialService->SocialActionsHandlers.Add(this);
}

void SearchPlayersController::OnDisable() {
  _socialService->SocialActionsHandlers.Remove(this);
  _searchCancellation.Restart();
  _isMorePlayersLoading = false;
}

/// Cancels the previous search.
void SearchPlayersController::Search(const std::string& query) {
  _searchCancellation.Restart();
  _isMorePlayersLoading = false;
  Start(LoadFirstPage(query));
}

Task<> SearchPlayersController::LoadFirstPage(std::string query) {
  constexpr double RetrySeconds = 3;
  _query = query;
  _players.clear();
  _allLoaded = true;
  _playersScroll->Clear();
  _searchPreviewContainer->SetActive(false);
  _noSearchResultsContainer->SetActive(false);
  _loadingSpinner->SetActive(true);
  OperationResultOf<Players> result;
  while (!result.Success) {
    result = co_await _searchCancellation.Await(
        _socialService->SearchPlayers(query, 0, FetchPlayersBatchSize, _searchCancellation.Token()));
    if (!result.Success) {
      co_await Delay(RetrySeconds, _searchCancellation.Token());
    }
  }
  _loadingSpinner->SetActive(false);
  _loadedPageNumber = 0;
  _allLoaded = result.Item.empty();
  Add(result.Item);
  _searchPreviewContainer->SetActive(false);
  _noSearchResultsContainer->SetActive(_players.empty());
  _noSearchResultsTitle->SetText("ui.friends.subtitle.search_no_results", {EscapeMarkup(query)});
}

Task<> SearchPlayersController::LoadMorePlayers() {
  constexpr double RetrySeconds = 0.5;
  LogInfo("Load more players triggered");
  _isMorePlayersLoading = true;
  while (true) {
    auto result = co_await _searchCancellation.Await(_socialService->SearchPlayers(
        _query, _loadedPageNumber + 1, FetchPlayersBatchSize, _searchCancellation.Token()));
    if (result.Success) {
      ++_loadedPageNumber;
      _allLoaded = result.Item.empty();
      _isMorePlayersLoading = false;
      Add(result.Item);
      co_return;
    }
    co_await Delay(RetrySeconds, _searchCancellation.Token());
  }
}

/// Skips players who have already been found, because pages may overlap.
void SearchPlayersController::Add(const Players& players) {
  for (bool isFriend : {true, false}) {
    const char* category = isFriend ? FriendsCategoryName : OthersCategoryName;
    auto isInCategory = [&](const auto& player) { return player.second == isFriend; };
    bool hasCategory = std::ranges::any_of(_players, isInCategory);
    PlayersListAdapter::Players newPlayers;
    for (const data::PlayerPublicFromSearchResponse& player : players) {
      if (player.IsFriend == isFriend && _players.emplace(player.Id, isFriend).second) {
        newPlayers.push_back(player);
      }
    }
    if (hasCategory) {
      _playersScroll->InsertAtCategoryEnd(category, newPlayers);
    } else if (!newPlayers.empty()) {
      _playersScroll->AddCategory(newPlayers, category, isFriend);
    }
  }
  _playersScroll->InitAndResetData();
}

void SearchPlayersController::ClearSearch() {
  _searchPreviewContainer->SetActive(true);
  _noSearchResultsContainer->SetActive(false);
  _loadingSpinner->SetActive(false);
  _players.clear();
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
  _moreLoader->SetOpacity(
      _isMorePlayersLoading ? std::clamp(-_playersScroll->DistanceToEnd() / FadeInDistance, 0.0f, 1.0f) : 0);
}

}  // namespace client
