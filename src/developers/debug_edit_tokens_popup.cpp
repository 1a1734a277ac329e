#include "debug_edit_tokens_popup.h"

#include "data/legacy_save.h"
#include "engine/core/file.h"
#include "engine/device/folders.h"
#include "runtime/iapplication_services.h"
#include "runtime/iplayer_storage_service.h"

namespace client {

DebugEditTokensPopup::DebugEditTokensPopup() {
  Child<Button>("apply")->Clicked.Add(this, &DebugEditTokensPopup::ApplyAndReset);
}

void DebugEditTokensPopup::Initialize(bool isLegacy) {
  _isLegacy = isLegacy;
  _refreshToken->SetActive(!isLegacy);
}

/// An empty field keeps its current token.
void DebugEditTokensPopup::ApplyAndReset() {
  std::string token(Trim(_accessToken->GetText()));
  std::string refreshToken(Trim(_refreshToken->GetText()));
  if (token.empty() && refreshToken.empty()) {
    Close();
    return;
  }
  if (_isLegacy) {
    _playerStorage->SetTokens("", "");
    _playerStorage->SetUsedLegacyAccessToken("");
    WriteFile(_folders->data / data::LegacySave::FileName,
              json::ToText(data::LegacySave{.AccessToken = token}, json::Plain));
  } else {
    _playerStorage->SetTokens(token.empty() ? _playerStorage->Token() : token,
                              refreshToken.empty() ? _playerStorage->RefreshToken() : refreshToken);
  }
  _applicationServices->Reset();
  Close();
}

}  // namespace client
