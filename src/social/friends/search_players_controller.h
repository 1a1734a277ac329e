/*
 * Declares the controller that sits between the search field, the social service and the list of
 * found players. It receives queries as the field's ISearchHandler and friendship changes as an
 * ISocialActionsHandler, the latter only while enabled. The paging fields below describe the
 * current search only.
 */
#pragma once

#include <set>

#include "isocial_actions_handler.h"
#include "players_list_adapter.h"
#include "search_field_container.h"
#include "util/cancellation_scope.h"
#include "util/operation_result.h"

namespace client {

class SocialService;

/// Searches for players by name, and lists friends first. A player who becomes a friend later stays in the same place.
class SearchPlayersController : public Component, public ISearchHandler, public ISocialActionsHandler {
 public:
  SearchPlayersController();

  void OnEnable() override;
  void OnDisable() override;

  void Search(const std::string& query) override;
  void ClearSearch() override;

  void OnFriendshipAccepted(const data::FriendshipData& data) override;
  void OnFriendshipAborted(const data::FriendshipAbortedData& data) override;

 private:
  using Players = std::vector<data::PlayerPublicFromSearchResponse>;

  void CancelSearch();
  Task<> LoadFirstPage(std::string query);
  void OnRowShown(std::size_t index);
  Task<> LoadMorePlayers();
  Task<OperationResultOf<Players>> LoadPageUntilSuccess(int page);
  void AddPage(int page, const Players& players);
  void AddToCategory(const Players& players, bool isFriendCategory);
  void ClearPlayers();
  void UpdateScrollWidgets();

  Inject<SocialService> _socialService;
  Child<SearchFieldContainer> _searchFieldContainer{"searchField"};
  Child<PlayersListAdapter> _playersScroll{"players"};
  Child<Node> _moreLoader{"more"};
  Child<Node> _loadingSpinner{"spinner"};
  Child<Node> _searchPreviewContainer{"preview"};
  Child<Node> _noSearchResultsContainer{"noResults"};
  Child<LocalizedText> _noSearchResultsTitle{"noResultsTitle"};
  Child<Button> _scrollToTopButton{"goUp"};
  CancellationScope _searchCancellation;
  std::string _query;
  // Covers both categories and all pages of the current search; if it is empty after page 0, the
  // "no results" text is shown.
  std::set<std::int64_t> _foundPlayerIds;
  // The last page added to the list, counted from 0.
  int _loadedPageNumber = 0;
  // Also true while there is no search or page 0 is loading, which blocks OnRowShown().
  bool _allLoaded = true;
  // Allows only one further page to load at a time.
  bool _isMorePlayersLoading = false;
};

}  // namespace client
