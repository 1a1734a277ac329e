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

/// What is left empty stays as it is.
void DebugEditTokensPopup::ApplyAndReset() {
  std::string token(Trimmed(_accessToken->GetText()));
  std::string refreshToken(Trimmed(_refreshToken->GetText()));
  if (token.empty() && refreshToken.empty()) {
    Close();
    return;
  }
  if (_isLegacy) {
    _storage->SetTokens("", "");
    _storage->SetUsedLegacyAccessToken("");
    WriteFile(_folders->data / data::LegacySave::FileName,
              json::ToText(data::LegacySave{.AccessToken = token}, json::Plain));
  } else {
    _storage->SetTokens(token.empty() ? _storage->Token() : token,
                        refreshToken.empty() ? _storage->RefreshToken() : refreshToken);
  }
  _applicationServices->Reset();
  Close();
}

}  // namespace client
