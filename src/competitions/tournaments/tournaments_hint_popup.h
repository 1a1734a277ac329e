#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Explains how tournament series work.
class TournamentsHintPopup : public PopupBase {};

}  // namespace client
