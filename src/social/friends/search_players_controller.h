#pragma once

#include <map>

#include "isocial_actions_handler.h"
#include "players_list_adapter.h"
#include "search_field_container.h"
#include "util/shown_item.h"

namespace client {

class SocialService;

/// Finds players by their names: friends first, and then all others. Who becomes a friend meanwhile stays in his place.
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

  Task<> LoadFirstPage(std::string query);
  Task<> LoadMorePlayers();
  void Add(const Players& players);
  void ShowScrollWidgets();

  Inject<SocialService> _socialService;
  Child<SearchFieldContainer> _searchFieldContainer{"searchField"};
  Child<PlayersListAdapter> _playersScroll{"players"};
  Child<Node> _more{"more"};
  Child<Node> _loadingSpinner{"spinner"};
  Child<Node> _searchPreviewContainer{"preview"};
  Child<Node> _noSearchResultsContainer{"noResults"};
  Child<LocalizedText> _noSearchResultsTitle{"noResultsTitle"};
  Child<Button> _goUp{"goUp"};
  ShownItem _search;  // whose answers are wanted
  std::string _query;
  std::map<std::int64_t, bool> _players;  // all that have been found, and whether as friends
  int _loadedPageNumber = 0;
  bool _allLoaded = true;
  bool _isMorePlayersLoading = false;
};

}  // namespace client
