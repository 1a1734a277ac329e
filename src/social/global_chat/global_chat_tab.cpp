/*
 * Creates the chat controller when enabled, unless one still exists.
 */
#include "global_chat_tab.h"

namespace client {

void GlobalChatTab::OnEnable() {
  if (!_chat) {
    _chat = &Make<GlobalChatController>(GetNode());
  }
}

}  // namespace client
