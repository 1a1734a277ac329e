#include "engine/core/file.h"
#include "service.h"

namespace service {

namespace {

constexpr const char* Page = R"(<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<style>
  body { font: 20px sans-serif; color: #F4F8FF; background: #101E33; text-align: center; padding: 2em }
  a { display: inline-block; margin: .5em; padding: .8em 2em; border-radius: .8em; color: #fff; background: #2FC36B;
      text-decoration: none }
</style>
)";

net::Reply Show(const std::string& content) {
  return {.body = Page + content, .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
}

std::string Button(const std::string& link, const char* text) { return "<a href=\"" + link + "\">" + text + "</a>"; }

}  // namespace

/// The pages that the client opens: some in the browser, others itself, which stand for those of other companies.
void AddPages(Service& service) {
  for (std::string path : {"/rules/quarn", "/rules/domino"}) {
    service.pages[path] = [path] { return core::ReadFile("assets/pages" + path + ".html").value(); };
  }
  service.pages["/cards/faces.svg"] = [] { return core::ReadFile("assets/cards/faces.svg").value(); };
  for (const auto& sign : std::filesystem::directory_iterator("assets/emoji")) {
    service.pages["/emoji/" + sign.path().filename().string()] = [sign] { return core::ReadFile(sign.path()).value(); };
  }
  service.pages["/legal"] = [] {
    return std::string(Page) + "<p>This service runs on your own machine, and keeps what it knows of you there.</p>";
  };
  service.pages["/support"] = [] {
    return std::string(Page) +
           "<p>This service runs on your own machine, so there is nobody else to ask. If the game does not start, "
           "close "
           "it and start <code>./run</code> once more: the service then starts anew, too, and keeps your account.</p>"
           "<p>What went wrong stands in <code>client.log</code>, below <code>build/release/data</code>.</p>";
  };

  Api& api = service.api;
  api.AddBeside("GET /captcha", ForAnybody, [&](const Call&) {
    return Show("<p>Are you human?</p>" + Button("quarn://captcha-passed?captchaToken=" + api.SolveCaptcha(), "Yes"));
  });

  // Telegram's page asks who one is, and goes back with the answer: in Base64, whom, or "false". There are two to
  // be, as each of two players on one machine connects an account of his own.
  api.AddBeside("GET /auth", ForAnybody, [](const Call& call) {
    std::string back = call.Get("return_to") + "?tgAuthResult=";
    if (back.find_first_of("\"<>") != std::string::npos || !back.starts_with("https://localhost:")) {
      throw Refusal({.status = 400});
    }
    return Show("<p>Who are you on Telegram?</p>" + Button(back + "eyJpZCI6MX0=", "Ann") +
                Button(back + "eyJpZCI6Mn0=", "Bob") + Button(back + "ZmFsc2U=", "Nobody"));
  });
  api.Add("GET /telegram/redirect", ForAnybody, [](const Call&) { return Show(""); });
}

}  // namespace service
