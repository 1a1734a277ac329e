#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Explains the leagues.
class LeagueHintPopup : public PopupBase {};

}  // namespace client
