/*
 * Replaces the stored tokens with typed ones, then resets the client. Depending on Initialize(),
 * the tokens go to the player storage or the access token goes to a legacy save file. Either is
 * written before the reset, so that the restarted client finds the new values.
 */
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

void DebugEditTokensPopup::Initialize(bool usesLegacySave) {
  _usesLegacySave = usesLegacySave;
  _refreshToken->SetActive(!usesLegacySave);
}

void DebugEditTokensPopup::ApplyAndReset() {
  std::string token(Trim(_accessToken->GetText()));
  std::string refreshToken(Trim(_refreshToken->GetText()));
  // Spaces alone count as empty after trimming. With nothing entered, the popup closes without a
  // reset.
  if (token.empty() && refreshToken.empty()) {
    Close();
    return;
  }
  if (_usesLegacySave) {  // the client only uses this token if it has no other, and has not used it before
    _playerStorage->SetTokens("", "");
    _playerStorage->SetUsedLegacyAccessToken("");
    WriteLegacySave(token);
  } else {  // an empty field keeps its current token
    // Entering just an access token keeps the stored refresh token, and the other way round.
    token = token.empty() ? _playerStorage->Token() : token;
    refreshToken = refreshToken.empty() ? _playerStorage->RefreshToken() : refreshToken;
    _playerStorage->SetTokens(token, refreshToken);
  }
  _applicationServices->Reset();
  Close();
}

void DebugEditTokensPopup::WriteLegacySave(const std::string& token) {
  data::LegacySave save{.AccessToken = token};
  WriteFile(_folders->data / data::LegacySave::FileName, json::ToText(save, json::Plain));
}

}  // namespace client
