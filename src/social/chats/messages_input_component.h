#pragma once

#include "send_chat_message_handler.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

class ComponentLifecycleService;
class IUIController;

/// Where one writes a message. What is written stays there until the chat has it. It makes room for the keyboard of a
/// phone.
class MessagesInputComponent : public Component {
 public:
  MessagesInputComponent();

  /// Whoever may not write is told so when he tries.
  void SetCanSend(bool canSend);

  void HideKeyboard() { _field->Hide(); }

  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnTap();
  void Refuse();
  Task<> Send();
  void TakeOut(const std::string& sent);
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
  float _lastKeyboardHeight = 0;
  Motion _making;  // room
};

}  // namespace client
