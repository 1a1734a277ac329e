#pragma once

#include "ui/framework/popup_base.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace device {
struct Folders;
}  // namespace device

namespace client {

class IApplicationServices;
class IPlayerStorageService;

/// Lets a developer sign in with other tokens. Never shows the current ones.
class DebugEditTokensPopup : public PopupBase {
 public:
  DebugEditTokensPopup();

  /// If `usesLegacySave` is true, the popup saves the token like an older version of the client, to test that players
  /// keep their account after an update.
  void Initialize(bool usesLegacySave);

 private:
  void ApplyAndReset();
  void WriteLegacySave(const std::string& token);

  Inject<IPlayerStorageService> _playerStorage;
  Inject<IApplicationServices> _applicationServices;
  Inject<device::Folders> _folders;
  Child<QuarnMobileInput> _accessToken{"accessToken"};
  Child<QuarnMobileInput> _refreshToken{"refreshToken"};
  bool _usesLegacySave = false;
};

}  // namespace client
