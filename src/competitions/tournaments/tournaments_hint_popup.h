#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// A popup that explains how tournament series work.
class TournamentsHintPopup : public PopupBase {};

}  // namespace client
