#include "telegram_oauth_popup.h"

#include "data/sign_in.h"
#include "engine/core/base64.h"
#include "engine/core/text.h"
#include "net/rest/rest_service.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "services/sign_in/deep_links_service.h"
#include "util/text_helper.h"

namespace client {

namespace {

constexpr std::string_view AuthResultParameter = "tgAuthResult=";
constexpr std::string_view DeclinedResult = "ZmFsc2U=";  // from Telegram: "false" in Base64

/// The account data that Telegram returns.
struct TelegramUser {
  std::int64_t Id = 0;
  std::string FirstName;
  std::string LastName;
  std::string Username;

  JSON(Id, Named("first_name", FirstName), Named("last_name", LastName), Username)

  /// Returns the account's name for display, such as "Ann Lee (@ann)". Returns an empty string if there is no account.
  std::string ToText() const {
    std::string name = FirstName + (FirstName.empty() || LastName.empty() ? "" : " ") + LastName;
    std::string handle;
    if (!Username.empty()) {
      handle = "@" + Username;
    } else if (Id != 0) {
      handle = std::to_string(Id);
    }
    return name.empty() ? handle : name + " (" + handle + ")";
  }
};

/// Returns the name of the Telegram account in a sign-in link. Returns an empty string if there is none.
std::string FindAccountName(std::string_view link) {
  std::size_t position = link.rfind(AuthResultParameter);
  if (position == std::string_view::npos) {
    return "";
  }
  std::string_view authResult = link.substr(position + AuthResultParameter.size());
  auto user = json::FromText<TelegramUser>(FromBase64(authResult), json::Plain);
  return user ? user->ToText() : "";
}

}  // namespace

TelegramOauthPopup::TelegramOauthPopup() {
  Child<Button>("accept")->Clicked.Add(this, [this] { CompleteFromUrl(_link, AuthResultParameter); });
  Child<Button>("reject")->Clicked.Add(this, &TelegramOauthPopup::GoBack);
}

void TelegramOauthPopup::Initialize(const TelegramOauthWebviewData& data) {
  _data = data;
  if (!OpenWebView({_config->Profile().TelegramHost, "telegram.org", "*.telegram.org", data.DeeplinkOrigin})) {
    return;
  }
  OpenLoginPage();
  _deepLinks->TelegramOauthDeeplinkActivated.Add(this, &TelegramOauthPopup::OnLink);
  // Load the page again when the player returns, because they may have confirmed the sign-in in the Telegram app.
  _lifecycle->AppFocus.Add(this, [this](bool isFocused) {
    if (!isFocused || !_webView->Page()) {
      return;
    }
    if (_savedUrl.empty()) {
      OpenLoginPage();
    } else {
      _webView->Page()->Load(_savedUrl);
    }
  });
}

void TelegramOauthPopup::OpenLoginPage() {
  _webView->Page()->Load("https://" + _config->Profile().TelegramHost + "/auth?bot_id=" + PercentEncode(_data.BotId) +
                         "&origin=" + PercentEncode(_data.DeeplinkOrigin) +
                         "&return_to=" + PercentEncode(_data.ReturnUrl) + "&request_access=write");
}

/// Asks the player to confirm the account in the link, because any web page could open such a link. Ignores links
/// without an account, and all links while the player is being asked.
void TelegramOauthPopup::OnLink(const std::string& link) {
  bool isConfirming = !_link.empty();
  if (!_webView->Page() || isConfirming) {
    return;
  }
  std::string account = FindAccountName(link);
  if (account.empty()) {
    LogWarning("Ignored a Telegram link without an account");
    return;
  }
  _link = link;
  _account->SetText("ui.telegram.account", {EscapeMarkup(account)});
  _confirmationPanel->SetActive(true);
  _webView->SetActive(false);
}

void TelegramOauthPopup::GoBack() {
  _link.clear();
  _confirmationPanel->SetActive(false);
  _webView->SetActive(true);
}

void TelegramOauthPopup::OnPageEvent(const WebView::PageEvent& event) {
  using enum WebView::PageEvent::Kind;
  bool isPageEmpty = event.kind == Started && event.url.empty();  // the player could not sign in there
  bool isCloseRequested = event.kind == OpenedAppLink && event.url.starts_with("quarn://close");
  if (event.url.starts_with(_data.ReturnUrl)) {
    CompleteFromUrl(event.url, AuthResultParameter);
  } else if (isPageEmpty || event.kind == ClosedChildWindow) {
    OpenLoginPage();
  } else if (event.kind == Finished) {
    _savedUrl = event.url;
    if (event.status != 200) {
      Start(ReloadAfterDelay());
    }
  } else if (event.kind == Closed || isCloseRequested) {
    Close();
  }
}

Task<> TelegramOauthPopup::ReloadAfterDelay() {
  constexpr double ReloadDelaySeconds = 0.5;
  co_await Delay(ReloadDelaySeconds);
  if (!_webView->Page()) {
    co_return;
  }
  if (_savedUrl.empty()) {  // a failed load may have no URL
    OpenLoginPage();
  } else {
    _webView->Page()->Reload();
  }
}

bool TelegramAuthProvider::IsBoundIn(const data::PlayerProviderBindings& bindings) const {
  return bindings.TelegramId.has_value();
}

Task<std::string> TelegramAuthProvider::GetToken() {
  auto* popup = _uiController->EnqueuePopup<TelegramOauthPopup>(
      TelegramOauthWebviewData{.DeeplinkOrigin = _rest->MainHost(),
                               .BotId = _config->Environment().TelegramBotId,
                               .ReturnUrl = _rest->MainApiUrl() + "/telegram/redirect"});
  try {
    std::string result = popup ? co_await popup->WaitForResult() : "";
    co_return result == DeclinedResult ? "" : result;
  } catch (const OperationCancelled&) {
    co_return "";
  }
}

}  // namespace client
