#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// A popup that explains the rules of the grand tournament.
class GrandTournamentHintPopup : public PopupBase {};

}  // namespace client
