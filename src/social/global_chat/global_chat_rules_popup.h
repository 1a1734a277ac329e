/*
 * Gives the chat rules their own popup type for EnqueuePopup().
 */
#pragma once

#include "ui/framework/popup_base.h"

namespace client {

class GlobalChatRulesPopup : public PopupBase {};

}  // namespace client
