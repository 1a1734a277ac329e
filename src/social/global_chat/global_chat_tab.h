#pragma once

#include "global_chat_controller.h"
#include "social/social_pages.h"

namespace client {

/// The page with the global chat. Its content is created when the page is first shown.
class GlobalChatTab : public GlobalChatPage {
 public:
  void OnEnable() override;

 private:
  WeakRef<GlobalChatController> _chat;
};

}  // namespace client
