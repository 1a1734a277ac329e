#pragma once

#include "chats_service.h"
#include "engine/ui/list.h"
#include "ui/widgets/toggle_groups.h"
#include "util/atomic_bool.h"

namespace client {

class FriendRequests;

/// The list of all chats, or of those with friends; and the search for players.
class ChatsViewController : public Component {
 public:
  ChatsViewController();

  /// Back to all chats, when the player comes the next time.
  void ResetFolder() { _folders->SetQuietly("All"); }

  /// Whether there are players in place of the chats.
  bool IsSearching() const { return _folders->Value() == "Search"; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  void OpenFolder();
  bool IsFolderLoaded() const { return _folders->Value() == _loadedFolder; }
  Task<> LoadChats();
  Task<> LoadAnew();
  Task<> LoadMoreChats();
  void ShowChats();
  void ShowScrollWidgets();

  Inject<ChatsService> _chatsService;
  Inject<FriendRequests> _friendRequests;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<IUIController> _uiController;
  Child<ToggleGroup> _folders{"folders"};
  Child<List> _chats{"chats"};
  Child<Node> _spinner{"spinner"};
  Child<Node> _noResults{"noResults"};
  Child<Node> _more{"more"};
  Child<Button> _goUp{"goUp"};
  Child<Node> _search{"search"};
  AtomicBool _isMoreChatsLoading;
  CancellationSource _loading;
  std::vector<std::int64_t> _players;  // whose chats are shown
  std::string _loadedFolder;           // of which the chats are that the service has
  bool _isHere = false;
};

}  // namespace client
