/*
 * Runs the network code of the client against a test server, with one fake object in place of the
 * user interface, the player storage and other services. A request passes through the routes to
 * Serve, which records it and answers with the handler of its path. Side effects become words in
 * the event log of the fake, which the tests take and compare. A test has to choose a host before
 * it requests a relative path.
 */
#pragma once

#include "data/presets.h"
#include "engine/core/system.h"
#include "fake_phone.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/captcha.h"
#include "net/rest/connection_notice.h"
#include "net/rest/log_priorities.h"
#include "net/rest/register_rest.h"
#include "net/rest/rest_http_client.h"
#include "net/rest/rest_service.h"
#include "one_thread_test.h"
#include "runtime/app_runtime_config.h"
#include "runtime/fingerprint.h"
#include "runtime/iapplication_services.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "util/operation_result.h"

namespace client {

/// Fakes the parts of the client that the network code uses. Records their calls and stores the tokens.
class FakeClientServices : public IApplicationServices,
                           public IPlayerStorageService,
                           public IUIController,
                           public ICaptcha,
                           public IConnectionNotice,
                           public ILogPriorities {
 public:
  // The recorded words in the order of the calls, separated by spaces, such as "captcha:site-1
  // toast:".
  std::string eventLog;
  // Solve returns this at once. It stays empty until a test sets it.
  std::string captchaProof;
  // Tests set this to false to imitate requests that the player did not cause.
  bool isPlayerActing = true;
  std::vector<std::function<Task<>()>> quitListeners;

  // Also empties the log, so the next check sees only what happened after this one.
  std::string Take() { return std::exchange(eventLog, {}); }

  void Reset() override { Record("reset"); }
  void Logout() override {
    Record("logout");
    // Clears the tokens too, so a test can recognize a logout by an empty token.
    Clear();
  }
  void SwitchAccount(const std::string&, const std::string&) override { Record("switch"); }
  void ShowBanScreen(const data::PlayerBanResponse&) override { Record("ban"); }
  void HandleForbidResponse(const data::PlayerForbidResponse& forbid) override {
    // The reason must be set, because it is read without a check. A ban is recorded as "forbid1".
    Record("forbid" + std::to_string(static_cast<int>(*forbid.ForbidReason)));
  }
  void AddQuitListener(Object&, std::function<Task<>()> listener) override {
    quitListeners.push_back(std::move(listener));
  }
  void Quit() override {}

  std::string Token() const override { return _token; }
  std::string RefreshToken() const override { return _refreshToken; }
  void SetTokens(const std::string& token, const std::string& refreshToken) override {
    _token = token;
    _refreshToken = refreshToken;
  }
  std::string UsedLegacyAccessToken() const override { return ""; }
  void SetUsedLegacyAccessToken(const std::string&) override {}
  const data::PlayerSave& PlayerSave() const override { return _save; }
  data::PlayerSave& EditPlayerSave() override { return _save; }
  const data::RoomSettings* LastRoomSettings() const override { return nullptr; }
  void UpdateBet(int) override {}
  void Clear() override { SetTokens("", ""); }

  void RemoveFromStack(ScreenBase&) override {}
  void CreateGameTable() override {}
  void DeleteGameTable() override {}
  bool HasRecentInput() const override { return isPlayerActing; }
  // An error without a key is recorded as "toast:" with nothing after it.
  void EnqueueResultPopup(const OperationResult& result) override { Record("toast:" + result.Key); }
  void OpenUrl(const std::string&) override {}

  Task<std::string> Solve(std::string siteKey) override {
    Record("captcha:" + siteKey);
    CompletionSource<std::string> solved;
    // The result is set before anything waits for it, so the captcha seems to be solved
    // immediately.
    solved.Set(captchaProof);
    return solved.Wait();
  }
  void Show() override { Record("connection-lost"); }
  void Close() override { Record("connection-back"); }
  std::optional<data::LogPriority> TryGetErrorPriority(std::string_view) const override { return {}; }

 protected:
  void* PushScreen(const ViewClass&, const ScreenOptions&) override { return nullptr; }
  void* ShowExclusive(const ViewClass&) override { return nullptr; }
  bool PopScreen(const ViewClass&) override { return false; }
  void* GetScreen(const ViewClass&) override { return nullptr; }
  // Records the name of the view but creates no popup, so the initializer is not called.
  void* EnqueuePopup(const ViewClass& view, const PopupOptions&, const Initializer&) override {
    Record("popup:" + std::string(view.name));
    return nullptr;
  }
  void* GetActiveOrEnqueuedPopup(const ViewClass&, PopupsQueueType) override { return nullptr; }

 private:
  void Record(const std::string& word) { eventLog += (eventLog.empty() ? "" : " ") + word; }

  data::PlayerSave _save;
  std::string _token;
  std::string _refreshToken;
};

// Dividing one duration by another gives a plain number, here of whole seconds.
inline std::int64_t UnixSeconds() { return System::Get().UnixTime() / std::chrono::seconds(1); }

/// Sends requests to a server whose responses are set by the tests.
class RestTest : public OneThreadTest {
 protected:
  using Handler = std::function<net::Reply(const net::HttpRequest&)>;

  // The members below are already initialized when this body runs, although they are declared
  // later in the class.
  RestTest() {
    scope = Scope::Create("test", [this](Scope& test) {
      test.Existing(config);
      test.Singleton<device::FakePhone>().As<device::NativeBridge>();
      test.Singleton<Fingerprint>();
      // One object serves all these interfaces, so their events end up in a single log in the
      // order in which they happened.
      test.Existing(services)
          .As<IApplicationServices>()
          .As<IPlayerStorageService>()
          .As<IUIController>()
          .As<ICaptcha>()
          .As<IConnectionNotice>()
          .As<ILogPriorities>();
      test.Singleton<TimeService>();
      network.Register(test, MakeHttpSettings(config, "test"));
      test.Singleton<RestHttpClient>();
      RegisterRestCore(test);
    });
  }

  // Must come before requests to relative paths, which otherwise throw. The hosts are compared by
  // their answers to the time request, so its handler must still work.
  void ChooseHost() { Await(scope->Get<RestService>().ChooseHost()); }

  /// Records a request and returns the response of its handler.
  net::Reply Serve(const std::string& path, const net::HttpRequest& request) {
    // Recorded before the lookup, so that requests without a handler are counted as well.
    receivedRequests.push_back(request);
    // Indexing the map with an unknown path would insert an empty function, and calling that
    // throws.
    return handlers.contains(path) ? handlers[path](request) : net::Reply{.status = 404};
  }

  /// Returns a header of the last request, or "none".
  std::string GetLastRequestHeader(const std::string& name) {
    std::string value = "none";
    // Needs at least one recorded request. Header names are compared without regard to case, and
    // the last match wins.
    for (const auto& [header, text] : receivedRequests.back().headers) {
      value = strcasecmp(header.c_str(), name.c_str()) == 0 ? text : value;
    }
    return value;
  }

  static net::Routes RoutesTo(RestTest* test) {
    net::Routes routes;
    // Captures only the pointer, because the fixture is still being constructed when the routes
    // are made.
    routes.defaultHandler = [=](const net::HttpRequest& request) {
      // Handlers are found without the prefix and the query: "/api/v1/thing?page=1" becomes
      // "/thing". Without a question mark, the whole text is kept.
      std::string path = request.url.substr(0, request.url.find('?'));
      constexpr std::string_view Api = "/api/v1";
      return test->Serve(path.starts_with(Api) ? path.substr(Api.size()) : path, request);
    };
    return routes;
  }

  static std::string HostOf(const net::TestServer& server) { return server.Url("").substr(8); }

  std::vector<net::HttpRequest> receivedRequests;
  // Answers with the real time, so the server time agrees with the expiry times of the tokens in
  // the tests.
  std::map<std::string, Handler> handlers{{"/time/currentTime", [](const net::HttpRequest&) {
                                             return net::Reply{
                                                 .body = "{\"timestamp\":" + std::to_string(UnixSeconds()) + "}"};
                                           }}};
  // Declared after the handlers that it uses and before the configuration, which needs its
  // address. Changing this order would read members that do not exist yet.
  net::TestServer server{network, RoutesTo(this)};
  AppRuntimeConfig config{"assets/profiles", "LocalBuildProfile", Game::Quarn, {.host = HostOf(server)}};
  FakeClientServices services;
};

}  // namespace client
