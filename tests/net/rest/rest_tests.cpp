/*
 * Sends requests through the services of the client and checks the resulting status, the requests
 * that reached the server, and the reported events. Most tests choose a host, install handlers,
 * start calls and await them. Local variables captured by the handlers act as the state of the
 * server, so a request must end before the variables it uses do. Events accumulate between checks,
 * which is why some tests take them without comparing. Delays in responses create the overlaps
 * that the tests need, such as an account change during a request.
 */
#include "data/avatars.h"
#include "data/friends.h"
#include "data/gifts.h"
#include "data/player.h"
#include "data/rooms.h"
#include "data/sign_in.h"
#include "data/technical_works.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/methods/avatars_server_methods.h"
#include "net/rest/methods/gifts_server_methods.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "net/rest/methods/offers_server_methods.h"
#include "net/rest/methods/social_server_methods.h"
#include "net/rest/methods/technical_works_methods.h"
#include "net/rest/time_server_methods.h"
#include "net/rest/url.h"
#include "rest_test.h"

namespace client {

namespace {

struct Thing {
  // A minimal response. The servers spell its field "size", and an empty object is still a success
  // with the size 0.
  int Size = 0;

  JSON(Size)
};

/// Creates a token that expires in this many seconds. The client reads only its middle part.
std::string MakeToken(const std::string& prefix, std::int64_t lifetimeSeconds) {
  // The URL-safe Base64 alphabet, which tokens use: it ends with a hyphen and an underscore
  // instead of a plus and a slash.
  constexpr const char* Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
  std::string payload = "{\"exp\":" + std::to_string(UnixSeconds() + lifetimeSeconds) + "}";
  std::string text;
  unsigned bits = 0;
  int count = 0;
  for (unsigned char c : payload) {
    // Old bits move out at the top, which is harmless: at most 4 unused bits are left from before,
    // so only the lowest 12 are read.
    bits = bits << 8 | c;
    // Emits a digit for each 6 bits, highest first. The first byte, 01111011, gives 011110, which
    // is 30 or "e", and leaves 11. The next byte, 00100010, turns that into 110010, which is 50 or
    // "y".
    for (count += 8; count >= 6;) {
      count -= 6;
      text += Digits[bits >> count & 63];
    }
  }
  // The last 2 or 4 bits are filled up with zeros to form a digit. Tokens have no padding
  // characters.
  if (count > 0) {
    text += Digits[bits << (6 - count) & 63];
  }
  return prefix + "." + text + ".signature";
}

// Sends each case twice, once quietly. A quiet request hides only the toast: logouts, bans and
// popups concern the whole session and are still reported.
TEST_F(RestTest, MapsEveryStatus) {
  struct Case {
    net::Reply reply;
    RequestStatus status;
    std::string expectedLog;
  };
  // Continues an object whose closing brace was left out. A ban that ended in the past must not
  // lead to the ban screen, so a popup is expected instead of "forbid1".
  const std::string past = R"(,"endDate":"2001-01-01T00:00:00Z"})";
  // A bare "toast:" means that the response had no usable error key, as with an HTML page. The key
  // of a 400 can matter more than its status: a bad token causes a logout, other keys cause a
  // toast.
  const Case cases[] = {
      {{.body = R"({"size":3})"}, RequestStatus::Success, ""},
      {{.status = 204}, RequestStatus::Success, ""},
      {{.status = 302}, RequestStatus::ClientError, "toast:"},  // the request was not executed
      {{.body = "<html>"}, RequestStatus::DeserializationError, "toast:"},
      {{.status = 400, .body = R"({"key":"player_not_enough_chips"})"},
       RequestStatus::BadRequest,
       "toast:player_not_enough_chips"},
      {{.status = 400, .body = "<html>"}, RequestStatus::BadRequest, "toast:"},
      {{.status = 400, .body = R"({"key":"bad_jwt_token"})"}, RequestStatus::BadRequest, "logout"},
      {{.status = 401}, RequestStatus::Unauthorized, ""},
      {{.status = 403, .body = R"({"forbidReason":"Ban"})"}, RequestStatus::Forbidden, "forbid1"},
      {{.status = 403, .body = R"({"forbidReason":"Ban")" + past}, RequestStatus::Forbidden, "popup:StartupErrorPopup"},
      {{.status = 403}, RequestStatus::Forbidden, "toast:"},  // an error page of a proxy
      {{.status = 403, .body = R"({"forbidReason":"Exile"})"}, RequestStatus::Forbidden, "toast:"},
      {{.status = 404}, RequestStatus::NotFound, "toast:"},
      {{.status = 409, .body = R"({"key":"room_is_filled"})"}, RequestStatus::ClientError, "toast:room_is_filled"},
      {{.status = 429}, RequestStatus::RateLimitExceeded, "toast:rate_limit_exceeded"},
      {{.status = 503}, RequestStatus::ServerError, "toast:server_error"},
      {{.isTruncated = true}, RequestStatus::ClientError, "toast:ConnectionBroken"},
  };
  EXPECT_THROW(Await(scope->Get<RestService>().Get<Thing>("/thing")), std::logic_error);  // no server chosen yet
  ChooseHost();
  for (const Case& test : cases) {
    handlers["/thing"] = [&](const net::HttpRequest&) { return test.reply; };
    for (bool isQuiet : {false, true}) {
      // The position of the case makes each address unique. Otherwise the failures of one case
      // would count as repetitions of the previous ones, which delays requests and hides toasts.
      // The handler is still found, since the query is not part of its path.
      std::string url = "/thing?" + std::to_string(&test - cases) + (isQuiet ? "&quiet" : "");
      auto result = Await(scope->Get<RestService>().Query<Thing>({.url = url, .method = "GET", .isQuiet = isQuiet}));
      EXPECT_EQ(result.Status, test.status) << test.reply.status << test.reply.body;
      bool isReported = !isQuiet || !test.expectedLog.starts_with("toast");
      EXPECT_EQ(services.Take(), isReported ? test.expectedLog : "") << test.reply.status << test.reply.body;
    }
  }
  EXPECT_EQ(GetLastRequestHeader("Quarn-Fingerprint"), "device");
  EXPECT_EQ(GetLastRequestHeader("Quarn-Environment"), "unity_android_portal");
  EXPECT_EQ(GetLastRequestHeader("Tarsel-Game-Type"), "Quarn");

  CancellationSource stop;
  handlers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.delay = 2}; };
  Task<RequestResultOf<Thing>> call = scope->Get<RestService>().Get<Thing>("/thing", stop);
  // The condition is never true, so this simply runs frames for 0.05 seconds. The request is then
  // under way, and its response is still almost 2 seconds off.
  RunUntil([] { return false; }, 0.05);
  stop.Cancel();
  EXPECT_EQ(Await(call).Status, RequestStatus::Cancelled);
  EXPECT_EQ(services.Take(), "");
  // The cancelled call used the same address. It must not count as a failure, or this one would be
  // treated as a repetition and stay silent.
  handlers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.status = 500}; };
  Await(scope->Get<RestService>().Get<Thing>("/thing"));
  EXPECT_EQ(services.Take(), "toast:server_error") << "the first failure must be shown";
}

/// For example, a player must have an id.
TEST_F(RestTest, AResponseWithoutItsRequiredFieldsIsAFailure) {
  ChooseHost();
  // The three bodies are an object without fields, an explicit null and no content. They must not
  // turn into a player with default values.
  for (const char* body : {"{}", "null", ""}) {
    for (const char* path : {"/auth/player", "/auth/signIn", "/lobby/connectionData", "/time/currentTime"}) {
      handlers[path] = [=](const net::HttpRequest&) { return net::Reply{.body = body}; };
    }
    EXPECT_FALSE(Await(scope->Get<AuthServerMethods>().GetCurrentPlayer()).Success()) << body;
    EXPECT_FALSE(Await(scope->Get<AuthServerMethods>().SignIn("guest", "guest")).Success()) << body;
    EXPECT_FALSE(Await(scope->Get<TimeServerMethods>().GetServerTimeAsync())) << body;
    auto room = Await(scope->Get<LobbyServerMethods>().GetRoomConnectionData());
    EXPECT_FALSE(room.Item) << body;
    // Here null and an empty body mean that the player is in no room, which is a success without
    // an item. An empty object claims to be a room but lacks its fields, so it is an error.
    EXPECT_EQ(room.Success(), body != std::string("{}")) << "a player without a room is not an error";
  }
  // This response has no content, so the profile of the same player is served as well.
  handlers["/friends/abortFriendship"] = [](const net::HttpRequest&) { return net::Reply{.status = 204}; };
  handlers["/player/profile/7"] = [](const net::HttpRequest&) { return net::Reply{.body = R"({"friendStatus":5})"}; };
  auto friendship = Await(scope->Get<SocialServerMethods>().AbortFriendship(7));
  EXPECT_EQ(friendship.value().Status, data::FriendStatus::FriendshipAborted);
}

// Both keys say that the offer is already gone, which is what the player wanted. The client must
// turn these errors into a success and show nothing.
TEST_F(RestTest, RejectingAnOfferTwiceIsNoFailure) {
  ChooseHost();
  auto& offers = scope->Get<OffersServerMethods>();
  for (const char* key : {"offers_already_rejected", "offer_not_assigned"}) {
    for (const char* action : {"reject", "markAsSeen"}) {
      // Gives paths such as "/offers/lobby/reject/vip".
      handlers["/offers/lobby/" + std::string(action) + "/vip"] = [=](const net::HttpRequest&) {
        return net::Reply{.status = 400, .body = R"({"key":")" + std::string(key) + "\"}"};
      };
    }
    EXPECT_TRUE(Await(offers.RejectOffer("vip", {})).Success());
    EXPECT_TRUE(Await(offers.MarkOfferAsSeen("vip", {})).Success());
  }
  EXPECT_EQ(services.Take(), "");
}

/// Lists keep retrying until they have loaded, and must not show a toast each time.
TEST_F(RestTest, ARepeatedFailureIsReportedOnce) {
  ChooseHost();
  handlers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.status = 500}; };
  auto fetch = [this](const char* url) { Await(scope->Get<RestService>().Get<Thing>(url)); };
  for (int i = 0; i < 3; ++i) {
    // The three failures follow each other immediately, so they look like automatic retries and
    // give one toast in total.
    fetch("/thing?page=1");
  }
  EXPECT_EQ(services.Take(), "toast:server_error");
  Await(Delay(1));
  fetch("/thing?page=1");
  EXPECT_EQ(services.Take(), "toast:server_error") << "the player has tried again, so the failure must be shown again";
  // Failures are remembered by address including the query, so another page gets its own toast
  // right away.
  fetch("/thing?page=2");
  EXPECT_EQ(services.Take(), "toast:server_error");
  for (int i = 0; i < 2; ++i) {
    Await(scope->Get<RestService>().SendIdempotent({.url = "/thing?page=1"}));
    EXPECT_EQ(services.Take(), "toast:server_error") << "failures of the player's own actions must always be shown";
  }

  services.isPlayerActing = false;
  fetch("/thing?page=3");
  EXPECT_EQ(services.Take(), "") << "the player did not cause this request";
  services.isPlayerActing = true;
  // The silent failure just before must not count as shown. Otherwise the player would get no
  // explanation for this one.
  fetch("/thing?page=3");
  EXPECT_EQ(services.Take(), "toast:server_error");
}

// Measures on the clock of the loop how long each of six failing requests takes. The clock is
// moved by the steps, so waits of several seconds pass quickly.
TEST_F(RestTest, BacksOffFromAFailingServer) {
  ChooseHost();
  auto fetchRepeatedly = [this](const std::string& url, const net::Reply& reply, double step) {
    handlers["/thing"] = [&](const net::HttpRequest&) { return reply; };
    std::vector<double> delays;
    for (int i = 0; i < 6; ++i) {
      double start = loop.RealTime.Now();
      auto request = scope->Get<RestService>().Get<Thing>(url);
      loop.Step(0.5);
      while (!request.IsDone()) {
        // With a step of 0 the clock stands still after the first half second. A request that is
        // still waiting then never ends, so an unwanted delay shows up as a hanging test instead
        // of a failed check.
        loop.Step(step);
        // The network has to be advanced separately, because the step moves only the loop.
        network.Advance(0.001);
      }
      delays.push_back(loop.RealTime.Now() - start);
    }
    // Drops the toasts, which do not matter here.
    services.Take();
    return delays;
  };
  std::vector<double> delays = fetchRepeatedly("/thing?1", {.body = "<html>"}, 0.05);
  // The wait doubles with each further failure: about 1, 2 and 4 seconds from the third request
  // on. The limits are slightly lower to allow for rounding to steps.
  EXPECT_GT(delays[2], 0.9);
  EXPECT_GT(delays[3], 1.9);
  EXPECT_GT(delays[4], 3.9);
  fetchRepeatedly("/thing?2", {.isTruncated = true},
                  0);  // no delay, so that everything loads immediately after reconnecting
}

// The server time helps to tell whether a token has expired. If it cannot be loaded, calls must go
// ahead without it instead of waiting for it.
TEST_F(RestTest, NoCallWaitsForAMissingServerTime) {
  ChooseHost();
  handlers["/time/currentTime"] = [](const net::HttpRequest&) { return net::Reply{.status = 404}; };
  handlers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.body = "{}"}; };
  auto& rest = scope->Get<AuthorizedRestService>();
  // Valid for an hour, so no refresh adds to the measured time.
  rest.SetToken(MakeToken("t", 3600), "r");
  double begin = Loop::Current().RealTime.Now();
  for (int i = 0; i < 4; ++i) {
    EXPECT_TRUE(Await(rest.Get<Thing>("/thing")).Success());
  }
  EXPECT_LT(Loop::Current().RealTime.Now() - begin, 0.3);
  Await(Delay(1));  // until the last request has ended
}

// A 429 response with a site key opens a captcha, and the request is sent again with the proof in
// a header.
TEST_F(RestTest, ACaptchaProofAllowsOneCall) {
  ChooseHost();
  handlers["/thing"] = [](const net::HttpRequest& request) {
    auto isProof = [](const auto& header) { return header.first == "Quarn-Captcha" && header.second == "proof"; };
    bool isAllowed = std::ranges::any_of(request.headers, isProof);
    return isAllowed ? net::Reply{.body = R"({"size":1})"}
                     : net::Reply{.status = 429, .headers = {{"Quarn-Captcha-SiteKey", "site-1"}}};
  };
  auto call = [&] {
    return Await(scope->Get<RestService>().SendIdempotent<Thing>({.url = "/thing", .canShowCaptcha = true})).Status;
  };
  // No proof has been set yet, so the call fails. The log has one captcha and one toast: a further
  // refusal must not open another captcha, or the player could be caught in a loop.
  EXPECT_EQ(call(), RequestStatus::RateLimitExceededWithCaptcha);
  EXPECT_EQ(services.Take(), "captcha:site-1 toast:");
  services.captchaProof = "wrong";
  EXPECT_EQ(call(), RequestStatus::RateLimitExceededWithCaptcha);
  EXPECT_EQ(services.Take(), "captcha:site-1 toast:");
  services.captchaProof = "proof";
  EXPECT_EQ(call(), RequestStatus::Success);
  handlers["/thing"] = [](const net::HttpRequest&) {
    return net::Reply{.status = 429, .headers = {{"Quarn-Captcha-SiteKey", "\"><script>"}}};
  };
  // Removes the captcha of the successful call from the log, so the next check sees only the last
  // call.
  services.Take();
  call();
  EXPECT_EQ(services.Take(), "toast:");  // an invalid key is not inserted into a page
}

// Simultaneous calls with an outdated token must wait for a common refresh. Each refresh replaces
// the refresh token too, so a second one with the old token would be refused.
TEST_F(RestTest, AllCallsShareOneTokenRefresh) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  int refreshes = 0;
  handlers["/auth/refresh"] = [&](const net::HttpRequest& request) {
    // Checks that the newest refresh token is sent: "r0" at first, then "r1". The counter grows
    // only afterwards, so the response carries the next number.
    EXPECT_NE(request.content->bytes.find("\"refreshToken\":\"r" + std::to_string(refreshes)), std::string::npos);
    ++refreshes;
    std::string token = MakeToken("t" + std::to_string(refreshes), 3600);
    // The delay keeps the refresh running while the other calls arrive and have to join it.
    return net::Reply{.body = R"({"token":")" + token + R"(","refreshToken":"r)" + std::to_string(refreshes) + R"("})",
                      .delay = 0.05};
  };
  std::string allowed;  // prefix of the valid token
  handlers["/thing"] = [&](const net::HttpRequest& request) {
    // Tokens start with their prefix, so "Bearer t1" accepts the token of the first refresh and
    // rejects the older "t0".
    auto isGood = [&](const auto& header) { return header.second.starts_with("Bearer " + allowed); };
    return net::Reply{.status = std::ranges::any_of(request.headers, isGood) ? 200 : 401};
  };
  auto callConcurrently = [&] {
    std::vector<Task<RequestResultOf<Thing>>> calls;
    for (int i = 0; i < 5; ++i) {
      // All five are started before the first is awaited, because otherwise they would run one
      // after another and share nothing.
      calls.push_back(rest.Get<Thing>("/thing"));
    }
    for (auto& call : calls) {
      EXPECT_TRUE(Await(call).Success());
    }
  };

  // With 70 seconds left the token is used as it is, and with 59 seconds, below, it is renewed
  // before the calls are sent. The limit lies between the two.
  rest.SetToken(MakeToken("t0", 70), "r0");
  allowed = "t0";
  callConcurrently();
  EXPECT_EQ(refreshes, 0);
  rest.SetToken(MakeToken("t0", 59), "r0");  // about to expire
  allowed = "t1";
  callConcurrently();
  EXPECT_EQ(refreshes, 1);
  allowed = "t2";  // the server no longer accepts the current one
  // The token still looks valid to the client, so the calls are sent and get a 401. They must then
  // share one refresh and be repeated.
  callConcurrently();
  EXPECT_EQ(refreshes, 2);
  EXPECT_EQ(services.RefreshToken(), "r2");

  // No token matches this, so even a renewed one is refused. The client must give up after one
  // repetition instead of refreshing forever.
  allowed = "nobody";
  std::size_t before = receivedRequests.size();
  EXPECT_EQ(Await(rest.Get<Thing>("/thing")).Status, RequestStatus::Unauthorized);
  EXPECT_EQ(receivedRequests.size() - before, 3u);  // the request, a refresh, and the request again
  EXPECT_EQ(services.Take(), "toast:server_error");
}

// Each reply arrives after the account has changed. Applying it would overwrite the new tokens or
// log out the wrong player, so the refresh must end as cancelled and leave no trace.
TEST_F(RestTest, ALateRefreshDoesNotAffectAnotherAccount) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  auto refresh = [&] { return Await(rest.TryRefreshTokenIfNeeded(true)).Success(); };
  for (net::Reply reply : {net::Reply{.body = R"({"token":"late","refreshToken":"late"})"}, net::Reply{.status = 401},
                           net::Reply{.status = 400, .body = R"({"key":"refresh_token_session_deactivated"})"},
                           net::Reply{.status = 400, .body = R"({"key":"player_does_not_exist"})"}}) {
    reply.delay = 0.05;
    handlers["/auth/refresh"] = [reply](const net::HttpRequest&) { return reply; };
    rest.SetToken("old", "old");
    auto refresh = rest.TryRefreshTokenIfNeeded(true);
    // The refresh is still waiting for its delayed reply here.
    rest.SetToken("new", "new");
    EXPECT_EQ(Await(refresh).Status, RequestStatus::Cancelled);
    EXPECT_EQ(services.Token(), "new");
  }
  EXPECT_EQ(services.Take(), "");
  // The handler of the last case is still installed. The same reply that was ignored above now
  // ends the session, since no other account has signed in meanwhile.
  EXPECT_FALSE(refresh());  // this response belongs to the current account
  EXPECT_EQ(services.Take(), "logout");
  EXPECT_EQ(services.Token(), "");
  EXPECT_EQ(Await(rest.GetToken()), "");

  handlers["/auth/refresh"] = [&](const net::HttpRequest&) { return net::Reply{}; };  // a success without a token
  rest.SetToken("good", "good");
  // An empty success must count as a failure, or it would replace working tokens with empty ones.
  EXPECT_FALSE(refresh());
  EXPECT_EQ(services.Token(), "good");

  handlers["/auth/refresh"] = [&](const net::HttpRequest&) {
    return net::Reply{.status = 400, .body = R"({"key":"refresh_token_not_found"})"};
  };
  rest.SetToken("other", "other");
  // Starts with a different value, so that the "-1" expected below must come from this refresh.
  services.Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, "");
  // Drops whatever the failed refresh above has reported.
  services.Take();
  EXPECT_FALSE(refresh());
  EXPECT_EQ(services.Take(), "logout");
  EXPECT_EQ(services.PlayerSave().UsedLegacyAccessTokenUserId, "-1");
}

// A 401 or 500 from the refresh does not prove that the session has ended. The player stays signed
// in, in contrast to the explicit error keys in the test above.
TEST_F(RestTest, AFailingServerEndsNoSession) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  services.isPlayerActing = false;
  for (int status : {401, 500}) {
    int refreshes = 0;
    handlers["/auth/refresh"] = [&](const net::HttpRequest&) {
      ++refreshes;
      return net::Reply{.status = status};
    };
    // The status serves as the refresh token, so the second round starts with another token and is
    // not held back by the failure of the first.
    rest.SetToken("good", std::to_string(status));
    for (int i = 0; i < 10; ++i) {
      // The first attempt asks the server. The other nine follow at once and must fail without a
      // request.
      EXPECT_FALSE(Await(rest.TryRefreshTokenIfNeeded(true)).Success());
    }
    EXPECT_EQ(refreshes, 1) << "hubs and lists retry immediately, but must not cause more refreshes";
    EXPECT_EQ(services.Take(), "");
    EXPECT_EQ(services.Token(), "good");
  }
}

/// The response arrives after another player has signed in.
TEST_F(RestTest, ResponsesToThePreviousPlayerAreIgnored) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  for (net::Reply reply : {net::Reply{.status = 401}, net::Reply{.status = 403, .body = R"({"forbidReason":"Ban"})"},
                           net::Reply{.status = 400, .body = R"({"key":"refresh_token_session_deactivated"})"},
                           net::Reply{.status = 400, .body = R"({"key":"player_does_not_exist"})"}}) {
    reply.delay = 0.2;
    int receivedCalls = 0;
    handlers["/auth/player"] = [&](const net::HttpRequest&) {
      ++receivedCalls;
      return reply;
    };
    rest.SetToken("first", "first");
    auto call = scope->Get<AuthServerMethods>().GetCurrentPlayer();
    // The account may change only after the server has received the request. If it changed
    // earlier, the request would be sent for the second player, and the test would check nothing.
    RunUntil([&] { return receivedCalls > 0; });
    rest.SetToken("second", "second");
    EXPECT_EQ(Await(call).Status, RequestStatus::Cancelled);
    // In particular, the 401 must not lead to a refresh and a repetition with the new token.
    EXPECT_EQ(receivedCalls, 1) << "the request must not be repeated as another player";
    EXPECT_EQ(services.Take(), "");
    EXPECT_EQ(services.Token(), "second");
  }
}

/// An error about another player does not end the session.
TEST_F(RestTest, ADeletedPlayerIsLoggedOut) {
  ChooseHost();
  // Both paths return the same error, but only the first is about the signed-in player. The same
  // key therefore causes a toast in one case and a logout in the other.
  for (const char* path : {"/auth/player", "/thing"}) {
    handlers[path] = [](const net::HttpRequest&) {
      return net::Reply{.status = 400, .body = R"({"key":"player_does_not_exist"})"};
    };
  }
  Await(scope->Get<AuthorizedRestService>().Get<Thing>("/thing"));
  EXPECT_EQ(services.Take(), "toast:player_does_not_exist");
  EXPECT_FALSE(Await(scope->Get<AuthServerMethods>().GetCurrentPlayer()).Success());
  EXPECT_EQ(services.Take(), "logout");
}

// The first upload gets a 401, which causes a refresh and a second upload. The form must be built
// again or kept, because a body that was already consumed would arrive empty.
TEST_F(RestTest, UploadsAreResentCompletely) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  rest.SetToken(MakeToken("t0", 3600), "r0");
  handlers["/auth/refresh"] = [&](const net::HttpRequest&) {
    return net::Reply{.body = R"({"token":")" + MakeToken("t1", 3600) + R"(","refreshToken":"r1"})"};
  };
  std::vector<std::string> bodies;
  handlers["/avatars/addPhoto"] = [&](const net::HttpRequest& request) {
    // The boundary follows the equals sign in the content type. It may differ between the two
    // uploads, so it is replaced by a fixed character to make the bodies comparable.
    std::string boundary = request.content->type.substr(request.content->type.find('=') + 1);
    std::string body = request.content->bytes;
    for (std::size_t at; (at = body.find(boundary)) != std::string::npos;) {
      body.replace(at, boundary.size(), "|");
    }
    bodies.push_back(body);
    // The body has just been added, so a size of 1 means the first upload.
    return bodies.size() == 1 ? net::Reply{.status = 401} : net::Reply{.body = R"({"photoId":17})"};
  };
  auto result = Await(scope->Get<AvatarsServerMethods>().AddPhotoAsync("picture", 0));
  EXPECT_EQ(result.Item.PhotoId, 17);
  ASSERT_EQ(bodies.size(), 2u);
  EXPECT_EQ(bodies[0], bodies[1]);
  // The bodies are equal, so finding the picture in the first one shows that the second has it
  // too. The empty line separates the headers of the part from its content.
  EXPECT_NE(bodies[0].find("name=\"photo\"; filename=\"photo.jpeg\"\r\n\r\npicture"), std::string::npos);
}

/// Each outcome consists of the result, the number of requests, and the toast.
TEST_F(RestTest, AChangeEndsOnceItsOutcomeIsKnown) {
  ChooseHost();
  auto& rest = scope->Get<RestService>();
  // These replies are the basic outcomes: the change was made, the connection broke so that nobody
  // knows, it had been made before, and it was refused with an error that the caller handles
  // itself.
  const net::Reply good{.body = R"({"size":3})"};
  const net::Reply lost{.isTruncated = true};
  const net::Reply alreadyDone{.status = 400, .body = R"({"key":"already"})"};
  const net::Reply busy{.status = 400, .body = R"({"key":"busy"})"};
  int lostChanges = 0;
  rest.ChangeOutcomeUnknown.Add(&rest, [&] { ++lostChanges; });
  struct Case {
    std::vector<net::Reply> replies;  // the server repeats the last one
    // Sending again is harmless for such a call, so it is repeated while the outcome is unknown.
    std::string idempotentOutcome;
    // Such a call is sent once. If its outcome is unknown, the client asks a function for it,
    // which here returns 7, so a 7 shows that the function was used.
    std::string onceOutcome;  // if `findOutcome` returns a thing of size 7
    std::string notDoneOutcome;
  };
  // Errors 502 and 504 leave open whether the change was made, so they are treated like a lost
  // connection. A 503 counts as not executed: it is shown at once, without a repetition or a
  // search. An "already" error is a success without an item, hence the size 0.
  for (const Case& test : {
           Case{{good}, "3 after 1 ", "3 after 1 ", "3 after 1 "},
           {{lost, good}, "3 after 2 ", "7 after 1 ", "not_done after 1 toast:not_done"},
           {{{.status = 502}, {.status = 504}, good}, "3 after 3 ", "7 after 1 ", "not_done after 1 toast:not_done"},
           {{lost, alreadyDone}, "0 after 2 ", "7 after 1 ", "not_done after 1 toast:not_done"},
           {{alreadyDone}, "0 after 1 ", "0 after 1 ", "0 after 1 "},
           {{{.body = "<html>"}}, "- after 1 toast:", "7 after 1 ", "not_done after 1 toast:not_done"},
           {{busy}, "busy after 1 ", "busy after 1 ", "busy after 1 "},
           {{{.status = 413, .body = "<html>"}},  // a proxy rejects a large photo
            " after 1 toast:",
            "unexpected_error after 1 toast:unexpected_error",
            "unexpected_error after 1 toast:unexpected_error"},
           {{{.status = 503}, good},
            "- after 1 toast:server_error",
            "- after 1 toast:server_error",
            "- after 1 toast:server_error"},
           {{lost}, "ConnectionBroken after 4 toast:ConnectionBroken", "7 after 1 ", "not_done after 1 toast:not_done"},
       }) {
    // Counts the requests of one call and joins everything into a text, such as "3 after 2 ". The
    // space at the end remains when there is no toast. The handler refers to the local counter, so
    // the call has to finish in here.
    auto run = [&](auto call) {
      int receivedCalls = 0;
      handlers["/thing"] = [&](const net::HttpRequest&) {
        // Takes the replies in order and stays at the last one, so a single lost reply means that
        // the connection breaks each time. The idempotent call then gives up after 4 requests.
        return test.replies[std::min<std::size_t>(receivedCalls++, test.replies.size() - 1)];
      };
      auto task = call(RestCall{.url = "/thing", .alreadyDoneErrors = {"already"}, .handledErrors = {"busy"}});
      while (!task.IsDone()) {
        loop.Step(0.05);  // shortens the delays between retries
      }
      RequestResultOf<Thing> result = task.Result();
      std::string outcome = result.Success() ? std::to_string(result.Item.Size)
                            : result.Error   ? result.Error->Key
                                             : "-";
      return outcome + " after " + std::to_string(receivedCalls) + " " + services.Take();
    };
    auto find = [](RequestResultOf<Thing> found) {
      // Returns a function whose task is already completed with a copy of the result.
      return [found] {
        CompletionSource<RequestResultOf<Thing>> source;
        source.Set(found);
        return source.Wait();
      };
    };
    SCOPED_TRACE(test.idempotentOutcome);
    EXPECT_EQ(run([&](RestCall call) { return rest.SendIdempotent<Thing>(call); }), test.idempotentOutcome);
    EXPECT_EQ(run([&](RestCall call) {
                return rest.SendOnceOrFindOutcome<Thing>(call, find(RequestResultOf<Thing>::CreateSuccess({7})));
              }),
              test.onceOutcome);
    EXPECT_EQ(run([&](RestCall call) { return rest.SendOnceOrFindOutcome<Thing>(call, find(ChangeNotMadeError())); }),
              test.notDoneOutcome);
  }
  // This comes from the idempotent call of the last case, which lost all its responses. The other
  // calls learned their outcome from a response or from the search.
  EXPECT_EQ(lostChanges, 1);
  handlers["/event"] = [&](const net::HttpRequest&) { return lost; };
  auto event = rest.SendIdempotent({.url = "/event", .isQuiet = true, .hasVisibleEffect = false});
  while (!event.IsDone()) {
    loop.Step(0.05);
  }
  EXPECT_EQ(lostChanges, 1) << "a lost request without a visible effect must not cause a reload";
}

/// If the action were repeated, the player would pay twice.
TEST_F(RestTest, ARepeatedActionAfterAnErrorIsNotDoneTwice) {
  // A gift whose outcome is unknown must stay pending, so that pressing the button again looks for
  // the first gift instead of paying for another. The result 3 means that the server received a
  // new gift, and 7 that an earlier one was found.
  ChooseHost();
  int receivedCalls = 0;
  handlers["/gift"] = [&](const net::HttpRequest&) {
    return ++receivedCalls == 1 ? net::Reply{.isTruncated = true} : net::Reply{.body = R"({"size":3})"};
  };
  bool isConnected = false;
  int searches = 0;
  auto& rest = scope->Get<AuthorizedRestService>();
  rest.SetToken("first", "first");
  auto sendGift = [&](std::vector<net::FormPart> form = {}) {
    auto task = rest.SendOnceOrFindOutcome<Thing>({.url = "/gift", .form = std::move(form)}, [&] {
      CompletionSource<RequestResultOf<Thing>> outcome;
      // The search fails in two ways, in turn: an odd search gets an error 400 and an even one a
      // 404. Neither of them answers whether the gift was sent.
      RequestResultOf<Thing> nothing =
          ++searches % 2 == 0 ? RequestResult::CreateNotFound() : RequestResult::CreateBadRequest({.Key = "busy"});
      outcome.Set(isConnected ? RequestResultOf<Thing>::CreateSuccess({7}) : nothing);
      return outcome.Wait();
    });
    while (!task.IsDone()) {
      loop.Step(0.05);
    }
    RequestResultOf<Thing> result = task.Result();
    return result.Success() ? result.Item.Size : 0;
  };
  EXPECT_EQ(sendGift(), 0);
  EXPECT_EQ(sendGift(), 0) << "the outcome is still unknown";
  // The third search succeeds. The counter below proves that the gift itself was sent only once.
  isConnected = true;
  EXPECT_EQ(sendGift(), 7);
  EXPECT_EQ(receivedCalls, 1);
  // The pending gift is settled now, so an equal request is no longer a repetition.
  EXPECT_EQ(sendGift(), 3) << "this is a new gift";

  isConnected = false;
  // Starting from 0 again makes the next request lose its response, which leaves another gift
  // pending.
  receivedCalls = 0;
  EXPECT_EQ(sendGift(), 0);
  rest.SetToken("second", "second");
  isConnected = true;
  EXPECT_EQ(sendGift(), 3) << "this gift is from another player";

  isConnected = false;
  receivedCalls = 0;
  EXPECT_EQ(sendGift({{"photo", "cat"}}), 0);
  isConnected = true;
  // The address is the same, but the form differs. Looking for the outcome of the first photo
  // would return 7 here, and the second photo would be lost.
  EXPECT_EQ(sendGift({{"photo", "dog"}}), 3) << "this request has another photo";
}

// Two equal gifts are sent at almost the same time, and only the first arrives. The search for the
// second finds a matching gift in the list, but that one already belongs to the first call, so the
// second must report that it was not sent.
TEST_F(RestTest, ASecondGiftIsNotMistakenForTheFirst) {
  ChooseHost();
  std::string sentGift;
  handlers["/gifts/send"] = [&](const net::HttpRequest&) {
    if (!sentGift.empty()) {
      return net::Reply{.status = 502};  // the second gift is not sent
    }
    // The current time of the device makes the gift look recent enough for either call.
    sentGift = R"({"giftId":"rose","fromPlayer":{"id":1},"giftedAtTimestamp":)" +
               std::to_string(scope->Get<TimeService>().DeviceTimestampMs()) + "}";
    return net::Reply{};
  };
  handlers["/gifts/list"] = [&](const net::HttpRequest&) {
    return net::Reply{.body = R"({"gifts":[)" + sentGift + "]}"};
  };
  auto& gifts = scope->Get<GiftsServerMethods>();
  auto first = gifts.SendGift(5, "rose", 1);
  auto second = gifts.SendGift(5, "rose", 1);
  EXPECT_TRUE(Await(first).Success());
  EXPECT_TRUE(Await(second).HasError("not_done"));
}

// Uploads photos over a connection that breaks at times. The server numbers the photos, so the
// returned id shows whether an attempt was uploaded again or recognized as already there. The
// search compares the newest photo in the profile with the last known id.
TEST_F(RestTest, ARetriedUploadAddsOnePhoto) {
  struct Attempt {
    const char* photo;
    int lastKnownPhotoId;
    // Whether the server stores the photo, which is independent of the response getting lost.
    bool isReceived;
    bool isResponseLost;  // because the connection breaks
    // The expected id, or 0 if the outcome stays unknown.
    int id;
  };
  ChooseHost();
  Attempt attempt;
  int photos = 0;
  handlers["/avatars/addPhoto"] = [&](const net::HttpRequest&) {
    // Counts the photo even if the response is lost, as the server has stored it by then.
    photos += attempt.isReceived ? 1 : 0;
    return net::Reply{.body = R"({"photoId":)" + std::to_string(photos) + "}", .isTruncated = attempt.isResponseLost};
  };
  handlers["/player/profile"] = [&](const net::HttpRequest&) {
    return net::Reply{.body = R"({"photos":[{"id":)" + std::to_string(photos) + "}]}",
                      .isTruncated = attempt.isResponseLost};
  };
  // The first cat is stored as 1, but its response is lost. The retry finds 1, which is above the
  // last known 0, and uploads nothing. A second upload would have returned 2.
  for (const Attempt& each : {Attempt{"cat", 0, true, true, 0},
                              {"cat", 0, true, false, 1},
                              {"dog", 1, false, true, 0},
                              {"cow", 1, true, false, 2},
                              {"dog", 2, true, false, 3},
                              {"cat", 3, false, true, 0},
                              {"cow", 3, true, true, 0},
                              {"cat", 3, true, false, 5}}) {
    attempt = each;
    EXPECT_EQ(
        Await(scope->Get<AvatarsServerMethods>().AddPhotoAsync(attempt.photo, attempt.lastKnownPhotoId)).Item.PhotoId,
        attempt.id);
  }
}

/// The response to the first selection was lost, and the player has selected another avatar since then.
TEST_F(RestTest, AnEarlierAvatarCanBeSelectedAgain) {
  ChooseHost();
  bool isConnectionLost = true;
  int changes = 0;
  handlers["/avatars/selectAvatar"] = [&](const net::HttpRequest&) {
    // A selection during the broken connection does not reach the player's profile, so the number
    // counts the real changes.
    changes += isConnectionLost ? 0 : 1;
    return net::Reply{.body = R"({"avatarBaseUrl":")" + std::to_string(changes) + "\"}",
                      .isTruncated = isConnectionLost};
  };
  handlers["/player/profile"] = [&](const net::HttpRequest&) {
    return net::Reply{.body = R"({"avatarUrl":")" + std::to_string(changes) + "\"}", .isTruncated = isConnectionLost};
  };
  // The last argument is the avatar that the client knew before the selection. A different one in
  // the profile suggests that a change was made.
  auto select = [&](int photo, const char* lastKnownAvatar) {
    return Await(scope->Get<AvatarsServerMethods>().SelectAvatarAsync(photo, {}, lastKnownAvatar)).Item.AvatarBaseUrl;
  };
  EXPECT_EQ(select(7, "0"), "");
  isConnectionLost = false;
  EXPECT_EQ(select(8, "0"), "1");
  // The first selection of 7 is still unresolved, and the profile has changed from "0" to "1"
  // since then. That change was the selection of 8, so 7 must be sent again, which gives "2".
  EXPECT_EQ(select(7, "1"), "2");
}

// A query that overlaps with a change may return old data and has to be repeated, while changes
// are sent one after another in the order of the player's choices.
TEST_F(RestTest, OutdatedResponsesAreDropped) {
  ChooseHost();
  auto& rest = scope->Get<RestService>();
  std::string hat = "none";
  std::string order;
  handlers["/hat"] = [&](const net::HttpRequest& request) {
    std::string hatId = request.url.substr(request.url.find('=') + 1);
    order += hatId;
    hat = hatId;
    // Only the very first request loses its response, so it is repeated while the second choice is
    // waiting.
    return net::Reply{.isTruncated = order.size() == 1};
  };
  handlers["/size"] = [&](const net::HttpRequest&) {
    // The size is computed when the request arrives. The first query therefore contains 0, and the
    // delay keeps it on its way until the hats have changed.
    return net::Reply{.body = R"({"size":)" + std::to_string(order.size()) + "}", .delay = order.empty() ? 0.3 : 0};
  };
  auto sizeRequest = rest.Get<Thing>("/size");
  RunUntil([] { return false; }, 0.1);
  auto first = rest.SendIdempotent({.url = "/hat?id=a"});
  auto second = rest.SendIdempotent({.url = "/hat?id=b"});
  EXPECT_TRUE(Await(first).Success());
  EXPECT_TRUE(Await(second).Success());
  // Sending b before the repetition of a would give "aba", and the server would end up with the
  // older choice.
  EXPECT_EQ(order, "aab");  // the last choice wins
  std::vector<Task<RequestResult>> calls;
  for (const char* id : {"c", "d", "e"}) {
    // Requests with the same key replace each other while they wait. The first one is already
    // being sent, so c is kept, d is overtaken by e and gets cancelled.
    calls.push_back(rest.SendIdempotent({.url = std::string("/hat?id=") + id, .coalescingKey = "hat"}));
  }
  EXPECT_TRUE(Await(calls[2]).Success());
  EXPECT_EQ(calls[1].Result().Status, RequestStatus::Cancelled);
  EXPECT_EQ(order, "aabce") << "a request that was overtaken while it waited must not be sent";
  // The first response would have been 0, so a larger size shows that the query was repeated after
  // the changes.
  EXPECT_GT(Await(sizeRequest).Item.Size, 0);
}

TEST_F(RestTest, OnlyQueriesWhoseDataHasChangedAreRepeated) {
  ChooseHost();
  auto& rest = scope->Get<RestService>();
  std::map<std::string, int> requestCounts;
  for (const char* path : {"/chats/all", "/shop"}) {
    handlers[path] = [&requestCounts, path](const net::HttpRequest&) {
      // Both queries take 0.2 seconds, so they are still running when the data changes after 0.1
      // seconds. The count in the response tells how often each was sent.
      return net::Reply{.body = R"({"size":)" + std::to_string(++requestCounts[path]) + "}", .delay = 0.2};
    };
  }
  auto chats = rest.Get<Thing>("/chats/all");
  auto shop = rest.Get<Thing>("/shop");
  RunUntil([] { return false; }, 0.1);
  // The argument is the beginning of the affected paths, so the shop is left alone.
  rest.InvalidateQueries("/chats/");
  EXPECT_EQ(Await(chats).Item.Size, 2);
  EXPECT_EQ(Await(shop).Item.Size, 1) << "otherwise, many messages would delay everything else";
}

// A quick error must not win against a slower but working server. If no host responds properly,
// the first one in the list is used, even if nothing listens there.
TEST_F(RestTest, TheFirstServerToRespondIsChosen) {
  net::TestServer failingServer(
      network,
      {.handlers = {{"/api/v1/time/currentTime", [](const net::HttpRequest&) { return net::Reply{.status = 500}; }}}});
  net::TestServer slowServer(network, {.handlers = {{"/api/v1/time/currentTime", [](const net::HttpRequest&) {
                                                       return net::Reply{.body = R"({"timestamp":1})", .delay = 1};
                                                     }}}});
  struct Case {
    std::vector<std::string> hosts;
    std::string chosen;
  };
  const std::string good = HostOf(server);
  for (const Case& test : {Case{{good, HostOf(slowServer)}, good},
                           {{HostOf(failingServer), HostOf(slowServer), good}, good},
                           {{HostOf(slowServer), HostOf(failingServer)}, HostOf(slowServer)},
                           {{"localhost:1", HostOf(failingServer)}, "localhost:1"}}) {
    // The environment can only be read through this function, so the test changes the hosts in
    // place. This must happen before the host is chosen.
    const_cast<GameEnvironmentBuildOptions&>(config.Environment()).Hosts = test.hosts;
    ChooseHost();
    EXPECT_EQ(scope->Get<RestService>().Host(), test.chosen);
  }
}

TEST_F(RestTest, ASlowResponseDoesNotSetTheClockBack) {
  // A clock that moves only when the test changes it, so the latency is exact.
  struct FakeTime : TimeService {
    std::int64_t nowMs = 0;
    std::int64_t UptimeMs() const override { return nowMs; }
    std::int64_t DeviceTimestampMs() const override { return nowMs; }
  };
  ChooseHost();
  // A child scope gets its own time services, and the rest of the network code is still shared
  // with the parent.
  Scope& timeScope = scope->CreateChild("time", [](Scope& test) {
    test.Singleton<FakeTime>().As<TimeService>();
    test.Singleton<TimeServerMethods>();
  });
  auto& time = timeScope.Get<FakeTime>();
  auto synchronize = [&](int serverSeconds, int latencySeconds) {
    handlers["/time/currentTime"] = [=](const net::HttpRequest&) {
      return net::Reply{.body = "{\"timestamp\":" + std::to_string(serverSeconds) + "}"};
    };
    Task<> request = timeScope.Get<TimeServerMethods>().SyncServerTimeIfNeeded();
    // The clock moves after the request has started and before its response is processed, so the
    // client sees this as the latency.
    time.nowMs += latencySeconds * 1000;
    Await(std::move(request));
    Await(Delay(0.1));  // the request may run in the background
    return time.ServerTimestampSeconds();
  };
  // There is no earlier time to compare with, so the response is accepted although it may be up to
  // 4 seconds old.
  EXPECT_EQ(synchronize(100, 4), 100) << "better than nothing";
  EXPECT_EQ(synchronize(104, 0), 104);
  time.nowMs += 3'600'000;
  // The client already knows that it was 104 an hour and 4 seconds ago, which makes 3708. The slow
  // response says 3704, and taking it would set the clock back.
  EXPECT_EQ(synchronize(3704, 4), 3708);
  // A response without latency is exact, so the clock moves forward by a second.
  EXPECT_EQ(synchronize(3709, 0), 3709);
}

TEST_F(RestTest, TheMaintenanceStatusIsRequestedUntilItArrives) {
  ChooseHost();
  int calls = 0;
  handlers["/status"] = [&](const net::HttpRequest&) {
    // The first two requests fail and the third succeeds. The player sees one toast and one
    // notice, which is closed at the end.
    return ++calls < 3 ? net::Reply{.status = 500} : net::Reply{.body = R"({"message":"Soon"})"};
  };
  auto works = Await(scope->Get<TechnicalWorksMethods>().GetTechnicalWorks());
  EXPECT_EQ(works->Message, "Soon");
  EXPECT_EQ(services.Take(), "toast:server_error connection-lost connection-back");
  handlers["/status"] = [&](const net::HttpRequest&) { return net::Reply{}; };
  // An empty response means that there is no maintenance, so it must end the retries.
  EXPECT_FALSE(Await(scope->Get<TechnicalWorksMethods>().GetTechnicalWorks()));
}

TEST_F(RestTest, OtherHostsGetNoIdentifyingHeaders) {
  ChooseHost();
  // Forwards to the handlers of the fixture, so the requests to this second server are recorded
  // too.
  net::TestServer other(
      network, {.handlers = {{"/picture", [this](const net::HttpRequest& r) { return Serve("/picture", r); }}}});
  handlers["/picture"] = [](const net::HttpRequest&) { return net::Reply{.body = "bytes"}; };
  auto& rest = scope->Get<RestService>();
  EXPECT_EQ(Await(rest.Download(other.Url("/picture"))).body, "bytes");
  EXPECT_EQ(GetLastRequestHeader("Quarn-Fingerprint"), "none");
  handlers["/picture"] = [](const net::HttpRequest&) { return net::Reply{.status = 404, .body = "<html>"}; };
  EXPECT_TRUE(Await(rest.Download(other.Url("/picture"))).IsClientError());

  auto& authorized = scope->Get<AuthorizedRestService>();
  authorized.SetToken(MakeToken("secret", 3600), "r");
  // Replaces "https" with "http". A token must not be sent unencrypted, so the call has to fail
  // without reaching the picture.
  std::string plain = "http" + other.Url("/picture").substr(5);
  EXPECT_EQ(Await(authorized.Get<Thing>(plain)).Status, RequestStatus::ClientError);

  std::string log;
  // Collects the log while it exists. The token, the query value and the body all contain the same
  // word, so one search covers the three.
  LogListener listener([&](LogLevel, std::string_view line) { log += line; });
  handlers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.status = 400, .body = R"({"key":"x"})"}; };
  Await(
      authorized.SendIdempotent({.url = Path("/thing").With("fcmToken", "secret1"), .body = R"({"text":"secret2"})"}));
  // The refresh is included because it handles tokens as well.
  Await(authorized.TryRefreshTokenIfNeeded(true));
  EXPECT_NE(log.find("/thing?fcmToken=…"), std::string::npos);
  EXPECT_EQ(log.find("secret"), std::string::npos);
  // This is the fingerprint that the headers of the requests contain.
  EXPECT_EQ(log.find("device"), std::string::npos);
}

TEST(Url, EscapesItsValues) {
  // The ampersand and the equals sign inside the value are escaped, so they cannot add a second
  // page parameter. The first parameter follows a question mark and the others an ampersand.
  EXPECT_EQ(std::string(Path("/a").With("query", "a b&page=9").With("page", 1).With("flag", true)),
            "/a?query=a%20b%26page%3D9&page=1&flag=True");
}

}  // namespace

}  // namespace client
