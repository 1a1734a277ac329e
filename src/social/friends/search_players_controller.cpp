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
  _playersScroll->SetCells<PlayerFromSearchTableCell>();
  _playersScroll->Scrolled.Add(this, &SearchPlayersController::ShowScrollWidgets);
  _playersScroll->RowShown.Add(this, [this](std::size_t index) {
    if (index + LoadMorePlayersOnIndexFromLast >= _playersScroll->Count() && !_allLoaded && !_isMorePlayersLoading) {
      Start(LoadMorePlayers());
    }
  });
  _goUp->Clicked.Add(this, [this] {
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
  _search.Change();
  _isMorePlayersLoading = false;
}

/// Whoever has been looked for before is no longer wanted.
void SearchPlayersController::Search(const std::string& query) {
  _search.Change();
  _isMorePlayersLoading = false;
  Start(LoadFirstPage(query));
}

Task<> SearchPlayersController::LoadFirstPage(std::string query) {
  constexpr double SecondsBetweenTries = 3;
  _query = query;
  _players.clear();
  _allLoaded = true;
  _playersScroll->Clear();
  _searchPreviewContainer->SetActive(false);
  _noSearchResultsContainer->SetActive(false);
  _loadingSpinner->SetActive(true);
  OperationResultOf<Players> result;
  while (!result.Success) {
    result = co_await _search.Await(_socialService->SearchPlayers(query, 0, FetchPlayersBatchSize, _search.Token()));
    if (!result.Success) {
      co_await Delay(SecondsBetweenTries, _search.Token());
    }
  }
  _loadingSpinner->SetActive(false);
  _loadedPageNumber = 0;
  _allLoaded = result.Item.empty();
  Add(result.Item);
  _searchPreviewContainer->SetActive(false);
  _noSearchResultsContainer->SetActive(_players.empty());
  _noSearchResultsTitle->SetText("ui.friends.subtitle.search_no_results", {Literal(query)});
}

Task<> SearchPlayersController::LoadMorePlayers() {
  constexpr double SecondsBeforeRetry = 0.5;
  LogInfo("Load more players triggered");
  _isMorePlayersLoading = true;
  while (true) {
    auto result = co_await _search.Await(
        _socialService->SearchPlayers(_query, _loadedPageNumber + 1, FetchPlayersBatchSize, _search.Token()));
    if (result.Success) {
      ++_loadedPageNumber;
      _allLoaded = result.Item.empty();
      _isMorePlayersLoading = false;
      Add(result.Item);
      co_return;
    }
    co_await Delay(SecondsBeforeRetry, _search.Token());
  }
}

/// Pages may repeat players.
void SearchPlayersController::Add(const Players& players) {
  for (bool isFriend : {true, false}) {
    const char* category = isFriend ? FriendsCategoryName : OthersCategoryName;
    auto isOfThese = [&](const auto& player) { return player.second == isFriend; };
    bool isCategoryThere = std::ranges::any_of(_players, isOfThese);
    PlayersListAdapter::Players added;
    for (const data::PlayerPublicFromSearchResponse& player : players) {
      if (player.IsFriend == isFriend && _players.emplace(player.Id, isFriend).second) {
        added.push_back(player);
      }
    }
    if (isCategoryThere) {
      _playersScroll->InsertAtCategoryEnd(category, added);
    } else if (!added.empty()) {
      _playersScroll->AddCategory(added, category, isFriend);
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

void SearchPlayersController::ShowScrollWidgets() {
  constexpr float WorthIt = 1000;
  constexpr float Pull = 400;
  _goUp->SetActive(_playersScroll->Before() > WorthIt);
  _more->SetOpacity(_isMorePlayersLoading ? std::clamp(-_playersScroll->After() / Pull, 0.0f, 1.0f) : 0);
}

}  // namespace client
