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

}  // namespace

/// The pages that the client opens to let people prove something: what other companies show elsewhere.
void AddPages(Service& service) {
  Api& api = service.api;

  api.AddBeside("GET /captcha", ForAnybody, [&](const Call&) {
    return Show("<p>Are you human?</p><a href=\"quarn://captcha-passed?captchaToken=" + api.SolveCaptcha() +
                "\">Yes</a>");
  });
}

}  // namespace service
