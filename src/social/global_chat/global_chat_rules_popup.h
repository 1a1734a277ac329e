#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// The rules of the chat of all players.
class GlobalChatRulesPopup : public PopupBase {};

}  // namespace client
