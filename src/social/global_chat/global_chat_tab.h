#pragma once

#include "global_chat_controller.h"
#include "social/social_pages.h"

namespace client {

/// The page with the chat of all players, which is made when it is first looked at.
class GlobalChatTab : public GlobalChatPage {
 public:
  void OnEnable() override;

 private:
  Ref<GlobalChatController> _chat;
};

}  // namespace client
