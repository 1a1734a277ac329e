/*
 * Tests friendships, chats and gifts between players and bots, through the service's HTTP calls
 * and its event socket. ConnectPlayer signs a player in and collects their friendship events in
 * one string, which ExpectEvents later compares while the loop runs. The helpers that take a
 * Person first switch the shared token to that person, so a plain Fetch or Get acts as whoever was
 * used last. Many tests depend on this order. Delays, whims and the clock are changed through
 * ConfigureService.
 */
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
  /// A player and the events that the service has sent them.
  struct Person {
    std::int64_t id = 0;
    std::string token;
    std::string receivedEvents{};
  };

  // Makes the bots answer at once and without whims, so that results are predictable. Tests that
  // need whims turn them on themselves.
  FriendsServiceTest() { ConfigureService(R"({"opponentDelay":0,"opponentWhims":0})"); }

  // The token is taken by value because a coroutine keeps its parameters in its own frame, where a
  // reference could outlive the string.
  static core::Task<std::string> ReturnToken(std::string token) { co_return token; }

  std::unique_ptr<Person> ConnectPlayer(const std::string& device) {
    data::TokenResponse tokens = SignIn(device);
    // The event handlers below keep a reference to receivedEvents, so the person lives on the heap
    // and keeps one address when the pointer is returned.
    auto person = std::make_unique<Person>(Person{tokens.PlayerId, tokens.Token});
    // The hub gets its own copy of the token and stays connected as this player when the shared
    // token changes.
    auto& hub = scope->Make<net::HubConnection>(net::HubSettings{
        .url = address + "/socialSocket", .getToken = [token = tokens.Token] { return ReturnToken(token); }});
    for (const char* step : {"Proposed", "Accepted", "Rejected", "Aborted", "RequestCanceled"}) {
      // Only the short step is appended, so a request and its acceptance read "ProposedAccepted".
      // This checks order and repeats as well.
      hub.On("Social_Friendship" + std::string(step), &hub,
             [&events = person->receivedEvents, step](const json::Raw&) { events += step; });
    }
    EXPECT_EQ(Await(hub.Start()), "");
    return person;
  }

  /// Returns the error key, or an empty string on success.
  std::string TryFriendAction(const Person& person, const std::string& action, std::int64_t otherId) {
    // The actions name the other player's parameter differently. An action that is not listed
    // makes at() throw.
    const std::map<std::string, std::string> parameterNames = {{"requestFriendship", "toPlayerId"},
                                                               {"acceptFriendship", "playerId"},
                                                               {"rejectFriendship", "playerId"},
                                                               {"abortFriendship", "friendId"},
                                                               {"cancelFriendRequest", "friendId"}};
    token = person.token;
    net::HttpResponse response =
        Fetch("POST /api/v1/friends/" + action + "?" + parameterNames.at(action) + "=" + std::to_string(otherId));
    return response.status == 200 ? "" : json::FromText<data::ErrorResponse>(response.body, json::RestResponses)->Key;
  }

  data::FriendStatus StatusOf(const Person& person, std::int64_t other) {
    token = person.token;
    return *Get<data::PlayerProfileSchema>("GET /api/v1/player/profile/" + std::to_string(other) + "?scope=friendship,")
                .FriendStatus;
  }

  // The query starts with the number of friends and may go on with more parameters, as in
  // "2&lastFriendTimestamp=5".
  data::GetFriendsResponse GetFriends(const Person& person, const std::string& query) {
    token = person.token;
    return Get<data::GetFriendsResponse>("GET /api/v1/friends/getFriends?friendsCount=" + query);
  }

  // Compares everything received since ConnectPlayer, so a test must repeat the earlier events in
  // each call.
  void ExpectEvents(const Person& person, const std::string& events) {
    EXPECT_TRUE(RunUntil([&] { return person.receivedEvents == events; }))
        << person.receivedEvents << " instead of " << events;
  }
};

TEST_F(FriendsServiceTest, FriendshipsBeginAndEnd) {
  using enum data::FriendStatus;
  auto ann = ConnectPlayer("Ann");
  auto bob = ConnectPlayer("Bob");
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), "");
  ExpectEvents(*bob, "Proposed");
  EXPECT_EQ(StatusOf(*ann, bob->id), RequestSent);
  EXPECT_EQ(StatusOf(*bob, ann->id), RequestReceived);
  // While the first request is open, Ann can neither repeat it nor accept it herself. Her own id
  // is treated like one that does not exist.
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), Keys::SocialFriendshipRequestAlreadySent);
  EXPECT_EQ(TryFriendAction(*ann, "acceptFriendship", bob->id), Keys::SocialFriendshipPlayerIsProposer);
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", ann->id), Keys::PlayerDoesNotExist);
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", 999999), Keys::PlayerDoesNotExist);

  EXPECT_EQ(TryFriendAction(*bob, "rejectFriendship", ann->id), "");
  ExpectEvents(*ann, "Rejected");
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), Keys::SocialFriendshipRequestCooldown);
  // A rejection blocks new requests for a while. Moving the service's clock 61 seconds ahead gets
  // past that time.
  ConfigureService(R"({"clockShift":61})");
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), "");
  EXPECT_EQ(TryFriendAction(*ann, "cancelFriendRequest", bob->id), "");
  // Bob has seen the first request, the one after the cooldown and its cancellation. The refused
  // requests have left no events.
  ExpectEvents(*bob, "ProposedProposedRequestCanceled");

  EXPECT_EQ(TryFriendAction(*bob, "requestFriendship", ann->id), "");
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), "") << "a request in return must accept the first one";
  // Both players are told about the acceptance, also the one whose request in return caused it.
  ExpectEvents(*ann, "RejectedProposedAccepted");
  ExpectEvents(*bob, "ProposedProposedRequestCanceledAccepted");
  EXPECT_EQ(StatusOf(*ann, bob->id), Friend);
  // The late cancellation reports success but must change nothing, as the status below shows.
  EXPECT_EQ(TryFriendAction(*bob, "cancelFriendRequest", ann->id), "") << "it is too late to cancel the request";
  EXPECT_EQ(StatusOf(*bob, ann->id), Friend);

  EXPECT_EQ(TryFriendAction(*ann, "abortFriendship", bob->id), "");
  ExpectEvents(*bob, "ProposedProposedRequestCanceledAcceptedAborted");
  EXPECT_EQ(TryFriendAction(*ann, "abortFriendship", bob->id), Keys::SocialFriendshipDoesNotExist);
}

/// Some bots are asleep whenever this player is online.
TEST_F(FriendsServiceTest, EveryBotAnswersWithinADay) {
  constexpr std::int64_t Bots = 24;                                      // one for each bedtime
  // The long token lifetime keeps Ann signed in when the clock jumps a day ahead.
  ConfigureService(R"({"opponentWhims":1,"tokenLifetime":100000000})");  // without whims, bots don't sleep
  auto ann = ConnectPlayer("Ann");
  for (std::int64_t id = 1; id <= Bots; ++id) {
    EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", id), "");
  }
  ConfigureService(R"({"clockShift":86400})");
  // "Accepted" and "Rejected" have one capital letter each, so counting capitals counts the
  // answers, whichever they are.
  auto isFirstLetter = [](char letter) { return std::isupper(letter) != 0; };
  EXPECT_TRUE(RunUntil([&] { return std::ranges::count_if(ann->receivedEvents, isFirstLetter) == Bots; }))
      << ann->receivedEvents;
}

TEST_F(FriendsServiceTest, FriendsAreListedInPages) {
  auto ann = ConnectPlayer("Ann");
  auto bob = ConnectPlayer("Bob");
  for (std::int64_t id : {3, 4, 5, 6}) {  // these bots accept
    EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", id), "");
    EXPECT_TRUE(RunUntil([&] { return StatusOf(*ann, id) == data::FriendStatus::Friend; }));
    ConfigureService(R"({"clockShift":-3000})");  // setting the clock back must not delay them
  }
  // Bob becomes a friend last and must therefore be listed first.
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), "");
  EXPECT_EQ(TryFriendAction(*bob, "acceptFriendship", ann->id), "");
  std::string ids;
  data::GetFriendsResponse page = GetFriends(*ann, "2");
  // Five friends in pages of two give "Bob 6", "5 4" and "3", then an empty page that ends the
  // loop. The limit of five pages stops it if the timestamp does not move on.
  for (int pages = 0; !page.Friends.empty() && pages < 5; ++pages) {
    for (const data::PlayerFriendPublic& one : page.Friends) {
      ids += (one.Id == bob->id ? "Bob" : std::to_string(one.Id)) + ' ';
    }
    page = GetFriends(*ann, "2&lastFriendTimestamp=" + std::to_string(*page.LastFriendTimestamp));
  }
  // The newest friendship comes first, even though the clock was set back 3000 seconds after the
  // one with bot 3.
  EXPECT_EQ(ids, "Bob 6 5 4 3 ");

  // No friendship is older than timestamp 1, so paging alone would find nobody. The second
  // timestamp also asks for friends who have come online since then.
  data::PlayerFriendPublic online = GetFriends(*ann, "1&lastFriendTimestamp=1&lastRequestTimestamp=1").Friends.at(0);
  EXPECT_EQ(online.Id, bob->id) << "Bob has come online since the last request";
  EXPECT_EQ(online.FriendshipCreatedTimestamp, GetFriends(*ann, "1").Friends.at(0).FriendshipCreatedTimestamp);
  // The account deleted below is the one the token belongs to, so it has to be Bob's. Bot 6 then
  // moves up to the first place.
  token = bob->token;
  EXPECT_EQ(FetchText("POST /api/v1/auth/deleteAccount"), "200 ");
  EXPECT_EQ(GetFriends(*ann, "1").Friends.at(0).Id, 6);
}

TEST_F(FriendsServiceTest, SearchesIgnoreSpacesAroundTheName) {
  SignIn();
  // The name must be found despite the spaces and capitals. A query of nothing but spaces must
  // find nobody, rather than match every name.
  for (auto [query, isFound] : {std::pair("%20ANNA%20", true), {"%20%20%20", false}}) {
    auto found = Get<data::SearchPlayerResponse>("GET /api/v1/social/searchPlayer?page=0&pageSize=9&query=" +
                                                 std::string(query));
    EXPECT_EQ(!found.Players.empty(), isFound) << query;
  }
}

TEST_F(FriendsServiceTest, ADeletedFriendIsNoLongerListed) {
  auto ann = ConnectPlayer("Ann");
  auto bob = ConnectPlayer("Bob");
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), "");
  EXPECT_EQ(TryFriendAction(*bob, "acceptFriendship", ann->id), "");
  const std::string annId = std::to_string(ann->id);
  // The token is still Bob's from accepting the request, so Bob writes the message, sends the
  // invitation and then deletes his account.
  EXPECT_EQ(Fetch("POST /api/v1/chats/sendTextMessage?friendId=" + annId, R"({"text":"Bye"})").status, 200);
  const std::string table = R"({"bet":500,"gameSetting":{"seats":2,"deckSize":36},"invitePlayers":[)" + annId + "]}";
  EXPECT_EQ(Fetch("POST /api/v1/quarn/lobby/createRoomAndInvitePlayer", table).status, 200);
  EXPECT_EQ(FetchText("POST /api/v1/auth/deleteAccount"), "200 ");
  // GetFriends switches the token to Ann, and the calls below depend on it: her chats and both of
  // her unread counts must no longer include Bob.
  EXPECT_TRUE(GetFriends(*ann, "9&lastRequestTimestamp=1").Friends.empty());
  EXPECT_TRUE(Get<data::GetChatsResponse>("GET /api/v1/chats/getChats?folder=All&chatsCount=9").Chats.empty());
  EXPECT_EQ(Get<data::GetUnreadChatsCountResponse>("GET /api/v1/chats/getUnreadChatsCount").UnreadChatsCount, 0);
  EXPECT_EQ(Get<data::UnreadInvitesCountData>("GET /api/v1/tableInvites/getUnreadInvitesCount").UnreadInvitesCount, 0);
}

TEST_F(FriendsServiceTest, ManyFriendsDoNotSpamThePlayer) {
  auto ann = ConnectPlayer("Ann");
  std::string expectedEvents;
  for (std::int64_t id = 1; id <= 60; ++id) {
    EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", id), "");
    expectedEvents += "Accepted";
  }
  // Waiting for all sixty acceptances makes sure that every bot is a friend before the whims are
  // turned on.
  ExpectEvents(*ann, expectedEvents);
  ConfigureService(R"({"opponentWhims":720})");
  network.Advance(20);
  // A count of 100 is well above the limit checked below, so a surplus of gifts would not be
  // hidden by the page size.
  const std::string list = "GET /api/v1/gifts/list?count=100&playerId=" + std::to_string(ann->id);
  std::size_t gifts = Get<data::GetGiftsResponse>(list).Gifts.size();
  EXPECT_GT(gifts, 0);
  // Sixty friends may send some gifts, but not one each.
  EXPECT_LT(gifts, 25);
}

TEST_F(FriendsServiceTest, FormerFriendsCannotWriteToEachOther) {
  auto ann = ConnectPlayer("Ann");
  auto bob = ConnectPlayer("Bob");
  auto write = [this](const Person& from, const Person& to) {
    token = from.token;
    return Fetch("POST /api/v1/chats/sendTextMessage?friendId=" + std::to_string(to.id), R"({"text":"Hi"})").status;
  };
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), "");
  EXPECT_EQ(TryFriendAction(*bob, "acceptFriendship", ann->id), "");
  // Several messages in a row pass while they are friends, so the refusals below come from the end
  // of the friendship and not from a limit on messages.
  for (int i = 0; i < 5; ++i) {
    EXPECT_EQ(write(*ann, *bob), 200);
  }
  EXPECT_EQ(TryFriendAction(*ann, "abortFriendship", bob->id), "");
  // The ban holds in both directions, no matter who ended the friendship.
  EXPECT_EQ(write(*bob, *ann), 400);
  EXPECT_EQ(write(*ann, *bob), 400);
}

TEST_F(FriendsServiceTest, SettingTheClockBackDoesNotDelayTheNextRequest) {
  ConfigureService(R"({"clockShift":86400,"tokenLifetime":100000000})");
  auto ann = ConnectPlayer("Ann");
  auto bob = ConnectPlayer("Bob");
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), "");
  EXPECT_EQ(TryFriendAction(*bob, "rejectFriendship", ann->id), "");
  // The rejection now lies a day in the future. A cooldown that just compared times would last for
  // more than a day, but the request must pass at once.
  ConfigureService(R"({"clockShift":0})");
  EXPECT_EQ(TryFriendAction(*ann, "requestFriendship", bob->id), "");
}

TEST_F(FriendsServiceTest, GiftsArePaidForAndStored) {
  auto ann = ConnectPlayer("Ann");
  auto bob = ConnectPlayer("Bob");
  auto shop = Get<data::GiftShop>("GET /api/v1/gifts/shop");
  // The shop gives full addresses, while Fetch expects a path, so the server's address is cut off.
  // The image itself must be available.
  EXPECT_EQ(Fetch("GET " + shop.Groups.at(0).Gifts.at(0).ImageUrl.substr(address.size())).status, 200);
  token = ann->token;
  const std::string send = "POST /api/v1/gifts/send?toPlayerId=" + std::to_string(bob->id) + "&giftId=";
  auto errorKeyOf = [&](const std::string& gift) {
    return json::FromText<data::ErrorResponse>(Fetch(send + gift).body, json::RestResponses)->Key;
  };
  // Ann cannot pay for the rose yet. With a space after the name the gift is unknown, so ids must
  // match exactly.
  EXPECT_EQ(errorKeyOf("rose"), Keys::PlayerNotEnoughTickets);
  EXPECT_EQ(errorKeyOf("rose%20"), Keys::CollectionsShopItemNotFound);
  EXPECT_EQ(FetchText("POST /control/pay",
                      R"({"playerId":)" + std::to_string(ann->id) + R"(,"currency":"Tickets","amount":600})"),
            "200 ");
  EXPECT_EQ(FetchText(send + "rose"), "200 ");
  EXPECT_EQ(FetchText(send + "crown"), "200 ");
  EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Tickets, 90);
  const std::string list = "GET /api/v1/gifts/list?count=1&playerId=" + std::to_string(bob->id);
  // With a count of one, the newest gift comes first. Its timestamp then serves as the offset that
  // leads to the older rose.
  auto first = Get<data::GetGiftsResponse>(list).Gifts.at(0);
  EXPECT_EQ(first.GiftId, "crown");
  EXPECT_EQ(first.FromPlayer.Id, ann->id);
  const std::string next = list + "&offsetTimestamp=" + std::to_string(first.GiftedAtTimestamp);
  EXPECT_EQ(Get<data::GetGiftsResponse>(next).Gifts.at(0).GiftId, "rose");
  // The messages are read again from the new server with Ann's old token, so both must have been
  // stored. Image addresses must be built from the current address and not kept as they were when
  // the gift was sent.
  StartServer();  // the address has changed now
  const std::string chat = "GET /api/v1/chats/getChat?messagesCount=1&friendId=" + std::to_string(bob->id);
  auto sent = Get<data::FullChatSchema>(chat).Messages.at(0).GetPayload<data::GiftPayload>();
  EXPECT_TRUE((*sent)->ImageUrl.starts_with(address)) << (*sent)->ImageUrl;
  // This is a little more than eight days, as a week has 604800 seconds. Ann signs in again to get
  // a token that is valid at the new time.
  ConfigureService(R"({"clockShift":700000})");
  SignIn("Ann");
  EXPECT_TRUE(Get<data::GetGiftsResponse>(next).Gifts.empty()) << "the gift must expire after a week";
}

}  // namespace

}  // namespace service
