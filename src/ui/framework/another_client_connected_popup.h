#pragma once

#include "popup_base.h"

namespace client {

class IApplicationServices;

/// Shown when the player connects from another device. Its only button restarts this client.
class AnotherClientConnectedPopup : public PopupBase {
 public:
  AnotherClientConnectedPopup();

 private:
  Inject<IApplicationServices> _applicationServices;
};

}  // namespace client
