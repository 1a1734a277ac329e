#pragma once

#include "send_chat_message_handler.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

class ComponentLifecycleService;
class IUIController;

/// The text field and send button of a chat. Moves up to make room for the on-screen keyboard.
class MessagesInputComponent : public Component {
 public:
  MessagesInputComponent();

  /// If `canSend` is false, the player sees an error when they try to write.
  void SetCanSend(bool canSend);

  /// Shows the current draft, and whether it can be sent now. Call this after the draft changes or another chat is
  /// opened.
  void UpdateControls();

  void HideKeyboard() { _field->HideKeyboard(); }

  /// Removes the focus. HideKeyboard() does this only if an on-screen keyboard is visible.
  void ReleaseFocus();

  void OnDisable() override;

 private:
  ISendChatMessageHandler& Chat() const { return *GetNode().FindAncestor<ISendChatMessageHandler>(); }
  void OnTap();
  void ShowSendError();
  Task<> Send();
  void OnKeyboardHeightChanged(float keyboardHeight);
  float GetSpaceForKeyboard(float keyboardHeight) const;

  Inject<ComponentLifecycleService> _lifecycle;
  Inject<IUIController> _uiController;
  Inject<Keyboard> _keyboard;
  Child<QuarnMobileInput> _field{"field"};
  Child<Button> _sendButton{"send"};
  Child<Node> _bottomSpace{"bottomSpace"};
  Setting<float> _secondsBetweenMessages{"secondsBetweenMessages", 3};
  Setting<bool> _shouldShowError{"showsError", true};  // false in the global chat, which is not only for friends
  bool _canSend = false;
  bool _isCoolingDown = false;  // true for a moment after each message
  float _lastKeyboardHeight = 0;
  Motion _resizeMotion;  // animates the space for the keyboard
};

}  // namespace client
