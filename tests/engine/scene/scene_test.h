#pragma once

#include <gtest/gtest.h>

#include <fstream>

#include "engine/scene/scene.h"
#include "recorder.h"
#include "temporary_folder.h"

namespace scene {

/// What has happened, in words.
inline std::string story;

inline void Tell(const std::string& word) { story += (story.empty() ? "" : " ") + word; }

inline std::string TakeStory() { return std::exchange(story, {}); }

/// Tells what happens to it, and does what a test has given it to do then.
class Teller : public Component {
 public:
  inline static std::map<std::string, std::function<void(Teller&)>> actions;

  void OnCreate() override { Say("create"); }
  void OnEnable() override { Say("enable"); }
  void OnStart() override { Say("start"); }
  void OnUpdate() override { Say("update"); }
  void OnLateUpdate() override { Say("late"); }
  void OnDisable() override { Say("disable"); }
  void OnDestroy() override { Say("destroy"); }

 private:
  void Say(const std::string& hook) {
    std::string word = *_name + "-" + hook;
    Tell(word);
    if (auto action = actions.find(word); action != actions.end()) {
      action->second(*this);
    }
  }

  Setting<std::string> _name{"name"};
};

/// Lets a test play and await motions, and remembers where it was in the two updates of a frame.
class Mover : public Component {
 public:
  using Component::Play;

  void OnUpdate() override { before = GetNode().Position(); }
  void OnLateUpdate() override { after = GetNode().Position(); }

  Point before;
  Point after;

  core::Task<> Await(Motion motion, std::string word) {
    try {
      co_await motion;
      Tell(word + "-done");
    } catch (const core::OperationCancelled&) {
      Tell(word + "-cancelled");
    }
  }
};

class SceneTest : public testing::Test {
 protected:
  SceneTest() {
    TakeStory();
    Teller::actions.clear();
    Write("theme", "<Theme/>");
    scope = core::Scope::Create("test", [this](core::Scope& test) {
      InstallScene(test, {folder});
      test.Get<Templates>().Add<Teller>();
    });
    scope->Get<draw::Fonts>().Add({{"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600}});
    stage = &scope->Get<Stage>();
    stage->Resize({1000, 1000});
  }

  /// Whatever a test does, no memory and no coroutine may be left.
  ~SceneTest() override {
    scope.reset();
    loop.Step();
    EXPECT_EQ(core::Scope::Living(), 0);
    EXPECT_EQ(loop.Unfinished().size(), 0u);
  }

  void Write(const std::string& path, const std::string& xml) { std::ofstream(folder / (path + ".xml")) << xml; }

  Node& Make(const std::string& xml) {
    std::string path = "Test" + std::to_string(++_made);
    Write(path, xml);
    return MakeNode(*scope, path, stage->Root());
  }

  void Run(double seconds) {
    for (; seconds > 0; seconds -= 1 / 64.0) {
      loop.Step(1 / 64.0);
      stage->LayOut();
    }
  }

  std::string Draw() {
    Recorder recorder;
    stage->Root().MarkPicture();
    stage->Draw(recorder);
    return recorder.Take();
  }

  TemporaryFolder folder;
  core::LogListener log{[](core::LogLevel, std::string_view line) { Tell("error:" + std::string(line)); }};
  core::Loop loop;
  core::Scope::Holder scope;
  Stage* stage = nullptr;

 private:
  int _made = 0;
};

/// Tells what a finger does to it.
class Feeler : public Component {
 public:
  void OnPress(const Pointer&) override { Say("press"); }
  void OnRelease(const Pointer&) override { Say("release"); }
  void OnClick(const Pointer&) override { Say("click"); }

 protected:
  void Say(const std::string& word) { Tell(*_name + "-" + word); }

 private:
  Setting<std::string> _name{"name"};
};

class Dragger : public Feeler {
 public:
  bool OnDragBegin(const Pointer& pointer) override {
    Say("begin");
    return pointer.position.x != pointer.pressedAt.x;
  }
  void OnDrag(const Pointer& pointer) override { Say("drag" + std::to_string(std::lround(pointer.movement.x))); }
  void OnDragEnd(const Pointer&) override { Say("end"); }
};

/// Takes a finger at once, and tells how many it has.
class Grabber : public Component {
 public:
  bool OnGrab(const Pointer& pointer) override { return Count("grab", pointer), true; }
  void OnDrag(const Pointer& pointer) override { Count("drag", pointer); }
  void OnDragEnd(const Pointer& pointer) override { Count(pointer.isLost ? "lost" : "end", pointer); }

 private:
  void Count(const std::string& word, const Pointer& pointer) {
    Tell(*_name + "-" + word + std::to_string(pointer.fingers));
  }

  Setting<std::string> _name{"name"};
};

}  // namespace scene
