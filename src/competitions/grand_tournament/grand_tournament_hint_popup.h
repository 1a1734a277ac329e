#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Explains the grand tournament.
class GrandTournamentHintPopup : public PopupBase {};

}  // namespace client
