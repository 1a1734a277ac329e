#pragma once

#include "chats_service.h"
#include "engine/ui/list.h"
#include "ui/widgets/toggle_groups.h"
#include "util/atomic_bool.h"

namespace client {

class CollectionsService;
class FriendRequests;

/// Shows all chats, only chats with friends, or the player search.
class ChatsViewController : public Component {
 public:
  ChatsViewController();

  /// Selects the "All" folder for the next time the list is shown.
  void ResetFolder() { _folders->SetWithoutNotifying("All"); }

  /// True if the player search is shown instead of the chats.
  bool IsSearchSelected() const { return _folders->Value() == "Search"; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  void OpenFolder();
  data::ChatsFolder SelectedFolder() const;
  bool IsFolderLoaded() const;
  Task<> LoadChats();
  int GetFirstPageSize() const;
  Task<> Reload();
  void ShowChats();
  void OnScrolled();
  void UpdateScrollWidgets();
  void LoadMoreChatsIfNearEnd();
  Task<> LoadMoreChats();

  Inject<ChatsService> _chatsService;
  Inject<CollectionsService> _collections;
  Inject<FriendRequests> _friendRequests;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<IUIController> _uiController;
  Child<ToggleGroup> _folders{"folders"};
  Child<List> _chats{"chats"};
  Child<Node> _spinner{"spinner"};
  Child<Node> _noResults{"noResults"};
  Child<Node> _moreLoader{"more"};
  Child<Button> _scrollToTopButton{"goUp"};
  Child<Node> _searchPanel{"search"};
  AtomicBool _isMoreChatsLoading;
  CancellationScope _loadCancellation;
  std::vector<std::int64_t> _shownPlayerIds;  // whose chats are shown
  bool _isVisible = false;
};

}  // namespace client
