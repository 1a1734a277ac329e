/*
 * Fills a form from the saved proxy settings and writes it back when the type is None or the URI
 * passes the check. Changing the type shows or hides the detail fields, and a successful save
 * closes the popup.
 */
#include "debug_proxy_setup_popup.h"

#include <regex>

namespace client {

DebugProxySetupPopup::DebugProxySetupPopup() {
  Child<Button>("apply")->Clicked.Add(this, &DebugProxySetupPopup::ApplySettings);
  _uri->TextChanged.Add(this, [this](const std::string&) { _validation->SetText(""); });
  _type->OptionChanged.Add(this, [this](const DropdownPickerOption&) { SetupOptionsForSelectedType(); });
  LoadSettings();
}

void DebugProxySetupPopup::LoadSettings() {
  DebugProxy proxy = _settings->GetSettings();
  // The labels must stay in the order of the ProxyType values, because the selected index is cast
  // back to the enum.
  _type->SetOptions({"None", "Http", "Socks"}, static_cast<int>(proxy.Type));
  _uri->SetText(proxy.Uri);
  _user->SetText(proxy.Username);
  _password->SetText(proxy.Password);
  SetupOptionsForSelectedType();
}

void DebugProxySetupPopup::SetupOptionsForSelectedType() {
  bool usesProxy = GetSelectedProxyType() != ProxyType::None;
  _details->SetActive(usesProxy);
  _validation->SetText("");
  // An empty URI gets no error here, so a blank form doesn't start with a complaint. ApplySettings
  // still rejects it.
  if (usesProxy && !_uri->GetText().empty()) {
    ValidateUri();
  }
}

/// Checks the URI, and shows an error message if it is invalid.
bool DebugProxySetupPopup::ValidateUri() {
  static const std::regex AbsoluteUri(R"([A-Za-z][A-Za-z0-9+.-]*://[^/\s]\S*)");
  bool isValid = std::regex_match(_uri->GetText(), AbsoluteUri);
  _validation->SetText(isValid ? "" : "Error : Uri : Must be absolute, for example http://localhost:8888");
  return isValid;
}

void DebugProxySetupPopup::ApplySettings() {
  ProxyType type = GetSelectedProxyType();
  if (type == ProxyType::None || ValidateUri()) {
    _settings->SaveSettings({type, _uri->GetText(), _user->GetText(), _password->GetText()});
    Close();
  }
}

}  // namespace client
