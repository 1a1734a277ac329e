#include <fstream>

#include "app_test.h"
#include "engine/device/links.h"
#include "engine/ui/web_view.h"

namespace client {

namespace {

/// How many processes of this one draw pages. Those that have ended and wait to be noticed don't count.
int CountWebProcesses() {
  int count = 0;
  for (const auto& folder : std::filesystem::directory_iterator("/proc")) {
    std::ifstream file(folder.path() / "stat");  // as in 4711 (WebKitWebProces) S 4700
    std::string number, name, state, parent;
    file >> number >> name >> state >> parent;
    count += name.starts_with("(WebKit") && state != "Z" && parent == std::to_string(getpid());
  }
  return count;
}

class WebPagesTest : public AppTest {
 protected:
  WebPagesTest() {
    clock.reset();
    width = 1080;
    height = 1920;
  }

  /// Waits for a page of the service, whose buttons are green, and taps the first of them.
  void TapPage(const std::string& picture) {
    for (int i = 0; i < 500; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      visitor->Wait(0.02);
      auto* web = app->GetStage().Find<WebView>();
      std::optional<Point> button = web ? FindButton(web->GetNode()) : std::nullopt;
      if (button) {
        visitor->SavePicture("pictures/" + picture + ".png");
        for (device::FingerPhase phase : {device::FingerPhase::Down, device::FingerPhase::Up}) {
          app->OnFinger(phase, 0, button->x / 1080, button->y / 1920);
          visitor->Wait(0.1);
        }
        return;
      }
    }
    visitor->SavePicture("pictures/" + picture + ".png");
    FAIL() << "no page has come";
  }

  std::optional<Point> FindButton(const Node& page) {
    draw::Picture screen = draw::Read(app->GetScreen());
    Point corner = page.ToStage()({0, 0});
    for (int y = static_cast<int>(corner.y); y < corner.y + page.Size().y; y += 10) {
      for (int x = static_cast<int>(corner.x); x < corner.x + page.Size().x; x += 10) {
        const std::uint8_t* pixel = &screen.Pixels()[4 * (static_cast<std::size_t>(y) * screen.Width() + x)];
        if (std::abs(pixel[0] - 0x2F) < 4 && std::abs(pixel[1] - 0xC3) < 4 && std::abs(pixel[2] - 0x6B) < 4) {
          return Point{static_cast<float>(x) + 20, static_cast<float>(y) + 20};
        }
      }
    }
    return {};
  }
};

TEST_F(WebPagesTest, ThePlayerShowsToBeHuman) {
  Change(R"({"isCaptchaNeeded":true})");
  Start().WaitFor("Are you human?");
  EXPECT_GT(CountWebProcesses(), 0);
  app->OnKey(device::Key::Back, false, false);
  visitor->WaitFor("Play as a guest");
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor("Are you human?");
  TapPage("captcha");
  visitor->WaitFor("Player100001");
  std::this_thread::sleep_for(std::chrono::seconds(1));
  EXPECT_EQ(CountWebProcesses(), 0);
}

TEST_F(WebPagesTest, TelegramKnowsThePlayer) {
  Start().WaitFor("Player100001");
  auto openPage = [this] {
    app->GetScope().Get<IApplicationServices>().Logout();
    visitor->Wait(0.1);
    visitor->WaitFor("Telegram");
    visitor->Tap(visitor->Find("Telegram"));
    visitor->WaitFor("Sign in with Telegram");
  };
  Change(R"({"faults":[{"path":"/auth","times":1,"isLost":true}]})");
  int pages = 0;  // that have come
  LogListener log([&](LogLevel, std::string_view line) {
    pages += line.starts_with("Page finished loading with status code 200");
  });
  openPage();
  EXPECT_TRUE(visitor->WaitUntil([&] { return pages == 1; }));
  Change(R"({"faults":[{"path":"/auth","delay":2}]})");
  for (bool isFocused : {false, true, false, true}) {  // as he looks for his code elsewhere
    app->OnFocus(isFocused);
    visitor->Wait(0.2);
  }
  EXPECT_TRUE(visitor->WaitUntil([&] { return pages == 2; })) << "so a slow page never comes";
  TapPage("telegram");
  visitor->WaitFor("Player100002");
  openPage();
  // Any page in the browser can send a link, so the player says whether it names the right account.
  const std::string link = "quarn://telegram-oauth?tgAuthResult=";
  EXPECT_TRUE(device::Links::Send(link + "eyJpZCI6MiwiZmlyc3RfbmFtZSI6IkFubiIsInVzZXJuYW1lIjoiYW5uIn0="));
  visitor->WaitFor("Go on as Ann (@ann)?");
  visitor->SavePicture("pictures/telegram-link.png");
  visitor->Tap(visitor->Find("No"));
  EXPECT_TRUE(device::Links::Send(link + "eyJpZCI6Mn0="));
  visitor->WaitFor("Go on as 2?");
  visitor->Tap(visitor->Find("Yes"));
  visitor->WaitFor("Player100003");
}

}  // namespace

}  // namespace client
