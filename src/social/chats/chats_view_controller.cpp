#include "chats_view_controller.h"

#include "chats_table_tile_cell.h"
#include "friend_requests.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/iui_controller.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr std::size_t FetchChatsBatchSize = 25;
constexpr std::size_t LoadMoreChatsOnLastChatIndex = 10;
constexpr double SecondsBeforeRetry = 0.5;

}  // namespace

ChatsViewController::ChatsViewController() {
  _folders->SetQuietly("All");
  _folders->Changed.Add(this, &ChatsViewController::OpenFolder);
  _chatsService->PreviewsChanged.Add(this, &ChatsViewController::ShowChats);
  _socialSocketActions->NewsMissed.Add(this, &ChatsViewController::LoadAnew);
  _chats->Scrolled.Add(this, &ChatsViewController::ShowScrollWidgets);
  _goUp->Clicked.Add(this, [this] {
    constexpr float Seconds = 0.75f;
    _chats->ScrollTo(0, Seconds);
  });
}

void ChatsViewController::OnEnable() {
  _isHere = true;
  OpenFolder();
}

void ChatsViewController::OnDisable() {
  _isHere = false;
  _friendRequests->ConfirmAll();
}

/// What is known already is there at once, in the same place.
void ChatsViewController::OpenFolder() {
  _search->SetActive(IsSearching());
  _chats->SetActive(!IsSearching());
  if (!IsSearching()) {
    Start(LoadChats());
  }
  ShowChats();
}

/// Who has changed the folder meanwhile gets only that.
Task<> ChatsViewController::LoadChats() {
  constexpr std::size_t MostAtOnce = 100;
  std::string folder = _folders->Value();
  std::size_t known = IsFolderLoaded() ? _chatsService->Previews().size() : 0;
  auto count = static_cast<int>(std::clamp(known, FetchChatsBatchSize, MostAtOnce));
  _isLoading = true;
  bool isLoaded = co_await _chatsService->LoadChatPreviews(
      folder == "Friends" ? data::ChatsFolder::Friends : data::ChatsFolder::All, count);
  _isLoading = false;
  if (isLoaded) {
    _loadedFolder = folder;
  } else if (!IsFolderLoaded() && !IsSearching()) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::FailedToLoadChats});
  }
  ShowChats();
}

Task<> ChatsViewController::LoadAnew() {
  if (_isHere && !IsSearching()) {
    co_await LoadChats();
  }
}

void ChatsViewController::ShowChats() {
  if (!_isHere) {
    return;
  }
  std::vector<ChatListEntry> chats;
  if (IsFolderLoaded()) {
    chats = _chatsService->Previews();
  }
  bool isEmpty = chats.empty() && !IsSearching();
  int shift = ShiftOf(chats);
  _chats->Show<ChatsTableTileCell>(std::move(chats), shift);
  _noResults->SetActive(isEmpty && !_isLoading);
  _spinner->SetActive(isEmpty && _isLoading);
  ShowScrollWidgets();
}

/// Whoever has scrolled sees the same chats as before, whatever comes to stand above them.
int ChatsViewController::ShiftOf(const std::vector<ChatListEntry>& chats) const {
  std::optional<std::pair<std::size_t, std::int64_t>> first;
  _chats->ForEach<ChatsTableTileCell>([&](ChatsTableTileCell& tile, std::size_t index) {
    if (!first || index < first->first) {
      first = {index, tile.PlayerId()};
    }
  });
  if (!first || _chats->Before() <= 0) {
    return 0;
  }
  auto now = std::find(chats.begin(), chats.end(), first->second);
  return now == chats.end() ? 0 : static_cast<int>(now - chats.begin()) - static_cast<int>(first->first);
}

void ChatsViewController::ShowScrollWidgets() {
  constexpr float WorthIt = 1000;
  constexpr float Pull = 400;
  _goUp->SetActive(_chats->IsActive() && _chats->Before() > WorthIt);
  _more->SetOpacity(_isMoreChatsLoading ? std::clamp(-_chats->After() / Pull, 0.0f, 1.0f) : 0);
  std::size_t count = _chatsService->Previews().size();
  bool isNearEnd = false;
  _chats->ForEach<ChatsTableTileCell>(
      [&](ChatsTableTileCell&, std::size_t index) { isNearEnd |= index + LoadMoreChatsOnLastChatIndex >= count; });
  if (isNearEnd && IsFolderLoaded() && !_chatsService->ArePreviewsLoaded() && !_isMoreChatsLoading) {
    Start(LoadMoreChats());
  }
}

Task<> ChatsViewController::LoadMoreChats() {
  AtomicBool::Run run(_isMoreChatsLoading);
  while (_isHere && !co_await _chatsService->LoadMoreChatPreviews(FetchChatsBatchSize)) {
    co_await Delay(SecondsBeforeRetry);
  }
}

}  // namespace client
