#include "chat_messages_view.h"

#include "chat_message_bubble.h"
#include "chat_message_component.h"
#include "chat_message_gift.h"
#include "chat_message_smile.h"
#include "friend_requests.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
#include "social/gifts/gift_shop_screen.h"
#include "social/gifts/gifts_service.h"
#include "social/invites/day_row.h"
#include "util/operation_result.h"
#include "util/result_keys.h"
#include "util/task_helper.h"
#include "util/text_helper.h"

namespace client {

namespace {

constexpr int FetchMessageBatchSize = 100;  // the service gives no more
constexpr std::size_t LoadMoreMessagesOnMessageIndex = FetchMessageBatchSize / 4;
constexpr double SecondsToSee = 0.5;

std::string White(std::string_view text) { return GetColoredString(text, "white"); }

}  // namespace

ChatMessagesView::ChatMessagesView() {
  _chats->ChatChanged.Add(this, &ChatMessagesView::ShowChat);
  _socialSocketActions->NewsMissed.Add(this, &ChatMessagesView::LoadAnew);
  _friendRequests->Changed.Add(this, &ChatMessagesView::ShowChat);
  _gifts->GiftSent.Add(this, [this](const data::PlayerPublic& player) {
    constexpr float Seconds = 1;
    if (player.Id == _player.Id) {
      ScrollToBottomSmooth(Seconds);
      Start(LoadChat());  // which also tells what one may write now
    }
  });
  _back->Clicked.Add(this, [this] { Leaving.Raise(); });
  for (const Child<Button>* button : {&_gift, &_sendGift}) {
    (*button)->Clicked.Add(this, [this] {
      _uiController->PushScreen<GiftShopScreen>()->Initialize(_player, _friendStatus == data::FriendStatus::Friend);
    });
  }
  _reactions->Opened.Add(this, [this] { _tableInvite->Hide(); });
  _accept->Clicked.Add(this, [this] { _friendRequests->Accept(_player); });
  _reject->Clicked.Add(this, [this] { _friendRequests->Reject(_player.Id); });
  _messages->Scrolled.Add(this, &ChatMessagesView::ShowScrollWidgets);
  _messages->RowShown.Add(this, [this](std::size_t index) {
    if (index <= LoadMoreMessagesOnMessageIndex && _rows.size() > LoadMoreMessagesOnMessageIndex) {
      Start(LoadMoreMessages());
    }
  });
  _goDown->Clicked.Add(this, [this] {
    constexpr float Seconds = 0.75f;
    ScrollToBottomSmooth(Seconds);
  });
}

void ChatMessagesView::OnEnable() { _chats->ChatActionsHandlers.Add(this); }

void ChatMessagesView::OnDisable() {
  _chats->ChatActionsHandlers.Remove(this);
  _friendRequests->ConfirmAll();
}

void ChatMessagesView::SetChat(const data::PlayerPublic& player) {
  if (player.Id != _player.Id) {
    ClosePanel();
  }
  _player = player;
  _shown.Change();
  Clear();
  _newSince.reset();
  _friendStatus.reset();
  _tableInvite->SetFriend(player);
  _input->ShowDraft();
  Start(LoadChat());
  ShowChat();
}

bool ChatMessagesView::ClosePanel() {
  bool isOpen = _reactions->IsReactionsOpen() || _tableInvite->IsOpen();
  _reactions->Hide();
  _tableInvite->Hide();
  return isOpen;
}

// What is loaded.

/// A chat that is there stays there, even if it can't be loaded anew. Who has left before it came has not read it.
Task<> ChatMessagesView::LoadChat() {
  bool isLoaded = co_await _shown.Await(_chats->LoadChatMessages(_player, FetchMessageBatchSize));
  if (!GetNode().IsShown()) {
    co_return;
  }
  if (isLoaded) {
    Start(ReadSoon(SecondsToSee));
  } else if (_chats->Chat().HasFirstPage) {
    co_await DelayAfterReconnect();
    co_await LoadAnew();
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::FailedToLoadChat});
    Leaving.Raise();
  }
}

Task<> ChatMessagesView::LoadAnew() {
  if (_player.Id != 0 && GetNode().IsShown()) {
    co_await LoadChat();
  }
}

/// Tries until it succeeds, and tells only once if it does not.
Task<> ChatMessagesView::LoadMoreMessages() {
  constexpr double SecondsBeforeRetry = 0.5;
  std::int64_t playerId = _player.Id;
  {
    AtomicBool::Run run(_isMoreMessagesLoading);
    if (!run) {
      co_return;
    }
    bool isTold = false;
    while (!co_await _chats->LoadMoreChatMessages(playerId, FetchMessageBatchSize) && playerId == _player.Id) {
      if (!std::exchange(isTold, true)) {
        _uiController->EnqueueResultPopup({.Key = ResultKeys::FailedToLoadChat});
      }
      co_await Delay(SecondsBeforeRetry);
      if (!GetNode().IsShown() || playerId != _player.Id) {
        break;
      }
    }
  }
  if (playerId != _player.Id) {
    ShowChat();  // whose rows may have asked for more in vain meanwhile
  }
}

/// Of several at a time only the last one is sent.
Task<> ChatMessagesView::ReadSoon(double seconds) {
  std::exchange(_reading, {}).Cancel();
  std::int64_t playerId = _player.Id;
  if (seconds > 0) {
    co_await Delay(seconds, _reading);
  }
  co_await _chats->ReadChat(playerId, seconds == 0);
}

/// What comes before the chat is there is read with it.
void ChatMessagesView::OnNewChatMessage(const data::ChatPreviewSchema& preview) {
  if (preview.PlayerId != _player.Id || !_chats->Chat().HasFirstPage) {
    return;
  }
  Start(ReadSoon(0));
  if (_chats->Chat().MessagesAvailable) {
    Start(LoadChat());  // one may write more now
  }
}

// What is said.

Task<bool> ChatMessagesView::Send(data::ChatMessageType type, std::string text) {
  constexpr float Seconds = 0.75f;
  std::int64_t playerId = _player.Id;
  bool isSent = co_await _chats->SendMessage(playerId, type, std::move(text));
  if (isSent && playerId == _player.Id) {
    ScrollToBottomSmooth(Seconds);
  }
  co_return isSent;
}

// What is shown.

void ChatMessagesView::ShowChat() {
  const PlayerChat& chat = _chats->Chat();
  if (!GetNode().IsShown()) {
    return;
  }
  if (chat.PlayerId != _player.Id) {
    Clear();
    return;
  }
  if (chat.PlayerPublic) {
    _player = *chat.PlayerPublic;
  }
  _playerInfo->SetPlayer(_player);
  _online->SetOnlineStatus(_player.IsOnline);
  if (chat.HasFirstPage && !_newSince) {
    _newSince = chat.Messages.empty() ? 0 : chat.Messages.back().Timestamp;
  }
  _loader->SetActive(!chat.HasFirstPage);
  ShowRows();
  ShowCanMessage();
  ShowFriendRequest();
  ShowEmptyChat();
  ShowScrollWidgets();
  if (chat.HasFirstPage) {
    FollowFriendship(chat.FriendStatus);
  }
}

void ChatMessagesView::Clear() {
  _rows.clear();
  _messages->ShowRows(0, nullptr);
}

void ChatMessagesView::FollowFriendship(data::FriendStatus status) {
  using enum data::FriendStatus;
  auto before = std::exchange(_friendStatus, status);
  if (!before || before == status) {
    return;
  }
  if (status == Friend || status == RequestSent) {
    Start(LoadChat());  // there is something else that one may say
  } else if (status == FriendshipAborted || status == RequestRejected || (status == RequestCanceled && _rows.empty())) {
    Leaving.Raise();
  }
}

/// Nothing moves that is in view, unless the player looks at the end: what is new then pushes the rest up.
void ChatMessagesView::ShowRows() {
  constexpr float Seconds = 0.2f;
  std::optional<Anchor> anchor = FindAnchor();
  bool isAtEnd = !anchor || _messages->After() < 1 || _followingEnd.IsPlaying();
  std::vector<ChatRow> rows = MakeChatRows(_chats->Chat().Messages);
  auto now = anchor ? std::ranges::find(rows, anchor->timestamp, &ChatRow::timestamp) : rows.end();
  int shift = 0;
  if (now != rows.end()) {
    shift = static_cast<int>(now - rows.begin()) - static_cast<int>(anchor->index);
    anchor->index = now - rows.begin();
  } else {
    anchor.reset();
  }
  _rows = std::move(rows);
  _messages->ShowRows(_rows.size(), [this](std::size_t index) -> Component& { return ShowRow(_rows[index]); }, shift);
  if (anchor) {
    _messages->ScrollBy(DistanceFrom(*anchor));
    if (isAtEnd && _messages->After() >= 1) {
      ScrollToBottomSmooth(Seconds);
    }
  } else if (isAtEnd && !_rows.empty()) {
    _messages->JumpTo(_rows.size() - 1, AtEnd);
  }
}

std::optional<ChatMessagesView::Anchor> ChatMessagesView::FindAnchor() const {
  std::optional<Anchor> last;
  _messages->ForEach<Component>([&](Component& row, std::size_t index) {
    if (index < _rows.size() && _rows[index].message != ChatRow::NoMessage && (!last || index > last->index)) {
      last = {index, _rows[index].timestamp, row.GetNode().ToStage()({}).y};
    }
  });
  return last;
}

/// How far it is now from where it was; 0 if it is out of view.
float ChatMessagesView::DistanceFrom(const Anchor& anchor) const {
  const auto* row = _messages->Find<Component>(anchor.index);
  return row ? row->GetNode().ToStage()({}).y - anchor.y : 0;
}

Component& ChatMessagesView::ShowRow(const ChatRow& row) {
  if (row.message == ChatRow::NoMessage) {
    auto& day = _messages->Take<DayRow>();
    day.Show(row.day, LocalDayOf(_timeService->ServerTimestampMs()), false);
    return day;
  }
  return ShowMessage(_chats->Chat().Messages[row.message], row.isLast);
}

Component& ChatMessagesView::ShowMessage(const data::ChatMessageSchema& message, bool isLast) {
  using enum data::ChatMessageType;
  MessageLook look{message.Timestamp, message.FromId == _profile->PlayerProfile().Id, isLast};
  if (auto gift = message.Type == Gift ? PayloadOf<data::GiftPayload>(message) : std::nullopt) {
    auto& row = _messages->Take<ChatMessageGift>();
    row.Show(look, *gift);
    return row;
  }
  auto smile = message.Type == Reaction ? PayloadOf<data::ReactionPayload>(message) : std::nullopt;
  if (smile && _collections->Collections().Smiles.TryGet(smile->ItemId)) {
    auto& row = _messages->Take<ChatMessageSmile>();
    bool isNew = _newSince && message.Timestamp > *_newSince;
    row.Show(look, smile->ItemId, isNew);
    if (isNew) {
      _newSince = message.Timestamp;
    }
    return row;
  }
  auto text = message.Type == Text ? PayloadOf<data::TextPayload>(message) : std::nullopt;
  auto& row = _messages->Take<ChatMessageBubble>();
  row.Show(look, text ? text->Text : _localization->GetTranslation("ui.player_chat.text.unknown_message_type"));
  return row;
}

void ChatMessagesView::ShowCanMessage() {
  const PlayerChat& chat = _chats->Chat();
  bool isFriend = chat.FriendStatus == data::FriendStatus::Friend;
  bool canSend = chat.HasFirstPage && chat.MessagesAvailable != 0;
  if (!canSend) {
    _input->EndWriting();
  }
  _input->GetNode().SetTouched(chat.HasFirstPage);  // before that nobody knows what is allowed
  _input->SetCanSend(canSend);
  _input->ShowDraft();
  _reactions->SetCanSend(canSend);
  _tableInvite->SetCanSend(canSend && isFriend);
  _footer->SetText("ui.player_chat.text.footer_message_allowed",
                   {chat.MessagesAvailable ? std::to_string(*chat.MessagesAvailable) : ""});
  _look->ApplyItems(!canSend ? "Disable" : isFriend ? "Friend" : "CanMessage");
}

void ChatMessagesView::ShowFriendRequest() {
  bool isAsked = _chats->Chat().FriendStatus == data::FriendStatus::RequestReceived;
  _friendRequests->ShowAnswer(_player.Id, *_accept, *_reject);
  if (_friendRequest->IsActive() != isAsked) {
    _friendRequest->SetActive(isAsked);
    Margins padding = _messages->Padding();
    GetStage().LayOut();
    padding.top += isAsked ? _friendRequest->Size(Height) : -_friendRequest->Size(Height);
    _messages->SetPadding(padding);
  }
}

void ChatMessagesView::ShowEmptyChat() {
  const PlayerChat& chat = _chats->Chat();
  bool isEmpty = chat.HasFirstPage && chat.Messages.empty();
  bool isFriend = chat.FriendStatus == data::FriendStatus::Friend;
  _noMessages->SetActive(isEmpty && isFriend);
  _giftBanner->SetActive(isEmpty && !isFriend);
  if (isEmpty) {
    std::string name = White(Literal(_player.Name));
    _noMessagesText->SetText("ui.player_chat.subtitle.you_are_friends_now", {name});
    _giftBannerText->SetText("ui.player_chat.text.gift_widget_with_note",
                             {White(_localization->GetTranslation("ui.player_chat.text.gift_with_note")), name});
  }
}

// The list.

void ChatMessagesView::ScrollToBottomSmooth(float seconds) {
  if (!_rows.empty()) {
    _followingEnd = _messages->ScrollTo(_rows.size() - 1, seconds, AtEnd);
  }
}

void ChatMessagesView::ShowScrollWidgets() {
  constexpr float WorthIt = 600;
  constexpr float Pull = 400;
  _goDown->SetActive(_messages->After() > WorthIt && !_followingEnd.IsPlaying());
  _more->SetOpacity(_isMoreMessagesLoading ? std::clamp(-_messages->Before() / Pull, 0.0f, 1.0f) : 0);
}

}  // namespace client
