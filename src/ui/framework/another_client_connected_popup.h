#pragma once

#include "popup_base.h"

namespace client {

class IApplicationServices;

/// The same player has begun to play on another device. All that is left is to begin anew here.
class AnotherClientConnectedPopup : public PopupBase {
 public:
  AnotherClientConnectedPopup();

 private:
  Inject<IApplicationServices> _applicationServices;
};

}  // namespace client
