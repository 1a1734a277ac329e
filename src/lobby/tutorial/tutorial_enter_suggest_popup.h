#pragma once

#include "ui/framework/popup_base.h"

namespace client {

/// Offers a new player to be shown how the game is played.
class TutorialEnterSuggestPopup : public PopupBase {
 public:
  TutorialEnterSuggestPopup();
};

}  // namespace client
