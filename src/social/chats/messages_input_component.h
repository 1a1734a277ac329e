#pragma once

#include "send_chat_message_handler.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

class ComponentLifecycleService;
class IUIController;

/// Where one writes a message: the draft of the chat around it. It makes room for the keyboard of a phone.
class MessagesInputComponent : public Component {
 public:
  MessagesInputComponent();

  /// Whoever may not write is told so when he tries.
  void SetCanSend(bool canSend);

  /// After the draft has changed, or is that of another chat.
  void ShowDraft();

  void HideKeyboard() { _field->Hide(); }

  /// Also where there is no keyboard to hide.
  void EndWriting();

  void OnDisable() override;

 private:
  ISendChatMessageHandler& Chat() const { return *GetNode().FindAbove<ISendChatMessageHandler>(); }
  void OnTap();
  void Refuse();
  Task<> Send();
  void MakeRoom(float keyboardHeight);

  Inject<ComponentLifecycleService> _lifecycle;
  Inject<IUIController> _uiController;
  Inject<Keyboard> _keyboard;
  Child<QuarnMobileInput> _field{"field"};
  Child<Button> _sendButton{"send"};
  Child<Node> _bottomSpace{"bottomSpace"};
  Setting<float> _secondsBetweenMessages{"pause", 3};
  Setting<bool> _showsError{"showsError", true};
  bool _canSend = false;
  bool _isPause = false;  // between two messages
  float _lastKeyboardHeight = 0;
  Motion _making;  // room
};

}  // namespace client
