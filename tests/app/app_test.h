#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "app/visitor.h"
#include "engine/core/file.h"
#include "engine/net/http.h"
#include "runtime/iapplication_services.h"
#include "service/service.h"
#include "temporary_folder.h"
#include "test_clock.h"

namespace client {

/// The whole client against a local service that can be told to misbehave.
class AppTest : public testing::Test {
 protected:
  AppTest() {
    setenv("DBUS_SESSION_BUS_ADDRESS", "", 1);
    setenv("XDG_RUNTIME_DIR", (folder / "").c_str(), 1);  // so that links reach this client alone
    WriteFile(folder / "certificate.pem", identity.certificate);
    std::filesystem::create_directories("pictures");
    draw::Painter::ComparesParts = true;
  }

  /// As after a new start of the program. `phone` registers what this device lacks.
  Visitor& Start(const Scope::Installer& phone = {}) {
    End();
    app.emplace(MakeScreen(),
                Options{.service = server->Url(""),
                        .certificate = folder / "certificate.pem",
                        .game = game,
                        .data = folder / "client",
                        .callTimeout = callTimeout},
                phone);
    visitor.emplace(*app);
    visitor->shortestFrame = {};
    ShareTime();
    return *visitor;
  }

  virtual std::unique_ptr<device::Screen> MakeScreen() const { return device::Screen::Offscreen(width, height); }

  void End() {
    visitor.reset();
    app.reset();
  }

  net::Routes MakeRoutes() const {
    return service::MakeRoutes(folder / "service", true,
                               {.ClockShift = static_cast<double>(clockShift), .IsTutorialPaid = false});
  }

  /// The service ends in the middle of all, and comes back at the same address.
  void RestartService() {
    std::uint16_t port = server->Port();
    server.reset();
    server.emplace(MakeRoutes(), identity, port);
  }

  /// Changes what the service finds itself in; see its README.md.
  void Change(const std::string& situation) { Control("situation", situation); }

  void Control(const std::string& what, const std::string& body) { EXPECT_EQ(TryControl(what, body), 200); }

  /// Gives the status of the answer.
  int TryControl(const std::string& what, const std::string& body) { return AskControl("POST", what, body).status; }

  net::HttpAnswer AskControl(const std::string& method, const std::string& what, const std::string& body = "") {
    std::optional<Loop> loop;
    if (!app) {
      loop.emplace();
    }
    auto scope = Scope::Create("control", [this](Scope& test) {
      test.Singleton<net::HttpClient>(net::HttpSettings{.trusted = {"localhost", identity.certificate}});
    });
    auto task = scope->Get<net::HttpClient>().Send(
        {.url = server->Url("/control/" + what), .method = method, .content = net::HttpContent{body}});
    while (!task.IsDone()) {
      Loop::Current().Step(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    net::HttpAnswer answer = task.Result();
    scope.reset();
    Loop::Current().Step();
    return answer;
  }

  /// In the second half the finger may slip.
  void DoubleClick(const Node& node, Point fromMiddle = {}, Point slip = {}) {
    Point place = node.ToStage()(node.Area().Centre()) + fromMiddle;
    for (int click = 0; click < 2; ++click) {
      app->GetStage().GetPointers().Press(place);
      visitor->Wait(0.08);
      app->GetStage().GetPointers().Release(place + slip * static_cast<float>(click));
      visitor->Wait(0.08);
    }
  }

  /// Until the client has asked for what it may have missed before it was connected.
  template <class SocialActions>
  void WaitForNews(SocialActions& actions) {
    auto isUpToDate = std::make_shared<bool>();
    actions.NewsMissed.Add(&actions, [isUpToDate] { *isUpToDate = true; });
    for (int i = 0; i < 60 && !*isUpToDate; ++i) {  // after six seconds it has done so before
      visitor->Wait(0.1);
    }
    visitor->WaitForPictures();
  }

  /// Lets each frame of the client take its time for all, if nobody has slept so long since the last one.
  void ShareTime() {
    using Clock = std::chrono::steady_clock;
    Loop& loop = Loop::Current();
    loop.Input.Add(std::make_shared<Gate>(), [&loop, last = Clock::now()]() mutable {
      std::this_thread::sleep_until(last + std::chrono::duration<double>(loop.RealTime.Passed()));
      last = Clock::now();
    });
  }

  static constexpr std::int64_t Day = 24 * 60 * 60;  // in seconds

  /// To the next Tuesday at noon. There the clock of the service begins, so that a test finds the same whenever it
  /// runs: much begins anew at midnight, and Mondays and Fridays have offers of their own.
  static std::int64_t SecondsToTuesday() {
    constexpr std::int64_t Tuesday = 5 * Day + Day / 2;  // the first one of 1970
    return 7 * Day - 1 - (time(nullptr) - Tuesday - 1) % (7 * Day);
  }

  std::optional<TestClock> clock{std::in_place};       // not for those who wait for other programs
  const std::int64_t clockShift = SecondsToTuesday();  // of the service, until it is told another one
  std::string game = "quarn";
  int width = 540;  // of the screen
  int height = 960;
  double callTimeout = 6;
  TemporaryFolder folder;
  net::Identity identity = net::MakeIdentity();
  std::optional<net::Server> server{std::in_place, MakeRoutes(), identity};
  std::optional<Application> app;
  std::optional<Visitor> visitor;
};

}  // namespace client
