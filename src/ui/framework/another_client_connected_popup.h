#pragma once

#include "popup_base.h"

namespace client {

class IApplicationServices;

/// The popup that appears when the player connects from another device. Its only button restarts the client.
class AnotherClientConnectedPopup : public PopupBase {
 public:
  AnotherClientConnectedPopup();

 private:
  Inject<IApplicationServices> _applicationServices;
};

}  // namespace client
