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
  int Size = 0;

  JSON(Size)
};

/// A token that ends so many seconds from now. Only its middle part is ever read.
std::string MakeToken(const std::string& mark, std::int64_t seconds) {
  constexpr const char* Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
  std::string payload = "{\"exp\":" + std::to_string(time(nullptr) + seconds) + "}";
  std::string text;
  unsigned bits = 0;
  int count = 0;
  for (unsigned char c : payload) {
    bits = bits << 8 | c;
    for (count += 8; count >= 6;) {
      count -= 6;
      text += Digits[bits >> count & 63];
    }
  }
  if (count > 0) {
    text += Digits[bits << (6 - count) & 63];
  }
  return mark + "." + text + ".signature";
}

TEST_F(RestTest, EveryStatusHasItsMeaning) {
  struct Case {
    net::Reply reply;
    RequestStatus status;
    std::string story;
  };
  const std::string past = R"(,"endDate":"2001-01-01T00:00:00Z"})";
  const Case cases[] = {
      {{.body = R"({"size":3})"}, RequestStatus::Success, ""},
      {{.status = 204}, RequestStatus::Success, ""},
      {{.status = 302}, RequestStatus::ClientError, "toast:"},  // as nothing has been done
      {{.body = "<html>"}, RequestStatus::DeserializationError, "toast:"},
      {{.status = 400, .body = R"({"key":"player_not_enough_chips"})"},
       RequestStatus::BadRequest,
       "toast:player_not_enough_chips"},
      {{.status = 400, .body = "<html>"}, RequestStatus::BadRequest, "toast:"},
      {{.status = 400, .body = R"({"key":"bad_jwt_token"})"}, RequestStatus::BadRequest, "logout"},
      {{.status = 401}, RequestStatus::Unauthorized, ""},
      {{.status = 403, .body = R"({"forbidReason":"Ban"})"}, RequestStatus::Forbidden, "forbid1"},
      {{.status = 403, .body = R"({"forbidReason":"Ban")" + past}, RequestStatus::Forbidden, "popup:StartupErrorPopup"},
      {{.status = 403}, RequestStatus::Forbidden, "toast:"},  // a page of somebody else on the way
      {{.status = 403, .body = R"({"forbidReason":"Exile"})"}, RequestStatus::Forbidden, "toast:"},
      {{.status = 404}, RequestStatus::NotFound, "toast:"},
      {{.status = 409, .body = R"({"key":"room_is_filled"})"}, RequestStatus::ClientError, "toast:room_is_filled"},
      {{.status = 429}, RequestStatus::RateLimitExceeded, "toast:rate_limit_exceeded"},
      {{.status = 503}, RequestStatus::ServerError, "toast:server_error"},
      {{.isCut = true}, RequestStatus::ClientError, "toast:ConnectionBroken"},
  };
  EXPECT_THROW(Await(scope->Get<RestService>().Get<Thing>("/thing")), std::logic_error);  // no server is chosen
  ChooseHost();
  for (const Case& test : cases) {
    answers["/thing"] = [&](const net::HttpRequest&) { return test.reply; };
    for (bool isQuiet : {false, true}) {
      std::string url = "/thing?" + std::to_string(&test - cases) + (isQuiet ? "&quiet" : "");
      auto result = Await(scope->Get<RestService>().Ask<Thing>({.url = url, .method = "GET", .isQuiet = isQuiet}));
      EXPECT_EQ(result.Status, test.status) << test.reply.status << test.reply.body;
      bool isTold = !isQuiet || !test.story.starts_with("toast");
      EXPECT_EQ(surroundings.Take(), isTold ? test.story : "") << test.reply.status << test.reply.body;
    }
  }
  EXPECT_EQ(Header("Quarn-Fingerprint"), "device");
  EXPECT_EQ(Header("Quarn-Environment"), "unity_android_portal");
  EXPECT_EQ(Header("Tarsel-Game-Type"), "Quarn");

  CancellationSource stop;
  answers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.delay = 2}; };
  Task<RequestResultOf<Thing>> call = scope->Get<RestService>().Get<Thing>("/thing", stop);
  RunUntil([] { return false; }, 0.05);
  stop.Cancel();
  EXPECT_EQ(Await(call).Status, RequestStatus::Cancelled);
  EXPECT_EQ(surroundings.Take(), "");
  answers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.status = 500}; };
  Await(scope->Get<RestService>().Get<Thing>("/thing"));
  EXPECT_EQ(surroundings.Take(), "toast:server_error") << "as this is the first failure";
}

/// Nobody is a player without a number, or sits in a room without a name.
TEST_F(RestTest, AnAnswerWithoutWhatMattersMostIsNone) {
  ChooseHost();
  for (const char* body : {"{}", "null", ""}) {
    for (const char* path : {"/auth/player", "/auth/signIn", "/lobby/connectionData", "/time/currentTime"}) {
      answers[path] = [=](const net::HttpRequest&) { return net::Reply{.body = body}; };
    }
    EXPECT_FALSE(Await(scope->Get<AuthServerMethods>().GetCurrentPlayer()).Success()) << body;
    EXPECT_FALSE(Await(scope->Get<AuthServerMethods>().SignIn("guest", "guest")).Success()) << body;
    EXPECT_FALSE(Await(scope->Get<TimeServerMethods>().GetServerTimeAsync())) << body;
    auto room = Await(scope->Get<LobbyServerMethods>().GetRoomConnectionData());
    EXPECT_FALSE(room.Item) << body;
    EXPECT_EQ(room.Success(), body != std::string("{}")) << "there may be no room";
  }
  answers["/friends/abortFriendship"] = [](const net::HttpRequest&) { return net::Reply{.status = 204}; };
  answers["/player/profile/7"] = [](const net::HttpRequest&) { return net::Reply{.body = R"({"friendStatus":5})"}; };
  auto friendship = Await(scope->Get<SocialServerMethods>().AbortFriendship(7));
  EXPECT_EQ(friendship.value().Status, data::FriendStatus::FriendshipAborted);
}

TEST_F(RestTest, AnOfferThatIsPutAsideTwiceIsNoFailure) {
  ChooseHost();
  auto& offers = scope->Get<OffersServerMethods>();
  for (const char* key : {"offers_already_rejected", "offer_not_assigned"}) {
    for (const char* way : {"reject", "markAsSeen"}) {
      answers["/offers/lobby/" + std::string(way) + "/vip"] = [=](const net::HttpRequest&) {
        return net::Reply{.status = 400, .body = R"({"key":")" + std::string(key) + "\"}"};
      };
    }
    EXPECT_TRUE(Await(offers.RejectOffer("vip", {})).Success());
    EXPECT_TRUE(Await(offers.MarkOfferAsSeen("vip", {})).Success());
  }
  EXPECT_EQ(surroundings.Take(), "");
}

/// As lists ask until they are loaded.
TEST_F(RestTest, WhatFailsAgainIsToldOnce) {
  ChooseHost();
  answers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.status = 500}; };
  auto ask = [this](const char* url) { Await(scope->Get<RestService>().Get<Thing>(url)); };
  for (int i = 0; i < 3; ++i) {
    ask("/thing?page=1");
  }
  EXPECT_EQ(surroundings.Take(), "toast:server_error");
  Await(Delay(1));
  ask("/thing?page=1");
  EXPECT_EQ(surroundings.Take(), "toast:server_error") << "the player has tried again";
  ask("/thing?page=2");
  EXPECT_EQ(surroundings.Take(), "toast:server_error");
  for (int i = 0; i < 2; ++i) {
    Await(scope->Get<RestService>().Ensure({.url = "/thing?page=1"}));
    EXPECT_EQ(surroundings.Take(), "toast:server_error") << "of what the player does he hears each time";
  }

  surroundings.isPlayerActing = false;
  ask("/thing?page=3");
  EXPECT_EQ(surroundings.Take(), "") << "as nobody has asked for it";
  surroundings.isPlayerActing = true;
  ask("/thing?page=3");
  EXPECT_EQ(surroundings.Take(), "toast:server_error");
}

TEST_F(RestTest, AServerInTroubleIsAskedEverMoreSeldom) {
  ChooseHost();
  auto askOften = [this](const std::string& url, const net::Reply& reply, double step) {
    answers["/thing"] = [&](const net::HttpRequest&) { return reply; };
    std::vector<double> pauses;
    for (int i = 0; i < 6; ++i) {
      double start = loop.RealTime.Now();
      auto question = scope->Get<RestService>().Get<Thing>(url);
      loop.Step(0.5);
      while (!question.IsDone()) {
        loop.Step(step);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
      }
      pauses.push_back(loop.RealTime.Now() - start);
    }
    surroundings.Take();
    return pauses;
  };
  std::vector<double> pauses = askOften("/thing?1", {.body = "<html>"}, 0.05);
  EXPECT_GT(pauses[2], 0.9);
  EXPECT_GT(pauses[3], 1.9);
  EXPECT_GT(pauses[4], 3.9);
  askOften("/thing?2", {.isCut = true}, 0);  // would not end: once the line is back, all has to come at once
}

TEST_F(RestTest, NobodyWaitsForATimeThatDoesNotCome) {
  ChooseHost();
  answers["/time/currentTime"] = [](const net::HttpRequest&) { return net::Reply{.status = 404}; };
  answers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.body = "{}"}; };
  auto& rest = scope->Get<AuthorizedRestService>();
  rest.SetToken(MakeToken("t", 3600), "r");
  double begin = Loop::Current().RealTime.Now();
  for (int i = 0; i < 4; ++i) {
    EXPECT_TRUE(Await(rest.Get<Thing>("/thing")).Success());
  }
  EXPECT_LT(Loop::Current().RealTime.Now() - begin, 0.3);
  Await(Delay(1));  // the last question ends
}

TEST_F(RestTest, CaptchaLetsACallThroughOnce) {
  ChooseHost();
  answers["/thing"] = [](const net::HttpRequest& request) {
    auto isProof = [](const auto& header) { return header.first == "Quarn-Captcha" && header.second == "proof"; };
    bool isAllowed = std::ranges::any_of(request.headers, isProof);
    return isAllowed ? net::Reply{.body = R"({"size":1})"}
                     : net::Reply{.status = 429, .headers = {{"Quarn-Captcha-SiteKey", "site-1"}}};
  };
  auto call = [&] {
    return Await(scope->Get<RestService>().Ensure<Thing>({.url = "/thing", .mayNeedCaptcha = true})).Status;
  };
  EXPECT_EQ(call(), RequestStatus::RateLimitExceededWithCaptcha);
  EXPECT_EQ(surroundings.Take(), "captcha:site-1 toast:");
  surroundings.captchaProof = "wrong";
  EXPECT_EQ(call(), RequestStatus::RateLimitExceededWithCaptcha);
  EXPECT_EQ(surroundings.Take(), "captcha:site-1 toast:");
  surroundings.captchaProof = "proof";
  EXPECT_EQ(call(), RequestStatus::Success);
  answers["/thing"] = [](const net::HttpRequest&) {
    return net::Reply{.status = 429, .headers = {{"Quarn-Captcha-SiteKey", "\"><script>"}}};
  };
  surroundings.Take();
  call();
  EXPECT_EQ(surroundings.Take(), "toast:");  // such a key comes into no page
}

TEST_F(RestTest, OneRefreshServesAllWhoCall) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  int refreshes = 0;
  answers["/auth/refresh"] = [&](const net::HttpRequest& request) {
    EXPECT_NE(request.content->bytes.find("\"refreshToken\":\"r" + std::to_string(refreshes)), std::string::npos);
    ++refreshes;
    std::string token = MakeToken("t" + std::to_string(refreshes), 3600);
    return net::Reply{.body = R"({"token":")" + token + R"(","refreshToken":"r)" + std::to_string(refreshes) + R"("})",
                      .delay = 0.05};
  };
  std::string allowed;  // the beginning of the token that is good
  answers["/thing"] = [&](const net::HttpRequest& request) {
    auto isGood = [&](const auto& header) { return header.second.starts_with("Bearer " + allowed); };
    return net::Reply{.status = std::ranges::any_of(request.headers, isGood) ? 200 : 401};
  };
  auto callAtOnce = [&] {
    std::vector<Task<RequestResultOf<Thing>>> calls;
    for (int i = 0; i < 5; ++i) {
      calls.push_back(rest.Get<Thing>("/thing"));
    }
    for (auto& call : calls) {
      EXPECT_TRUE(Await(call).Success());
    }
  };

  rest.SetToken(MakeToken("t0", 70), "r0");
  allowed = "t0";
  callAtOnce();
  EXPECT_EQ(refreshes, 0);
  rest.SetToken(MakeToken("t0", 59), "r0");  // is about to end
  allowed = "t1";
  callAtOnce();
  EXPECT_EQ(refreshes, 1);
  allowed = "t2";  // the server does not take the present one any more
  callAtOnce();
  EXPECT_EQ(refreshes, 2);
  EXPECT_EQ(surroundings.RefreshToken(), "r2");

  allowed = "nobody";
  std::size_t before = heard.size();
  EXPECT_EQ(Await(rest.Get<Thing>("/thing")).Status, RequestStatus::Unauthorized);
  EXPECT_EQ(heard.size() - before, 3u);  // the call, a refresh, and the call once more
  EXPECT_EQ(surroundings.Take(), "toast:server_error");
}

TEST_F(RestTest, RefreshLeavesAnotherAccountAlone) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  auto refresh = [&] { return Await(rest.TryRefreshTokenIfNeeded(true)).Success(); };
  for (net::Reply reply : {net::Reply{.body = R"({"token":"late","refreshToken":"late"})"}, net::Reply{.status = 401},
                           net::Reply{.status = 400, .body = R"({"key":"refresh_token_session_deactivated"})"},
                           net::Reply{.status = 400, .body = R"({"key":"player_does_not_exist"})"}}) {
    reply.delay = 0.05;
    answers["/auth/refresh"] = [reply](const net::HttpRequest&) { return reply; };
    rest.SetToken("old", "old");
    auto refresh = rest.TryRefreshTokenIfNeeded(true);
    rest.SetToken("new", "new");
    EXPECT_EQ(Await(refresh).Status, RequestStatus::Cancelled);
    EXPECT_EQ(surroundings.Token(), "new");
  }
  EXPECT_EQ(surroundings.Take(), "");
  EXPECT_FALSE(refresh());  // now the answer is for this one
  EXPECT_EQ(surroundings.Take(), "logout");
  EXPECT_EQ(surroundings.Token(), "");
  EXPECT_EQ(Await(rest.GetToken()), "");

  answers["/auth/refresh"] = [&](const net::HttpRequest&) { return net::Reply{}; };  // a success without a token
  rest.SetToken("good", "good");
  EXPECT_FALSE(refresh());
  EXPECT_EQ(surroundings.Token(), "good");

  answers["/auth/refresh"] = [&](const net::HttpRequest&) {
    return net::Reply{.status = 400, .body = R"({"key":"refresh_token_not_found"})"};
  };
  rest.SetToken("other", "other");
  surroundings.Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, "");
  surroundings.Take();
  EXPECT_FALSE(refresh());
  EXPECT_EQ(surroundings.Take(), "logout");
  EXPECT_EQ(surroundings.Saved().UsedLegacyAccessTokenUserId, "-1");
}

TEST_F(RestTest, AServerInTroubleEndsNoSession) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  surroundings.isPlayerActing = false;
  for (int status : {401, 500}) {
    int refreshes = 0;
    answers["/auth/refresh"] = [&](const net::HttpRequest&) {
      ++refreshes;
      return net::Reply{.status = status};
    };
    rest.SetToken("good", std::to_string(status));
    for (int i = 0; i < 10; ++i) {
      EXPECT_FALSE(Await(rest.TryRefreshTokenIfNeeded(true)).Success());
    }
    EXPECT_EQ(refreshes, 1) << "hubs and lists try again at once";
    EXPECT_EQ(surroundings.Take(), "");
    EXPECT_EQ(surroundings.Token(), "good");
  }
}

/// The first answer comes when another one has signed in.
TEST_F(RestTest, WhatAPlayerHasAskedForIsNoMatterOfTheNextOne) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  for (net::Reply reply : {net::Reply{.status = 401}, net::Reply{.status = 403, .body = R"({"forbidReason":"Ban"})"},
                           net::Reply{.status = 400, .body = R"({"key":"refresh_token_session_deactivated"})"},
                           net::Reply{.status = 400, .body = R"({"key":"player_does_not_exist"})"}}) {
    reply.delay = 0.2;
    std::atomic<int> heardCalls = 0;
    answers["/auth/player"] = [&](const net::HttpRequest&) {
      ++heardCalls;
      return reply;
    };
    rest.SetToken("first", "first");
    auto call = scope->Get<AuthServerMethods>().GetCurrentPlayer();
    RunUntil([&] { return heardCalls > 0; });
    rest.SetToken("second", "second");
    EXPECT_EQ(Await(call).Status, RequestStatus::Cancelled);
    EXPECT_EQ(heardCalls, 1) << "asked again, as another player";
    EXPECT_EQ(surroundings.Take(), "");
    EXPECT_EQ(surroundings.Token(), "second");
  }
}

/// That somebody else is gone ends no session.
TEST_F(RestTest, WhoIsGoneIsSignedOut) {
  ChooseHost();
  for (const char* path : {"/auth/player", "/thing"}) {
    answers[path] = [](const net::HttpRequest&) {
      return net::Reply{.status = 400, .body = R"({"key":"player_does_not_exist"})"};
    };
  }
  Await(scope->Get<AuthorizedRestService>().Get<Thing>("/thing"));
  EXPECT_EQ(surroundings.Take(), "toast:player_does_not_exist");
  EXPECT_FALSE(Await(scope->Get<AuthServerMethods>().GetCurrentPlayer()).Success());
  EXPECT_EQ(surroundings.Take(), "logout");
}

TEST_F(RestTest, UploadsAreSentWholeAgain) {
  ChooseHost();
  auto& rest = scope->Get<AuthorizedRestService>();
  rest.SetToken(MakeToken("t0", 3600), "r0");
  answers["/auth/refresh"] = [&](const net::HttpRequest&) {
    return net::Reply{.body = R"({"token":")" + MakeToken("t1", 3600) + R"(","refreshToken":"r1"})"};
  };
  std::vector<std::string> bodies;
  answers["/avatars/addPhoto"] = [&](const net::HttpRequest& request) {
    std::string boundary = request.content->type.substr(request.content->type.find('=') + 1);
    std::string body = request.content->bytes;
    for (std::size_t at; (at = body.find(boundary)) != std::string::npos;) {
      body.replace(at, boundary.size(), "|");
    }
    bodies.push_back(body);
    return bodies.size() == 1 ? net::Reply{.status = 401} : net::Reply{.body = R"({"photoId":17})"};
  };
  auto result = Await(scope->Get<AvatarsServerMethods>().AddPhotoAsync("picture", 0));
  EXPECT_EQ(result.Item.PhotoId, 17);
  ASSERT_EQ(bodies.size(), 2u);
  EXPECT_EQ(bodies[0], bodies[1]);
  EXPECT_NE(bodies[0].find("name=\"photo\"; filename=\"photo.jpeg\"\r\n\r\npicture"), std::string::npos);
}

/// What a change ends with, how often the server hears it, and what the player is told.
TEST_F(RestTest, AChangeEndsWhenItIsKnownHowThingsStand) {
  ChooseHost();
  auto& rest = scope->Get<RestService>();
  const net::Reply good{.body = R"({"size":3})"};
  const net::Reply lost{.isCut = true};
  const net::Reply already{.status = 400, .body = R"({"key":"already"})"};
  const net::Reply busy{.status = 400, .body = R"({"key":"busy"})"};
  int lostChanges = 0;
  rest.ChangeLost.Add(&rest, [&] { ++lostChanges; });
  struct Case {
    std::vector<net::Reply> replies;  // the last one also to all that follow
    std::string wish;
    std::string deed;  // of which the search finds a thing of size 7, or nothing
    std::string undone;
  };
  for (const Case& test : {
           Case{{good}, "3 after 1 ", "3 after 1 ", "3 after 1 "},
           {{lost, good}, "3 after 2 ", "7 after 1 ", "not_done after 1 toast:not_done"},
           {{{.status = 502}, {.status = 504}, good}, "3 after 3 ", "7 after 1 ", "not_done after 1 toast:not_done"},
           {{lost, already}, "0 after 2 ", "7 after 1 ", "not_done after 1 toast:not_done"},
           {{already}, "0 after 1 ", "0 after 1 ", "0 after 1 "},
           {{{.body = "<html>"}}, "- after 1 toast:", "7 after 1 ", "not_done after 1 toast:not_done"},
           {{busy}, "busy after 1 ", "busy after 1 ", "busy after 1 "},
           {{{.status = 413, .body = "<html>"}},  // a proxy to which a photo is too large
            " after 1 toast:",
            "unexpected_error after 1 toast:unexpected_error",
            "unexpected_error after 1 toast:unexpected_error"},
           {{{.status = 503}, good},
            "- after 1 toast:server_error",
            "- after 1 toast:server_error",
            "- after 1 toast:server_error"},
           {{lost}, "ConnectionBroken after 4 toast:ConnectionBroken", "7 after 1 ", "not_done after 1 toast:not_done"},
       }) {
    auto play = [&](auto call) {
      int heardCalls = 0;
      answers["/thing"] = [&](const net::HttpRequest&) {
        return test.replies[std::min<std::size_t>(heardCalls++, test.replies.size() - 1)];
      };
      auto task = call(RestCall{.url = "/thing", .doneKeys = {"already"}, .expectedKeys = {"busy"}});
      while (!task.IsDone()) {
        loop.Step(0.05);  // so that the pauses between the tries are short
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
      }
      RequestResultOf<Thing> result = task.Result();
      std::string end = result.Success() ? std::to_string(result.Item.Size) : result.Error ? result.Error->Key : "-";
      return end + " after " + std::to_string(heardCalls) + " " + surroundings.Take();
    };
    auto find = [](RequestResultOf<Thing> found) {
      return [found] {
        CompletionSource<RequestResultOf<Thing>> end;
        end.Set(found);
        return end.Wait();
      };
    };
    SCOPED_TRACE(test.wish);
    EXPECT_EQ(play([&](RestCall call) { return rest.Ensure<Thing>(call); }), test.wish);
    EXPECT_EQ(
        play([&](RestCall call) { return rest.DoOnce<Thing>(call, find(RequestResultOf<Thing>::CreateSuccess({7}))); }),
        test.deed);
    EXPECT_EQ(play([&](RestCall call) { return rest.DoOnce<Thing>(call, find(NotDone())); }), test.undone);
  }
  EXPECT_EQ(lostChanges, 1);
  answers["/event"] = [&](const net::HttpRequest&) { return lost; };
  auto event = rest.Ensure({.url = "/event", .isQuiet = true, .isUnseen = true});
  while (!event.IsDone()) {
    loop.Step(0.05);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(lostChanges, 1) << "all is loaded again, though nothing that is lost is ever shown";
}

/// As he would pay twice.
TEST_F(RestTest, WhoDoesTheSameAgainAfterAnErrorMayHaveDoneIt) {
  ChooseHost();
  int heardCalls = 0;
  answers["/gift"] = [&](const net::HttpRequest&) {
    return ++heardCalls == 1 ? net::Reply{.isCut = true} : net::Reply{.body = R"({"size":3})"};
  };
  bool isLineBack = false;
  int searches = 0;
  auto& rest = scope->Get<AuthorizedRestService>();
  rest.SetToken("first", "first");
  auto give = [&](std::vector<net::FormPart> form = {}) {
    auto task = rest.DoOnce<Thing>({.url = "/gift", .form = std::move(form)}, [&] {
      CompletionSource<RequestResultOf<Thing>> found;
      RequestResultOf<Thing> nothing =
          ++searches % 2 == 0 ? RequestResult::CreateNotFound() : RequestResult::CreateBadRequest({.Key = "busy"});
      found.Set(isLineBack ? RequestResultOf<Thing>::CreateSuccess({7}) : nothing);
      return found.Wait();
    });
    while (!task.IsDone()) {
      loop.Step(0.05);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    RequestResultOf<Thing> result = task.Result();
    return result.Success() ? result.Item.Size : 0;
  };
  EXPECT_EQ(give(), 0);
  EXPECT_EQ(give(), 0) << "as it is still not known";
  isLineBack = true;
  EXPECT_EQ(give(), 7);
  EXPECT_EQ(heardCalls, 1);
  EXPECT_EQ(give(), 3) << "another one";

  isLineBack = false;
  heardCalls = 0;
  EXPECT_EQ(give(), 0);
  rest.SetToken("second", "second");
  isLineBack = true;
  EXPECT_EQ(give(), 3) << "another player's";

  isLineBack = false;
  heardCalls = 0;
  EXPECT_EQ(give({{"photo", "cat"}}), 0);
  isLineBack = true;
  EXPECT_EQ(give({{"photo", "dog"}}), 3) << "another photo";
}

TEST_F(RestTest, ASecondGiftIsNotTakenForTheFirst) {
  ChooseHost();
  std::string given;
  answers["/gifts/send"] = [&](const net::HttpRequest&) {
    if (!given.empty()) {
      return net::Reply{.status = 502};  // and it is not done
    }
    given = R"({"giftId":"rose","fromPlayer":{"id":1},"giftedAtTimestamp":)" +
            std::to_string(scope->Get<TimeService>().DeviceTimestampMs()) + "}";
    return net::Reply{};
  };
  answers["/gifts/list"] = [&](const net::HttpRequest&) { return net::Reply{.body = R"({"gifts":[)" + given + "]}"}; };
  auto& gifts = scope->Get<GiftsServerMethods>();
  auto first = gifts.SendGift(5, "rose", 1);
  auto second = gifts.SendGift(5, "rose", 1);
  EXPECT_TRUE(Await(first).Success());
  EXPECT_TRUE(Await(second).HasError("not_done"));
}

TEST_F(RestTest, WhoSendsAPhotoAgainHasItOnce) {
  struct Try {
    const char* photo;
    int newest;  // that the player has been shown
    bool isHeard;
    bool isLost;  // the line, with the answer
    int id;
  };
  ChooseHost();
  Try now;
  int photos = 0;
  answers["/avatars/addPhoto"] = [&](const net::HttpRequest&) {
    photos += now.isHeard ? 1 : 0;
    return net::Reply{.body = R"({"photoId":)" + std::to_string(photos) + "}", .isCut = now.isLost};
  };
  answers["/player/profile"] = [&](const net::HttpRequest&) {
    return net::Reply{.body = R"({"photos":[{"id":)" + std::to_string(photos) + "}]}", .isCut = now.isLost};
  };
  for (const Try& each : {Try{"cat", 0, true, true, 0},
                          {"cat", 0, true, false, 1},
                          {"dog", 1, false, true, 0},
                          {"cow", 1, true, false, 2},
                          {"dog", 2, true, false, 3},
                          {"cat", 3, false, true, 0},
                          {"cow", 3, true, true, 0},
                          {"cat", 3, true, false, 5}}) {
    now = each;
    EXPECT_EQ(Await(scope->Get<AvatarsServerMethods>().AddPhotoAsync(now.photo, now.newest)).Item.PhotoId, now.id);
  }
}

/// His first choice was lost with the line, and he has made another one since.
TEST_F(RestTest, WhoGoesBackToAnAvatarWearsIt) {
  ChooseHost();
  bool isLost = true;
  int changes = 0;
  answers["/avatars/selectAvatar"] = [&](const net::HttpRequest&) {
    changes += isLost ? 0 : 1;
    return net::Reply{.body = R"({"avatarBaseUrl":")" + std::to_string(changes) + "\"}", .isCut = isLost};
  };
  answers["/player/profile"] = [&](const net::HttpRequest&) {
    return net::Reply{.body = R"({"avatarUrl":")" + std::to_string(changes) + "\"}", .isCut = isLost};
  };
  auto select = [&](int photo, const char* before) {
    return Await(scope->Get<AvatarsServerMethods>().SelectAvatarAsync(photo, {}, before)).Item.AvatarBaseUrl;
  };
  EXPECT_EQ(select(7, "0"), "");
  isLost = false;
  EXPECT_EQ(select(8, "0"), "1");
  EXPECT_EQ(select(7, "1"), "2");
}

TEST_F(RestTest, WhatIsOldReachesNobody) {
  ChooseHost();
  auto& rest = scope->Get<RestService>();
  std::string hat = "none";
  std::string order;
  answers["/hat"] = [&](const net::HttpRequest& request) {
    std::string wish = request.url.substr(request.url.find('=') + 1);
    order += wish;
    hat = wish;
    return net::Reply{.isCut = order.size() == 1};
  };
  answers["/size"] = [&](const net::HttpRequest&) {
    return net::Reply{.body = R"({"size":)" + std::to_string(order.size()) + "}", .delay = order.empty() ? 0.3 : 0};
  };
  auto question = rest.Get<Thing>("/size");
  RunUntil([] { return false; }, 0.1);
  auto first = rest.Ensure({.url = "/hat?id=a"});
  auto second = rest.Ensure({.url = "/hat?id=b"});
  EXPECT_TRUE(Await(first).Success());
  EXPECT_TRUE(Await(second).Success());
  EXPECT_EQ(order, "aab");  // the player wears what he has chosen last
  std::vector<Task<RequestResult>> wishes;
  for (const char* id : {"c", "d", "e"}) {
    wishes.push_back(rest.Ensure({.url = std::string("/hat?id=") + id, .matter = "hat"}));
  }
  EXPECT_TRUE(Await(wishes[2]).Success());
  EXPECT_EQ(wishes[1].Result().Status, RequestStatus::Cancelled);
  EXPECT_EQ(order, "aabce") << "one that was overtaken while it waited holds up the last one";
  EXPECT_GT(Await(question).Item.Size, 0);
}

TEST_F(RestTest, FirstServerThatAnswersIsChosen) {
  net::Server ill(
      {.answers = {{"/api/v1/time/currentTime", [](const net::HttpRequest&) { return net::Reply{.status = 500}; }}}},
      identity);
  net::Server slow(
      {.answers = {{"/api/v1/time/currentTime",
                    [](const net::HttpRequest&) { return net::Reply{.body = R"({"timestamp":1})", .delay = 1}; }}}},
      identity);
  struct Case {
    std::vector<std::string> hosts;
    std::string chosen;
  };
  const std::string good = HostOf(server);
  for (const Case& test : {Case{{good, HostOf(slow)}, good},
                           {{HostOf(ill), HostOf(slow), good}, good},
                           {{HostOf(slow), HostOf(ill)}, HostOf(slow)},
                           {{"localhost:1", HostOf(ill)}, "localhost:1"}}) {
    const_cast<GameEnvironmentBuildOptions&>(config.Environment()).Hosts = test.hosts;
    ChooseHost();
    EXPECT_EQ(scope->Get<RestService>().Host(), test.chosen);
  }
}

TEST_F(RestTest, AsksForTheStatusUntilThereIsAnAnswer) {
  ChooseHost();
  int calls = 0;
  answers["/status"] = [&](const net::HttpRequest&) {
    return ++calls < 3 ? net::Reply{.status = 500} : net::Reply{.body = R"({"message":"Soon"})"};
  };
  auto works = Await(scope->Get<TechnicalWorksMethods>().GetTechnicalWorks());
  EXPECT_EQ(works->Message, "Soon");
  EXPECT_EQ(surroundings.Take(), "toast:server_error connection-lost connection-back");
  answers["/status"] = [&](const net::HttpRequest&) { return net::Reply{}; };
  EXPECT_FALSE(Await(scope->Get<TechnicalWorksMethods>().GetTechnicalWorks()));
}

TEST_F(RestTest, NobodyElseLearnsWhoAsks) {
  ChooseHost();
  net::Server other({.answers = {{"/picture", [this](const net::HttpRequest& r) { return Serve("/picture", r); }}}},
                    identity);
  answers["/picture"] = [](const net::HttpRequest&) { return net::Reply{.body = "bytes"}; };
  auto& rest = scope->Get<RestService>();
  EXPECT_EQ(Await(rest.Download(other.Url("/picture"))).body, "bytes");
  EXPECT_EQ(Header("Quarn-Fingerprint"), "none");
  answers["/picture"] = [](const net::HttpRequest&) { return net::Reply{.status = 404, .body = "<html>"}; };
  EXPECT_TRUE(Await(rest.Download(other.Url("/picture"))).IsRefused());

  auto& authorized = scope->Get<AuthorizedRestService>();
  authorized.SetToken(MakeToken("secret", 3600), "r");
  std::string plain = "http" + other.Url("/picture").substr(5);
  EXPECT_EQ(Await(authorized.Get<Thing>(plain)).Status, RequestStatus::ClientError);

  std::string log;
  LogListener listener([&](LogLevel, std::string_view line) { log += line; });
  answers["/thing"] = [](const net::HttpRequest&) { return net::Reply{.status = 400, .body = R"({"key":"x"})"}; };
  Await(authorized.Ensure({.url = Path("/thing").With("fcmToken", "secret1"), .body = R"({"text":"secret2"})"}));
  Await(authorized.TryRefreshTokenIfNeeded(true));
  EXPECT_NE(log.find("/thing?fcmToken=…"), std::string::npos);
  EXPECT_EQ(log.find("secret"), std::string::npos);
  EXPECT_EQ(log.find("device"), std::string::npos);
}

TEST(Url, KeepsEveryTextOneValue) {
  EXPECT_EQ(std::string(Path("/a").With("query", "a b&page=9").With("page", 1).With("flag", true)),
            "/a?query=a%20b%26page%3D9&page=1&flag=True");
}

}  // namespace

}  // namespace client
