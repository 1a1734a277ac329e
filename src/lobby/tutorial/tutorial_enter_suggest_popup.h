#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Offers the tutorial to a new player.
class TutorialEnterSuggestPopup : public PopupBase {
 public:
  TutorialEnterSuggestPopup();
};

}  // namespace client
