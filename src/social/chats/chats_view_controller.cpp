#include "chats_view_controller.h"

#include "chats_table_tile_cell.h"
#include "friend_requests.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/iui_controller.h"
#include "ui/widgets/localized_text.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr std::size_t FetchChatsBatchSize = 25;
constexpr std::size_t LoadMoreChatsOnLastChatIndex = 10;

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
  _loading.Cancel();
  _friendRequests->ConfirmAll();
}

/// What is known already is there at once, in the same place.
void ChatsViewController::OpenFolder() {
  _search->SetActive(IsSearching());
  _chats->SetActive(!IsSearching());
  _loading.Cancel();
  if (!IsSearching()) {
    Start(LoadChats());
  }
  ShowChats();
}

/// Tries until it succeeds, or is to load something else. What is there stays meanwhile; that there is nothing is said
/// once.
Task<> ChatsViewController::LoadChats() {
  constexpr std::size_t MostAtOnce = 100;
  constexpr double SecondsBetweenTries = 3;
  std::exchange(_loading, {}).Cancel();
  CancellationToken token = _loading;
  std::string folder = _folders->Value();
  std::size_t known = IsFolderLoaded() ? _chatsService->Previews().size() : 0;
  auto count = static_cast<int>(std::clamp(known, FetchChatsBatchSize, MostAtOnce));
  auto kind = folder == "Friends" ? data::ChatsFolder::Friends : data::ChatsFolder::All;
  bool isTold = IsFolderLoaded();
  while (!co_await _chatsService->LoadChatPreviews(kind, count).While(token)) {
    if (!std::exchange(isTold, true)) {
      _uiController->EnqueueResultPopup({.Key = ResultKeys::FailedToLoadChats});
    }
    co_await Delay(SecondsBetweenTries, token);
  }
  _loadedFolder = folder;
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
  std::vector<std::int64_t> players;
  std::ranges::transform(chats, std::back_inserter(players),
                         [](const ChatListEntry& chat) { return chat.ChatPreview.PlayerId; });
  int shift = _chats->ShiftOf(_players, players);
  _players = std::move(players);
  _noResults->SetActive(chats.empty() && IsFolderLoaded());
  _noResults->FindBelow<LocalizedText>()->SetText(
      _folders->Value() == "Friends" ? "ui.friend_invitations.text.no_friends" : "ui.chats.text.no_chats");
  _spinner->SetActive(!IsFolderLoaded() && !IsSearching());
  _chats->Show<ChatsTableTileCell>(std::move(chats), shift);
  ShowScrollWidgets();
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
  constexpr double SecondsBeforeRetry = 0.5;
  AtomicBool::Run run(_isMoreChatsLoading);
  while (_isHere && !co_await _chatsService->LoadMoreChatPreviews(FetchChatsBatchSize)) {
    co_await Delay(SecondsBeforeRetry);
  }
}

}  // namespace client
