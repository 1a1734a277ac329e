#include "data/friends.h"
#include "data/gifts.h"
#include "data/player_profile.h"
#include "service_test.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

class FriendsServiceTest : public ServiceTest {
 protected:
  /// A player, and what the service has told him.
  struct Person {
    std::int64_t id = 0;
    std::string token;
    std::string heard{};
  };

  FriendsServiceTest() { Change(R"({"opponentDelay":0,"opponentWhims":0})"); }

  static core::Task<std::string> Give(std::string token) { co_return token; }

  std::unique_ptr<Person> Come(const std::string& device) {
    data::TokenResponse tokens = SignIn(device);
    auto person = std::make_unique<Person>(Person{tokens.PlayerId, tokens.Token});
    auto& hub = scope->Make<net::HubConnection>(
        net::HubSettings{.url = address + "/socialSocket", .getToken = [token = tokens.Token] { return Give(token); }});
    for (const char* step : {"Proposed", "Accepted", "Rejected", "Aborted", "RequestCanceled"}) {
      hub.On("Social_Friendship" + std::string(step), &hub,
             [&heard = person->heard, step](const json::Raw&) { heard += step; });
    }
    EXPECT_EQ(Await(hub.Start()), "");
    return person;
  }

  /// The key of the reason against it, or nothing.
  std::string Try(const Person& person, const std::string& what, std::int64_t whom) {
    const char* name = what == "requestFriendship"                                  ? "toPlayerId"
                       : what == "abortFriendship" || what == "cancelFriendRequest" ? "friendId"
                                                                                    : "playerId";
    token = person.token;
    net::HttpAnswer answer = Ask("POST /api/v1/friends/" + what + "?" + name + "=" + std::to_string(whom));
    return answer.status == 200 ? "" : json::FromText<data::ErrorResponse>(answer.body, json::RestAnswers)->Key;
  }

  data::FriendStatus StatusOf(const Person& person, std::int64_t other) {
    token = person.token;
    return *Get<data::PlayerProfileSchema>("GET /api/v1/player/profile/" + std::to_string(other) + "?scope=friendship,")
                .FriendStatus;
  }

  data::GetFriendsResponse GetFriends(const Person& person, const std::string& query) {
    token = person.token;
    return Get<data::GetFriendsResponse>("GET /api/v1/friends/getFriends?friendsCount=" + query);
  }

  void Hear(const Person& person, const std::string& words) {
    EXPECT_TRUE(RunUntil([&] { return person.heard == words; })) << person.heard << " and not " << words;
  }
};

TEST_F(FriendsServiceTest, FriendshipsBeginAndEnd) {
  using enum data::FriendStatus;
  auto ann = Come("Ann");
  auto bob = Come("Bob");
  EXPECT_EQ(Try(*ann, "requestFriendship", bob->id), "");
  Hear(*bob, "Proposed");
  EXPECT_EQ(StatusOf(*ann, bob->id), RequestSent);
  EXPECT_EQ(StatusOf(*bob, ann->id), RequestReceived);
  EXPECT_EQ(Try(*ann, "requestFriendship", bob->id), Keys::SocialFriendshipRequestAlreadySent);
  EXPECT_EQ(Try(*ann, "acceptFriendship", bob->id), Keys::SocialFriendshipPlayerIsProposer);
  EXPECT_EQ(Try(*ann, "requestFriendship", ann->id), Keys::PlayerDoesNotExist);
  EXPECT_EQ(Try(*ann, "requestFriendship", 999999), Keys::PlayerDoesNotExist);

  EXPECT_EQ(Try(*bob, "rejectFriendship", ann->id), "");
  Hear(*ann, "Rejected");
  EXPECT_EQ(Try(*ann, "requestFriendship", bob->id), Keys::SocialFriendshipRequestCooldown);
  Change(R"({"clockShift":61})");
  EXPECT_EQ(Try(*ann, "requestFriendship", bob->id), "");
  EXPECT_EQ(Try(*ann, "cancelFriendRequest", bob->id), "");
  Hear(*bob, "ProposedProposedRequestCanceled");

  EXPECT_EQ(Try(*bob, "requestFriendship", ann->id), "");
  EXPECT_EQ(Try(*ann, "requestFriendship", bob->id), "") << "as if both had asked at once";
  Hear(*ann, "RejectedProposedAccepted");
  Hear(*bob, "ProposedProposedRequestCanceledAccepted");
  EXPECT_EQ(StatusOf(*ann, bob->id), Friend);
  EXPECT_EQ(Try(*bob, "cancelFriendRequest", ann->id), "") << "which is too late";
  EXPECT_EQ(StatusOf(*bob, ann->id), Friend);

  EXPECT_EQ(Try(*ann, "abortFriendship", bob->id), "");
  Hear(*bob, "ProposedProposedRequestCanceledAcceptedAborted");
  EXPECT_EQ(Try(*ann, "abortFriendship", bob->id), Keys::SocialFriendshipDoesNotExist);
}

TEST_F(FriendsServiceTest, FriendsComeInPages) {
  auto ann = Come("Ann");
  auto bob = Come("Bob");
  for (std::int64_t id : {3, 4, 5, 6}) {  // who are made up, and say yes
    EXPECT_EQ(Try(*ann, "requestFriendship", id), "");
    EXPECT_TRUE(RunUntil([&] { return StatusOf(*ann, id) == data::FriendStatus::Friend; }));
    Change(R"({"clockShift":-3000})");  // which keeps nobody from it
  }
  EXPECT_EQ(Try(*ann, "requestFriendship", bob->id), "");
  EXPECT_EQ(Try(*bob, "acceptFriendship", ann->id), "");
  std::string ids;
  data::GetFriendsResponse page = GetFriends(*ann, "2");
  for (int pages = 0; !page.Friends.empty() && pages < 5; ++pages) {
    for (const data::PlayerFriendPublic& one : page.Friends) {
      ids += (one.Id == bob->id ? "Bob" : std::to_string(one.Id)) + ' ';
    }
    page = GetFriends(*ann, "2&lastFriendTimestamp=" + std::to_string(*page.LastFriendTimestamp));
  }
  EXPECT_EQ(ids, "Bob 6 5 4 3 ");

  EXPECT_EQ(GetFriends(*ann, "1&lastFriendTimestamp=1&lastRequestTimestamp=1").Friends.at(0).Id, bob->id)
      << "who has come online since";
  token = bob->token;
  EXPECT_EQ(Say("POST /api/v1/auth/deleteAccount"), "200 ");
  EXPECT_EQ(GetFriends(*ann, "1").Friends.at(0).Id, 6);
}

TEST_F(FriendsServiceTest, ManyAreNoNuisance) {
  auto ann = Come("Ann");
  std::string answers;
  for (std::int64_t id = 1; id <= 60; ++id) {
    EXPECT_EQ(Try(*ann, "requestFriendship", id), "");
    answers += "Accepted";
  }
  Hear(*ann, answers);
  Change(R"({"opponentWhims":720})");
  std::this_thread::sleep_for(std::chrono::seconds(20));
  const std::string list = "GET /api/v1/gifts/list?count=100&playerId=" + std::to_string(ann->id);
  std::size_t gifts = Get<data::GetGiftsResponse>(list).Gifts.size();
  EXPECT_GT(gifts, 0);
  EXPECT_LT(gifts, 25);
}

TEST_F(FriendsServiceTest, WhoHasPartedIsNotWrittenTo) {
  auto ann = Come("Ann");
  auto bob = Come("Bob");
  auto write = [this](const Person& from, const Person& to) {
    token = from.token;
    return Ask("POST /api/v1/chats/sendTextMessage?friendId=" + std::to_string(to.id), R"({"text":"Hi"})").status;
  };
  EXPECT_EQ(Try(*ann, "requestFriendship", bob->id), "");
  EXPECT_EQ(Try(*bob, "acceptFriendship", ann->id), "");
  for (int i = 0; i < 5; ++i) {
    EXPECT_EQ(write(*ann, *bob), 200);
  }
  EXPECT_EQ(Try(*ann, "abortFriendship", bob->id), "");
  EXPECT_EQ(write(*bob, *ann), 400);
  EXPECT_EQ(write(*ann, *bob), 400);
}

TEST_F(FriendsServiceTest, GiftsArePaidAndKept) {
  auto ann = Come("Ann");
  auto bob = Come("Bob");
  auto shop = Get<data::GiftShop>("GET /api/v1/gifts/shop");
  EXPECT_EQ(Ask("GET " + shop.Groups.at(0).Gifts.at(0).ImageUrl.substr(address.size())).status, 200);
  token = ann->token;
  const std::string send = "POST /api/v1/gifts/send?toPlayerId=" + std::to_string(bob->id) + "&giftId=";
  auto keyOf = [&](const std::string& gift) {
    return json::FromText<data::ErrorResponse>(Ask(send + gift).body, json::RestAnswers)->Key;
  };
  EXPECT_EQ(keyOf("rose"), Keys::PlayerNotEnoughTickets);
  EXPECT_EQ(keyOf("rose%20"), Keys::CollectionsShopItemNotFound);
  EXPECT_EQ(
      Say("POST /control/pay", R"({"playerId":)" + std::to_string(ann->id) + R"(,"currency":"Tickets","amount":600})"),
      "200 ");
  EXPECT_EQ(Say(send + "rose"), "200 ");
  EXPECT_EQ(Say(send + "crown"), "200 ");
  EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Tickets, 90);
  const std::string list = "GET /api/v1/gifts/list?count=1&playerId=" + std::to_string(bob->id);
  auto first = Get<data::GetGiftsResponse>(list).Gifts.at(0);
  EXPECT_EQ(first.GiftId, "crown");
  EXPECT_EQ(first.FromPlayer.Id, ann->id);
  const std::string next = list + "&offsetTimestamp=" + std::to_string(first.GiftedAtTimestamp);
  EXPECT_EQ(Get<data::GetGiftsResponse>(next).Gifts.at(0).GiftId, "rose");
  StartServer();  // which has another address now
  const std::string chat = "GET /api/v1/chats/getChat?messagesCount=1&friendId=" + std::to_string(bob->id);
  auto sent = Get<data::FullChatSchema>(chat).Messages.at(0).GetPayload<data::GiftPayload>();
  EXPECT_TRUE((*sent)->ImageUrl.starts_with(address)) << (*sent)->ImageUrl;
  Change(R"({"clockShift":700000})");
  SignIn("Ann");
  EXPECT_TRUE(Get<data::GetGiftsResponse>(next).Gifts.empty()) << "after a week";
}

}  // namespace

}  // namespace service
