#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Explains a series.
class TournamentsHintPopup : public PopupBase {};

}  // namespace client
