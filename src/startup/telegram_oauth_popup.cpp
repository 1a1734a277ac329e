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

constexpr std::string_view Result = "tgAuthResult=";
constexpr std::string_view Refused = "ZmFsc2U=";  // the word false, in Base64

/// What Telegram tells of an account.
struct TelegramUser {
  std::int64_t Id = 0;
  std::string FirstName;
  std::string LastName;
  std::string Username;

  JSON(Id, Named("first_name", FirstName), Named("last_name", LastName), Username)

  /// As in "Ann Lee (@ann)". Empty for nobody.
  std::string ToText() const {
    std::string name = FirstName + (FirstName.empty() || LastName.empty() ? "" : " ") + LastName;
    std::string sign = Username.empty() ? Id == 0 ? "" : std::to_string(Id) : "@" + Username;
    return name.empty() ? sign : name + " (" + sign + ")";
  }
};

/// Whose account an answer names.
std::string FindAccount(std::string_view link) {
  std::string_view answer = link.substr(std::min(link.rfind(Result), link.size()));
  answer.remove_prefix(std::min(Result.size(), answer.size()));
  auto user = json::FromText<TelegramUser>(FromBase64(answer), json::Plain);
  return user ? user->ToText() : "";
}

}  // namespace

TelegramOauthPopup::TelegramOauthPopup() {
  Child<Button>("accept")->Clicked.Add(this, [this] { AnswerWith(_link, Result); });
  Child<Button>("refuse")->Clicked.Add(this, &TelegramOauthPopup::GoBack);
}

void TelegramOauthPopup::Initialize(const TelegramOauthWebviewData& data) {
  _data = data;
  if (!OpenWeb({_config->Profile().TelegramHost, "telegram.org", "*.telegram.org", data.DeeplinkOrigin})) {
    return;
  }
  OpenLoginPage();
  _deepLinks->TelegramOauthDeeplinkActivated.Add(this, &TelegramOauthPopup::OnLink);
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

/// Nobody is asked about a link that names no account, nor once more while the player decides.
void TelegramOauthPopup::OnLink(const std::string& link) {
  std::string account = FindAccount(link);
  if (!_web->Page() || !_link.empty()) {
    return;
  }
  if (account.empty()) {
    LogWarning("A link names no account");
    return;
  }
  _link = link;
  _account->SetText("ui.telegram.account", {Literal(account)});
  _question->SetActive(true);
  _web->SetActive(false);
}

void TelegramOauthPopup::GoBack() {
  _link.clear();
  _question->SetActive(false);
  _web->SetActive(true);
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
    _savedUrl.empty() ? OpenLoginPage() : _web->Page()->Reload();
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
    std::string answer = popup ? co_await popup->Answer() : "";
    co_return answer == Refused ? "" : answer;
  } catch (const OperationCancelled&) {
    co_return "";
  }
}

}  // namespace client
