#include "lobby/lobby_tabs_panel.h"
#include "ui/ui_test.h"

namespace client {

namespace {

class Shop : public LobbyTab {};

class Social : public LobbyTab {
 public:
  bool HandleBackButton() override { return std::exchange(isChatOpen, false); }

  bool isChatOpen = true;
};

class League : public LobbyTab {};

class LobbyTabsTest : public UiTest {
 protected:
  LobbyTabsTest() {
    scope->Get<Templates>().Add<Shop, Social>();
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
    tabs->TabsWindowShowing.Add(tabs, [this] { story += "showing "; });
    tabs->TabsWindowClosed.Add(tabs, [this] { story += "closed "; });
  }

  LobbyTabsPanel* tabs;
  std::string story;
};

TEST_F(LobbyTabsTest, OneWindowShowsTheTabThatIsOn) {
  EXPECT_FALSE(tabs->IsAnyTabOpen());
  tabs->OpenTab<Shop>(true);
  EXPECT_TRUE(tabs->IsTabOpen<Shop>());
  auto& social = tabs->OpenTab<Social>(true);
  EXPECT_FALSE(tabs->IsTabOpen<Shop>());
  EXPECT_FALSE(tabs->GetTab<Shop>().IsActive());
  EXPECT_TRUE(social.IsActive());
  EXPECT_EQ(tabs->GetNode().FindBelow("title")->Find<Text>()->GetText(), "Friends");
  EXPECT_EQ(std::exchange(story, ""), "showing ");

  tabs->HandleBackButton();  // which the chat takes
  EXPECT_TRUE(tabs->IsTabOpen<Social>());
  tabs->HandleBackButton();
  EXPECT_FALSE(tabs->IsAnyTabOpen());
  tabs->OpenTab<Shop>(false);
  Tap(*tabs->GetNode().FindBelow("background"));
  EXPECT_EQ(story, "closed closed ");
  for (const char* name : {"shopToggle", "socialToggle"}) {
    const Node& toggle = *tabs->GetNode().FindBelow(name);
    Tap(toggle);
    Tap(toggle);
    EXPECT_TRUE(toggle.Find<Toggle>()->IsOn()) << "a double click opens it, too";
  }
  EXPECT_THROW(tabs->GetTab<League>(), std::logic_error);
}

}  // namespace

}  // namespace client
