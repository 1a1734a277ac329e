#include "engine/scene/live_reload.h"
#include "scene_test.h"

using namespace scene;

namespace {

class RenewalTest : public SceneTest {
 protected:
  RenewalTest() {
    core::Scope& watched = scope->Child("watched", [](core::Scope& watched) { watched.Singleton<LiveReload>(); });
    EXPECT_FALSE(watched.Lifetime().IsCancelled());
  }

  /// Changes a file that has been read, and lets the open views notice.
  void Change(const std::string& path, const std::string& xml) {
    std::filesystem::path file = folder / (path + ".xml");
    auto time = std::filesystem::last_write_time(file) + std::chrono::seconds(1);
    Write(path, xml);
    std::filesystem::last_write_time(file, time);
    auto isRead = [&] {
      const Templates::Files& files = scope->Get<Templates>().Read();
      return files.contains(file) && files.at(file) == time;
    };
    for (int i = 0; i < 5000 && !isRead(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      loop.Step(1 / 64.0);
    }
    loop.Step();
  }
};

TEST_F(RenewalTest, OpenViewsTakeOverWhatHasChanged) {
  Write("theme", R"(<Theme><Values small="10"/></Theme>)");
  Node& root = Make(R"(<Column anchor="left top">
                         <Text id="title" text="old"/><Text id="name"/>
                         <Box id="line" fill="#FFFFFF" width="small" height="small"/>
                       </Column>)");
  Node& line = *root.FindBelow("line");
  auto text = [&](std::string_view name) { return root.FindBelow(name)->Find<Text>(); };
  Text& title = *text("title");
  text("name")->SetText("set by code");
  Change("theme", R"(<Theme><Values small="20"/></Theme>)");
  EXPECT_EQ(line.Size(), Point(20, 20));
  EXPECT_EQ(text("name")->GetText(), "set by code");
  Change("Test1", R"(<Column anchor="left top" padding="7">
                       <Box anchor="left" fill="#FFFFFF" width="5" height="9"/>
                       <Text id="title" text="new" fill="#000000"/><Text id="name" colour="#FF0000"/>
                       <Box id="line" fill="#FFFFFF" width="30" height="small"/>
                     </Column>)");
  EXPECT_EQ(&title, text("title"));
  EXPECT_EQ(title.GetText(), "new");
  EXPECT_EQ(text("name")->GetText(), "set by code");
  EXPECT_EQ(line.Size(), Point(30, 20));
  std::string drawn = Draw();
  EXPECT_EQ(drawn.find("box 7 7 5 9\nbox"), 0u) << drawn;  // the new ones, each in its place
  EXPECT_EQ(story, "");
}

TEST_F(RenewalTest, WhatAnOpenViewDoesNotTakeOverIsTold) {
  std::string log;
  core::LogListener listener([&log](core::LogLevel, std::string_view line) { log.append(line).append("\n"); });
  Make(R"(<Node><Teller name="a"/><Box id="box" width="10"/></Node>)");
  Change("Test1", R"(<Node><Teller name="b"/><Box id="box" width="20" heigth="5"/></Node>)");
  EXPECT_NE(log.find("<Teller>: name counts"), std::string::npos) << log;
  EXPECT_NE(log.find("<Box>: heigth counts"), std::string::npos) << log;
  EXPECT_EQ(log.find("width"), std::string::npos) << log;
}

TEST_F(RenewalTest, HooksComeOnlyToWhatIsNew) {
  Node& root = Make(R"(<Node><Node id="a"><Teller name="a"/></Node><Node id="b"><Teller name="b"/></Node></Node>)");
  Node& guest = Make(R"(<Teller name="guest"/>)");
  guest.SetParent(*root.FindBelow("a"));
  loop.Step();
  Teller* gone = root.FindBelow("b")->FindBelow<Teller>();
  TakeStory();
  Change("Test1", R"(<Node><Node id="c"><Teller name="c"/></Node><Node id="a"><Teller name="a"/></Node></Node>)");
  std::string told = TakeStory();
  EXPECT_NE(told.find("late b-disable c-create c-enable c-start"), std::string::npos) << told;
  EXPECT_EQ(told.find("a-disable"), std::string::npos);
  EXPECT_EQ(told.find("guest-disable"), std::string::npos);
  EXPECT_FALSE(gone->GetNode().IsShown());
  root.Destroy();
  EXPECT_EQ(TakeStory(), "c-disable a-disable guest-disable c-destroy b-destroy a-destroy guest-destroy");
}

TEST_F(RenewalTest, AnimatorsKeepWhatIsSet) {
  Node& root = Make(R"(<Node><Animator><Flag name="Open" x="0 50" time="1"/></Animator></Node>)");
  auto& animator = *root.Find<Animator>();
  loop.Step();
  animator.Set("Open", true);
  Change("Test1", R"(<Node><Animator><Flag name="Open" x="0 80" time="1"/>
                                     <Loop name="Turning" turn="0 360" time="1" value="1"/></Animator></Node>)");
  EXPECT_EQ(root.Position().x, 80);
  EXPECT_TRUE(animator.IsOn("Open"));
  EXPECT_NE(root.Get(Property::Turn), 0);
}

TEST_F(RenewalTest, HalfAFileChangesNothingThatIsOpen) {
  Node& root = Make(R"(<Node><Text id="title" text="old"/></Node>)");
  Change("Test1", R"(<Node><Text id="title" te)");
  EXPECT_EQ(root.FindBelow<Text>()->GetText(), "old");
  EXPECT_NE(TakeStory().find("Test1.xml at byte"), std::string::npos);
  Change("Test1", R"(<Node><Text id="title" text="new"/></Node>)");
  EXPECT_EQ(root.FindBelow<Text>()->GetText(), "new");
  Change("Test1", R"(<Node><Text id="title" text="new" size="huge"/></Node>)");
  EXPECT_TRUE(root.FindBelow<Fault>());
}

}  // namespace
