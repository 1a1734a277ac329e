/*
 * Keeps the chat list in step with the selected folder, the previews held by ChatsService and the
 * scroll position. Loading methods return no chats: folder changes and service events lead to
 * ShowChats, which rebuilds the list from the service. Showing or scrolling the list can in turn
 * start the load of a further page. First and further pages share _loadCancellation, so a new
 * folder, the search or disabling the view stops both kinds of load.
 */
#include "chats_view_controller.h"

#include "chats_table_tile_cell.h"
#include "friend_requests.h"
#include "net/hubs/social_socket_actions.h"
#include "players/collections/collections_service.h"
#include "runtime/iui_controller.h"
#include "ui/widgets/localized_text.h"
#include "util/operation_result.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr std::size_t FetchChatsBatchSize = 25;
// A further page is requested once a visible row is this close to the end. With 25 chats loaded,
// index 15 is the first to trigger it, because 15 + 10 >= 25.
constexpr std::size_t LoadMoreChatsOnLastChatIndex = 10;

}  // namespace

ChatsViewController::ChatsViewController() {
  _folders->SetWithoutNotifying("All");
  _folders->Changed.Add(this, &ChatsViewController::OpenFolder);
  _chatsService->PreviewsChanged.Add(this, &ChatsViewController::ShowChats);
  _collections->PlayerCollectionsUpdated.Add(this, &ChatsViewController::ShowChats);  // there may be new smiles
  _socialSocketActions->ResyncNeeded.Add(this, &ChatsViewController::Reload);
  _chats->Scrolled.Add(this, &ChatsViewController::OnScrolled);
  _scrollToTopButton->Clicked.Add(this, [this] {
    constexpr float Seconds = 0.75f;
    _chats->ScrollTo(0, Seconds);
  });
}

void ChatsViewController::OnEnable() {
  // Must come before OpenFolder, because ShowChats returns early while this is false.
  _isVisible = true;
  OpenFolder();
}

void ChatsViewController::OnDisable() {
  _isVisible = false;
  _loadCancellation.CancelPending();
  _friendRequests->SendPendingRejections();
}

/// Shows the selected folder. If it has been loaded before, its old chats stay visible while it reloads.
void ChatsViewController::OpenFolder() {
  _searchPanel->SetActive(IsSearchSelected());
  _chats->SetActive(!IsSearchSelected());
  if (IsSearchSelected()) {
    // LoadChats cancels the previous load itself, so only the search, which starts no load, has to
    // do it here.
    _loadCancellation.CancelPending();
  } else {
    Start(LoadChats());
  }
  // Does not wait for the load. A folder that is not loaded yet shows an empty list and the
  // spinner until PreviewsChanged is raised.
  ShowChats();
}

data::ChatsFolder ChatsViewController::SelectedFolder() const {
  // "Search" also gives All here, so callers that must tell them apart check IsSearchSelected() as
  // well.
  return _folders->Value() == "Friends" ? data::ChatsFolder::Friends : data::ChatsFolder::All;
}

bool ChatsViewController::IsFolderLoaded() const {
  return !IsSearchSelected() && _chatsService->LoadedFolder() == SelectedFolder();
}

/// Shows an error only if the folder has not been loaded before.
Task<> ChatsViewController::LoadChats() {
  _loadCancellation.CancelPending();
  co_await RetryUntilSuccess(
      *this, [this] { return _chatsService->LoadChatPreviews(SelectedFolder(), GetFirstPageSize()); },
      _loadCancellation.Token(),
      [this](bool) {
        if (!IsFolderLoaded()) {
          _uiController->EnqueueResultPopup({.Key = ResultKeys::FailedToLoadChats});
        }
      });
}

/// Returns a page size that is large enough for all chats loaded so far, up to the server's maximum.
int ChatsViewController::GetFirstPageSize() const {
  constexpr std::size_t MaxPageSize = 100;
  std::size_t loadedCount = IsFolderLoaded() ? _chatsService->Previews().size() : 0;
  // With no chats loaded this gives 25, with 60 it gives 60, and with 140 it gives 100.
  return static_cast<int>(std::clamp(loadedCount, FetchChatsBatchSize, MaxPageSize));
}

Task<> ChatsViewController::Reload() {
  // A hidden list needs no reload, because OnEnable loads the selected folder anyway.
  if (_isVisible && !IsSearchSelected()) {
    co_await LoadChats();
  }
}

void ChatsViewController::ShowChats() {
  if (!_isVisible) {
    return;
  }
  std::vector<ChatListEntry> chats;
  // The service may still hold the previews of another folder, which must not appear under this
  // one.
  if (IsFolderLoaded()) {
    chats = _chatsService->Previews();
  }
  std::vector<std::int64_t> playerIds;
  std::ranges::transform(chats, std::back_inserter(playerIds), &ChatListEntry::PlayerId);
  // Compares the old ids with the new ones, so it has to run before _shownPlayerIds is replaced.
  int chatsAddedAbove = _chats->CountItemsAddedAbove(_shownPlayerIds, playerIds);
  _shownPlayerIds = std::move(playerIds);
  bool isFriendsFolder = SelectedFolder() == data::ChatsFolder::Friends;
  // An unloaded folder has no chats either, but gets the spinner instead of this text. This must
  // be read before `chats` is moved into the list below.
  _noResults->SetActive(chats.empty() && IsFolderLoaded());
  _noResults->FindInTree<LocalizedText>()->SetText(isFriendsFolder ? "ui.friend_invitations.text.no_friends"
                                                                   : "ui.chats.text.no_chats");
  _spinner->SetActive(!IsFolderLoaded() && !IsSearchSelected());
  _chats->Show<ChatsTableTileCell>(std::move(chats), chatsAddedAbove);
  UpdateScrollWidgets();
  // A short list can show its last rows without being scrolled, so the check is needed here as
  // well as in OnScrolled.
  LoadMoreChatsIfNearEnd();
}

void ChatsViewController::OnScrolled() {
  UpdateScrollWidgets();
  LoadMoreChatsIfNearEnd();
}

void ChatsViewController::UpdateScrollWidgets() {
  constexpr float MinScrollDistance = 1000;
  constexpr float FadeInDistance = 400;
  _scrollToTopButton->SetActive(_chats->IsActive() && _chats->DistanceToStart() > MinScrollDistance);
  float distancePastEnd = -_chats->DistanceToEnd();
  // Scrolling 200 past the end gives 200 / 400 = 0.5. Before the end the distance is negative and
  // is clamped to 0.
  float loaderOpacity = std::clamp(distancePastEnd / FadeInDistance, 0.0f, 1.0f);
  _moreLoader->SetOpacity(_isMoreChatsLoading ? loaderOpacity : 0);
}

void ChatsViewController::LoadMoreChatsIfNearEnd() {
  if (!IsFolderLoaded() || _chatsService->AreAllPreviewsLoaded() || _isMoreChatsLoading) {
    return;
  }
  std::size_t count = _chatsService->Previews().size();
  bool isNearEnd = false;
  _chats->ForEachVisible<ChatsTableTileCell>(
      [&](ChatsTableTileCell&, std::size_t index) { isNearEnd |= index + LoadMoreChatsOnLastChatIndex >= count; });
  if (isNearEnd) {
    Start(LoadMoreChats());
  }
}

Task<> ChatsViewController::LoadMoreChats() {
  // Holds the flag until the coroutine ends, so that scrolling in the meantime does not request
  // the same page twice.
  AtomicBool::Guard guard(_isMoreChatsLoading);
  // Unlike LoadChats, this takes the token without cancelling first, so it does not abort a first
  // page that is still loading.
  co_await RetryUntilSuccess(
      *this, [this] { return _chatsService->LoadMoreChatPreviews(FetchChatsBatchSize); }, _loadCancellation.Token());
}

}  // namespace client
