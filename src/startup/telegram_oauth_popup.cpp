#include "telegram_oauth_popup.h"

#include "data/sign_in.h"
#include "engine/core/text.h"
#include "net/rest/rest_service.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "services/sign_in/deep_links_service.h"

namespace client {

namespace {

constexpr std::string_view Result = "tgAuthResult=";

}  // namespace

void TelegramOauthPopup::Initialize(const TelegramOauthWebviewData& data) {
  _data = data;
  if (!OpenWeb({_config->Profile().TelegramHost, "telegram.org", "*.telegram.org", data.DeeplinkOrigin})) {
    return;
  }
  OpenLoginPage();
  _deepLinks->TelegramOauthDeeplinkActivated.Add(this, [this](const std::string& link) { AnswerWith(link, Result); });
  _lifecycle->AppFocus.Add(this, [this](bool isFocused) {
    if (isFocused && _web->Page()) {
      _savedUrl.empty() ? OpenLoginPage() : _web->Page()->Load(_savedUrl);
    }
  });
}

void TelegramOauthPopup::OpenLoginPage() {
  _web->Page()->Load("https://" + _config->Profile().TelegramHost + "/auth?bot_id=" + PercentEncoded(_data.BotId) +
                     "&origin=" + PercentEncoded(_data.DeeplinkOrigin) +
                     "&return_to=" + PercentEncoded(_data.ReturnUrl) + "&request_access=write");
}

void TelegramOauthPopup::OnPage(const WebView::PageEvent& event) {
  using enum WebView::PageEvent::Kind;
  if (event.url.starts_with(_data.ReturnUrl)) {
    AnswerWith(event.url, Result);
  } else if (event.kind == Started && event.url.empty()) {
    OpenLoginPage();
  } else if (event.kind == Finished) {
    _savedUrl = event.url;
    if (event.status != 200) {
      Start(ReloadSoon());
    }
  } else if (event.kind == ClosedOther) {
    OpenLoginPage();
  } else if (event.kind == Closed || (event.kind == Called && event.url.starts_with("quarn://close"))) {
    Close();
  }
}

Task<> TelegramOauthPopup::ReloadSoon() {
  constexpr double Pause = 0.5;
  co_await Delay(Pause);
  if (_web->Page()) {
    _web->Page()->Reload();
  }
}

bool TelegramAuthProvider::IsBoundIn(const data::PlayerProviderBindings& bindings) const {
  return bindings.TelegramId.has_value();
}

Task<std::string> TelegramAuthProvider::GetToken() {
  constexpr const char* Refused = "ZmFsc2U=";  // the word false, in Base64
  auto* popup = _uiController->EnqueuePopup<TelegramOauthPopup>(
      TelegramOauthWebviewData{.DeeplinkOrigin = _rest->MainHost(),
                               .BotId = _config->Environment().TelegramBotId,
                               .ReturnUrl = _rest->MainApiUrl() + "/telegram/redirect"});
  try {
    std::string answer = popup ? co_await popup->Answer() : "";
    co_return answer == Refused ? "" : answer;
  } catch (const OperationCancelled&) {
    co_return "";
  }
}

}  // namespace client
