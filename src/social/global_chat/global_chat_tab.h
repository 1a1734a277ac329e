#pragma once

#include "global_chat_controller.h"
#include "social/social_pages.h"

namespace client {

/// The global chat page. Creates its content when first shown.
class GlobalChatTab : public GlobalChatPage {
 public:
  void OnEnable() override;

 private:
  WeakRef<GlobalChatController> _chat;
};

}  // namespace client
