/*
 * Loads a page into a web view and checks that touches, text, keys and the wheel reach it, while
 * navigation stays within the permitted hosts. The page answers by navigating to links with the
 * app's scheme; these come back as page events, and the handler stores their URL in
 * `openedAppLink`. The page's timers run in real time but the loop advances only when stepped, so
 * the helpers mix sleeping with loop steps.
 */
#include "ui_test.h"

namespace ui {

namespace {

class WebViewTest : public UiTest {
 protected:
  /// Waits until the page opens a link to the app, and returns it.
  std::string WaitForAppLink() {
    // Dropping the old link first means that only a link opened during this call counts. After
    // 3000 rounds of 10 ms, about 30 seconds, the result is an empty string.
    openedAppLink.clear();
    for (int i = 0; i < 3000 && openedAppLink.empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      loop.Step(0.01);
    }
    return openedAppLink;
  }

  void Tap(Point position) {
    stage->GetPointerInput().Press(position);
    loop.Step(0.1);
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    stage->GetPointerInput().Release(position);
  }

  std::string openedAppLink;
};

TEST_F(WebViewTest, ForwardsInputAndRestrictsNavigationToItsHosts) {
  Write("Page", R"(<WebView width="400" height="600" scale="2"/>)");
  auto& web = *MakeNode(*scope, "Page", stage->Root()).Find<WebView>();
  web.PageEventReceived.Add(&web, [this](const WebView::PageEvent& event) {
    if (event.kind == WebView::PageEvent::Kind::OpenedAppLink) {
      openedAppLink = event.url;
    }
  });
  // Of the three hosts that the script requests images from, only far.example matches neither
  // entry, so it is the one that must be reported as held.
  web.Open({.allowedHosts = {"localhost:1", "*.near.example"}, .appScheme = "test"});
  web.Page()->LoadHtml(R"(<body style="margin:0;height:2000px" onscroll="location='test:scrolled'">
    <button style="display:block;width:200px;height:50px" onclick="location='https://far.example/'">Far</button>
    <input style="display:block;width:200px;height:50px;box-sizing:border-box"
           oninput="location='test:'+this.value">
    <input oninput="location='test:next/'+this.value">
    <script>
      addEventListener('securitypolicyviolation', e => location = 'test:held/' + new URL(e.blockedURI).host);
      onclick = e => { if (e.target.tagName == 'BUTTON') setTimeout(() => location = 'test:still-here', 300) };
      for (const host of ['localhost:1', 'a.near.example', 'far.example']) new Image().src = 'https://' + host;
    </script>)");
  EXPECT_EQ(WaitForAppLink(), "test:held/far.example");
  // At scale 2 this is the point (50, 25) of the page, inside the first button.
  Tap({100, 50});
  // The button's own link leads to far.example. If that had replaced the page, its 300 ms timer
  // could not fire and this link would not arrive.
  EXPECT_EQ(WaitForAppLink(), "test:still-here");
  openedAppLink.clear();
  stage->GetPointerInput().Press({100, 50});
  loop.Step(0.1);
  stage->GetPointerInput().Cancel();
  Tap({100, 150});
  auto& keyboard = scope->Get<Keyboard>();
  // These ten rounds take at least 500 ms, longer than the page's 300 ms timer, so a wrong click
  // would have shown up by the check below.
  for (int i = 0; i < 10; ++i) {
    loop.Step(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  EXPECT_EQ(openedAppLink, "") << "a cancelled touch must not click";
  keyboard.OnText("A");
  EXPECT_EQ(WaitForAppLink(), "test:A");
  keyboard.OnText("b");
  // The page reports the whole value of the field, so this also proves that the text was appended.
  EXPECT_EQ(WaitForAppLink(), "test:Ab");
  keyboard.OnKey(device::Key::Backspace, false);
  EXPECT_EQ(WaitForAppLink(), "test:A");
  // Tab must move the focus to the second field, whose links start with "next/".
  keyboard.OnKey(device::Key::Tab, false);
  keyboard.OnText("c");
  EXPECT_EQ(WaitForAppLink(), "test:next/c");
  web.OnWheel(-1);
  EXPECT_EQ(WaitForAppLink(), "test:scrolled");
}

}  // namespace

}  // namespace ui
