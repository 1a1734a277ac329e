/*
 * Declares the view that connects an open chat to ChatsService. Through ISendChatMessageHandler it
 * offers the draft, sending and scrolling, and through IChatActionsHandler it learns about new
 * messages. It does not own the messages, only what is needed to display them: the player, the
 * rows, the scroll state and the cancellation scopes of its requests. SetChat() has to be called
 * before the view has anything to load.
 */
#pragma once

#include "chat_rows.h"
#include "chats_service.h"
#include "engine/ui/list.h"
#include "messages_input_component.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "players/badge/status_indicator_component.h"
#include "players/collections/collections_service.h"
#include "reaction_messages_input_component.h"
#include "table_invite_messages_input_component.h"
#include "util/cancellation_scope.h"

namespace client {

class FriendRequests;
class GiftsService;
struct MessageInfo;

/// The chat with another player: the messages, grouped by day, and the controls for replying.
class ChatMessagesView : public Component, public ISendChatMessageHandler, public IChatActionsHandler {
 public:
  ChatMessagesView();

  /// Raised when the player leaves the chat, or when the chat is no longer available.
  Event<> CloseRequested;

  // Also accepts the current player, whose stored messages then appear at once while they are
  // reloaded.
  void SetChat(const data::PlayerPublic& player);
  std::int64_t PlayerId() const { return _player.Id; }

  /// Closes the emoji picker or the table invitation panel. Returns false if neither was open.
  bool ClosePanel();

  // ChatsService keeps one draft per player, so unsent text survives a change of chat.
  MessageDraft& Draft() override { return _chats->Draft(_player.Id); }
  Task<bool> Send(data::ChatMessageType type, std::string text) override;
  void ScrollToBottomSmooth(float seconds) override;

  // Called after the message has been added to the chat, so the rows are already up to date.
  void OnNewChatMessage(const data::ChatPreviewSchema& preview) override;

  void OnEnable() override;
  void OnDisable() override;

 private:
  // Where a message was before the rows are rebuilt. The timestamp identifies it afterwards, since
  // its index may change.
  struct VisibleMessage {
    int index = 0;
    std::int64_t timestamp = 0;
    float y = 0;  // in stage coordinates
  };

  void OpenGiftShop();

  void CancelLoading();
  Task<> LoadChat();
  Task<> Reload();
  void OnRowShown(std::size_t index);
  Task<> LoadMoreMessages();
  void ShowLoadError();
  Task<> MarkReadAfterDelay();
  void OnGiftSent(const data::PlayerPublic& player);

  // Refreshes the whole view from ChatsService. Does nothing while the view is hidden.
  void ShowChat();
  void OnFriendshipChanged(data::FriendStatus status);
  void ShowRows();
  std::optional<VisibleMessage> FindLastVisibleMessage() const;
  std::optional<int> FindMessage(std::int64_t timestamp) const;
  void MoveRowTo(int index, float y);
  Component& ShowRow(const ChatRow& row);
  Component& ShowMessage(const data::ChatMessageSchema& message, bool isLastInGroup);
  Component& ShowSmile(const MessageInfo& info, const std::string& smileId);
  void UpdateInput();
  void ShowFriendRequest();
  void UpdateEmptyChatHints();
  void UpdateScrollWidgets();

  Inject<ChatsService> _chats;
  Inject<CollectionsService> _collections;
  Inject<FriendRequests> _friendRequests;
  Inject<GiftsService> _gifts;
  Inject<LocalizationService> _localization;
  Inject<PlayerProfileService> _profile;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<TimeService> _timeService;
  Inject<IUIController> _uiController;
  Child<States> _look{"look"};
  Child<Button> _backButton{"back"};
  Child<PlayerInfoComponentWithProfileButton> _playerInfo{"player"};
  Child<StatusIndicatorComponent> _onlineIndicator{"online"};
  Child<Button> _giftButton{"gift"};
  Child<List> _messages{"messages"};
  Child<Node> _moreLoader{"more"};
  Child<Node> _loader{"loader"};
  Child<Node> _noMessages{"noMessages"};
  Child<LocalizedText> _noMessagesText{"noMessagesText"};
  Child<Node> _giftBanner{"giftBanner"};
  Child<LocalizedText> _giftBannerText{"giftBannerText"};
  Child<Button> _sendGiftButton{"sendGift"};
  Child<Node> _friendRequestPanel{"friendRequest"};
  Child<Button> _acceptButton{"accept"};
  Child<Button> _rejectButton{"reject"};
  Child<Button> _scrollToEndButton{"goDown"};
  Child<LocalizedText> _footer{"footer"};
  Child<MessagesInputComponent> _input{"input"};
  Child<TableInviteMessagesInputComponent> _tableInviteInput{"tableInvite"};
  Child<ReactionMessagesInputComponent> _reactions{"reactions"};

  // Set by SetChat(), then kept up to date by ShowChat().
  data::PlayerPublic _player;
  // Separate from the scope for older messages, so that reloading the first page does not
  // interrupt them.
  CancellationScope _firstPageCancellation;
  CancellationScope _olderMessagesCancellation;
  // Refers to the messages in ChatsService by index.
  std::vector<ChatRow> _rows;
  std::optional<std::int64_t> _animateSmilesAfter;  // a timestamp
  // While this plays, ShowRows() treats the list as if it were at its end.
  Motion _scrollToEnd;
  bool _isMoreMessagesLoading = false;
  // Covers only the delay before ReadChat(), not the request itself.
  CancellationScope _markReadCancellation;
};

}  // namespace client
