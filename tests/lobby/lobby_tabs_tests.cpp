/*
 * Checks with small tabs of its own how LobbyTabsPanel opens, changes and closes them. The fixture
 * writes a template, makes the panel from it and lets its two events write into eventLog, from
 * which the test reads what was raised and in which order. League is neither registered nor in the
 * template, so asking for it has to throw.
 */
#include "lobby/lobby_tabs_panel.h"
#include "ui/view_test.h"

namespace client {

namespace {

class Shop : public LobbyTab {};

class Social : public LobbyTab {
 public:
  // Uses up the first back and reports it as handled; the second gets false, and the panel closes
  // the tab.
  bool HandleBackButton() override { return std::exchange(isChatOpen, false); }

  bool isChatOpen = true;
};

class League : public LobbyTab {};

class LobbyTabsTest : public ViewTest {
 protected:
  LobbyTabsTest() {
    scope->Get<Templates>().RegisterComponents<Shop, Social>();
    RegisterView<LobbyTabsPanel>(*scope, "Tabs");
    Write("Tabs", R"(
      <LobbyTabsPanel anchor="fill">
        <Tab toggle="shopToggle" page="shop" title="Shop"/>
        <Tab toggle="socialToggle" page="social" title="Friends"/>
        <Node id="window" anchor="fill">
          <Button id="background" anchor="fill"/>
          <LocalizedText id="title" anchor="top"/>
          <Button id="close"/>
          <Shop id="shop"/><Social id="social"/>
        </Node>
        <ToggleSwitcher id="switcher" allowsToggleOff="true" anchor="bottom" layout="Row">
          <Toggle id="shopToggle" width="100" height="100"/><Toggle id="socialToggle" width="100" height="100"/>
        </ToggleSwitcher>
      </LobbyTabsPanel>)");
    tabs = &Make<LobbyTabsPanel>(*scope);
    tabs->TabsWindowShowing.Add(tabs, [this] { eventLog += "showing "; });
    tabs->TabsWindowClosed.Add(tabs, [this] { eventLog += "closed "; });
  }

  LobbyTabsPanel* tabs;
  std::string eventLog;
};

TEST_F(LobbyTabsTest, ShowOneTabAtATime) {
  EXPECT_FALSE(tabs->IsAnyTabOpen());
  tabs->OpenTab<Shop>(true);
  EXPECT_TRUE(tabs->IsTabOpen<Shop>());
  auto& social = tabs->OpenTab<Social>(true);
  EXPECT_FALSE(tabs->IsTabOpen<Shop>());
  EXPECT_FALSE(tabs->GetTab<Shop>().IsActive());
  EXPECT_TRUE(social.IsActive());
  EXPECT_EQ(tabs->GetNode().FindInTree("title")->Find<Text>()->GetText(), "Friends");
  // The change from Shop to Social leaves the window open, so two openings raise showing once.
  EXPECT_EQ(std::exchange(eventLog, ""), "showing ");

  tabs->HandleBackButton();  // handled by the chat
  EXPECT_TRUE(tabs->IsTabOpen<Social>());
  tabs->HandleBackButton();
  EXPECT_FALSE(tabs->IsAnyTabOpen());
  tabs->OpenTab<Shop>(false);
  Tap(*tabs->GetNode().FindInTree("background"));
  // One from the back button and one from the background; Shop, opened with false, has raised no
  // showing.
  EXPECT_EQ(eventLog, "closed closed ");
  for (const char* name : {"shopToggle", "socialToggle"}) {
    const Node& toggle = *tabs->GetNode().FindInTree(name);
    Tap(toggle);
    Tap(toggle);
    EXPECT_TRUE(toggle.Find<Toggle>()->IsOn()) << "a double click must open the tab, too";
  }
  EXPECT_THROW(tabs->GetTab<League>(), std::logic_error);
}

}  // namespace

}  // namespace client
