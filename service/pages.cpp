#include "engine/core/file.h"
#include "service.h"

namespace service {

namespace {

/// Paragraphs with a `lang` are only visible in that language. ?language=ru chooses one, or else the browser does.
constexpr const char* PageHead =
    R"(<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<script>
  const language = new URLSearchParams(location.search).get("language") ?? navigator.language.slice(0, 2);
  document.documentElement.lang = ["ru", "uk"].includes(language) ? language : "en";
</script>
<style>
  :root:lang(en) :not(:lang(en)), :root:lang(ru) :not(:lang(ru)), :root:lang(uk) :not(:lang(uk)) { display: none }
  body { font: 20px sans-serif; color: #F4F8FF; background: #101E33; text-align: center; padding: 2em }
  a { display: inline-block; margin: .5em; padding: .8em 2em; border-radius: .8em; color: #fff; background: #2FC36B;
      text-decoration: none }
</style>
)";

net::Reply MakePageReply(const std::string& content) {
  return {.body = PageHead + content, .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
}

std::string MakeButton(const std::string& link, const char* text) {
  return "<a href=\"" + link + "\">" + text + "</a>";
}

}  // namespace

/// Adds the web pages that the client opens. It opens `service.pages` in the browser. The routes replace third-party
/// pages, which it opens in its own web view.
void AddPages(Service& service) {
  for (std::string path : {"/rules/quarn", "/rules/domino"}) {
    service.pages[path] = [path] { return core::ReadFile("assets/pages" + path + ".html").value(); };
  }
  // The rules contain these pictures.
  service.pages["/cards/faces.svg"] = [] { return core::ReadFile("assets/cards/faces.svg").value(); };
  for (const auto& emojiFile : std::filesystem::directory_iterator("assets/emoji")) {
    service.pages["/emoji/" + emojiFile.path().filename().string()] = [emojiFile] {
      return core::ReadFile(emojiFile.path()).value();
    };
  }
  service.pages["/legal"] = [] {
    return std::string(PageHead) + R"(
<p lang="en">This service runs on your own machine, and keeps what it knows about you there.</p>
<p lang="ru">Этот сервис работает на вашем компьютере и хранит данные о вас только там.</p>
<p lang="uk">Цей сервіс працює на вашому комп’ютері й зберігає дані про вас лише там.</p>)";
  };
  service.pages["/support"] = [] {
    return std::string(PageHead) + R"(
<p lang="en">This service runs on your own machine, so there is nobody else to ask. If the game won't start, close all its
  windows and start <code>./run</code> again: the service then restarts too, and keeps your account.</p>
<p lang="en">You'll find what went wrong in <code>client.log</code>, under <code>build/release/data</code>.</p>
<p lang="ru">Этот сервис работает на вашем компьютере, поэтому спросить больше некого. Если игра не запускается, закройте
  все её окна и снова запустите <code>./run</code>: сервис тоже перезапустится, а ваш аккаунт сохранится.</p>
<p lang="ru">Что пошло не так, записано в <code>client.log</code> в папке <code>build/release/data</code>.</p>
<p lang="uk">Цей сервіс працює на вашому комп’ютері, тож запитати більше нема в кого. Якщо гра не запускається, закрийте
  всі її вікна та знову запустіть <code>./run</code>: сервіс теж перезапуститься, а ваш акаунт збережеться.</p>
<p lang="uk">Що пішло не так, записано в <code>client.log</code> у папці <code>build/release/data</code>.</p>)";
  };

  Api& api = service.api;
  api.AddAtRoot("GET /captcha", PublicRoute, [&](const Call&) {
    return MakePageReply("<p>Are you human?</p>" +
                         MakeButton("quarn://captcha-passed?captchaToken=" + api.CreateCaptchaToken(), "Yes"));
  });

  // Replaces Telegram's sign-in page, which redirects to the client with the user as Base64-encoded JSON, or with
  // "false" if nobody has signed in. This page offers two users, so that two players on one machine can link different
  // accounts.
  api.AddAtRoot("GET /auth", PublicRoute, [](const Call& call) {
    std::string returnUrl = call.Get("return_to") + "?tgAuthResult=";
    bool isSafe = returnUrl.starts_with("https://localhost:") && returnUrl.find_first_of("\"<>") == std::string::npos;
    if (!isSafe) {
      throw ApiError({.status = 400});
    }
    return MakePageReply("<p>Who are you on Telegram?</p>" + MakeButton(returnUrl + "eyJpZCI6MX0=", "Ann") +
                         MakeButton(returnUrl + "eyJpZCI6Mn0=", "Bob") + MakeButton(returnUrl + "ZmFsc2U=", "Nobody"));
  });
  // The client closes this page at once, because the URL already contains the user.
  api.Add("GET /telegram/redirect", PublicRoute, [](const Call&) { return MakePageReply(""); });
}

}  // namespace service
