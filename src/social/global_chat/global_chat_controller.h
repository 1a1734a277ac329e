/*
 * Declares the component that joins the global chat's message list to its input area. It is also
 * the handler through which messages are sent: the draft and the sending itself are passed on to
 * GlobalChatService, so an unfinished text does not depend on this component. The members fall
 * into two groups, one for showing and scrolling messages and one for the permission to write, and
 * UpdateMessages() refreshes both.
 */
#pragma once

#include "data/global_chat.h"
#include "engine/ui/list.h"
#include "social/chats/messages_input_component.h"
#include "social/chats/reaction_messages_input_component.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/localized_text.h"
#include "ui/widgets/widget_timer.h"

namespace client {

class AuthService;
class CollectionsService;
class GlobalChatService;
class IPlayerStorageService;
class ISettingsNavigator;
class IUIController;
class PlayerProfileService;
class TimeService;

/// Shows the chat that all players share. If the player is not allowed to write, shows the reason.
class GlobalChatController : public Component, public ISendChatMessageHandler {
 public:
  GlobalChatController();

  void OnEnable() override;
  // Only clears the flag. The messages stay, so that OnEnable() can merge the latest ones into
  // them.
  void OnDisable() override { _isVisible = false; }

  MessageDraft& Draft() override;
  // The result tells whether the server has confirmed the message, not just whether it went out.
  Task<bool> Send(data::ChatMessageType type, std::string text) override;
  void ScrollToBottomSmooth(float seconds) override;

 private:
  using Messages = std::vector<data::GlobalChatClientMessage>;

  // Messages.
  void OnStateUpdated();
  void UpdateMessages();
  void ShowLatestMessages(const Messages& latest);
  void AppendLatestMessages(const Messages& latest);
  void OnMessageReceived(const data::GlobalChatClientMessage& message);
  // Call only after the new message has been added and shown, and only if another one precedes it.
  void PrepareSlideIn();
  void OnMessageUpdated(const data::GlobalChatUpdatedClientMessage& update);
  void ShowMessages();
  bool IsAtBottom() const;
  bool IsLastMessageFullyVisible() const;
  void ScrollToBottom(float seconds);
  void UpdateScrollWidgets();

  // Permission to write.
  void OnAvailabilityChanged();
  void UpdateBottomMenu();
  // Also called on its own, when the player's message arrives and when the cooldown ends.
  void UpdateInputFields();
  void ShowBan(const data::GlobalChatFullState& state);
  void ShowConditions(const data::GlobalChatFullState& state);
  void AcceptRules();
  void OpenAccountSettings();

  Inject<AuthService> _auth;
  Inject<CollectionsService> _collections;
  Inject<GlobalChatService> _globalChat;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<TimeService> _timeService;
  InjectOptional<ISettingsNavigator> _settings;
  Setting<float> _newMessageScrollDuration{"scrollSeconds", 0.5f};

  Child<List> _messagesList{"messages"};
  Child<Node> _loader{"loader"};
  Child<Button> _rulesButton{"rules"};
  Child<Button> _scrollToEndButton{"goDown"};
  Child<Node> _unreadBadge{"unread"};
  Child<Text> _unreadCounter{"unreadCounter"};

  Child<Node> _inputs{"inputs"};
  Child<States> _inputLook{"canMessage"};
  Child<MessagesInputComponent> _input{"input"};
  Child<ReactionMessagesInputComponent> _reactions{"reactions"};
  Child<Node> _countdown{"countdown"};
  Child<CountdownTimer> _countdownTimer{"countdownTimer"};
  Child<Node> _rulesContainer{"rulesContainer"};
  Child<Button> _acceptRulesButton{"acceptRules"};

  Child<Node> _bottomMenu{"bottomMenu"};
  Child<States> _bottomMenuLook{"bottom"};
  Child<LocalizedText> _bottomMenuTitle{"bottomMenuTitle"};
  Child<LocalizedText> _banText{"banText"};
  Child<WidgetTimer> _banTimer{"banTimer"};
  Child<States> _bindingsLook{"bindings"};
  Child<LocalizedText> _bindingsLabel{"bindingsLabel"};
  Child<Button> _bindButton{"bind"};
  Child<States> _gamesLook{"games"};
  Child<LocalizedText> _gamesCountLabel{"gamesCountLabel"};
  Child<Text> _gamesPlayed{"gamesPlayed"};

  // Oldest first, so the last element is the newest message. List rows use the same indexes.
  Messages _messages;
  int _unreadMessagesCount = 0;  // received while the player is reading older messages
  // The latest scroll to the end, which IsAtBottom() checks.
  Motion _scrollToEnd;
  // Set between OnEnable() and OnDisable().
  bool _isVisible = false;
};

}  // namespace client
