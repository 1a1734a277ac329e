/*
 * Keeps the message list and the bottom menu in step with GlobalChatService. UpdateMessages() and
 * the message handlers maintain _messages, a copy that can grow longer than the service's own
 * list, while UpdateBottomMenu() chooses between the input, the ban and the conditions for
 * writing. The scroll position is read before _messages changes, because it decides whether the
 * list follows new messages. While hidden, the component skips new states, new messages and
 * changes of availability, and OnEnable() catches up from the service's state.
 */
#include "global_chat_controller.h"

#include "data/chats.h"
#include "global_chat_message_component.h"
#include "global_chat_rules_popup.h"
#include "global_chat_service.h"
#include "players/collections/collections_service.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/isettings_navigator.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "services/sign_in/auth_service.h"

namespace client {

namespace {

constexpr auto IdOf = &data::GlobalChatClientMessage::Id;

}  // namespace

GlobalChatController::GlobalChatController() {
  _globalChat->StateUpdated.Add(this, &GlobalChatController::OnStateUpdated);
  _globalChat->AvailabilityChanged.Add(this, &GlobalChatController::OnAvailabilityChanged);
  _globalChat->MessageReceived.Add(this, &GlobalChatController::OnMessageReceived);
  _globalChat->MessageUpdated.Add(this, &GlobalChatController::OnMessageUpdated);
  _collections->PlayerCollectionsUpdated.Add(this, &GlobalChatController::ShowMessages);  // there may be new smiles
  _messagesList->Scrolled.Add(this, &GlobalChatController::UpdateScrollWidgets);
  _scrollToEndButton->Clicked.Add(this, [this] {
    constexpr float Seconds = 0.75f;
    ScrollToBottom(Seconds);
  });
  _rulesButton->Clicked.Add(this, [this] { _uiController->EnqueuePopup<GlobalChatRulesPopup>(); });
  _acceptRulesButton->Clicked.Add(this, &GlobalChatController::AcceptRules);
  _bindButton->Clicked.Add(this, &GlobalChatController::OpenAccountSettings);
}

void GlobalChatController::OnEnable() {
  _isVisible = true;
  UpdateMessages();
}

void GlobalChatController::OnStateUpdated() {
  if (_isVisible) {
    UpdateMessages();
  }
}

void GlobalChatController::OnAvailabilityChanged() {
  if (_isVisible) {
    UpdateBottomMenu();
  }
}

// Messages.

void GlobalChatController::UpdateMessages() {
  const auto& state = _globalChat->State();
  // The state is empty until the server has sent the full chat, so the loader stays visible until
  // then.
  _loader->SetActive(!state);
  if (state) {
    ShowLatestMessages(state->Messages);
  }
  UpdateBottomMenu();
}

/// Shows the latest messages. If the player is reading older messages, keeps these as well, and does not scroll.
void GlobalChatController::ShowLatestMessages(const Messages& latest) {
  // Must run before _messages changes, because IsAtBottom() compares the visible rows with its
  // size.
  if (!IsAtBottom()) {
    AppendLatestMessages(latest);
    ShowMessages();
    return;
  }
  _messages = latest;
  ShowMessages();
  if (!_messages.empty()) {
    _messagesList->JumpTo(_messages.size() - 1, AtEnd);
  }
}

/// Adds the latest messages to the list, and replaces those that are already there.
void GlobalChatController::AppendLatestMessages(const Messages& latest) {
  auto isNew = [this](const data::GlobalChatClientMessage& message) {
    return std::ranges::find(_messages, message.Id, IdOf) == _messages.end();
  };
  // Counted before the merge below, after which every latest message would be found in the list.
  _unreadMessagesCount += static_cast<int>(std::ranges::count_if(latest, isNew));
  if (!latest.empty()) {
    // If the list holds messages 1 to 5 and the latest are 4 to 7, this removes 4 and 5 and then
    // appends 4 to 7, with two counted as unread. If the first of the latest is not in the list,
    // nothing is removed.
    auto firstReplaced = std::ranges::find(_messages, latest.front().Id, IdOf);
    _messages.erase(firstReplaced, _messages.end());
    _messages.insert(_messages.end(), latest.begin(), latest.end());
  }
}

void GlobalChatController::OnMessageReceived(const data::GlobalChatClientMessage& message) {
  if (!_isVisible) {
    return;
  }
  bool isOwn = message.PlayerId == _profile->PlayerProfile().Id;
  // Both positions are measured before the message is added, because the longer list changes them.
  // The player's own message scrolls into view even while they read older ones.
  bool shouldScroll = isOwn || IsAtBottom();
  bool wasLastMessageFullyVisible = IsLastMessageFullyVisible();
  _messages.push_back(message);
  _messages.back().IsNewMessage = true;
  ShowMessages();
  bool hasPreviousMessage = _messages.size() > 1;
  if (wasLastMessageFullyVisible && hasPreviousMessage) {
    PrepareSlideIn();
  }
  if (isOwn) {
    // The service stores the time of the player's message before it raises MessageReceived, so the
    // new cooldown end is already known here.
    UpdateInputFields();  // starts the cooldown
  }
  if (shouldScroll) {
    ScrollToBottom(_newMessageScrollDuration);
  } else {
    ++_unreadMessagesCount;
  }
  UpdateScrollWidgets();
}

/// Places the new message just below the visible area, so that it can scroll into view.
void GlobalChatController::PrepareSlideIn() {
  // Needs at least two messages, because the unsigned subtraction would wrap around with fewer.
  std::size_t previousMessage = _messages.size() - 2;
  _messagesList->JumpTo(previousMessage, AtEnd);
}

void GlobalChatController::OnMessageUpdated(const data::GlobalChatUpdatedClientMessage& update) {
  auto message = std::ranges::find(_messages, update.Id, &data::GlobalChatClientMessage::Id);
  if (message == _messages.end()) {
    return;
  }
  message->Payload = update.Payload;
  message->IsHidden = update.IsHidden;
  // A message without a row only has its data changed.
  if (auto* row = _messagesList->Find<GlobalChatMessageComponent>(message - _messages.begin())) {
    row->Show(*message);
  }
}

void GlobalChatController::ShowMessages() {
  _messagesList->ShowRows(_messages.size(), [this](std::size_t index) -> Component& {
    auto& row = _messagesList->TakeRow<GlobalChatMessageComponent>();
    row.Show(_messages[index]);
    // Cleared once a row has received the flag, so that the next redraw does not present the
    // message as new again.
    _messages[index].IsNewMessage = false;
    return row;
  });
}

/// True if one of the last two messages is visible, or if the list is scrolling to the end.
bool GlobalChatController::IsAtBottom() const {
  std::size_t lastVisible = 0;
  _messagesList->ForEachVisible<Component>(
      [&](Component&, std::size_t index) { lastVisible = std::max(lastVisible, index); });
  // With 20 messages, row 18 or 19 must be visible, as 18 + 2 >= 20. Lists of up to two messages,
  // including an empty one, always count as at the bottom. A running scroll counts too, so that
  // messages arriving during it are followed as well.
  return lastVisible + 2 >= _messages.size() || _scrollToEnd.IsPlaying();
}

bool GlobalChatController::IsLastMessageFullyVisible() const { return _messagesList->DistanceToEnd() < 1; }

void GlobalChatController::ScrollToBottom(float seconds) {
  if (!_messages.empty()) {
    // The motion is kept so that IsAtBottom() can tell that a scroll is running.
    _scrollToEnd = _messagesList->ScrollTo(_messages.size() - 1, seconds, AtEnd);
  }
}

void GlobalChatController::ScrollToBottomSmooth(float seconds) {
  // Does not pull the player away from older messages.
  if (IsAtBottom()) {
    ScrollToBottom(seconds);
  }
}

void GlobalChatController::UpdateScrollWidgets() {
  constexpr int MaxShownCount = 99;
  // Stricter than IsAtBottom(): with only the second last message in view, the button is hidden
  // but the unread count stays.
  if (IsLastMessageFullyVisible()) {
    _unreadMessagesCount = 0;
  }
  _scrollToEndButton->SetActive(!IsAtBottom());
  _unreadBadge->SetActive(_unreadMessagesCount > 0);
  _unreadCounter->SetText(_unreadMessagesCount > MaxShownCount ? "99+" : std::to_string(_unreadMessagesCount));
}

MessageDraft& GlobalChatController::Draft() { return _globalChat->Draft(); }

Task<bool> GlobalChatController::Send(data::ChatMessageType type, std::string text) {
  // Any other type is sent as a reaction, with the text as its item id.
  if (type == data::ChatMessageType::Text) {
    return _globalChat->SendTextMessage(std::move(text));
  }
  return _globalChat->SendReaction(std::move(text));
}

// Permission to write.

void GlobalChatController::UpdateBottomMenu() {
  const auto& state = _globalChat->State();
  // Without a state both flags are false, so neither the input nor the bottom menu is shown.
  bool canWrite = state && state->IsChatAvailable;
  bool isBlocked = state && !state->IsChatAvailable;
  _inputs->SetActive(canWrite);
  _bottomMenu->SetActive(isBlocked);
  _rulesContainer->SetActive(canWrite && !_playerStorage->PlayerSave().AcceptedGlobalChatRules);
  UpdateInputFields();
  if (isBlocked && state->IsBanned) {
    ShowBan(*state);
  } else if (isBlocked) {
    ShowConditions(*state);
  }
}

/// Disables the input during the cooldown after each message.
void GlobalChatController::UpdateInputFields() {
  const auto& state = _globalChat->State();
  if (!state) {
    return;
  }
  // The cooldown is in seconds and the timestamps in milliseconds. After a message at 100,000, a
  // cooldown of 5 seconds ends at 105,000.
  std::int64_t cooldownEnd = _globalChat->LastOwnMessageTimestamp() + state->CooldownBetweenMessagesSeconds * 1000LL;
  bool isCoolingDown = _timeService->ServerTimestampMs() < cooldownEnd;
  bool canSend = !isCoolingDown && state->IsChatAvailable && _playerStorage->PlayerSave().AcceptedGlobalChatRules;
  _inputLook->ApplyItems(canSend ? "CanMessage" : "Disable");
  if (!canSend) {
    _input->HideKeyboard();
    _reactions->Hide();
  }
  _input->SetCanSend(canSend);
  _input->UpdateControls();
  _reactions->SetCanSend(canSend);
  _countdown->SetActive(isCoolingDown);
  if (isCoolingDown) {
    // Runs this method again when the cooldown ends, which enables the input if nothing else
    // forbids writing.
    _countdownTimer->RunUntilTimestampMilliseconds(cooldownEnd, [this] { UpdateInputFields(); });
  }
}

void GlobalChatController::ShowBan(const data::GlobalChatFullState& state) {
  if (state.BanEndTimestamp) {
    _bottomMenuLook->ApplyItems("BannedWithTimer");
    _bottomMenuTitle->SetText("ui.global_chat.title.global_chat_access_limited");
    _banText->SetText("ui.global_chat.text.global_chat_access_violation");
    // The timer takes seconds, so 90,500 milliseconds become 90. EndBan() raises
    // AvailabilityChanged, which brings the menu up to date through OnAvailabilityChanged().
    _banTimer->SetFinishDate(*state.BanEndTimestamp / 1000, [this] { _globalChat->EndBan(); });
  } else {
    _bottomMenuLook->ApplyItems("Banned");
    _bottomMenuTitle->SetText("ui.global_chat.title.global_chat_access_closed");
    _banText->SetText("ui.global_chat.text.global_chat_access_ban");
  }
}

void GlobalChatController::ShowConditions(const data::GlobalChatFullState& state) {
  bool canLinkAccount = !_auth->GetAvailableAuthProviders().empty();
  if (!state.HasBindings && !canLinkAccount) {  // the player can never meet the conditions
    _bottomMenuLook->ApplyItems("NoAccounts");
    _bottomMenuTitle->SetText("ui.global_chat.title.global_chat_access_limited");
    _banText->SetText("ui.global_chat.text.no_accounts");
    return;
  }
  _bottomMenuLook->ApplyItems("UnlockingConditions");
  _bottomMenuTitle->SetText("ui.global_chat.title.how_to_access_global_chat");
  _bindingsLook->ApplyItems(state.HasBindings ? "Done" : "InProgress");
  _bindingsLabel->SetText(state.HasBindings ? "ui.global_chat.text.account_linked"
                                            : "ui.global_chat.text.link_any_account");
  // With 5 games required, 4 played is still in progress and 5 is done.
  _gamesLook->ApplyItems(state.GamesPlayed < state.GamesRequired ? "InProgress" : "Done");
  _gamesCountLabel->SetText("ui.global_chat.text.play_n_games", {std::to_string(state.GamesRequired)});
  _gamesPlayed->SetText(std::to_string(state.GamesPlayed) + " <size=0.9em><color=#589FE7>/ " +
                        std::to_string(state.GamesRequired) + "</color></size>");
}

void GlobalChatController::AcceptRules() {
  // Saved first, because UpdateBottomMenu() reads the flag back to hide the rules and enable the
  // input.
  _playerStorage->Set(&data::PlayerSave::AcceptedGlobalChatRules, true);
  UpdateBottomMenu();
}

void GlobalChatController::OpenAccountSettings() {
  // The navigator is optional, and without it the button does nothing.
  if (_settings) {
    _settings->OpenSettings(SettingsPage::Account);
  }
}

}  // namespace client
