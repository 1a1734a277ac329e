#pragma once

#include <gtest/gtest.h>

#include <fstream>

#include "engine/device/folders.h"
#include "engine/device/protected_store.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/graphics.h"
#include "engine/scene/stage.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/iapplication_services.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/register_services.h"
#include "temporary_folder.h"
#include "ui/register_ui.h"

namespace client {

/// Writes down what views ask of the application.
struct ApplicationStory : IApplicationServices {
  std::string story;

  void Reset() override { story += "reset "; }
  void Logout() override { story += "logout "; }
  void SwitchAccount(const std::string&, const std::string&) override { story += "switch "; }
  void ShowBanScreen(const data::PlayerBanResponse&) override { story += "ban "; }
  void HandleForbidResponse(const data::PlayerForbidResponse&) override { story += "forbid "; }
  void AddQuitListener(Object&, std::function<Task<>()>) override {}
  void Quit() override { story += "quit "; }
};

/// All views and services, without a server. A test may write templates of its own beside those of the client.
class UiTest : public testing::Test {
 protected:
  explicit UiTest(Game game = Game::Quarn) : config("assets/profiles", "LocalBuildProfile", game) {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
    std::filesystem::create_directory(folder / "templates");
    scope = Scope::Create("test", [this](Scope& test) {
      test.Existing(config);
      test.Existing(lifecycle);
      test.Existing(application).As<IApplicationServices>();
      test.Singleton<TimeService>();
      RegisterUiCore(test, {folder / "templates", "templates", "assets"}, "made/pictures");
      test.Singleton<device::ProtectedStore>(folder / "files");
      RegisterSharedCore(test, device::Folders::In(folder / "files"), "assets", "made/sounds");
    });
    stage = &scope->Get<Stage>();
    stage->Resize({1080, 1920});
    ui = &scope->Get<IUIController>();
  }

  /// Whatever a test does, no memory and no coroutine may be left.
  ~UiTest() override {
    scope.reset();
    loop.Step();
    loop.Step();
    EXPECT_EQ(Scope::Living(), 0);
    EXPECT_EQ(loop.Unfinished().size(), 0u);
  }

  void Write(const std::string& name, const std::string& xml) {
    std::ofstream(folder / "templates" / (name + ".xml")) << xml;
  }

  void Run(double seconds) {
    for (; seconds > 0; seconds -= 1 / 60.0) {
      loop.Step(1 / 60.0);
    }
  }

  /// Touches the middle of a node, as a player would.
  void Tap(const Node& node) {
    stage->LayOut();
    Point place = node.ToStage()(node.Area().Centre());
    stage->GetPointers().Press(place);
    stage->GetPointers().Release(place);
    loop.Step(1 / 60.0);
  }

  /// Touches a place of the stage for a moment, and lets what comes of it happen.
  void TapAt(Point place) {
    stage->GetPointers().Press(place);
    Run(0.05);
    stage->GetPointers().Release(place);
    Run(0.6);
  }

  void DoubleClickAt(Point place) {
    stage->GetPointers().Press(place);
    stage->GetPointers().Release(place);
    Run(0.15);
    TapAt(place);
  }

  /// Moves a finger along these places, and lets what comes of it happen.
  void Drag(Point from, std::initializer_list<Point> way) {
    stage->GetPointers().Press(from);
    for (Point place : way) {
      Run(0.25);
      stage->GetPointers().Move(place);
    }
    stage->GetPointers().Release(std::data(way)[way.size() - 1]);
    Run(0.6);
  }

  /// The label that shows these words, or none.
  Text* Find(std::string_view words) {
    Text* found = nullptr;
    stage->Root().ForEachBelow<Text>([&](Text& label) {
      if (label.GetNode().IsShown() && label.GetText().find(words) != std::string::npos) {
        found = &label;
      }
    });
    return found;
  }

  /// Leaves a picture of the stage in the build folder, in `pictures`.
  void Photograph(const std::string& name) {
    static auto screen = device::Screen::Offscreen(1080, 1920);
    draw::Renderer renderer(scope->Get<draw::Fonts>());
    renderer.Begin(1080, 1920, 1, {});
    stage->Draw(renderer);
    renderer.End();
    std::filesystem::create_directories("pictures");
    draw::Read(*screen).Save("pictures/" + name + ".png");
  }

  TemporaryFolder folder;
  Loop loop;
  AppRuntimeConfig config;
  ComponentLifecycleService lifecycle;
  ApplicationStory application;
  Scope::Holder scope;
  Stage* stage = nullptr;
  IUIController* ui = nullptr;
};

}  // namespace client
