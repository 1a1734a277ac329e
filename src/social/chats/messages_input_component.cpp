/*
 * Edits and sends the draft of the chat that the ancestor ISendChatMessageHandler has open, and
 * keeps the text field above the on-screen keyboard. Typed text goes straight into the draft, and
 * UpdateControls copies it back to the field along with the state of the send button. IsSending
 * belongs to each draft, but the cooldown belongs to this component and so applies across chats.
 */
#include "messages_input_component.h"

#include "data/chats.h"
#include "engine/core/text.h"
#include "engine/scene/stage.h"
#include "message_draft.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/iui_controller.h"
#include "ui/widgets/busy_guard.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

MessagesInputComponent::MessagesInputComponent() {
  _field->Tapped.Add(this, &MessagesInputComponent::OnTap);
  _field->TextChanged.Add(this, [this](const std::string& text) { Chat().Draft().Text = text; });
  _field->Submitted.Add(this, &MessagesInputComponent::Send);
  _sendButton->Clicked.Add(this, &MessagesInputComponent::Send);
  _keyboard->HeightChanged.Add(this, &MessagesInputComponent::OnKeyboardHeightChanged);
  _lifecycle->AppFocus.Add(this, [this](bool isFocused) {
    if (!isFocused) {
      HideKeyboard();  // phones close the keyboard when the app goes to the background
    }
  });
}

void MessagesInputComponent::OnDisable() {
  // Removes the space at once instead of animating it. Forgetting the height makes the keyboard's
  // next appearance count as a change again.
  _resizeMotion.Kill();
  _bottomSpace->SetSize(Height, 0);
  _lastKeyboardHeight = 0;
}

void MessagesInputComponent::SetCanSend(bool canSend) {
  _canSend = canSend;
  _field->SetCanSend(canSend);
}

void MessagesInputComponent::ReleaseFocus() {
  if (_keyboard->FocusedControl() == &*_field) {
    _keyboard->Hide();
  }
}

void MessagesInputComponent::UpdateControls() {
  const MessageDraft& draft = Chat().Draft();
  _field->SetText(draft.Text);
  _sendButton->SetInteractable(!_isCoolingDown && !draft.IsSending);
  ShowBusy(*_sendButton, static_cast<bool>(draft.IsSending));
}

void MessagesInputComponent::OnTap() {
  if (!_canSend) {
    ShowSendError();
  }
}

void MessagesInputComponent::ShowSendError() {
  if (_shouldShowError) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::CommunicationAllowedOnlyForFriends});
  }
}

/// After sending, shows the current draft instead of clearing the text field, because another chat may be open by then.
Task<> MessagesInputComponent::Send() {
  if (!_canSend) {
    ShowSendError();
    co_return;
  }
  // Trimmed before the check below, so a message of only spaces counts as empty.
  std::string text(Trim(_field->GetText()));
  bool isButtonDisabled = !_sendButton->IsInteractable();  // but the player can still press Enter
  if (isButtonDisabled || text.empty()) {
    co_return;
  }
  // The task is kept instead of awaited at once, so that the button can be refreshed before the
  // result arrives.
  Task<bool> sending = Chat().Send(data::ChatMessageType::Text, std::move(text));
  UpdateControls();  // shows that the message is being sent
  bool isSent = co_await std::move(sending);
  // A failed message causes no cooldown, so the player can try again immediately.
  if (isSent) {
    _isCoolingDown = true;
    UpdateControls();
    co_await Delay(_secondsBetweenMessages);
    _isCoolingDown = false;
  }
  UpdateControls();
}

void MessagesInputComponent::OnKeyboardHeightChanged(float keyboardHeight) {
  constexpr float Seconds = 0.1f;
  constexpr float NegligibleChange = 0.01f;
  float heightChange = keyboardHeight - _lastKeyboardHeight;
  // An ignored change does not update _lastKeyboardHeight, so small steps add up: after two steps
  // of 0.006 the difference is 0.012, and the second one is handled.
  if (!GetNode().IsShown() || std::abs(heightChange) <= NegligibleChange) {
    return;
  }
  LogInfo("Keyboard height: {0}", keyboardHeight);
  _lastKeyboardHeight = keyboardHeight;
  // Stops the previous animation, so that two of them do not set the height at once. The new one
  // starts from the current height and does not jump.
  _resizeMotion.Kill();
  _resizeMotion = Play(AnimateValue(_bottomSpace->Size(Height), GetSpaceForKeyboard(keyboardHeight), Seconds,
                                    [this](float height) { _bottomSpace->SetSize(Height, height); }));
  _resizeMotion.Then([this, heightChange] {
    // Scrolls only when the keyboard has grown, and after the space has reached its new height.
    if (heightChange > 0) {
      Chat().ScrollToBottomSmooth(Seconds);
    }
  });
}

/// Returns how much space to leave below the text field and its send button, so that the keyboard does not cover them.
float MessagesInputComponent::GetSpaceForKeyboard(float keyboardHeight) const {
  constexpr float KeyboardMargin = 100;
  if (keyboardHeight <= 0) {
    return 0;
  }
  const Node& button = _sendButton->GetNode();
  draw::Transform toStage = button.ToStage();
  Point buttonCentre = toStage(button.Area().Centre());
  float heightBelowButton = GetStage().Root().Size(Height) - buttonCentre.y;
  // With a keyboard of 800, a button centre 300 above the bottom and a current space of 50, 600 is
  // missing and the result is 650. Once the button has risen by 600, nothing is missing and the
  // result stays 650. A negative value means there is room to spare, so the space shrinks, at most
  // to 0.
  float missingSpace = keyboardHeight + KeyboardMargin - heightBelowButton;
  return std::max(_bottomSpace->Size(Height) + missingSpace, 0.0f);
}

}  // namespace client
