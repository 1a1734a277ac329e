#include "global_chat_controller.h"

#include "data/chats.h"
#include "global_chat_message_component.h"
#include "global_chat_rules_popup.h"
#include "global_chat_service.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/isettings_door.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "services/sign_in/auth_service.h"

namespace client {

namespace {

constexpr auto IdOf = &data::GlobalChatClientMessage::Id;

}  // namespace

GlobalChatController::GlobalChatController() {
  auto whileHere = [this](void (GlobalChatController::*action)()) {
    return [this, action] {
      if (_isHere) {
        (this->*action)();
      }
    };
  };
  _globalChat->StateUpdated.Add(this, whileHere(&GlobalChatController::UpdateMessages));
  _globalChat->AvailabilityChanged.Add(this, whileHere(&GlobalChatController::UpdateBottomMenu));
  _globalChat->MessageReceived.Add(this, &GlobalChatController::OnMessageReceived);
  _globalChat->MessageUpdated.Add(this, &GlobalChatController::OnMessageUpdated);
  _messagesList->Scrolled.Add(this, &GlobalChatController::ShowScrollWidgets);
  _goDown->Clicked.Add(this, [this] {
    constexpr float Seconds = 0.75f;
    ScrollToBottom(Seconds);
  });
  _rules->Clicked.Add(this, [this] { _uiController->EnqueuePopup<GlobalChatRulesPopup>(); });
  _acceptRules->Clicked.Add(this, &GlobalChatController::AcceptRules);
  _bind->Clicked.Add(this, &GlobalChatController::OpenAccountSettings);
}

void GlobalChatController::OnEnable() {
  _isHere = true;
  UpdateMessages();
}

// What is said.

void GlobalChatController::UpdateMessages() {
  const auto& state = _globalChat->State();
  _loader->SetActive(!state);
  if (state) {
    TakeMessages(state->Messages);
  }
  UpdateBottomMenu();
}

/// Whoever reads older messages keeps them before his eyes, also those that the service has let go.
void GlobalChatController::TakeMessages(const Messages& messages) {
  bool wasAtBottom = IsAtBottom();
  Messages before = std::exchange(_messages, messages);
  if (!wasAtBottom) {
    auto known = messages.empty() ? before.end() : std::ranges::find(before, messages.front().Id, IdOf);
    _messages.insert(_messages.begin(), before.begin(), known);
    auto last = std::ranges::find(_messages, before.back().Id, IdOf);
    _unreadMessagesCount += static_cast<int>(_messages.end() - last) - 1;
  }
  ShowMessages();
  if (wasAtBottom && !_messages.empty()) {
    _messagesList->JumpTo(_messages.size() - 1, AtEnd);
  }
}

void GlobalChatController::OnMessageReceived(const data::GlobalChatClientMessage& message) {
  if (!_isHere) {
    return;
  }
  bool isOwn = message.PlayerId == _profile->PlayerProfile().Id;
  bool follows = isOwn || IsAtBottom();
  bool isAtEnd = _messagesList->After() < 1;
  _messages.push_back(message);
  _messages.back().IsNewMessage = true;
  ShowMessages();
  if (isAtEnd && _messages.size() > 1) {
    _messagesList->JumpTo(_messages.size() - 2, AtEnd);  // from where the new one pushes the rest up
  }
  if (isOwn) {
    UpdateInputFields();
  }
  if (follows) {
    ScrollToBottom(_newMessageScrollDuration);
  } else {
    ++_unreadMessagesCount;
  }
  ShowScrollWidgets();
}

void GlobalChatController::OnMessageUpdated(const data::GlobalChatUpdatedClientMessage& update) {
  auto message = std::ranges::find(_messages, update.Id, &data::GlobalChatClientMessage::Id);
  if (message == _messages.end()) {
    return;
  }
  message->Payload = update.Payload;
  message->IsHidden = update.IsHidden;
  if (auto* row = _messagesList->Find<GlobalChatMessageComponent>(message - _messages.begin())) {
    row->Show(*message);
  }
}

void GlobalChatController::ShowMessages() {
  _messagesList->ShowRows(_messages.size(), [this](std::size_t index) -> Component& {
    auto& row = _messagesList->Take<GlobalChatMessageComponent>();
    row.Show(_messages[index]);
    _messages[index].IsNewMessage = false;
    return row;
  });
}

/// The last message or the one before it is in view.
bool GlobalChatController::IsAtBottom() const {
  std::size_t last = 0;
  _messagesList->ForEach<Component>([&](Component&, std::size_t index) { last = std::max(last, index); });
  return last + 2 >= _messages.size() || _followingEnd.IsPlaying();
}

void GlobalChatController::ScrollToBottom(float seconds) {
  if (!_messages.empty()) {
    _followingEnd = _messagesList->ScrollTo(_messages.size() - 1, seconds, AtEnd);
  }
}

void GlobalChatController::ScrollToBottomSmooth(float seconds) {
  if (IsAtBottom()) {
    ScrollToBottom(seconds);
  }
}

void GlobalChatController::ShowScrollWidgets() {
  constexpr int Most = 99;
  if (_messagesList->After() < 1) {
    _unreadMessagesCount = 0;
  }
  _goDown->SetActive(!IsAtBottom());
  _unread->SetActive(_unreadMessagesCount > 0);
  _unreadCounter->SetText(_unreadMessagesCount > Most ? "99+" : std::to_string(_unreadMessagesCount));
}

MessageDraft& GlobalChatController::Draft() { return _globalChat->Draft(); }

Task<bool> GlobalChatController::Send(data::ChatMessageType type, std::string text) {
  return type == data::ChatMessageType::Text ? _globalChat->SendTextMessage(std::move(text))
                                             : _globalChat->SendReaction(std::move(text));
}

// What the player may say.

void GlobalChatController::UpdateBottomMenu() {
  const auto& state = _globalChat->State();
  bool isAvailable = state && state->IsChatAvailable;
  _inputs->SetActive(isAvailable);
  _bottomMenu->SetActive(state && !isAvailable);
  _rulesContainer->SetActive(isAvailable && !_storage->Saved().AcceptedGlobalChatRules);
  UpdateInputFields();
  if (state && !isAvailable && state->IsBanned) {
    ShowBan(*state);
  } else if (state && !isAvailable) {
    ShowConditions(*state);
  }
}

/// After each message the player has to wait for a moment.
void GlobalChatController::UpdateInputFields() {
  const auto& state = _globalChat->State();
  if (!state) {
    return;
  }
  std::int64_t pauseEnd = _globalChat->LastOwnTime() + state->CooldownBetweenMessagesSeconds * 1000LL;
  bool isPause = _timeService->ServerTimestampMs() < pauseEnd;
  bool canSend = !isPause && state->IsChatAvailable && _storage->Saved().AcceptedGlobalChatRules;
  _canMessage->ApplyItems(canSend ? "CanMessage" : "Disable");
  if (!canSend) {
    _input->HideKeyboard();
    _reactions->Hide();
  }
  _input->SetCanSend(canSend);
  _input->ShowDraft();
  _reactions->SetCanSend(canSend);
  _countdown->SetActive(isPause);
  if (isPause) {
    _countdownTimer->RunUntilTimestampMilliseconds(pauseEnd, [this] { UpdateInputFields(); });
  }
}

void GlobalChatController::ShowBan(const data::GlobalChatFullState& state) {
  if (state.BanEndTimestamp) {
    _bottom->ApplyItems("BannedWithTimer");
    _bottomMenuTitle->SetText("ui.global_chat.title.global_chat_access_limited");
    _banText->SetText("ui.global_chat.text.global_chat_access_violation");
    _banTimer->SetFinishDate(*state.BanEndTimestamp / 1000, [this] { _globalChat->EndBan(); });
  } else {
    _bottom->ApplyItems("Banned");
    _bottomMenuTitle->SetText("ui.global_chat.title.global_chat_access_closed");
    _banText->SetText("ui.global_chat.text.global_chat_access_ban");
  }
}

void GlobalChatController::ShowConditions(const data::GlobalChatFullState& state) {
  if (!state.HasBindings && _auth->GetAvailableAuthProviders().empty()) {  // so that no games would help
    _bottom->ApplyItems("NoAccounts");
    _bottomMenuTitle->SetText("ui.global_chat.title.global_chat_access_limited");
    _banText->SetText("ui.global_chat.text.no_accounts");
    return;
  }
  _bottom->ApplyItems("UnlockingConditions");
  _bottomMenuTitle->SetText("ui.global_chat.title.how_to_access_global_chat");
  _bindings->ApplyItems(state.HasBindings ? "Done" : "InProgress");
  _bindingsLabel->SetText(state.HasBindings ? "ui.global_chat.text.account_linked"
                                            : "ui.global_chat.text.link_any_account");
  _games->ApplyItems(state.GamesPlayed < state.GamesRequired ? "InProgress" : "Done");
  _gamesCountLabel->SetText("ui.global_chat.text.play_n_games", {std::to_string(state.GamesRequired)});
  _gamesPlayed->SetText(std::to_string(state.GamesPlayed) + " <size=0.9em><color=#589FE7>/ " +
                        std::to_string(state.GamesRequired) + "</color></size>");
}

void GlobalChatController::AcceptRules() {
  _storage->Set(&data::PlayerSave::AcceptedGlobalChatRules, true);
  UpdateBottomMenu();
}

void GlobalChatController::OpenAccountSettings() {
  if (_settings) {
    _settings->OpenSettings(SettingsPage::Account);
  }
}

}  // namespace client
