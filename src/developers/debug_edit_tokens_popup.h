#pragma once

#include "ui/framework/popup_base.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace device {
struct Folders;
}  // namespace device

namespace client {

class IApplicationServices;
class IPlayerStorageService;

/// Lets a developer sign in with other tokens. It never shows those that are there.
class DebugEditTokensPopup : public PopupBase {
 public:
  DebugEditTokensPopup();

  /// A legacy token is left where the client looks for what an older one has left.
  void Initialize(bool isLegacy);

 private:
  void ApplyAndReset();

  Inject<IPlayerStorageService> _storage;
  Inject<IApplicationServices> _applicationServices;
  Inject<device::Folders> _folders;
  Child<QuarnMobileInput> _accessToken{"accessToken"};
  Child<QuarnMobileInput> _refreshToken{"refreshToken"};
  bool _isLegacy = false;
};

}  // namespace client
