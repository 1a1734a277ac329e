/*
 * Provides the fixture and the recording components that the scene tests share. SceneTest builds a
 * scope with a stage of 1000 by 1000 units over a temporary folder of templates. Make turns XML
 * into nodes, Run advances time, and Draw returns the drawing as text. The recorders and the log
 * listener append words to one global event log, which a test reads and empties with TakeEventLog.
 */
#pragma once

#include <gtest/gtest.h>

#include <fstream>

#include "engine/scene/scene.h"
#include "recorder.h"
#include "temporary_folder.h"

namespace scene {

inline std::string eventLog;

inline void RecordEvent(const std::string& word) { eventLog += (eventLog.empty() ? "" : " ") + word; }

inline std::string TakeEventLog() { return std::exchange(eventLog, {}); }

/// Records the calls of its hooks, and runs the actions that a test has set for them.
class HookRecorder : public Component {
 public:
  inline static std::map<std::string, std::function<void(HookRecorder&)>> actions;

  void OnCreate() override { Record("create"); }
  void OnEnable() override { Record("enable"); }
  void OnStart() override { Record("start"); }
  void OnUpdate() override { Record("update"); }
  void OnLateUpdate() override { Record("late"); }
  void OnDisable() override { Record("disable"); }
  void OnDestroy() override { Record("destroy"); }

 private:
  void Record(const std::string& hook) {
    std::string word = *_name + "-" + hook;
    RecordEvent(word);
    // The word is logged before the action runs, so the consequences of the action follow it in
    // the log. Nothing of this object is used afterwards, since the action may destroy it.
    if (auto action = actions.find(word); action != actions.end()) {
      action->second(*this);
    }
  }

  Setting<std::string> _name{"name"};
};

/// Lets a test play and await motions, and records its position in both updates of a frame.
class Mover : public Component {
 public:
  using Component::Play;

  void OnUpdate() override { before = GetNode().Position(); }
  void OnLateUpdate() override { after = GetNode().Position(); }

  Point before;
  Point after;

  // The motion and the word are taken by value, as the coroutine goes on after the call has
  // returned.
  core::Task<> Await(Motion motion, std::string word) {
    try {
      co_await motion;
      RecordEvent(word + "-done");
    } catch (const core::OperationCancelled&) {
      RecordEvent(word + "-cancelled");
    }
  }
};

class SceneTest : public testing::Test {
 protected:
  SceneTest() {
    // The log and the actions are global, so what an earlier test has left must be dropped. The
    // theme is written before the scope is set up with the folder.
    TakeEventLog();
    HookRecorder::actions.clear();
    Write("theme", "<Theme/>");
    scope = core::Scope::Create("test", [this](core::Scope& test) {
      InstallScene(test, {folder});
      test.Get<Templates>().RegisterComponents<HookRecorder>();
    });
    scope->Get<draw::Fonts>().AddFamily({{"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600}});
    stage = &scope->Get<Stage>();
    stage->Resize({1000, 1000});
  }

  /// Fails the test if it has leaked scopes or coroutines.
  ~SceneTest() override {
    scope.reset();
    // This step between the reset and the counts lets the loop finish what the disposal has begun.
    loop.Step();
    EXPECT_EQ(core::Scope::LiveCount(), 0);
    EXPECT_EQ(loop.UnfinishedCoroutines().size(), 0u);
  }

  /// Writes a template file.
  void Write(const std::string& path, const std::string& xml) { std::ofstream(folder / (path + ".xml")) << xml; }

  /// Makes a node from a template file that is written for it: Test1 for the first, Test2 for the next.
  Node& Make(const std::string& xml) {
    std::string path = "Test" + std::to_string(++_fileCount);
    Write(path, xml);
    return MakeNode(*scope, path, stage->Root());
  }

  // Works in whole frames of 1/64 s, so other durations are rounded up: 0.1 becomes 7 frames,
  // about 0.109 s. Zero or less does nothing.
  void Run(double seconds) {
    for (; seconds > 0; seconds -= 1 / 64.0) {
      loop.Step(1 / 64.0);
      stage->LayOut();
    }
  }

  std::string Draw() {
    Recorder recorder;
    // Requested so that a test gets the drawing even if nothing has changed since the last one.
    stage->Root().RequestRedraw();
    stage->Draw(recorder);
    return recorder.Take();
  }

  TemporaryFolder folder;
  core::LogListener log{[](core::LogLevel, std::string_view line) { RecordEvent("error:" + std::string(line)); }};
  core::Loop loop;
  core::Scope::Holder scope;
  Stage* stage = nullptr;

 private:
  int _fileCount = 0;
};

class TouchRecorder : public Component {
 public:
  void OnPress(const Pointer&) override { Record("press"); }
  void OnRelease(const Pointer&) override { Record("release"); }
  void OnClick(const Pointer&) override { Record("click"); }

 protected:
  void Record(const std::string& word) { RecordEvent(*_name + "-" + word); }

 private:
  Setting<std::string> _name{"name"};
};

class DragRecorder : public TouchRecorder {
 public:
  // Accepts drags with a horizontal part and refuses purely vertical ones, after logging "begin"
  // for both.
  bool OnDragBegin(const Pointer& pointer) override {
    Record("begin");
    return pointer.position.x != pointer.pressPosition.x;
  }
  void OnDrag(const Pointer& pointer) override { Record("drag" + std::to_string(std::lround(pointer.movement.x))); }
  void OnDragEnd(const Pointer&) override { Record("end"); }
};

/// Grabs each finger immediately, and records how many it holds.
class GrabRecorder : public Component {
 public:
  bool OnGrab(const Pointer& pointer) override {
    Record("grab", pointer);
    return true;
  }
  void OnDrag(const Pointer& pointer) override { Record("drag", pointer); }
  void OnDragEnd(const Pointer& pointer) override { Record(pointer.isCancelled ? "cancel" : "end", pointer); }

 private:
  void Record(const std::string& word, const Pointer& pointer) {
    RecordEvent(*_name + "-" + word + std::to_string(pointer.fingerCount));
  }

  Setting<std::string> _name{"name"};
};

}  // namespace scene
