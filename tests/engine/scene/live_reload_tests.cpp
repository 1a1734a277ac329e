/*
 * Changes XML files while views made from them are open, and checks what the views take over, keep
 * or report. ChangeFile() drives each test: it writes the file and steps the loop until Templates
 * has read the new version. Afterwards the tests look at nodes that they found before the change,
 * since a reload is meant to update them in place. Errors and calls of hooks are read from the
 * event log.
 */
#include "engine/scene/live_reload.h"
#include "scene_test.h"

using namespace scene;

namespace {

class LiveReloadTest : public SceneTest {
 protected:
  // The watcher lives in a child scope, which must still be alive after its creation.
  LiveReloadTest() {
    core::Scope& watched = scope->CreateChild("watched", [](core::Scope& watched) { watched.Singleton<LiveReload>(); });
    EXPECT_FALSE(watched.Lifetime().IsCancelled());
  }

  /// Changes a file that is in use, and waits until it has been reloaded.
  void ChangeFile(const std::string& path, const std::string& xml) {
    std::filesystem::path file = folder / (path + ".xml");
    // One second more than the old time is a difference that even a coarse file system can store.
    // It also gives isRead() an exact value to look for.
    auto time = std::filesystem::last_write_time(file) + std::chrono::seconds(1);
    Write(path, xml);
    // Has to come after Write(), which sets the current time. A reload between the two lines does
    // not end the wait, as its time is a different one.
    std::filesystem::last_write_time(file, time);
    auto isRead = [&] {
      const Templates::Files& files = scope->Get<Templates>().LoadedFiles();
      return files.contains(file) && files.at(file) == time;
    };
    for (int i = 0; i < 5000 && !isRead(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      // Advances the animations too, by 1/64 second per step.
      loop.Step(1 / 64.0);
    }
    loop.Step();
  }
};

TEST_F(LiveReloadTest, UpdatesOpenViews) {
  Write("theme", R"(<Theme><Values small="10"/></Theme>)");
  Node& root = Make(R"(<Column anchor="left top">
                         <Text id="title" text="old"/><Text id="name"/>
                         <Box id="line" fill="#FFFFFF" width="small" height="small"/>
                       </Column>)");
  Node& line = *root.FindInTree("line");
  auto text = [&](std::string_view name) { return root.FindInTree(name)->Find<Text>(); };
  Text& title = *text("title");
  // The file gives this text no value, so a reload must not overwrite what code has set, even when
  // it changes the colour of the same text.
  text("name")->SetText("set by code");
  ChangeFile("theme", R"(<Theme><Values small="20"/></Theme>)");
  EXPECT_EQ(line.Size(), Point(20, 20));
  EXPECT_EQ(text("name")->GetText(), "set by code");
  ChangeFile("Test1", R"(<Column anchor="left top" padding="7">
                       <Box anchor="left" fill="#FFFFFF" width="5" height="9"/>
                       <Text id="title" text="new" fill="#000000"/><Text id="name" colour="#FF0000"/>
                       <Box id="line" fill="#FFFFFF" width="30" height="small"/>
                     </Column>)");
  // The same object as before, although a box was inserted in front of it. References held by code
  // therefore stay valid.
  EXPECT_EQ(&title, text("title"));
  EXPECT_EQ(title.GetText(), "new");
  EXPECT_EQ(text("name")->GetText(), "set by code");
  EXPECT_EQ(line.Size(), Point(30, 20));
  std::string drawing = Draw();
  // The padding of 7 moves the new box to 7 7, and it is drawn before the box behind the title, in
  // the order of the file.
  EXPECT_EQ(drawing.find("box 7 7 5 9\nbox"), 0u) << drawing;  // the new boxes, each in its place
  EXPECT_EQ(eventLog, "");
}

TEST_F(LiveReloadTest, FindsAFileInItsNewFolder) {
  Make("<Node/>");
  Write("Label", "<Text/>");
  // Uses the template once from its old place, so that the later lookup has to notice the move.
  MakeNode(*scope, "Label", stage->Root());
  std::filesystem::create_directory(folder / "labels");
  std::filesystem::rename(folder / "Label.xml", folder / "labels/Label.xml");
  ChangeFile("Test1", R"(<Node x="1"/>)");  // makes sure that the change has been noticed
  EXPECT_TRUE(MakeNode(*scope, "Label", stage->Root()).Find<Text>()) << TakeEventLog();
}

TEST_F(LiveReloadTest, ReportsWhatItCannotUpdate) {
  std::string log;
  // Collects the lines in a string of its own, in which the test can search for several messages.
  core::LogListener listener([&log](core::LogLevel, std::string_view line) { log.append(line).append("\n"); });
  Make(R"(<Node><HookRecorder name="a"/><Box id="box" width="10"/></Node>)");
  ChangeFile("Test1", R"(<Node><HookRecorder name="b"/><Box id="box" width="20" heigth="5"/></Node>)");
  EXPECT_NE(log.find("<HookRecorder>: name takes effect"), std::string::npos) << log;
  EXPECT_NE(log.find("<Box>: heigth takes effect"), std::string::npos) << log;
  // The width is changed in place, so nothing is reported about it.
  EXPECT_EQ(log.find("width"), std::string::npos) << log;
}

TEST_F(LiveReloadTest, CallsHooksOnlyOfNewComponents) {
  Node& root =
      Make(R"(<Node><Node id="a"><HookRecorder name="a"/></Node><Node id="b"><HookRecorder name="b"/></Node></Node>)");
  // Comes from another file and is moved into "a" by code. A reload of the first file must leave
  // it alone.
  Node& guest = Make(R"(<HookRecorder name="guest"/>)");
  guest.SetParent(*root.FindInTree("a"));
  loop.Step();
  HookRecorder* removedRecorder = root.FindInTree("b")->FindInTree<HookRecorder>();
  // Forgets the hooks of the first creation, so that only those caused by the reload remain.
  TakeEventLog();
  ChangeFile(
      "Test1",
      R"(<Node><Node id="c"><HookRecorder name="c"/></Node><Node id="a"><HookRecorder name="a"/></Node></Node>)");
  std::string events = TakeEventLog();
  EXPECT_NE(events.find("late b-disable c-create c-enable c-start"), std::string::npos) << events;
  EXPECT_EQ(events.find("a-disable"), std::string::npos);
  EXPECT_EQ(events.find("guest-disable"), std::string::npos);
  // The removed node is hidden but not yet destroyed, so the pointer can still be used. Its
  // b-destroy follows only with that of the root.
  EXPECT_FALSE(removedRecorder->GetNode().IsShown());
  root.Destroy();
  EXPECT_EQ(TakeEventLog(), "c-disable a-disable guest-disable c-destroy b-destroy a-destroy guest-destroy");
}

TEST_F(LiveReloadTest, KeepsTheStateOfAnimators) {
  Node& root = Make(R"(<Node><Animator><Flag name="Open" x="0 50" seconds="1"/></Animator></Node>)");
  auto& animator = *root.Find<Animator>();
  loop.Step();
  animator.Set("Open", true);
  ChangeFile("Test1", R"(<Node><Animator><Flag name="Open" x="0 80" seconds="1"/>
                                     <Loop name="Turning" rotation="0 360" seconds="1" value="1"/></Animator></Node>)");
  // The flag is still on and now leads to the new end value, 80 instead of 50. The loop that was
  // added runs as well.
  EXPECT_EQ(root.Position().x, 80);
  EXPECT_TRUE(animator.IsOn("Open"));
  EXPECT_NE(root.Get(Property::Rotation), 0);
}

TEST_F(LiveReloadTest, KeepsOtherComponentsIfANewOneFails) {
  Node& root = Make(R"(<Node><Node id="panel"/><Text id="title" text="old"/></Node>)");
  Text* title = root.FindInTree<Text>();
  // The new animator refers to a node that does not exist and fails. The title in the same file
  // must be updated nevertheless, and not be created a second time.
  ChangeFile("Test1", R"(<Node><Node id="panel"><Animator><Flag name="Open" typo.x="0 1"/></Animator></Node>
                           <Text id="title" text="new"/></Node>)");
  EXPECT_NE(TakeEventLog().find("there is no node with the id typo"), std::string::npos);
  EXPECT_EQ(title->GetText(), "new");
  EXPECT_EQ(stage->FindAll<Text>().size(), 1u);
}

TEST_F(LiveReloadTest, ATypoInAnAnimatorKeepsItsState) {
  auto write = [](const std::string& property) {
    return "<Node><Animator><Flag name=\"Open\" " + property + "=\"0 50\" seconds=\"1\"/></Animator></Node>";
  };
  Node& root = Make(write("x"));
  loop.Step();
  root.Find<Animator>()->Set("Open", true);
  // There is no property of this name. The old animator stays in place, and one second later it
  // has reached x = 50.
  ChangeFile("Test1", write("opcity"));
  EXPECT_NE(TakeEventLog().find("opcity"), std::string::npos);
  Run(1);
  EXPECT_EQ(root.Position().x, 50);  // the animation has continued
  ChangeFile("Test1", write("y"));
  // Open has survived both reloads, so the corrected animator shows its end value on the other
  // axis.
  EXPECT_EQ(root.Position().y, 50);
}

TEST_F(LiveReloadTest, IgnoresAnIncompleteFile) {
  Node& root = Make(R"(<Node><Text id="title" text="old"/></Node>)");
  // Ends in the middle of an attribute, like a file that is still being written. The view stays as
  // it was, and the next complete version is taken over.
  ChangeFile("Test1", R"(<Node><Text id="title" te)");
  EXPECT_EQ(root.FindInTree<Text>()->GetText(), "old");
  EXPECT_NE(TakeEventLog().find("Test1.xml at byte"), std::string::npos);
  ChangeFile("Test1", R"(<Node><Text id="title" text="new"/></Node>)");
  EXPECT_EQ(root.FindInTree<Text>()->GetText(), "new");
  ChangeFile("Test1", R"(<Node><Text id="title" text="new" size="huge"/></Node>)");
  // Here the XML is complete but a value cannot be read, so the view shows an error marker instead
  // of keeping quiet.
  EXPECT_TRUE(root.FindInTree<ErrorMarker>());
}

TEST_F(LiveReloadTest, IgnoresAnIncompleteTheme) {
  Write("theme", R"(<Theme><Values small="10"/></Theme>)");
  Node& root = Make(R"(<Box width="small"/>)");
  stage->LayOut();
  // Cut off within the number: the view must keep 10 and not take the 2 that is already there.
  ChangeFile("theme", R"(<Theme><Values small="2)");
  EXPECT_EQ(root.Size(Width), 10);
  EXPECT_NE(TakeEventLog().find("theme.xml at byte"), std::string::npos);
  ChangeFile("theme", R"(<Theme><Values small="20"/></Theme>)");
  EXPECT_EQ(root.Size(Width), 20);
}

}  // namespace
