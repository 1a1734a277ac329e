#include <csignal>
#include <set>

#include "net_test.h"

namespace net {

namespace {

/// Tells what has come: "POST application/json; charset=utf-8 {} secret=none".
Reply Describe(const HttpRequest& request) {
  HttpAnswer headers{.headers = request.headers};
  std::string text = request.method;
  for (std::string_view name : {"Content-Type", "Token", "Client"}) {
    bool isThere = std::ranges::any_of(request.headers, [&](const auto& header) { return header.first == name; });
    text += isThere ? " " + std::string(headers.Header(name)) : " -";
  }
  return {.body = text + " " + request.content->bytes};
}

Reply RedirectTo(const std::string& url) { return {.status = 302, .headers = {{"Location", url}}}; }

class HttpTest : public NetTest {
 protected:
  HttpSettings settings{.headers = {{"Client", "test"}}, .timeout = 2, .answerLimit = 1000, .trusted = trusted};

  HttpClient& MakeClient() {
    scope = core::Scope::Create("test", [&](core::Scope& scope) { scope.Singleton<HttpClient>(settings); });
    return scope->Get<HttpClient>();
  }
};

TEST_F(HttpTest, EndsWithAnAnswerWhateverHappens) {
  Server other({.answers = {{"/describe", Describe}}}, identity);
  std::string own;
  Server server(
      {.answers = {{"/describe", Describe},
                   {"/status", [](const HttpRequest&) { return Reply{.status = 418, .body = "tea"}; }},
                   {"/size",
                    [](const HttpRequest& request) {
                      std::string_view expect = HttpAnswer{.headers = request.headers}.Header("Expect");
                      return Reply{.body = std::to_string(request.content->bytes.size()) + std::string(expect)};
                    }},
                   {"/late", [](const HttpRequest&) { return Reply{.delay = 100}; }},
                   {"/large", [](const HttpRequest&) { return Reply{.body = std::string(1001, 'x')}; }},
                   {"/cut", [](const HttpRequest&) { return Reply{.body = "half", .isCut = true}; }},
                   {"/near", [](const HttpRequest&) { return RedirectTo("/describe"); }},
                   {"/far", [&](const HttpRequest&) { return RedirectTo(other.Url("/describe")); }},
                   {"/plain", [](const HttpRequest&) { return RedirectTo("http://localhost/"); }},
                   {"/round", [](const HttpRequest&) { return RedirectTo("/round"); }}}},
      identity);
  StrangeServer silent(""), rude("Go away!\n");
  HttpHeaders secret{{"Token", "secret"}};
  const struct {
    const char* name;
    HttpRequest request;
    int status;
    std::string body;
    HttpFailure failure = HttpFailure::None;
  } cases[] = {
      {"get", {.url = server.Url("/describe")}, 200, "GET - - test "},
      {"post",
       {server.Url("/describe"), "POST", {}, HttpContent{"{}"}},
       200,
       "POST application/json; charset=utf-8 - test {}"},
      {"post of nothing", {server.Url("/describe"), "POST"}, 200, "POST - - test "},
      {"large post", {server.Url("/size"), "POST", {}, HttpContent{std::string(3'000'000, 'x')}}, 200, "3000000"},
      {"empty header", {.url = server.Url("/describe"), .headers = {{"Token", ""}}}, 200, "GET -  test "},
      {"error status", {.url = server.Url("/status")}, 418, "tea"},
      {"unknown path", {.url = server.Url("/nowhere")}, 404, ""},
      {"redirect", {.url = server.Url("/near"), .headers = secret}, 200, "GET - secret test "},
      {"redirect to another server", {.url = server.Url("/far"), .headers = secret}, 200, "GET - - test "},
      {"redirect of a post", {server.Url("/far"), "POST", secret, HttpContent{"secret"}}, 302, ""},
      {"redirect without end", {.url = server.Url("/round")}, 302, ""},
      {"redirect to http", {.url = server.Url("/plain")}, 0, "", HttpFailure::Malformed},
      {"http", {.url = "http://localhost/"}, 0, "", HttpFailure::Malformed},
      {"no address", {.url = "https://"}, 0, "", HttpFailure::Malformed},
      {"line in a header",
       {.url = server.Url("/"), .headers = {{"Token", "a\r\nb: c"}}},
       0,
       "",
       HttpFailure::Malformed},
      {"late", {.url = server.Url("/late")}, 0, "", HttpFailure::Timeout},
      {"large", {.url = server.Url("/large")}, 0, "", HttpFailure::TooLarge},
      {"cut", {.url = server.Url("/cut")}, 0, "", HttpFailure::Broken},
      {"nobody there", {.url = "https://localhost:1/"}, 0, "", HttpFailure::NoConnection},
      {"unknown host", {.url = "https://nowhere.invalid/"}, 0, "", HttpFailure::NoConnection},
      {"silent server", {.url = silent.Url()}, 0, "", HttpFailure::ConnectTimeout},
      {"no TLS", {.url = rude.Url()}, 0, "", HttpFailure::Broken},
  };
  HttpClient& client = MakeClient();
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    HttpAnswer answer = Await(client.Send(test.request));
    EXPECT_EQ(answer.status, test.status);
    EXPECT_EQ(answer.body, test.body);
    EXPECT_EQ(answer.failure, test.failure) << answer.error;
    EXPECT_EQ(answer.error.empty(), answer.failure == HttpFailure::None);
  }
}

TEST_F(HttpTest, TrustsACertificateOnlyForItsHost) {
  Server server({.answers = {{"/", Describe}}}, identity);
  settings.trusted.host = "example.org";
  EXPECT_EQ(Await(MakeClient().Send({.url = server.Url("/")})).failure, HttpFailure::NotTrusted);

  Identity other = MakeIdentity("example.org");
  Server impostor({.answers = {{"/", Describe}}}, other);
  settings.trusted = {"localhost", other.certificate};
  EXPECT_EQ(Await(MakeClient().Send({.url = impostor.Url("/")})).failure, HttpFailure::NotTrusted);
}

TEST_F(HttpTest, SendsForms) {
  Server server({.answers = {{"/", Describe}}}, identity);
  HttpContent form = MakeForm({{"photo", "\xFF\xD8", "\"me\".jpg"}, {"angle", "90"}});
  std::string boundary = form.type.substr(form.type.find('=') + 1);
  std::string body =
      "--" + boundary +
      "\r\nContent-Disposition: form-data; name=\"photo\"; filename=\"%22me%22.jpg\"\r\n\r\n\xFF\xD8\r\n--" + boundary +
      "\r\nContent-Disposition: form-data; name=\"angle\"\r\n\r\n90\r\n--" + boundary + "--\r\n";
  EXPECT_EQ(Await(MakeClient().Send({server.Url("/"), "POST", {}, form})).body,
            "POST multipart/form-data; boundary=" + boundary + " - test " + body);
}

TEST_F(HttpTest, LargeContentsHaveMoreTimeAndAreSeenToGo) {
  Server server({.answers = {{"/", [](const HttpRequest&) { return Reply{.delay = 0.5}; }}}}, identity);
  settings.timeout = 0.2;
  HttpClient& client = MakeClient();
  EXPECT_EQ(Await(client.Send({server.Url("/"), "POST", {}, HttpContent{"small"}})).failure, HttpFailure::Timeout);
  auto sentShare = std::make_shared<std::atomic<float>>(0.0f);
  HttpContent large = MakeForm({{"photo", std::string(100'000, 'x'), "photo.jpeg", sentShare}, {"angle", "90"}});
  EXPECT_EQ(Await(client.Send({server.Url("/"), "POST", {}, large})).status, 200);
  EXPECT_EQ(*sentShare, 1);
}

TEST_F(HttpTest, StopsWhatNobodyWants) {
  std::atomic<int> requests = 0;
  Server server({.answers = {{"/", [&](const HttpRequest&) { return ++requests, Reply{.delay = 100}; }}}}, identity);
  settings.timeout = 100;
  HttpClient& client = MakeClient();
  auto& caller = scope->Make<core::View>();
  core::CancellationSource source;
  core::CancellationSource cancelled;
  cancelled.Cancel();
  core::Task<HttpAnswer> tasks[] = {
      client.Send({.url = server.Url("/")}, cancelled),
      client.Send({.url = server.Url("/")}, source),
      client.Send({.url = server.Url("/")}, caller.Lifetime()),
      client.Send({.url = server.Url("/")}),
  };
  const std::function<void()> ends[] = {[] {}, [&] { source.Cancel(); }, [&] { caller.Destroy(); },
                                        [&] { scope.reset(); }};
  ASSERT_TRUE(RunUntil([&] { return requests == 3; }));
  RunUntil([] { return false; }, 0.3);  // until nothing but the end of a call can wake the client
  for (int i = 0; i < 4; ++i) {
    SCOPED_TRACE(i);
    int connections = CountConnections();
    ends[i]();
    EXPECT_THROW(Await(tasks[i]), core::OperationCancelled);
    EXPECT_TRUE(i == 0 || RunUntil([&] { return CountConnections() < connections; }, 0.5));
  }
}

/// The system would go on sending what is left of a connection that has been closed.
TEST_F(HttpTest, WhatIsGivenUpNeverArrives) {
  std::atomic<int> arrived = 0;
  auto arriveLate = [&](const HttpRequest&) {
    return Reply{.delay = 0.6, .onArrival = [&] { return ++arrived, Reply(); }};
  };
  Server server({.answers = {{"/", arriveLate}}}, identity);
  HttpRequest request{server.Url("/"), "POST", {}, HttpContent{"{}"}};
  settings.timeout = 0.3;
  EXPECT_EQ(Await(MakeClient().Send(request)).failure, HttpFailure::Timeout);
  RunUntil([] { return false; }, 0.6);
  EXPECT_EQ(arrived, 0);

  settings.timeout = 100;
  core::Task<HttpAnswer> last = MakeClient().Send(request);
  RunUntil([] { return false; }, 0.2);
  scope.reset();  // as when the player leaves, who has not given anything up
  EXPECT_TRUE(RunUntil([&] { return arrived == 1; }));
}

TEST_F(HttpTest, SaysNothingTwiceByItself) {
  std::atomic<int> heard = 0;
  auto endWithoutAnswer = [&](const HttpRequest&) {
    ++heard;
    return Reply{.onArrival = []() -> Reply { throw std::runtime_error("the server ends"); }};
  };
  auto hear = [&](const HttpRequest&) { return ++heard, Reply{.delay = 100}; };
  std::optional<Server> server(
      std::in_place, Routes{.answers = {{"/", Describe}, {"/end", endWithoutAnswer}, {"/late", hear}}}, identity);
  HttpClient& client = MakeClient();
  auto say = [&](const std::string& path) { return client.Send({server->Url(path), "POST", {}, HttpContent{"{}"}}); };
  EXPECT_EQ(Await(say("/")).status, 200);  // over a connection that is kept
  EXPECT_EQ(Await(say("/end")).failure, HttpFailure::Broken);
  EXPECT_EQ(heard, 1);

  EXPECT_EQ(Await(say("/")).status, 200);
  core::Task<HttpAnswer> last = say("/late");
  EXPECT_TRUE(RunUntil([&] { return heard == 2; }));
  server.reset();  // so that nothing can be reached any more
  EXPECT_EQ(Await(std::move(last)).failure, HttpFailure::Broken) << "as it was heard";
}

/// With a server in Node.js.
class HttpConnectionsTest : public HttpTest {
 protected:
  ~HttpConnectionsTest() override {
    if (process) {
      kill(process, SIGKILL);
    }
  }

  void SetUp() override {
    if (std::system("node --version > /dev/null")) {
      GTEST_SKIP() << "node is not here";
    }
    setenv("CERTIFICATE", identity.certificate.c_str(), true);
    setenv("KEY", identity.key.c_str(), true);
    server.reset(popen("exec node source/tests/engine/net/http_server.mjs", "r"));
    int port = 0;
    ASSERT_EQ(std::fscanf(server.get(), "%d %d", &process, &port), 2);
    url = "https://localhost:" + std::to_string(port) + "/";
  }

  std::unique_ptr<FILE, decltype(&pclose)> server{nullptr, pclose};
  int process = 0;
  std::string url;
};

TEST_F(HttpConnectionsTest, AreKeptButNoneThatIsSilent) {
  HttpClient& client = MakeClient();
  auto sendTen = [&] {
    std::vector<core::Task<HttpAnswer>> tasks;
    for (int i = 0; i < 10; ++i) {
      tasks.push_back(client.Send({.url = url}));
    }
    std::set<std::string> answers;
    for (const core::Task<HttpAnswer>& task : tasks) {
      HttpAnswer answer = Await(task);
      EXPECT_EQ(answer.Header("link"), "");  // it belongs to an interim answer
      answers.insert(answer.body);
    }
    return answers;
  };
  std::string first = Await(client.Send({.url = url})).body;
  EXPECT_EQ(first, "connection 1 of HTTP/1.1");
  std::set<std::string> answers = sendTen();
  EXPECT_TRUE(answers.contains(first));
  EXPECT_FALSE(answers.contains(""));

  core::Task<HttpAnswer> silent = client.Send({.url = url + "silent"});
  RunUntil([] { return false; }, 1);
  core::Task<HttpAnswer> later = client.Send({.url = url});
  EXPECT_EQ(Await(silent).failure, HttpFailure::Timeout);
  EXPECT_FALSE(sendTen().contains(""));
  EXPECT_EQ(Await(later).failure, HttpFailure::Timeout);

  core::CancellationSource patience;
  silent = client.Send({.url = url + "silent"}, patience);
  RunUntil([] { return false; }, 1.5);
  patience.Cancel();
  std::string last = Await(client.Send({.url = url})).body;
  EXPECT_EQ(Await(client.Send({.url = url})).body, last);
  TestClock::AddSleep(60);
  EXPECT_NE(Await(client.Send({.url = url})).body, last) << "the server has ended it, and nobody has heard that";
}

}  // namespace

}  // namespace net
