/*
 * Builds the view and service scope for a test and offers helpers that act on the stage as a
 * finger would. The constructor registers everything in `scope` and resizes the stage to 1080 by
 * 1920, and the input helpers work in positions on that stage. Pointer events are sent directly,
 * and effects that take time show up only as the helpers step `loop`. What views ask of the
 * application ends up in the log of `application`.
 */
#pragma once

#include <fstream>

#include "engine/device/folders.h"
#include "engine/device/protected_store.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/graphics.h"
#include "engine/scene/stage.h"
#include "loop_test.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/iapplication_services.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/register_services.h"
#include "temporary_folder.h"
#include "ui/register_ui.h"

namespace client {

/// Records what views request from the application.
struct FakeApplicationServices : IApplicationServices {
  // Requests in order, each followed by a space, so Logout() and then Quit() leave "logout quit ".
  std::string eventLog;

  void Reset() override { eventLog += "reset "; }
  void Logout() override { eventLog += "logout "; }
  void SwitchAccount(const std::string&, const std::string&) override { eventLog += "switch "; }
  void ShowBanScreen(const data::PlayerBanResponse&) override { eventLog += "ban "; }
  void HandleForbidResponse(const data::PlayerForbidResponse&) override { eventLog += "forbid "; }
  // Drops the listener, so Quit() here only writes to the log.
  void AddQuitListener(Object&, std::function<Task<>()>) override {}
  void Quit() override { eventLog += "quit "; }
};

/// Provides all views and services, but no server. Tests can add their own templates.
class ViewTest : public LoopTest {
 protected:
  explicit ViewTest(Game game = Game::Quarn) : config("assets/profiles", "LocalBuildProfile", game) {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
    // Must exist before Write() is called, because an output stream creates files but no folders.
    std::filesystem::create_directory(folder / "templates");
    scope = Scope::Create("test", [this](Scope& test) {
      test.Existing(config);
      test.Existing(lifecycle);
      test.Existing(application).As<IApplicationServices>();
      test.Singleton<TimeService>();
      RegisterUiCore(test, {folder / "templates", "templates", "assets"}, "made/pictures");
      test.Singleton<device::ProtectedStore>(folder / "files");
      RegisterCoreServices(test, device::Folders::CreateIn(folder / "files"), "assets", "made/sounds");
    });
    stage = &scope->Get<Stage>();
    stage->Resize({1080, 1920});
    ui = &scope->Get<IUIController>();
  }

  void Write(const std::string& name, const std::string& xml) {
    // The temporary stream closes at the end of this statement, so the file is complete before a
    // template is loaded from it.
    std::ofstream(folder / "templates" / (name + ".xml")) << xml;
  }

  // Steps whole frames of a sixtieth of a second, rounding up: Run(0.01) still makes one full
  // frame, Run(0) none.
  void Run(double seconds) {
    for (; seconds > 0; seconds -= 1 / 60.0) {
      loop.Step(1 / 60.0);
    }
  }

  /// Taps the middle of a node.
  void Tap(const Node& node) {
    // The position below is computed from the node's area, which would be out of date if the
    // layout had changed since the last frame.
    stage->LayOut();
    Point place = node.ToStage()(node.Area().Centre());
    // Press and release fall within one frame, and only one frame follows. A test that waits for
    // an animation must call Run() itself.
    stage->GetPointerInput().Press(place);
    stage->GetPointerInput().Release(place);
    loop.Step(1 / 60.0);
  }

  /// Taps a position on the stage and waits for the effects.
  void TapAt(Point place) {
    stage->GetPointerInput().Press(place);
    Run(0.05);
    stage->GetPointerInput().Release(place);
    Run(0.6);
  }

  void DoubleClickAt(Point place) {
    stage->GetPointerInput().Press(place);
    stage->GetPointerInput().Release(place);
    // The second press comes 0.15 seconds after the first.
    Run(0.15);
    TapAt(place);
  }

  /// Drags a finger along these positions and waits for the effects.
  void Drag(Point from, std::initializer_list<Point> path) {
    stage->GetPointerInput().Press(from);
    for (Point place : path) {
      Run(0.25);
      stage->GetPointerInput().Move(place);
    }
    // The finger lifts at the last position, so `path` needs at least one.
    stage->GetPointerInput().Release(std::data(path)[path.size() - 1]);
    Run(0.6);
  }

  /// Returns the visible text that contains `words`, or null.
  Text* Find(std::string_view words) {
    // The walk does not stop at a match, so the last one visited wins.
    Text* found = nullptr;
    stage->Root().ForEachInTree<Text>([&](Text& label) {
      if (label.GetNode().IsShown() && label.GetText().find(words) != std::string::npos) {
        found = &label;
      }
    });
    return found;
  }

  /// Saves a screenshot to `pictures` in the build folder.
  void SaveScreenshot(const std::string& name) {
    // Created by the first screenshot and shared by later ones in the same process.
    static auto screen = device::Screen::CreateOffscreen(1080, 1920);
    draw::Renderer renderer(scope->Get<draw::Fonts>());
    renderer.Begin(1080, 1920, 1, {});
    stage->Draw(renderer);
    renderer.End();
    std::filesystem::create_directories("pictures");
    draw::TakeScreenshot(*screen).Save("pictures/" + name + ".png");
  }

  TemporaryFolder folder;
  AppRuntimeConfig config;
  ComponentLifecycleService lifecycle;
  FakeApplicationServices application;
  // Points into `scope`, as `ui` does, and is valid only while that scope lives.
  Stage* stage = nullptr;
  IUIController* ui = nullptr;

 private:
  void RunFrame() override { loop.Step(1 / 60.0); }
};

}  // namespace client
