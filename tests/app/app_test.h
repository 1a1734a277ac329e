#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "app/ui_driver.h"
#include "engine/core/file.h"
#include "engine/net/http.h"
#include "runtime/iapplication_services.h"
#include "service/service.h"
#include "temporary_folder.h"
#include "test_clock.h"

namespace client {

/// Runs the whole client against a local service that can simulate faults.
class AppTest : public testing::Test {
 protected:
  AppTest() {
    setenv("DBUS_SESSION_BUS_ADDRESS", "", 1);
    setenv("XDG_RUNTIME_DIR", (folder / "").c_str(), 1);  // so that deep links reach only this client
    WriteFile(folder / "certificate.pem", identity.certificate);
    std::filesystem::create_directories("pictures");
    draw::Painter::ShouldVerifyPartialFrames = true;
  }

  /// Restarts the client. `phone` registers fakes of services that this machine lacks.
  UiDriver& Start(const Scope::Installer& phone = {}) {
    End();
    app.emplace(MakeScreen(),
                Options{.service = server->Url(""),
                        .certificateFile = folder / "certificate.pem",
                        .game = game,
                        .data = folder / "client",
                        .requestTimeoutSeconds = requestTimeoutSeconds},
                phone);
    driver.emplace(*app);
    driver->RemoveFrameRateLimit();
    SyncTestClockToFrames();
    return *driver;
  }

  virtual std::unique_ptr<device::Screen> MakeScreen() const { return device::Screen::CreateOffscreen(width, height); }

  void End() {
    driver.reset();
    app.reset();
  }

  net::Routes MakeRoutes() const {
    return service::MakeRoutes(folder / "service", true,
                               {.ClockShift = static_cast<double>(clockShift), .IsTutorialPaid = false});
  }

  /// Restarts the service at the same address, as if it had crashed.
  void RestartService() {
    std::uint16_t port = server->Port();
    server.reset();
    server.emplace(MakeRoutes(), identity, port);
  }

  /// Changes the settings of the service; see its README.md.
  void ConfigureService(const std::string& settings) { Control("situation", settings); }

  void Control(const std::string& endpoint, const std::string& body) { EXPECT_EQ(TryControl(endpoint, body), 200); }

  /// Returns the HTTP status.
  int TryControl(const std::string& endpoint, const std::string& body) {
    return SendControlRequest("POST", endpoint, body).status;
  }

  net::HttpResponse SendControlRequest(const std::string& method, const std::string& endpoint,
                                       const std::string& body = "") {
    std::optional<Loop> loop;
    if (!app) {
      loop.emplace();
    }
    auto scope = Scope::Create("control", [this](Scope& test) {
      test.Singleton<net::HttpClient>(net::HttpSettings{.trustedHost = {"localhost", identity.certificate}});
    });
    auto task = scope->Get<net::HttpClient>().Send(
        {.url = server->Url("/control/" + endpoint), .method = method, .content = net::HttpContent{body}});
    while (!task.IsDone()) {
      Loop::Current().Step(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    net::HttpResponse response = task.Result();
    scope.reset();
    Loop::Current().Step();
    return response;
  }

  /// Clicks at this distance from the centre of the node. The finger moves by `slip` during the second click.
  void DoubleClick(const Node& node, Point fromCentre = {}, Point slip = {}) {
    Point position = node.ToStage()(node.Area().Centre()) + fromCentre;
    for (Point releasePosition : {position, position + slip}) {
      app->GetStage().GetPointerInput().Press(position);
      driver->Wait(0.08);
      app->GetStage().GetPointerInput().Release(releasePosition);
      driver->Wait(0.08);
    }
  }

  /// Waits until the client has reloaded everything that it may have missed while disconnected.
  template <class SocialActions>
  void WaitForResync(SocialActions& actions) {
    auto isUpToDate = std::make_shared<bool>();
    actions.ResyncNeeded.Add(&actions, [isUpToDate] { *isUpToDate = true; });
    for (int i = 0; i < 60 && !*isUpToDate; ++i) {  // after six seconds, the resync must have happened before this call
      driver->Wait(0.1);
    }
    driver->WaitForPictures();
  }

  /// Advances the test clock by the duration of each frame, unless the test has slept that long since the last frame.
  void SyncTestClockToFrames() {
    using Clock = std::chrono::steady_clock;
    Loop& loop = Loop::Current();
    loop.Input.Add(std::make_shared<Gate>(), [&loop, last = Clock::now()]() mutable {
      std::this_thread::sleep_until(last + std::chrono::duration<double>(loop.RealTime.Delta()));
      last = Clock::now();
    });
  }

  static constexpr std::int64_t Day = 24 * 60 * 60;  // in seconds

  /// Returns the number of seconds until noon of the next Tuesday, when the service's clock starts. This makes tests
  /// independent of the date: many things reset at midnight, and there are special offers on Mondays and Fridays.
  static std::int64_t SecondsToTuesday() {
    constexpr std::int64_t Week = 7 * Day;
    constexpr std::int64_t FirstTuesday = 5 * Day + Day / 2;  // noon of the first Tuesday in 1970
    std::int64_t secondsSinceTuesday = (time(nullptr) - FirstTuesday) % Week;
    return (Week - secondsSinceTuesday) % Week;
  }

  LogLevel maxLogLevel = LogLevel::Error;  // more serious lines in the log fail the test
  LogListener logListener{[this](LogLevel level, std::string_view line) {
    bool wasTableWrong = line.find("UnexpectedTableReset") != line.npos;
    if ((wasTableWrong ? LogLevel::Exception : level) > maxLogLevel) {
      ADD_FAILURE() << line;
    }
  }};
  std::optional<TestClock> clock{std::in_place};       // reset by tests that wait for other programs
  const std::int64_t clockShift = SecondsToTuesday();  // initial offset of the service's clock
  std::string game = "quarn";
  int width = 540;  // screen size in pixels
  int height = 960;
  double requestTimeoutSeconds = 6;
  TemporaryFolder folder;
  net::Identity identity = net::MakeIdentity();
  std::optional<net::Server> server{std::in_place, MakeRoutes(), identity};
  std::optional<Application> app;
  std::optional<UiDriver> driver;
};

}  // namespace client
