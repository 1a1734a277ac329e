/*
 * Runs the HTTP client against real local servers: ones within the test process, plain TCP servers
 * that don't speak TLS, and a Node.js process for the reuse of connections. A test adjusts the
 * settings first, then calls MakeClient, which registers them in a new scope and takes the client
 * from it. Await and RunUntil wait for results, and atomic counters in the handlers tell what has
 * reached the server. Several tests depend on real time, so their delays and timeouts must keep
 * their proportions.
 */
#include <csignal>
#include <set>

#include "engine/core/system.h"
#include "net_test.h"

namespace net {

namespace {

/// Responds with the method, some headers and the body of the request.
Reply Describe(const HttpRequest& request) {
  // Wrapping the headers in a response lets the handler use its Header lookup.
  HttpResponse headers{.headers = request.headers};
  std::string text = request.method;
  for (std::string_view name : {"Content-Type", "Token", "Client"}) {
    bool hasHeader = std::ranges::any_of(request.headers, [&](const auto& header) { return header.first == name; });
    // A missing header gives " -" and an empty one a single space, so "GET -  test " with two
    // spaces shows that an empty Token was really sent.
    text += hasHeader ? " " + std::string(headers.Header(name)) : " -";
  }
  return {.body = text + " " + request.content->bytes};
}

Reply RedirectTo(const std::string& url) { return {.status = 302, .headers = {{"Location", url}}}; }

class HttpTest : public NetTest {
 protected:
  // Tests may change these before MakeClient. The limit of 1000 bytes is one less than the body of
  // /large, and the Client header shows up as "test" in the descriptions of requests.
  HttpSettings settings{.headers = {{"Client", "test"}},
                        .timeoutSeconds = 2,
                        .maxResponseBytes = 1000,
                        .selfSignedServer = selfSignedServer};

  HttpClient& MakeClient() {
    // Another call replaces the scope along with its client, so a reference from an earlier call
    // mustn't be used afterwards.
    scope = core::Scope::Create("test", [&](core::Scope& scope) { RegisterNetwork(scope, settings); });
    return scope->Get<HttpClient>();
  }

  /// Makes a client that already has a connection. On a busy machine, connecting could take longer than the timeout.
  HttpClient& MakeConnectedClient(const Server& server) {
    HttpClient& client = MakeClient();
    // A 404 can come only from a server that was reached, while a failed attempt has status 0 and
    // is repeated. The server must therefore have no handler for /nothing, and its counters stay
    // untouched.
    while (Await(client.Send({.url = server.Url("/nothing")})).status != 404) {
    }
    return client;
  }
};

TEST_F(HttpTest, AlwaysEndsWithAResponseOrAnError) {
  // Runs beside the main server as the target of redirects that leave it.
  Server other({.handlers = {{"/describe", Describe}}}, identity);
  std::string own;
  Server server(
      {.handlers = {{"/describe", Describe},
                    {"/status", [](const HttpRequest&) { return Reply{.status = 418, .body = "tea"}; }},
                    {"/size",
                     [](const HttpRequest& request) {
                       std::string_view expect = HttpResponse{.headers = request.headers}.Header("Expect");
                       // Adds the Expect header to the size. The large post expects exactly
                       // "3000000", so the client must not ask for permission before it sends the
                       // body.
                       return Reply{.body = std::to_string(request.content->bytes.size()) + std::string(expect)};
                     }},
                    {"/late", [](const HttpRequest&) { return Reply{.delay = 100}; }},
                    {"/large", [](const HttpRequest&) { return Reply{.body = std::string(1001, 'x')}; }},
                    {"/cut", [](const HttpRequest&) { return Reply{.body = "half", .isTruncated = true}; }},
                    {"/near", [](const HttpRequest&) { return RedirectTo("/describe"); }},
                    {"/far", [&](const HttpRequest&) { return RedirectTo(other.Url("/describe")); }},
                    {"/plain", [](const HttpRequest&) { return RedirectTo("http://localhost/"); }},
                    {"/round", [](const HttpRequest&) { return RedirectTo("/round"); }}}},
      identity);
  // Neither completes a TLS handshake. The first keeps the client waiting until ConnectTimeout,
  // the second answers with plain text, which gives ConnectionFailed.
  PlainTcpServer silent(""), rude("Go away!\n");
  // Shows where the headers of a request go: a redirect within the server keeps the token, one to
  // another server drops it. A post isn't redirected at all, so its body isn't passed on and the
  // caller gets the 302.
  HttpHeaders secret{{"Token", "secret"}};
  const struct {
    const char* name;
    HttpRequest request;
    // Stays 0 when there is no usable response. Statuses such as 404 and 418 are ordinary
    // responses without a failure, and so is the 302 that an endless redirect ends with.
    int status;
    std::string body;
    HttpFailure failure = HttpFailure::None;
  } cases[] = {
      {"get", {.url = server.Url("/describe")}, 200, "GET - - test "},
      {"post",
       {server.Url("/describe"), "POST", {}, HttpContent{"{}"}},
       200,
       "POST application/json; charset=utf-8 - test {}"},
      {"post without content", {server.Url("/describe"), "POST"}, 200, "POST - - test "},
      {"large post", {server.Url("/size"), "POST", {}, HttpContent{std::string(3'000'000, 'x')}}, 200, "3000000"},
      {"empty header", {.url = server.Url("/describe"), .headers = {{"Token", ""}}}, 200, "GET -  test "},
      {"error status", {.url = server.Url("/status")}, 418, "tea"},
      {"unknown path", {.url = server.Url("/nowhere")}, 404, ""},
      {"redirect", {.url = server.Url("/near"), .headers = secret}, 200, "GET - secret test "},
      {"redirect to another server", {.url = server.Url("/far"), .headers = secret}, 200, "GET - - test "},
      {"redirect of a post", {server.Url("/far"), "POST", secret, HttpContent{"secret"}}, 302, ""},
      {"endless redirect", {.url = server.Url("/round")}, 302, ""},
      {"redirect to http", {.url = server.Url("/plain")}, 0, "", HttpFailure::Malformed},
      {"http", {.url = "http://localhost/"}, 0, "", HttpFailure::Malformed},
      {"no host", {.url = "https://"}, 0, "", HttpFailure::Malformed},
      {"line break in a header",
       {.url = server.Url("/"), .headers = {{"Token", "a\r\nb: c"}}},
       0,
       "",
       HttpFailure::Malformed},
      {"late", {.url = server.Url("/late")}, 0, "", HttpFailure::Timeout},
      {"large", {.url = server.Url("/large")}, 0, "", HttpFailure::TooLarge},
      {"cut", {.url = server.Url("/cut")}, 0, "", HttpFailure::ConnectionFailed},
      {"no server", {.url = "https://localhost:1/"}, 0, "", HttpFailure::NoConnection},
      {"unknown host", {.url = "https://nowhere.invalid/"}, 0, "", HttpFailure::NoConnection},
      {"silent server", {.url = silent.Url()}, 0, "", HttpFailure::ConnectTimeout},
      {"no TLS", {.url = rude.Url()}, 0, "", HttpFailure::ConnectionFailed},
  };
  // All cases share one client, so a failed request must not disturb the ones after it.
  HttpClient& client = MakeClient();
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    HttpResponse response = Await(client.Send(test.request));
    EXPECT_EQ(response.status, test.status);
    EXPECT_EQ(response.body, test.body);
    EXPECT_EQ(response.failure, test.failure) << response.error;
    // The error text must be present exactly when there is a failure.
    EXPECT_EQ(response.error.empty(), response.failure == HttpFailure::None);
  }
}

TEST_F(HttpTest, TrustsACertificateOnlyForItsHost) {
  Server server({.handlers = {{"/", Describe}}}, identity);
  // The server presents the right certificate, but the exception for it now names a host other
  // than the one in the URL.
  settings.selfSignedServer.host = "example.org";
  EXPECT_EQ(Await(MakeClient().Send({.url = server.Url("/")})).failure, HttpFailure::UntrustedServer);

  Identity other = MakeIdentity("example.org");
  Server impostor({.handlers = {{"/", Describe}}}, other);
  // Here the setting names localhost and holds the very certificate that the server presents, but
  // that certificate was made for example.org. It has to be refused too.
  settings.selfSignedServer = {"localhost", other.certificate};
  EXPECT_EQ(Await(MakeClient().Send({.url = impostor.Url("/")})).failure, HttpFailure::UntrustedServer);
}

TEST_F(HttpTest, SendsForms) {
  Server server({.handlers = {{"/", Describe}}}, identity);
  // The two bytes aren't valid UTF-8 and must arrive unchanged. The quotes in the file name have
  // to become %22, or they would end the quoted name early.
  HttpContent form = MakeForm({{"photo", "\xFF\xD8", "\"me\".jpg"}, {"angle", "90"}});
  // MakeForm picks the boundary, so the expected body is built from the one in the content type.
  std::string boundary = form.type.substr(form.type.find('=') + 1);
  std::string body =
      "--" + boundary +
      "\r\nContent-Disposition: form-data; name=\"photo\"; filename=\"%22me%22.jpg\"\r\n\r\n\xFF\xD8\r\n--" + boundary +
      "\r\nContent-Disposition: form-data; name=\"angle\"\r\n\r\n90\r\n--" + boundary + "--\r\n";
  EXPECT_EQ(Await(MakeClient().Send({server.Url("/"), "POST", {}, form})).body,
            "POST multipart/form-data; boundary=" + boundary + " - test " + body);
}

TEST_F(HttpTest, LargeUploadsGetMoreTimeAndReportProgress) {
  Server server({.handlers = {{"/", [](const HttpRequest&) { return Reply{.delay = 3}; }}}}, identity);
  // Shorter than the server's delay of 3. The small post must hit this limit, while the large one
  // must get enough extra time to outlast the delay.
  settings.timeoutSeconds = 1;
  // Connecting in advance keeps the time for it out of the measured second.
  HttpClient& client = MakeConnectedClient(server);
  EXPECT_EQ(Await(client.Send({server.Url("/"), "POST", {}, HttpContent{"small"}})).failure, HttpFailure::Timeout);
  // Starts at 0 and has to be exactly 1 after the upload. It is shared because the form holds on
  // to it as well.
  auto uploadProgress = std::make_shared<std::atomic<float>>(0.0f);
  HttpContent large = MakeForm({{"photo", std::string(100'000, 'x'), "photo.jpeg", uploadProgress}, {"angle", "90"}});
  EXPECT_EQ(Await(client.Send({server.Url("/"), "POST", {}, large})).status, 200);
  EXPECT_EQ(*uploadProgress, 1);
}

TEST_F(HttpTest, AbortsCancelledRequests) {
  std::atomic<int> requestCount = 0;
  // Counts the request before the reply is delayed, so the test can tell that it has arrived.
  Server server({.handlers = {{"/", [&](const HttpRequest&) { return ++requestCount, Reply{.delay = 100}; }}}},
                identity);
  // Long enough that a request can end by cancellation but not by its timeout.
  settings.timeoutSeconds = 100;
  HttpClient& client = MakeClient();
  auto& caller = scope->Make<core::View>();
  core::CancellationSource source;
  core::CancellationSource cancelled;
  // Cancelled before sending, so the first request must not reach the server. That is why the test
  // waits for three requests, not four.
  cancelled.Cancel();
  core::Task<HttpResponse> tasks[] = {
      client.Send({.url = server.Url("/")}, cancelled),
      client.Send({.url = server.Url("/")}, source),
      client.Send({.url = server.Url("/")}, caller.Lifetime()),
      client.Send({.url = server.Url("/")}),
  };
  // Each action ends the task with the same index: by a token cancelled earlier, by its source, by
  // the end of a view and by the end of the whole scope. The last one must stay last, as it also
  // removes the client and the view.
  const std::function<void()> cancelActions[] = {[] {}, [&] { source.Cancel(); }, [&] { caller.Destroy(); },
                                                 [&] { scope.reset(); }};
  ASSERT_TRUE(RunUntil([&] { return requestCount == 3; }));
  RunUntil([] { return false; }, 0.3);  // until nothing but the end of a request can wake the client
  for (int i = 0; i < 4; ++i) {
    SCOPED_TRACE(i);
    int connections = CountConnections();
    cancelActions[i]();
    EXPECT_THROW(Await(tasks[i]), core::OperationCancelled);
    // Throwing isn't enough: the connection has to close within half a second as well, which shows
    // that the client was woken at once. The first request is left out because it never opened
    // one.
    EXPECT_TRUE(i == 0 || RunUntil([&] { return CountConnections() < connections; }, 0.5));
  }
}

/// Aborting must reset the connection. After a normal close, the system would still send the rest of the request.
TEST_F(HttpTest, AnAbortedRequestNeverArrives) {
  std::atomic<int> requestCount = 0;
  std::atomic<int> arrivalCount = 0;
  auto arriveLate = [&](const HttpRequest&) {
    ++requestCount;
    // The first counter rises when the request comes in, the second when the server gets to handle
    // it after the delay. An abort in between must keep the second at 0.
    return Reply{.delay = 3, .handleDelayedRequest = [&] { return ++arrivalCount, Reply(); }};
  };
  Server server({.handlers = {{"/", arriveLate}}}, identity);
  HttpRequest request{server.Url("/"), "POST", {}, HttpContent{"{}"}};
  settings.timeoutSeconds = 1;
  EXPECT_EQ(Await(MakeConnectedClient(server).Send(request)).failure, HttpFailure::Timeout);
  // The request has timed out after about one second, so waiting three more goes past the moment
  // at which the server would have handled it.
  RunUntil([] { return false; }, 3);
  EXPECT_EQ(arrivalCount, 0);

  settings.timeoutSeconds = 100;
  core::Task<HttpResponse> last = MakeClient().Send(request);
  // The first request was counted too, hence 2. The scope may go only after the server has the
  // request, or the request might not be sent at all.
  EXPECT_TRUE(RunUntil([&] { return requestCount == 2; }));
  scope.reset();  // quitting the client does not abort requests
  EXPECT_TRUE(RunUntil([&] { return arrivalCount == 1; }));
}

TEST_F(HttpTest, NeverRetriesByItself) {
  std::atomic<int> requestCount = 0;
  auto endWithoutResponse = [&](const HttpRequest&) {
    ++requestCount;
    // Ends the connection without a response, after the request has been received.
    return Reply{.handleDelayedRequest = []() -> Reply { throw std::runtime_error("the server ends"); }};
  };
  auto countRequest = [&](const HttpRequest&) { return ++requestCount, Reply{.delay = 100}; };
  // An optional, so that the test can destroy the server while a request is pending. The send
  // function below reads it on each call and mustn't be used after that.
  std::optional<Server> server(
      std::in_place, Routes{.handlers = {{"/", Describe}, {"/end", endWithoutResponse}, {"/late", countRequest}}},
      identity);
  HttpClient& client = MakeClient();
  auto send = [&](const std::string& path) { return client.Send({server->Url(path), "POST", {}, HttpContent{"{}"}}); };
  // A failure on a reused connection is where HTTP clients commonly repeat a request unasked. The
  // count after the next request must therefore be exactly 1.
  EXPECT_EQ(Await(send("/")).status, 200);  // keeps its connection open
  EXPECT_EQ(Await(send("/end")).failure, HttpFailure::ConnectionFailed);
  EXPECT_EQ(requestCount, 1);

  EXPECT_EQ(Await(send("/")).status, 200);
  core::Task<HttpResponse> last = send("/late");
  EXPECT_TRUE(RunUntil([&] { return requestCount == 2; }));
  server.reset();  // makes the server unreachable
  EXPECT_EQ(Await(std::move(last)).failure, HttpFailure::ConnectionFailed)
      << "the server has received the request, so it must not be repeated";
}

/// A device that has been suspended for some time.
struct SuspendedDevice : core::System {
  // The member initialisers run before this body, so realDevice already refers to the previous
  // system when this one takes its place. The destructor puts it back.
  SuspendedDevice() { _current = this; }
  ~SuspendedDevice() override { _current = &realDevice; }
  // Adding to the real uptime lets a test skip ahead without waiting, while time otherwise passes
  // normally.
  std::chrono::nanoseconds Uptime() const override { return realDevice.Uptime() + suspendTime.load(); }

  core::System& realDevice = Get();
  // Atomic, because the test changes it while other threads may ask for the uptime.
  std::atomic<std::chrono::nanoseconds> suspendTime{};
};

/// Tests the client against a Node.js server.
class HttpConnectionsTest : public HttpTest {
 protected:
  ~HttpConnectionsTest() override {
    // Zero means that no process was started. Passing it to kill would hit the process group of
    // the test itself.
    if (processId) {
      // Has to happen before the members are destroyed, because pclose waits for the process to
      // end and this server wouldn't end by itself.
      kill(processId, SIGKILL);
    }
  }

  void SetUp() override {
    if (std::system("node --version > /dev/null")) {
      GTEST_SKIP() << "Node.js is not installed";
    }
    settings.timeoutSeconds = 5;  // enough for ten new connections on a busy machine
    // The variables must be set before popen, as the new process inherits them at its start.
    setenv("CERTIFICATE", identity.certificate.c_str(), true);
    setenv("KEY", identity.key.c_str(), true);
    // With exec, node replaces the shell, so pclose waits for node itself. The path is relative,
    // so the test has to run from the directory that contains source.
    server.reset(popen("exec node source/tests/engine/net/http_server.mjs", "r"));
    int port = 0;
    // Blocks until the server has printed its process ID and port.
    ASSERT_EQ(std::fscanf(server.get(), "%d %d", &processId, &port), 2);
    url = "https://localhost:" + std::to_string(port) + "/";
  }

  SuspendedDevice device;
  std::unique_ptr<FILE, decltype(&pclose)> server{nullptr, pclose};
  int processId = 0;
  std::string url;
};

TEST_F(HttpConnectionsTest, AreReusedUnlessUnresponsive) {
  HttpClient& client = MakeClient();
  // Sends ten requests at once and collects the distinct bodies. The server names the connection
  // in them, so equal texts mean a shared connection, and an empty one means a failed request.
  auto sendTen = [&] {
    std::vector<core::Task<HttpResponse>> tasks;
    for (int i = 0; i < 10; ++i) {
      tasks.push_back(client.Send({.url = url}));
    }
    std::set<std::string> responses;
    for (const core::Task<HttpResponse>& task : tasks) {
      HttpResponse response = Await(task);
      EXPECT_EQ(response.Header("link"), "");  // belongs to an interim response
      responses.insert(response.body);
    }
    return responses;
  };
  std::string first = Await(client.Send({.url = url})).body;
  EXPECT_EQ(first, "connection 1 of HTTP/1.1");
  std::set<std::string> responses = sendTen();
  EXPECT_TRUE(responses.contains(first));
  EXPECT_FALSE(responses.contains(""));

  core::Task<HttpResponse> silent = client.Send({.url = url + "silent"});
  // Lets the silent request start a second earlier, so it also times out before the later one.
  RunUntil([] { return false; }, 1);
  core::Task<HttpResponse> later = client.Send({.url = url});
  EXPECT_EQ(Await(silent).failure, HttpFailure::Timeout);
  // Requests sent after the first timeout must avoid the unresponsive connection and all succeed.
  // The later one was sent before it and still times out.
  EXPECT_FALSE(sendTen().contains(""));
  EXPECT_EQ(Await(later).failure, HttpFailure::Timeout);

  core::CancellationSource cancellation;
  silent = client.Send({.url = url + "silent"}, cancellation);
  // Waits 3.75 of the 5 seconds, so the request ends by cancellation and not by its timeout. The
  // next request must still get a response.
  RunUntil([] { return false; }, settings.timeoutSeconds * 0.75);
  cancellation.Cancel();
  std::string last = Await(client.Send({.url = url})).body;
  // Two requests in a row share a connection. This is the baseline for the check after the
  // suspend, which expects a different one.
  EXPECT_EQ(Await(client.Send({.url = url})).body, last);
  device.suspendTime = std::chrono::minutes(1);
  EXPECT_NE(Await(client.Send({.url = url})).body, last)
      << "the server may have closed the connection during the suspend";
}

}  // namespace

}  // namespace net
