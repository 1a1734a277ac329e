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
#include "util/atomic_bool.h"
#include "util/shown_item.h"

namespace client {

class FriendRequests;
class GiftsService;

/// The chat with another player: what has been said, by days, and what one can answer.
class ChatMessagesView : public Component, public ISendChatMessageHandler, public IChatActionsHandler {
 public:
  ChatMessagesView();

  /// There is nothing to see here any more, or the player wants to leave.
  Event<> Leaving;

  void SetChat(const data::PlayerPublic& player);
  std::int64_t PlayerId() const { return _player.Id; }

  /// Closes the smiles or the settings of a table. Tells whether they were open.
  bool ClosePanel();

  MessageDraft& Draft() override { return _chats->Draft(_player.Id); }
  Task<bool> Send(data::ChatMessageType type, std::string text) override;
  void ScrollToBottomSmooth(float seconds) override;

  void OnNewChatMessage(const data::ChatPreviewSchema& preview) override;

  void OnEnable() override;
  void OnDisable() override;

 private:
  /// The last message in view.
  struct Anchor {
    std::size_t index = 0;
    std::int64_t timestamp = 0;
    float y = 0;  // on the stage
  };

  Task<> LoadChat();
  Task<> LoadAnew();
  Task<> LoadMoreMessages();
  Task<> ReadSoon(double seconds);

  void ShowChat();
  void Clear();
  void FollowFriendship(data::FriendStatus status);
  void ShowRows();
  std::optional<Anchor> FindAnchor() const;
  float DistanceFrom(const Anchor& anchor) const;
  Component& ShowRow(const ChatRow& row);
  Component& ShowMessage(const data::ChatMessageSchema& message, bool isLast);
  void ShowCanMessage();
  void ShowFriendRequest();
  void ShowEmptyChat();
  void ShowScrollWidgets();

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
  Child<Button> _back{"back"};
  Child<PlayerInfoComponentWithProfileButton> _playerInfo{"player"};
  Child<StatusIndicatorComponent> _online{"online"};
  Child<Button> _gift{"gift"};
  Child<List> _messages{"messages"};
  Child<Node> _more{"more"};
  Child<Node> _loader{"loader"};
  Child<Node> _noMessages{"noMessages"};
  Child<LocalizedText> _noMessagesText{"noMessagesText"};
  Child<Node> _giftBanner{"giftBanner"};
  Child<LocalizedText> _giftBannerText{"giftBannerText"};
  Child<Button> _sendGift{"sendGift"};
  Child<Node> _friendRequest{"friendRequest"};
  Child<Button> _accept{"accept"};
  Child<Button> _reject{"reject"};
  Child<Button> _goDown{"goDown"};
  Child<LocalizedText> _footer{"footer"};
  Child<MessagesInputComponent> _input{"input"};
  Child<TableInviteMessagesInputComponent> _tableInvite{"tableInvite"};
  Child<ReactionMessagesInputComponent> _reactions{"reactions"};

  data::PlayerPublic _player;
  ShownItem _shown;  // the chat with this player
  std::vector<ChatRow> _rows;
  std::optional<std::int64_t> _newSince;  // what has come later was not shown yet
  std::optional<data::FriendStatus> _friendStatus;
  Motion _followingEnd;
  AtomicBool _isMoreMessagesLoading;
  CancellationSource _reading;
};

}  // namespace client
