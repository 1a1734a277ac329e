#pragma once

#include <gtest/gtest.h>

#include <thread>

#include "app/ui_driver.h"
#include "engine/core/file.h"
#include "engine/core/system.h"
#include "engine/scene/lottie_picture.h"
#include "net/rest/rest_http_client.h"
#include "runtime/app_runtime_config.h"
#include "runtime/iapplication_services.h"
#include "service/service.h"
#include "temporary_folder.h"
#include "test_network.h"

namespace client {

/// Runs the whole client and a local service, which can simulate faults, in one thread.
class AppTest : public testing::Test {
 protected:
  AppTest() {
    setenv("DBUS_SESSION_BUS_ADDRESS", "", 1);
    setenv("XDG_RUNTIME_DIR", (folder / "").c_str(), 1);  // so that deep links reach only this client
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
                        .data = folder / "client"},
                [&](Scope& device) {
                  net::HttpSettings settings = MakeHttpSettings(device.Get<AppRuntimeConfig>(), "test");
                  settings.timeoutSeconds = requestTimeoutSeconds;
                  network.Register(device, settings);
                  network.AdvanceWith(Loop::Current());
                  if (phone) {
                    phone(device);
                  }
                });
    driver.emplace(*app);
    Loop::Current().Input.Add(std::make_shared<Gate>(), [this] { OnFrame(); });
    return *driver;
  }

  /// Waits for the processes that draw animations, so that tests don't depend on their speed.
  virtual void OnFrame() {
    for (LottiePicture* picture : app->GetStage().FindAll<LottiePicture>()) {
      while (picture->IsBusy()) {
        std::this_thread::sleep_for(std::chrono::microseconds(100));
      }
    }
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
    server.emplace(network, MakeRoutes(), port);
  }

  /// Changes the settings of the service; see its README.md.
  void ConfigureService(const std::string& settings) { Control("situation", settings); }

  void Control(const std::string& endpoint, const std::string& body) { EXPECT_EQ(TryControl(endpoint, body), 200); }

  /// Returns the HTTP status.
  int TryControl(const std::string& endpoint, const std::string& body) {
    return SendControlRequest("POST", endpoint, body).status;
  }

  net::Reply SendControlRequest(const std::string& method, const std::string& endpoint, const std::string& body = "") {
    return server->Handle({.url = "/control/" + endpoint, .method = method, .content = net::HttpContent{body}});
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

  static constexpr std::int64_t Day = 24 * 60 * 60;  // in seconds

  /// Initial offset of the service's clock. It begins at noon of a Tuesday, because many things reset at midnight, and
  /// there are special offers on Mondays and Fridays.
  const std::int64_t clockShift = 4 * Day;

  /// More serious lines in the log fail the test. Errors are allowed, because many tests cause them on purpose.
  LogLevel maxLogLevel = LogLevel::Error;
  LogListener logListener{[this](LogLevel level, std::string_view line) {
    if (line.find("UnexpectedTableReset") != line.npos) {
      level = LogLevel::Exception;  // the client had to rebuild the table, because it was wrong
    }
    if (level > maxLogLevel) {
      ADD_FAILURE() << line;
    }
  }};
  std::string game = "quarn";
  int width = 540;  // screen size in pixels
  int height = 960;
  double requestTimeoutSeconds = 6;
  TemporaryFolder folder;
  net::TestNetwork network;
  std::optional<net::TestServer> server{std::in_place, network, MakeRoutes()};
  std::optional<Application> app;
  std::optional<UiDriver> driver;
};

}  // namespace client
