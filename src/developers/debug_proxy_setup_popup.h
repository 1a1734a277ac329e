/*
 * Declares a popup that binds its controls to child nodes by name and moves values between them
 * and the injected proxy settings.
 */
#pragma once

#include "services/configs/debug_proxy_settings.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/dropdown_picker.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

/// Lets a developer set a proxy to inspect the client's traffic.
class DebugProxySetupPopup : public PopupBase {
 public:
  DebugProxySetupPopup();

 private:
  void LoadSettings();
  void SetupOptionsForSelectedType();
  bool ValidateUri();
  void ApplySettings();
  // The dropdown index serves as the enum value, so this holds only while LoadSettings lists the
  // options in enum order.
  ProxyType GetSelectedProxyType() const { return static_cast<ProxyType>(_type->SelectedValue().Index); }

  Inject<DebugProxySettings> _settings;
  Child<DropdownPicker> _type{"type"};
  Child<Node> _details{"details"};
  Child<QuarnMobileInput> _uri{"uri"};
  Child<QuarnMobileInput> _user{"user"};
  Child<QuarnMobileInput> _password{"password"};
  Child<Text> _validation{"validation"};
};

}  // namespace client
