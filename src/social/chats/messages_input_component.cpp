#include "messages_input_component.h"

#include "data/chats.h"
#include "engine/core/text.h"
#include "engine/scene/stage.h"
#include "message_draft.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/iui_controller.h"
#include "ui/widgets/busy.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

MessagesInputComponent::MessagesInputComponent() {
  _field->Tapped.Add(this, &MessagesInputComponent::OnTap);
  _field->TextChanged.Add(this, [this](const std::string& text) { Chat().Draft().Text = text; });
  _field->Submitted.Add(this, &MessagesInputComponent::Send);
  _sendButton->Clicked.Add(this, &MessagesInputComponent::Send);
  _keyboard->HeightChanged.Add(this, &MessagesInputComponent::MakeRoom);
  _lifecycle->AppFocus.Add(this, [this](bool isFocused) {
    if (!isFocused) {
      HideKeyboard();  // as a phone closes it meanwhile
    }
  });
}

void MessagesInputComponent::OnDisable() {
  _making.Kill();
  _bottomSpace->SetSize(Height, 0);
  _lastKeyboardHeight = 0;
}

void MessagesInputComponent::SetCanSend(bool canSend) {
  _canSend = canSend;
  _field->SetCanSend(canSend);
}

void MessagesInputComponent::EndWriting() {
  if (_keyboard->Focused() == &*_field) {
    _keyboard->Hide();
  }
}

void MessagesInputComponent::ShowDraft() {
  const MessageDraft& draft = Chat().Draft();
  _field->SetText(draft.Text);
  _sendButton->SetInteractable(!_isPause && !draft.IsOnItsWay);
  ShowWaiting(*_sendButton, static_cast<bool>(draft.IsOnItsWay));
}

void MessagesInputComponent::OnTap() {
  if (!_canSend) {
    Refuse();
  }
}

void MessagesInputComponent::Refuse() {
  if (_showsError) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::CommunicationAllowedOnlyForFriends});
  }
}

/// By the time that the chat has it, another one may be open here.
Task<> MessagesInputComponent::Send() {
  if (!_canSend) {
    Refuse();
    co_return;
  }
  std::string text(Trimmed(_field->GetText()));
  if (!_sendButton->IsInteractable() || text.empty()) {
    co_return;
  }
  Task<bool> sending = Chat().Send(data::ChatMessageType::Text, std::move(text));
  ShowDraft();
  if (co_await std::move(sending)) {
    _isPause = true;
    ShowDraft();
    co_await Delay(_secondsBetweenMessages);
    _isPause = false;
  }
  ShowDraft();
}

void MessagesInputComponent::MakeRoom(float keyboardHeight) {
  constexpr float Seconds = 0.1f;
  constexpr float Above = 100;
  if (!GetNode().IsShown() || std::abs(keyboardHeight - _lastKeyboardHeight) <= 0.01f) {
    return;
  }
  LogInfo("Keyboard height: {0}", keyboardHeight);
  bool hasGrown = keyboardHeight > std::exchange(_lastKeyboardHeight, keyboardHeight);
  float middle = _sendButton->GetNode().ToStage()(_sendButton->GetNode().Area().Centre()).y;
  float space = _bottomSpace->Size(Height);
  float below = GetStage().Root().Size(Height) - middle - space;
  float room = keyboardHeight > 0 ? std::max(keyboardHeight - below + Above, 0.0f) : 0;
  _making.Kill();
  _making = Play(Count(space, room, Seconds, [this](float height) { _bottomSpace->SetSize(Height, height); }));
  _making.Then([this, hasGrown] {
    if (hasGrown) {
      Chat().ScrollToBottomSmooth(Seconds);
    }
  });
}

}  // namespace client
