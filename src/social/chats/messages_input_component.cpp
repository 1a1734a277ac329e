#include "messages_input_component.h"

#include "data/chats.h"
#include "engine/scene/stage.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/iui_controller.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr std::string_view Blanks = " \t\r\n";

std::string Trimmed(const std::string& text) {
  std::size_t begin = text.find_first_not_of(Blanks);
  return begin == std::string::npos ? "" : text.substr(begin, text.find_last_not_of(Blanks) - begin + 1);
}

}  // namespace

MessagesInputComponent::MessagesInputComponent() {
  _field->Tapped.Add(this, &MessagesInputComponent::OnTap);
  _field->Submitted.Add(this, &MessagesInputComponent::Send);
  _sendButton->Clicked.Add(this, &MessagesInputComponent::Send);
  _keyboard->HeightChanged.Add(this, &MessagesInputComponent::MakeRoom);
  _lifecycle->AppFocus.Add(this, [this](bool isFocused) {
    if (isFocused) {
      HideKeyboard();  // a phone has closed it meanwhile
    }
  });
}

void MessagesInputComponent::OnEnable() { _sendButton->SetInteractable(true); }

/// The next who writes here may be talking to somebody else.
void MessagesInputComponent::OnDisable() {
  _field->SetText("");
  _making.Kill();
  _bottomSpace->SetSize(Height, 0);
  _lastKeyboardHeight = 0;
}

void MessagesInputComponent::SetCanSend(bool canSend) {
  _canSend = canSend;
  _field->SetCanSend(canSend);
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

Task<> MessagesInputComponent::Send() {
  constexpr float ScrollSeconds = 0.75f;
  if (!_canSend) {
    Refuse();
    co_return;
  }
  const std::string text = _field->GetText();
  if (!_sendButton->IsInteractable() || Trimmed(text).empty()) {
    co_return;
  }
  _sendButton->SetInteractable(false);
  auto* chat = GetNode().FindAbove<ISendChatMessageHandler>();
  if (co_await chat->Send(data::ChatMessageType::Text, Trimmed(text))) {
    TakeOut(text);
    chat->ScrollToBottomSmooth(ScrollSeconds);
    co_await Delay(_secondsBetweenMessages);
  }
  _sendButton->SetInteractable(true);
}

/// Who types fast has begun the next message.
void MessagesInputComponent::TakeOut(const std::string& sent) {
  const std::string& text = _field->GetText();
  if (text.starts_with(sent)) {
    std::string rest = text.substr(sent.size());
    _field->SetText(rest.substr(std::min(rest.find_first_not_of(Blanks), rest.size())));
  }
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
      GetNode().FindAbove<ISendChatMessageHandler>()->ScrollToBottomSmooth(Seconds);
    }
  });
}

}  // namespace client
