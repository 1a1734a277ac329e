/*
 * Runs hub connections over TLS against servers in the same process and checks what a client
 * reports, receives and leaves behind. Tests mostly steer the server through the client: a message
 * sent to "Say" comes back as raw text, so that a test decides which bytes the hub has to read.
 * State changes, greetings and log lines all end up in one list, `events`, whose order is then
 * compared. Nothing arrives unless the loop runs, which is why tests wait through Await(),
 * WaitFor() or RunUntil(). Name lookups pass through a replacement of getaddrinfo(), which two
 * global flags control.
 */
#include <dlfcn.h>
#include <netdb.h>

#include <fstream>
#include <random>

#include "net_test.h"
#include "temporary_folder.h"

std::atomic<bool> hasExtraServerAddress = false;  // getaddrinfo() returns it before the others
std::atomic<bool> isDnsQueryPending = false;      // for a host that is never resolved

// Defined in the program itself, this function takes precedence over the one in the C library, so
// that lookups by the network code come here too. RTLD_NEXT finds the library's function, which
// does the real work.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** results) {
  static auto* const realGetaddrinfo = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (std::string_view(host) == "silent.test") {
    isDnsQueryPending = true;
    // Waits for up to 10,000 sleeps of 1 ms, or about ten seconds, unless a test clears the flag
    // earlier. The limit keeps a failed test from leaving the thread here for good.
    for (int i = 0; i < 10'000 && isDnsQueryPending; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    isDnsQueryPending = false;
  }
  // The result is a linked list. The first lookup fills in its head, then `results` is moved to
  // the `ai_next` of that head, so that the real lookup below hangs its own addresses behind
  // 127.0.0.2.
  if (hasExtraServerAddress) {
    realGetaddrinfo("127.0.0.2", port, hints, results);
    results = &(*results)->ai_next;
  }
  return realGetaddrinfo(host, port, hints, results);
}

namespace net {

namespace {

// Acts as the server's side of both hubs. A target that is not listed is ignored, so a call to
// "Nothing" stays unanswered, which ReconnectsWhenTheConnectionIsLost needs.
void RunCommand(const std::shared_ptr<HubPeer>& peer, const HubMessage& message) {
  if (message.Target == "Echo") {
    peer->SendResult(message, message.Arguments);
  } else if (message.Target == "Fail") {
    // The text of the exception reaches the caller as the error of its call; see AnswersCalls.
    throw std::runtime_error("no seat");
  } else if (message.Target == "Say") {
    // The arguments are still JSON text here, an array of strings. Only its first element is sent,
    // without any wrapping, so the test has to supply the end of the message itself.
    peer->SendText(json::FromText<std::vector<std::string>>(message.Arguments.text, json::Plain)->front());
  } else if (message.Target == "Drop") {
    peer->Drop();
  }
}

// An empty string admits the client. Any other text rejects it and becomes the error that Start()
// returns to the client.
std::string CheckToken(HubPeer& peer) { return peer.Token() == "secret" ? "" : "wrong token"; }

// The token is taken by value, because a coroutine keeps its own copy of such a parameter, while a
// reference could outlive the caller's string.
core::Task<std::string> ReturnToken(std::string token) { co_return token; }

core::Task<std::string> FailToReturnToken() {
  throw std::runtime_error("no token");
  // Never reached, but without a co_return this would be an ordinary function, which would throw
  // out of the call itself instead of from within a task.
  co_return "";
}

class HubTest : public NetTest {
 protected:
  HubTest() { Trust(selfSignedServer); }

  // Replaces the scope, and with it the network services, by one that accepts the given
  // certificate for the given host. Call it before MakeConnection(), which creates hubs in the
  // current scope.
  void Trust(const SelfSignedServer& host) {
    scope =
        core::Scope::Create("test", [&](core::Scope& scope) { RegisterNetwork(scope, {.selfSignedServer = host}); });
  }

  // Creates a hub from what `settings` holds at this moment, so a test has to change them first.
  // The hub is not started yet.
  HubConnection& MakeConnection() {
    auto& hub = scope->Make<HubConnection>(settings);
    // Each state change adds one entry to both lists, but greetings and log lines go only to
    // `events`. The same index therefore need not mean the same change in both.
    hub.StateChanged.Add(&hub, [this](HubState state, const std::string& error) {
      events.push_back(std::string(json::EnumerationOf<HubState>().NameOf(static_cast<int>(state))));
      errors.push_back(error);
    });
    hub.On("Greet", &hub, [this](const std::string& name) { events.push_back("Greet " + name); });
    return hub;
  }

  // Returns a connected hub and forgets how it got there, so that a test sees only what happens
  // afterwards.
  HubConnection& Connect() {
    HubConnection& hub = MakeConnection();
    EXPECT_EQ(Await(hub.Start()), "");
    events.clear();
    errors.clear();
    return hub;
  }

  // Looks only at the last event. An older event of the same name ends the wait at once if it is
  // still the last, and one that is followed by another within the same frame is missed.
  bool WaitFor(const std::string& event) {
    return RunUntil([&] { return !events.empty() && events.back() == event; });
  }

  // "/hub" demands the right token. "/mute" admits everyone, and with 100 seconds between its
  // pings it seems dead to a client that waits for less.
  Server server{{.hubs = {{"/hub", {.getRejectionReason = CheckToken, .onMessage = RunCommand}},
                          {"/mute", {.onMessage = RunCommand, .pingIntervalSeconds = 100}}}},
                identity};
  // Has to be declared after `server`, whose address it uses. A retry delay of 0 reconnects
  // without a pause and never gives up.
  HubSettings settings{.url = server.Url("/hub"),
                       .getToken = [] { return ReturnToken("secret"); },
                       .getRetryDelay = [](int, const std::string&) { return 0; }};
  std::vector<std::string> events;
  // Log lines count as events, so a test that compares the whole list also fails on an unexpected
  // line. Being declared after `events`, the listener is destroyed before the list that it writes
  // to.
  core::LogListener log{[this](core::LogLevel, std::string_view line) { events.emplace_back(line); }};
  std::vector<std::string> errors;
};

using Events = std::vector<std::string>;

// MakeGreeting("Ann") gives {"type":1,"target":"Greet","arguments":["Ann"]} and the byte 0x1E,
// which ends a message. The name is inserted as it is, so it must not contain characters that JSON
// has to escape.
std::string MakeGreeting(const std::string& name) {
  return R"({"type":1,"target":"Greet","arguments":[")" + name + "\"]}\x1E";
}

TEST_F(HubTest, ConnectsOrReportsTheError) {
  // The first server lets clients connect but never answers their TLS handshake; the second one
  // sends plain text where the handshake is expected.
  PlainTcpServer silent(""), rude("Go away!\n");
  // Gives each case its own changed copy, so that one case does not affect the next.
  auto with = [this](auto change) {
    HubSettings changed = settings;
    change(changed);
    return changed;
  };
  const struct {
    const char* name;
    HubSettings settings;
    std::string error;
  } cases[] = {
      {"good", settings, ""},
      {"wrong token", with([](auto& s) { s.getToken = nullptr; }), "wrong token"},
      {"no token", with([](auto& s) { s.getToken = FailToReturnToken; }), "no token"},
      {"no hub", with([&](auto& s) { s.url = server.Url("/"); }),
       "The WebSocket handshake was declined by the remote peer"},
      {"http address", with([](auto& s) { s.url = "http://localhost"; }),
       "The address does not begin with https:// or is malformed."},
      {"nobody there", with([](auto& s) { s.url = "https://localhost:1"; }), "Connection refused"},
      {"silent server", with([&](auto& s) { s.url = silent.Url(), s.connectTimeoutSeconds = 1; }),
       "nothing was heard in time"},
      {"no TLS", with([&](auto& s) { s.url = rude.Url(); }), "wrong version number (SSL routines)"},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    settings = test.settings;
    HubConnection& hub = MakeConnection();
    // The second attempt shows that the same hub can start again, both after a failure and after
    // Stop().
    for (int attempt = 0; attempt < 2; ++attempt) {
      // Also removes the "Disconnected" that Stop() has added at the end of the previous attempt.
      events.clear();
      EXPECT_EQ(Await(hub.Start()), test.error);
      EXPECT_EQ(events, (Events{"Connecting", test.error.empty() ? "Connected" : "Disconnected"}));
      hub.Stop();
    }
  }
}

TEST_F(HubTest, TrustsACertificateOnlyForItsHost) {
  const std::string expectedError = "certificate verify failed (SSL routines)";
  // The certificate is the right one, but it is trusted for example.org, while the server is
  // reached as localhost.
  Trust({"example.org", identity.certificate});
  EXPECT_EQ(Await(MakeConnection().Start()), expectedError);

  // Now the reverse: the certificate is trusted for localhost, but it was made for example.org.
  // Trusting it must not switch off the check of the name.
  Identity other = MakeIdentity("example.org");
  Server impostor({.hubs = {{"/hub", {}}}}, other);
  settings.url = impostor.Url("/hub");
  Trust({"localhost", other.certificate});
  EXPECT_EQ(Await(MakeConnection().Start()), expectedError);
}

/// Some networks announce IPv6 but do not route it.
TEST_F(HubTest, FallsBackToTheNextAddress) {
  sockaddr_in first{.sin_family = AF_INET,
                    .sin_port = htons(server.Port()),
                    .sin_addr = {htonl(INADDR_LOOPBACK + 1)},
                    .sin_zero = {}};
  int silent = socket(AF_INET, SOCK_STREAM, 0);
  int firstClient = socket(AF_INET, SOCK_STREAM, 0);
  ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&first), sizeof first), 0);
  listen(silent, 0);
  connect(firstClient, reinterpret_cast<sockaddr*>(&first), sizeof first);  // fills the queue, so that others must wait
  hasExtraServerAddress = true;
  EXPECT_EQ(Await(MakeConnection().Start()), "");
  // The flag is global and would also change the lookups of later tests. The check above does not
  // leave the test when it fails, so this line is reached.
  hasExtraServerAddress = false;
  close(firstClient);
  close(silent);
}

/// Other hubs can still connect, and the client can still shut down.
TEST_F(HubTest, ASilentNameServerBlocksNothingElse) {
  // Works on a copy, because the second hub below needs the unchanged address.
  HubSettings unknown = settings;
  unknown.url = "https://silent.test/hub";
  Start(scope->Make<HubConnection>(unknown).Start());
  // The lookup has to be waiting before the other hub starts, or the test would prove nothing.
  ASSERT_TRUE(RunUntil([] { return isDnsQueryPending.load(); }));
  EXPECT_EQ(Await(MakeConnection().Start()), "");
  // Destroys the hub during its lookup, which must not wait for the name server.
  scope.reset();
  loop.Step();
  // Still true means that the lookup was waiting all along. Clearing it lets the lookup end, so
  // that its thread can go before the fixture counts the threads.
  EXPECT_TRUE(isDnsQueryPending.exchange(false));
}

TEST_F(HubTest, ReceivesEveryReadableMessage) {
  // The second case cuts a greeting after 20 bytes, right behind "target":", so that neither part
  // can be read alone. Expected events are only beginnings, since some log lines go on with
  // details of the parser. A ping and the answer to an unknown call leave no event.
  const struct {
    std::vector<std::string> texts;
    Events events;
  } cases[] = {
      {{MakeGreeting("Ann") + MakeGreeting("Bob")}, {"Greet Ann", "Greet Bob"}},
      {{MakeGreeting("Ann").substr(0, 20), MakeGreeting("Ann").substr(20)}, {"Greet Ann"}},
      {{"{\"type\":6}\x1E"}, {}},
      {{"nonsense\x1E"}, {"Can't read a message from the hub: "}},
      {{"{\"type\":1,\"target\":5}\x1E"}, {"Can't read a message from the hub: "}},
      {{"{\"type\":99}\x1E"}, {"The hub sent a message of an unknown type"}},
      {{"{}\x1E"}, {"The hub sent a message of an unknown type"}},
      {{"{\"type\":1,\"target\":\"Go\",\"arguments\":[]}\x1E"}, {"The hub called Go, which has no handler"}},
      {{"{\"type\":1,\"target\":\"Greet\",\"arguments\":[]}\x1E"}, {"Can't read the arguments of Greet: "}},
      {{"{\"type\":1,\"target\":\"Greet\",\"arguments\":[5]}\x1E"}, {"Can't read the arguments of Greet: "}},
      {{"{\"type\":3,\"invocationId\":\"77\",\"result\":1}\x1E"}, {}},
  };
  // All cases share one connection. If an unreadable message ended it, the state changes would
  // appear among the events and their number would be wrong.
  HubConnection& hub = Connect();
  for (const auto& test : cases) {
    SCOPED_TRACE(test.texts[0]);
    events.clear();
    for (const std::string& text : test.texts) {
      EXPECT_TRUE(hub.Send("Say", text));
    }
    // Messages arrive in order, so once this one is here, everything before it has been handled,
    // including messages that cause no event.
    hub.Send("Say", MakeGreeting("the end"));
    ASSERT_TRUE(WaitFor("Greet the end"));
    events.pop_back();
    // Stops the test on a different number of events, because the loop below uses the same index
    // for both lists.
    ASSERT_EQ(events.size(), test.events.size());
    for (std::size_t i = 0; i < events.size(); ++i) {
      EXPECT_TRUE(events[i].starts_with(test.events[i])) << events[i];
    }
  }
}

TEST_F(HubTest, ReconnectsWhenTheConnectionIsLost) {
  settings.maxMessageBytes = 100'000;
  // One half has 90,004 bytes and stays below the limit of 100,000. Two make 180,008 bytes, and as
  // neither contains the final 0x1E, they count as one message that is too large.
  std::string half = "half" + std::string(90'000, ' ');
  const Events reconnectEvents{"Reconnecting", "Connected"};
  const struct {
    const char* name;
    std::string path;
    std::vector<std::string> texts;
    bool isDropped;
    Events events;
    bool hasError = true;
  } cases[] = {
      {"dropped", "/hub", {}, true, reconnectEvents},
      {"dropped in the middle of a frame", "/hub", {half}, true, reconnectEvents},
      {"silent", "/mute", {}, false, reconnectEvents},
      {"too large", "/hub", {half, half}, false, reconnectEvents},
      {"closed by the server, with a reconnect",
       "/hub",
       {"{\"type\":7,\"allowReconnect\":true}\x1E"},
       false,
       reconnectEvents},
      {"closed by the server with an error",
       "/hub",
       {"{\"type\":7,\"error\":\"banned\"}\x1E"},
       false,
       {"Disconnected"}},
      {"closed", "/hub", {"{\"type\":7}\x1E"}, false, {"Disconnected"}, false},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    settings.url = server.Url(test.path);
    // Half a second is soon over on "/mute", which stays silent. The other cases get 100 seconds,
    // so that a timeout cannot be the cause of their reconnect.
    settings.serverTimeoutSeconds = test.path == "/mute" ? 0.5 : 100;
    HubConnection& hub = Connect();
    // The server ignores this call. It must fail with the connection instead of waiting forever,
    // even if the hub reconnects.
    core::Task<json::Result<int>> unanswered = hub.Invoke<int>("Nothing");
    for (const std::string& text : test.texts) {
      hub.Send("Say", text);
    }
    if (test.isDropped) {
      hub.Send("Drop");
    }
    EXPECT_TRUE(WaitFor(test.events.back()));
    EXPECT_EQ(events, test.events);
    // The first error belongs to the first change after Connect(), the one that reports the loss.
    EXPECT_EQ(!errors.front().empty(), test.hasError);
    EXPECT_EQ(Await(unanswered).error, "The connection was closed before the response arrived");
    hub.Destroy();
  }
}

TEST_F(HubTest, AsksThePolicyBeforeEachAttempt) {
  std::vector<int> attemptCounts;
  core::WeakRef<HubConnection> connection;
  // Gets the number of attempts so far. It allows a retry after 10 ms for 0, 1 and 2, and gives up
  // at 3 by returning nothing. The hub must already refuse to send at this point.
  settings.getRetryDelay = [&](int attempts, const std::string& error) -> std::optional<double> {
    EXPECT_FALSE(error.empty());
    EXPECT_FALSE(connection->Send("Echo"));
    attemptCounts.push_back(attempts);
    return attempts < 3 ? std::optional(0.01) : std::nullopt;
  };
  std::string token = "secret";
  // Reads the variable anew for each attempt, so that the test can make the token stale later on.
  settings.getToken = [&] { return ReturnToken(token); };
  HubConnection& hub = Connect();
  connection = &hub;
  hub.Send("Drop");
  ASSERT_TRUE(WaitFor("Connected"));
  EXPECT_EQ(attemptCounts, std::vector{0});
  events.clear();
  token = "stale";
  hub.Send("Drop");  // a connection that ends immediately doesn't reset the number of attempts
  ASSERT_TRUE(WaitFor("Disconnected"));
  EXPECT_EQ(events, (Events{"Reconnecting", "Disconnected"}));
  EXPECT_EQ(errors.back(), "wrong token");
  // The first 0 comes from the first drop. The second drop goes on with 1, as the connection in
  // between was too short to count; 1 and 2 lead to rejected attempts, and 3 ends the series.
  EXPECT_EQ(attemptCounts, (std::vector{0, 1, 2, 3}));
}

TEST_F(HubTest, StopsInEveryState) {
  // Holds back the token and thereby the connection. The last two cases do not set it themselves
  // but use the value from earlier rounds, so the order of the cases matters.
  core::CompletionSource<std::string> token;
  const struct {
    const char* name;
    std::function<void(HubConnection&)> reachState;
    Events events;
  } cases[] = {
      {"waiting for a token", [](HubConnection&) {}, {"Connecting", "Disconnected"}},
      {"connecting", [&](HubConnection&) { token.Set("secret"), loop.Step(); }, {"Connecting", "Disconnected"}},
      {"connected", [&](HubConnection&) { WaitFor("Connected"); }, {"Connecting", "Connected", "Disconnected"}},
      {"waiting to reconnect",
       [&](HubConnection& hub) { WaitFor("Connected"), hub.Send("Drop"), WaitFor("Reconnecting"); },
       {"Connecting", "Connected", "Reconnecting", "Disconnected"}},
  };
  settings.getToken = [&] { return token.Wait(); };
  // Leaves a pause of 0.1 seconds in which Stop() can catch the hub before it reconnects.
  settings.getRetryDelay = [](int, const std::string&) { return 0.1; };
  int connections = CountConnections();
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    events.clear();
    HubConnection& hub = MakeConnection();
    core::Task<std::string> start = hub.Start();
    test.reachState(hub);
    hub.Stop();
    EXPECT_EQ(hub.State(), HubState::Disconnected);
    EXPECT_EQ(events, test.events);
    EXPECT_FALSE(hub.Send("Echo"));
    // Starts again while the task of the first start still exists. The two must not be confused
    // when the token arrives.
    core::Task<std::string> second = hub.Start();
    token.Set("secret");
    EXPECT_EQ(Await(second), "");
    events.clear();
    // The condition is never true, so the loop simply runs for 0.2 seconds, twice the retry delay,
    // and a late retry would show up.
    RunUntil([] { return false; }, 0.2);
    EXPECT_EQ(events, Events{});  // the first start must not raise any more events
    hub.Destroy();
    EXPECT_EQ(events, Events{"Disconnected"});
    // Counts the open sockets of the process, on both the client's and the server's side. The
    // number has to return to the initial one, or a connection was left open.
    EXPECT_TRUE(RunUntil([&] { return CountConnections() == connections; }));
  }
}

TEST_F(HubTest, StopsWhileTheServerIsSilent) {
  PlainTcpServer silent("");
  settings.url = silent.Url();
  HubConnection& hub = MakeConnection();
  int connections = CountConnections();
  Start(hub.Start());
  // The silent server never accepts, and its listener is already part of the first count. An
  // additional socket therefore means that the client has begun to connect.
  ASSERT_TRUE(RunUntil([&] { return CountConnections() > connections; }));
  hub.Stop();
  EXPECT_TRUE(RunUntil([&] { return CountConnections() == connections; }, 0.5));
}

TEST_F(HubTest, SendsAllBeforeItStops) {
  std::atomic<int> receivedCount = 0;
  auto count = [&](const std::shared_ptr<HubPeer>&, const HubMessage& message) {
    // Adds 1 for "Count" and 0 for anything else that the handler is told.
    receivedCount += message.Target == "Count";
  };
  Server counter({.hubs = {{"/hub", {.onMessage = count}}}}, identity);
  settings.url = counter.Url("/hub");
  HubConnection& hub = Connect();
  for (int i = 0; i < 5; ++i) {
    hub.Send("Count");
  }
  // No frame has run since the messages were sent, so Stop() has to deliver what is still waiting.
  hub.Stop();
  EXPECT_TRUE(RunUntil([&] { return receivedCount == 5; }));
}

/// If the message stayed queued, a move that was reported as failed would arrive later.
TEST_F(HubTest, DiscardsUnsentMessagesOnTimeout) {
  std::atomic<bool> isDropped = false;
  auto onMessage = [&](const std::shared_ptr<HubPeer>&, const HubMessage& message) {
    // The handler also learns about the end of a connection, through a message with an error. A
    // reset, unlike an orderly close, throws away data that is still on its way. The flag stays
    // set, whatever later connections report.
    isDropped = isDropped || message.Error == "Connection reset by peer";
  };
  Server silent({.hubs = {{"/hub", {.onMessage = onMessage, .pingIntervalSeconds = 100}}}}, identity);
  settings.url = silent.Url("/hub");
  settings.serverTimeoutSeconds = 0.3;
  Connect();
  EXPECT_TRUE(RunUntil([&] { return isDropped.load(); }));
}

TEST_F(HubTest, ReportsStatesToAllInTheSameOrder) {
  HubConnection& hub = MakeConnection();
  // Stops the hub while Connected is still being announced. The observer below, which is called
  // later, must nevertheless hear of Connected before Disconnected.
  hub.StateChanged.Add(&hub, [&](HubState state, const std::string&) {
    if (state == HubState::Connected) {
      hub.Stop();
    }
  });
  std::vector<HubState> observedStates;
  hub.StateChanged.Add(&hub, [&](HubState state, const std::string&) { observedStates.push_back(state); });
  Start(hub.Start());
  ASSERT_TRUE(WaitFor("Disconnected"));
  EXPECT_EQ(observedStates, (std::vector{HubState::Connecting, HubState::Connected, HubState::Disconnected}));
}

TEST_F(HubTest, AnswersCalls) {
  HubConnection& hub = Connect();
  EXPECT_EQ(Await(hub.Invoke<std::vector<int>>("Echo", 1, 2)).value, (std::vector{1, 2}));
  EXPECT_EQ(Await(hub.Invoke("Echo", "Ann", HubState::Connected)).value.text, R"(["Ann","Connected"])");
  EXPECT_EQ(Await(hub.Invoke("Fail")).error, "no seat");
  // "Echo" returns the whole array [1], which cannot be read as a single number.
  EXPECT_NE(Await(hub.Invoke<int>("Echo", 1)).error, "");
  hub.Stop();
  EXPECT_EQ(Await(hub.Invoke("Echo")).error, "The hub is not connected");
}

TEST_F(HubTest, KeepsSeveralHandlersForAMethod) {
  HubConnection& hub = Connect();
  // Removes every handler of "Greet" while they are being called. For Ann both handlers run, for
  // Bob none is left, so there are three events: "Greet Ann", "Hello Ann" and the log line.
  hub.On("Greet", &hub, [&](std::string name) {
    events.push_back("Hello " + name);
    hub.Remove("Greet");
  });
  hub.Send("Say", MakeGreeting("Ann") + MakeGreeting("Bob"));
  ASSERT_TRUE(WaitFor("The hub called Greet, which has no handler"));
  EXPECT_EQ(events.size(), 3);
  EXPECT_EQ(events[1], "Hello Ann");
}

TEST_F(HubTest, SpreadsAFloodOverManyFrames) {
  HubConnection& hub = Connect();
  std::vector<int> receivedNumbers;
  hub.On("Count", &hub, [&](int number) {
    receivedNumbers.push_back(number);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  });
  std::string flood;
  for (int i = 0; i < 100; ++i) {
    flood += R"({"type":1,"target":"Count","arguments":[)" + std::to_string(i) + "]}\x1E";
  }
  hub.Send("Say", flood);
  std::size_t maxPerFrame = 0;
  // Compares the count with that of the previous check to find the most messages handled in
  // between. With fewer than 10 at a time, 100 messages need at least 12 rounds.
  ASSERT_TRUE(RunUntil([&, before = receivedNumbers.size()]() mutable {
    maxPerFrame = std::max(maxPerFrame, receivedNumbers.size() - before);
    before = receivedNumbers.size();
    return before == 100;
  }));
  EXPECT_LT(maxPerFrame, 10);
  EXPECT_TRUE(std::ranges::is_sorted(receivedNumbers));
}

TEST_F(HubTest, AppliesBackpressureToTheServer) {
  std::string greetings;
  for (int i = 0; i < 100; ++i) {
    greetings += MakeGreeting("Ann");
  }
  // Uses the socket without a HubConnection, so that messages pile up until the test takes them.
  auto socket = scope->Get<HubConnector>().Connect(settings, "secret");
  // Requests 30 times 100 greetings, or 3,000 messages, and gives them time to arrive while nobody
  // takes any.
  auto receiveFlood = [&] {
    for (int i = 0; i < 30; ++i) {
      socket->Send({.Type = HubMessageType::Invocation, .Target = "Say", .Arguments = WriteArguments(greetings)});
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
  };
  receiveFlood();
  std::size_t count = socket->TakeMessages().size();
  // Far fewer than 3,000 may be stored on the client's side. The rest has to wait and must arrive
  // once there is room, as the next check shows.
  EXPECT_LT(count, 1200);
  EXPECT_TRUE(RunUntil([&] { return (count += socket->TakeMessages().size()) > 3000; }));

  receiveFlood();
  socket->Close();
  // Gives up the test's own reference and only watches the socket. It must come to an end by
  // itself, although its queue may be full.
  std::weak_ptr<HubSocket> closingSocket = std::exchange(socket, nullptr);
  EXPECT_TRUE(RunUntil([&] { return closingSocket.expired(); }, 5)) << "nobody takes the remaining messages any more";
}

TEST_F(HubTest, DisconnectsAClientThatStopsReading) {
  std::atomic<bool> isDisconnected = false;
  Server other({.hubs = {{"/hub",
                          {.onMessage =
                               [&](const std::shared_ptr<HubPeer>& peer, const HubMessage& message) {
                                 isDisconnected = isDisconnected || message.Type == HubMessageType::Close;
                                 // Sends 2,500 greetings of 10,000 letters, about 25 MB, which the
                                 // client never takes. For other messages the condition is false
                                 // from the start.
                                 for (int i = 0; i < 2500 && message.Target == "Flood"; ++i) {
                                   peer->SendText(MakeGreeting(std::string(10'000, 'x')));
                                 }
                               },
                           .clientTimeoutSeconds = 0.5}}}},
               identity);
  settings.url = other.Url("/hub");
  settings.pingIntervalSeconds = 0.1;
  auto socket = scope->Get<HubConnector>().Connect(settings, "");
  socket->Send({.Type = HubMessageType::Invocation, .Target = "Flood"});
  EXPECT_TRUE(RunUntil([&] { return isDisconnected.load(); }, 30));
}

TEST_F(HubTest, ServesAnIndependentClient) {
  // The path is relative, so the test is also skipped if it runs in another folder.
  if (!std::filesystem::exists("node_modules/@microsoft/signalr")) {
    GTEST_SKIP() << "@microsoft/signalr is not installed";
  }
  TemporaryFolder folder;
  std::string file = folder / "server.pem";
  // The temporary stream is closed at the end of this statement, so the file is complete before
  // Node reads it as an additional trusted certificate.
  std::ofstream(file) << identity.certificate;
  std::string command =
      "NODE_EXTRA_CA_CERTS=" + file + " node source/tests/engine/net/signalr_client.mjs " + server.Url("/hub");
  EXPECT_EQ(std::system(command.c_str()), 0);
}

/// Injects random faults at random moments.
TEST_F(HubTest, SurvivesFaults) {
  // The seed differs in each run, so a failure may not repeat itself.
  std::mt19937 random{std::random_device()()};
  auto pick = [&](int count) { return static_cast<int>(random() % count); };
  settings.connectTimeoutSeconds = 0.2;
  settings.serverTimeoutSeconds = 0.2;
  settings.maxMessageBytes = 10'000;
  settings.getToken = [&] {
    // A tenth of the attempts get no token and a tenth of the others a stale one, which leaves
    // about 81 of 100 with the right token.
    return pick(10) == 0 ? FailToReturnToken() : ReturnToken(pick(10) == 0 ? "stale" : "secret");
  };
  settings.getRetryDelay = [&](int attempts, const std::string&) -> std::optional<double> {
    return attempts < 5 ? std::optional(pick(20) / 1000.0) : std::nullopt;
  };
  // A reference becomes empty when its hub is destroyed, and act() then fills the place with a new
  // hub.
  std::vector<core::WeakRef<HubConnection>> hubs(10);
  // Among them are a message without an end, an empty one, bytes that are not UTF-8, and 20,000
  // spaces, twice the permitted size.
  const std::string texts[] = {MakeGreeting("Ann"),
                               "{\"type\":",
                               "\x1E",
                               "{\"type\":7}\x1E",
                               "\xFF\x1E",
                               "{}\x1E",
                               std::string(20'000, ' '),
                               "{\"type\":7,\"allowReconnect\":true}\x1E"};
  const std::function<void(HubConnection&)> actions[] = {
      [](HubConnection& hub) { hub.Stop(); },
      [](HubConnection& hub) { hub.Destroy(); },
      [](HubConnection& hub) { hub.Send("Drop"); },
      [&](HubConnection& hub) { hub.Send("Say", texts[pick(std::size(texts))]); },
      [&](HubConnection& hub) { Start(hub.Invoke(pick(2) ? "Echo" : "Fail")); },
  };
  auto watch = [&](HubConnection& hub) {
    // Checks the order of states for each hub: Connecting comes directly after Disconnected and
    // nowhere else, and no state is announced twice in a row.
    hub.StateChanged.Add(&hub, [last = HubState::Disconnected](HubState state, const std::string&) mutable {
      bool isFirst = last == HubState::Disconnected;
      EXPECT_EQ(isFirst, state == HubState::Connecting);
      EXPECT_NE(state, last);
      last = state;
    });
  };
  // Called again and again by RunUntil(). It starts a hub that is disconnected and otherwise
  // disturbs it in one of ten cases. Returning false keeps it going for the full three seconds.
  auto act = [&] {
    core::WeakRef<HubConnection>& hub = hubs[pick(hubs.size())];
    if (!hub) {
      hub = &scope->Make<HubConnection>(settings);
      watch(*hub);
    }
    if (hub->State() == HubState::Disconnected) {
      Start(hub->Start());
    } else if (pick(10) == 0) {
      actions[pick(std::size(actions))](*hub);
    }
    return false;
  };
  RunUntil(act, 3);
  // After all the faults, a new hub must still connect. It gets a good token and more time, so
  // that neither chance nor a slow machine can make it fail.
  settings.getToken = [] { return ReturnToken("secret"); };
  settings.connectTimeoutSeconds = 5;
  EXPECT_EQ(Await(scope->Make<HubConnection>(settings).Start()), "");
}

}  // namespace

}  // namespace net
