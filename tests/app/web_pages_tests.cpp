/*
 * Checks the sign-in pages that the client shows in an embedded web view: the captcha and the
 * Telegram login. The content of a page is out of reach of the test driver, so the tests find its
 * button by colour in a screenshot and touch that point. They also watch the log for finished page
 * loads and the process list for web processes that are left over.
 */
#include <fstream>

#include "browser_test.h"
#include "engine/device/deep_links.h"
#include "engine/ui/web_view.h"

namespace client {

namespace {

/// Counts the child processes that render web pages, except zombies.
int CountWebProcesses() {
  int count = 0;
  for (const auto& folder : std::filesystem::directory_iterator("/proc")) {
    std::ifstream file(folder.path() / "stat");  // for example: 4711 (WebKitWebProces) S 4700
    std::string number, name, state, parent;
    // The fields are the process id, the name in parentheses, the state and the parent's id. For
    // entries that are not processes the read fails and the strings stay empty, so they do not
    // count.
    file >> number >> name >> state >> parent;
    count += name.starts_with("(WebKit") && state != "Z" && parent == std::to_string(getpid());
  }
  return count;
}

class WebPagesTest : public BrowserTest {
 protected:
  // The size must match the divisors in `TapPageButton`, which turn pixels into fractions of the
  // screen.
  WebPagesTest() {
    isBrowserOpen = true;
    width = 1080;
    height = 1920;
  }

  /// Waits for a page of the service and taps its first button, which it recognizes by the green colour.
  void TapPageButton(const std::string& screenshotName) {
    // Gives up after 500 × 0.02 = 10 seconds of waiting.
    for (int i = 0; i < 500; ++i) {
      driver->Wait(0.02);
      auto* web = app->GetStage().Find<WebView>();
      std::optional<Point> button = web ? FindButton(web->GetNode()) : std::nullopt;
      if (button) {
        driver->SaveScreenshot("pictures/" + screenshotName + ".png");
        for (device::FingerPhase phase : {device::FingerPhase::Down, device::FingerPhase::Up}) {
          app->OnFinger(phase, 0, button->x / 1080, button->y / 1920);
          driver->Wait(0.1);
        }
        return;
      }
    }
    driver->SaveScreenshot("pictures/" + screenshotName + ".png");
    // `FAIL` leaves only this function; the calling test goes on and fails at its next wait.
    FAIL() << "the web page has not opened";
  }

  // Samples every tenth pixel in both directions, so the button must be larger than that. Stage
  // coordinates serve as pixel positions, and the page has to lie within the screen.
  std::optional<Point> FindButton(const Node& page) {
    draw::Picture screen = draw::TakeScreenshot(app->GetScreen());
    Point corner = page.ToStage()({0, 0});
    for (int y = static_cast<int>(corner.y); y < corner.y + page.Size().y; y += 10) {
      for (int x = static_cast<int>(corner.x); x < corner.x + page.Size().x; x += 10) {
        const std::uint8_t* pixel = &screen.Pixels()[4 * (static_cast<std::size_t>(y) * screen.Width() + x)];
        // Allows for small rendering differences: a first channel of 0x2F = 47 matches from 44 to
        // 50.
        if (std::abs(pixel[0] - 0x2F) < 4 && std::abs(pixel[1] - 0xC3) < 4 && std::abs(pixel[2] - 0x6B) < 4) {
          // The first match lies near the top left edge of the button; 20 pixels further in, the
          // tap lands inside.
          return Point{static_cast<float>(x) + 20, static_cast<float>(y) + 20};
        }
      }
    }
    return {};
  }
};

TEST_F(WebPagesTest, ThePlayerSolvesTheCaptcha) {
  ConfigureService(R"({"isCaptchaNeeded":true})");
  Start().WaitFor("Are you human?");
  EXPECT_GT(CountWebProcesses(), 0);
  // Leaving the captcha must lead back to the choice of sign-in, from where it can be opened
  // again.
  app->OnKey(device::Key::Back, false, false);
  driver->WaitFor("Play as a guest");
  driver->Tap(driver->Find("Play as a guest"));
  driver->WaitFor("Are you human?");
  TapPageButton("captcha");
  driver->WaitFor("Player100001");
  driver->WaitForPictures();
  EXPECT_EQ(CountWebProcesses(), 0);
}

TEST_F(WebPagesTest, SignInWithTelegram) {
  Start().WaitFor("Player100001");
  // Logs out first, so it also works when a player is already signed in, as in the second call.
  auto openPage = [this] {
    app->GetScope().Get<IApplicationServices>().Logout();
    driver->Wait(0.1);
    driver->WaitFor("Telegram");
    driver->Tap(driver->Find("Telegram"));
    driver->WaitFor("Sign in with Telegram");
  };
  ConfigureService(R"({"faults":[{"path":"/auth","times":1,"isLost":true}]})");
  int loadedPageCount = 0;
  // Counts successful loads only; the lost request must not add to the count.
  LogListener log([&](LogLevel, std::string_view line) {
    loadedPageCount += line.starts_with("Page finished loading with status code 200");
  });
  openPage();
  EXPECT_TRUE(driver->WaitUntil([&] { return loadedPageCount == 1; }));
  // The delay keeps the answer outstanding while the focus changes below, 4 × 0.2 = 0.8 seconds in
  // total.
  ConfigureService(R"({"faults":[{"path":"/auth","delay":2}]})");
  for (bool isFocused : {false, true, false, true}) {  // the player looks up the code in another app
    app->OnFocus(isFocused);
    driver->Wait(0.2);
  }
  EXPECT_TRUE(driver->WaitUntil([&] { return loadedPageCount == 2; }))
      << "focus changes must not keep a slow page from loading";
  TapPageButton("telegram");
  driver->WaitFor("Player100002");
  openPage();
  // Any web page can open such a link, so the player has to confirm the account.
  const std::string link = "quarn://telegram-oauth?tgAuthResult=";
  EXPECT_TRUE(device::DeepLinks::Send(link + "eyJpZCI6MiwiZmlyc3RfbmFtZSI6IkFubiIsInVzZXJuYW1lIjoiYW5uIn0="));
  driver->WaitFor("Continue as Ann (@ann)?");
  driver->SaveScreenshot("pictures/telegram-link.png");
  // Declining must leave the app ready for the next link, which then signs in another player.
  driver->Tap(driver->Find("No"));
  EXPECT_TRUE(device::DeepLinks::Send(link + "eyJpZCI6Mn0="));
  driver->WaitFor("Continue as 2?");
  driver->Tap(driver->Find("Yes"));
  driver->WaitFor("Player100003");
}

}  // namespace

}  // namespace client
