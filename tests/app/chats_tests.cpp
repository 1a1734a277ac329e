/*
 * Runs the client against the local service and checks its private chats, friend requests, table
 * invitations and global chat as a player would see them. A test sets up the service with JSON
 * settings and faults, lets bots or a second client act through control requests, and then steps
 * the application until the interface or a service of the lobby reaches the expected state.
 * Requests made through ChatsService or SocialService change the client's own state as well, while
 * those made through the server methods or control endpoints reach the service behind its back.
 * Events raised on SocialSocketActions imitate messages from the hub. Faults stay in force until
 * they have happened the given number of times or the list is replaced.
 */
#include "app_test.h"
#include "data/global_chat.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/methods/chat_server_methods.h"
#include "net/rest/methods/social_server_methods.h"
#include "other_player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "players/collections/collection_items_group_preview.h"
#include "players/collections/collections_service.h"
#include "players/collections/smile_reaction_item.h"
#include "runtime/iapplication_services.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "social/chats/chat_message_bubble.h"
#include "social/chats/chats_table_tile_cell.h"
#include "social/chats/reaction_messages_input_component.h"
#include "social/chats/table_invite_sender.h"
#include "social/friends/players_list_adapter.h"
#include "social/friends/social_service.h"
#include "social/gifts/gifts_service.h"
#include "social/invites/table_invites_tab_controller.h"
#include "social/social_tab.h"
#include "ui/widgets/lottie_player_quarn.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

namespace {

// Helpers that several tests share. Those that need a service take it from the lobby, so they work
// once StartInLobby has returned.
class ChatsTest : public AppTest {
 protected:
  // Appends `moreConditions` to a JSON object that is still open, so it must begin with a comma,
  // as in `,"features":{}`. The service is configured before the client starts, so that the
  // settings apply from its first request. A second call restarts the client but not the service:
  // friendships and messages remain, while references to the old stage, its controls and its
  // services become invalid.
  void StartInLobby(const std::string& moreConditions = "") {
    ConfigureService(R"({"opponentWhims":0,"tableChanges":0,"opponentDelay":1000)" + moreConditions + "}");
    Start().WaitFor("·");
    WaitUntil([this] { return IsInLobby(GetOwnStage()); });
  }

  // Looks the stage up anew, because each start creates another Application.
  Stage& GetOwnStage() { return app->GetStage(); }

  // Steps the application by 1/60 s up to 6000 times, so the limit is 100 seconds of its time. The
  // condition is evaluated before each step and once more at the end, so it must bear repetition.
  // A failed ASSERT returns from this function but not from its caller.
  void WaitUntil(const std::function<bool()>& isDone) {
    for (int i = 0; i < 6000 && !isDone(); ++i) {
      app->Step(1 / 60.0);
    }
    ASSERT_TRUE(isDone());
  }

  // Lets a test body, which is no coroutine, wait for a task. The application has to be stepped
  // meanwhile, or the response would not be processed. The task is held by value, so a temporary
  // lives until its result has been read.
  template <class T>
  T Await(Task<T> task) {
    WaitUntil([&task] { return task.IsDone(); });
    return task.Result();
  }

  // Takes the service from the scope of the lobby screen, which must therefore be in the tree.
  // Don't keep the reference across a logout or restart, because the next lobby has its own scope.
  template <class T>
  static T& Get(Stage& stage) {
    return stage.Root().FindInTree<LobbyScreen>()->GetScope()->template Get<T>();
  }

  // The screen is checked first, because Get dereferences it. The connection matters too: until it
  // is there, the client would miss what bots do.
  static bool IsInLobby(Stage& stage) {
    return stage.Root().FindInTree<LobbyScreen>() && Get<SocialSocketService>(stage).IsConnected();
  }

  static data::PlayerPublic GetPlayerOf(Stage& stage) { return Get<PlayerProfileService>(stage).GetPlayerPublic(); }

  /// Makes a bot interact with the player. The available actions are in service/social_bots.cpp.
  void PerformBotAction(std::int64_t botId, const std::string& action) {
    // The request goes straight to the service, so the client hears of the action only in a later
    // step, and tests must wait for its effect. For bot 5 and "ask", the body is
    // {"from":5,"playerId":<own id>,"what":"ask"}. The action is inserted without escaping.
    Control("acquaintance", R"({"from":)" + std::to_string(botId) + R"(,"playerId":)" +
                                std::to_string(GetPlayerOf(GetOwnStage()).Id) + R"(,"what":")" + action + "\"}");
  }

  // The bot asks first, so that accepting completes the friendship at once. The returned player
  // holds just the ID and a name made up here, such as "Friend 5", which is enough to open the
  // chat.
  data::PlayerPublic Befriend(std::int64_t id) {
    PerformBotAction(id, "ask");
    data::PlayerPublic player{.Id = id, .Name = "Friend " + std::to_string(id)};
    EXPECT_TRUE(Await(Get<SocialService>(GetOwnStage()).AcceptFriendship(player)));
    return player;
  }

  ChatsService& Chats() { return Get<ChatsService>(GetOwnStage()); }

  // Bypasses the input field and its draft. It returns after the request has finished, so
  // consecutive calls keep their order.
  void SendText(std::int64_t to, const std::string& text) {
    EXPECT_TRUE(Await(Chats().SendMessage(to, data::ChatMessageType::Text, text)));
  }

  // Returns before the messages have loaded. Tests use this directly if something must happen
  // during loading.
  void OpenChat(const data::PlayerPublic& player) { Get<IPlayerChats>(GetOwnStage()).OpenChatWithPlayer(player); }

  void OpenChatAndWait(const data::PlayerPublic& player) {
    OpenChat(player);
    // The ID is compared as well, because Chat() may still describe the chat that was open before,
    // whose first page has long been loaded.
    WaitUntil([&] { return Chats().Chat().PlayerId == player.Id && Chats().Chat().IsFirstPageLoaded; });
    driver->Wait(0.5);
  }

  // Reads every payload as text, so the list must not contain gifts or smiles.
  static std::vector<std::string> TextsOf(const std::vector<data::ChatMessageSchema>& messages) {
    std::vector<std::string> texts;
    for (const data::ChatMessageSchema& message : messages) {
      texts.push_back(message.GetPayload<data::TextPayload>()->value().Text);
    }
    return texts;
  }

  /// Returns the visible control with this name. Throws if there is none.
  template <class T = ui::Control>
  T& FindControl(std::string_view name) {
    // Several screens use the same names, such as "field" in a chat and in the search, so the
    // result depends on what is open. The first match is returned.
    for (T* control : GetOwnStage().FindAll<T>()) {
      if (control->GetNode().Name() == name) {
        return *control;
      }
    }
    // GoogleTest turns the exception into a failure and skips the rest of the test, so callers
    // need no check for null.
    throw std::runtime_error("no visible control named " + std::string(name));
  }

  /// Returns the topmost visible message of the global chat.
  std::string GetFirstMessageText() {
    std::string text;
    FindControl<List>("messages").ForEachVisible<Component>([&](Component& row, std::size_t) {
      // The first text that isn't empty is kept, and later rows leave it unchanged. This relies on
      // rows being visited from top to bottom.
      text = text.empty() ? row.GetNode().FindInTree("text")->Find<Text>()->GetText() : text;
    });
    return text;
  }

  // Waits for the pictures first, or the result would depend on how fast they load. Nothing
  // compares the file; it is for people to look at.
  void SaveScreenshot(const std::string& name) {
    driver->WaitForPictures();
    driver->SaveScreenshot("pictures/chats-" + name + ".png");
  }
};

// Two clients write to each other for ten simulated minutes while the service drops their
// connection every 20 seconds. Afterwards, both must show each message once and in the order of
// the service.
TEST_F(ChatsTest, DeliverMessagesDespiteConnectionLoss) {
  constexpr double DurationSeconds = 600;
  constexpr double DropIntervalSeconds = 20;
  StartInLobby();
  OtherPlayer other(*app, folder / "other");
  Stage* stages[] = {&GetOwnStage(), &other.GetStage()};
  WaitUntil([&] { return IsInLobby(*stages[1]); });
  data::PlayerPublic players[] = {GetPlayerOf(*stages[0]), GetPlayerOf(*stages[1])};
  // The other player is a complete client rather than a bot, so one side has to ask and the other
  // to accept.
  EXPECT_TRUE(Await(Get<SocialService>(*stages[0]).RequestFriendship(players[1])));
  EXPECT_TRUE(Await(Get<SocialService>(*stages[1]).AcceptFriendship(players[0])));
  for (int i : {0, 1}) {
    Get<IPlayerChats>(*stages[i]).OpenChatWithPlayer(players[1 - i]);
  }
  // The fixed seed makes the pattern of messages repeatable. With a chance of 1 in 15 per step and
  // about 6000 steps, some 400 messages are sent, well above the 100 that the final comparison
  // needs.
  Random random(3);
  double nextDropTime = DropIntervalSeconds;
  std::size_t sentCount = 0;
  auto advanceTime = [&] { app->Step(0.1); };
  for (double time = 0; time < DurationSeconds; time += 0.1) {
    if (time >= nextDropTime) {
      nextDropTime += DropIntervalSeconds;
      // The drop comes before the possible message of the same step, so some messages are sent
      // while the connection is down.
      Control("hub", R"({"hub":"/social","method":"drop"})");
    }
    if (random.Integer(0, 15) == 0) {
      int i = random.Integer(0, 2);
      // The task is started but not awaited, so that messages can overlap with one another and
      // with lost connections. The texts are increasing numbers, which makes a missing, repeated
      // or misplaced one show up.
      core::Start(Get<ChatsService>(*stages[i])
                      .SendMessage(players[1 - i].Id, data::ChatMessageType::Text, std::to_string(++sentCount)));
    }
    advanceTime();
  }
  // 300 steps of 0.1 s give both clients 30 seconds to reconnect and catch up after the last
  // message.
  for (int i = 0; i < 300; ++i) {
    advanceTime();
  }
  SaveScreenshot("talk");
  auto response = Await(Get<ChatServerMethods>(*stages[0]).GetChatAsync(players[1].Id));
  std::vector<std::string> texts = TextsOf(response.Item.Messages);
  // The service returns only the latest 100 messages, so the order is compared for these, and the
  // total below covers the earlier ones.
  EXPECT_EQ(texts.size(), 100);
  for (Stage* stage : stages) {
    std::vector<std::string> shownTexts = TextsOf(Get<ChatsService>(*stage).Chat().Messages);
    // This must be an ASSERT, because taking the last 100 elements of a shorter span is undefined
    // behaviour.
    ASSERT_EQ(shownTexts.size(), sentCount);
    EXPECT_TRUE(std::ranges::equal(texts, std::span(shownTexts).last(texts.size())));
  }
}

/// The clock may be set back by hand or by a time server.
TEST_F(ChatsTest, ReceiveRepliesAfterTheClockIsSetBack) {
  StartInLobby();
  // After a later resync, a reply could appear even if the client had ignored it on arrival.
  WaitForResync(Get<SocialSocketActions>(GetOwnStage()));
  ConfigureService(R"({"opponentDelay":0})");
  OpenChatAndWait(Befriend(5));
  // The first round keeps the clock at its offset of 345,600 s, and the second sets it back by an
  // hour to 342,000 s. The second exchange is therefore stamped earlier than the first one, which
  // is already shown.
  for (std::int64_t shift : {clockShift, clockShift - 3600}) {
    ConfigureService(R"({"clockShift":)" + std::to_string(shift) + "}");
    std::size_t before = Chats().Chat().Messages.size();
    SendText(5, "Hello");
    // Two messages are added per round, the player's own and the bot's reply. The reply must also
    // come last, whatever its timestamp.
    WaitUntil([&] { return Chats().Chat().Messages.size() == before + 2; });
    EXPECT_EQ(Chats().Chat().Messages.back().FromId, 5);
  }
}

// Follows one draft through a blank message, a failed request, a dialog on top, typing during a
// slow request, and a lost response.
TEST_F(ChatsTest, KeepTextInTheFieldUntilItIsSent) {
  StartInLobby();
  OpenChatAndWait(Befriend(5));
  auto& field = FindControl<QuarnMobileInput>("field");
  driver->Tap(field);
  // Spaces alone don't count as a message, so the button must do nothing.
  app->OnText("   ");
  driver->Tap(FindControl("send"));
  EXPECT_TRUE(Chats().Chat().Messages.empty());
  field.SetText("");
  app->OnText("Shall we play?");
  // The fault happens once, so a later attempt would succeed. Until then, the text must stay in
  // the field, and no message may appear in the chat.
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","status":500,"times":1}]})");
  driver->Tap(FindControl("send"));
  driver->Wait(1);
  EXPECT_EQ(field.GetText(), "Shall we play?");
  EXPECT_TRUE(Chats().Chat().Messages.empty());

  driver->Wait(6);  // until the toast has closed, or Back would close it first
  driver->Tap(FindControl("gift"));
  driver->WaitFor("Send a gift");
  // The dialog covers the chat, so typed text must not reach the field behind it. Back must then
  // close the dialog and leave the chat open.
  app->OnText("nobody sees this");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("Send a gift"));
  EXPECT_EQ(field.GetText(), "Shall we play?");
  driver->Tap(field);

  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","delay":2}]})");
  driver->Tap(FindControl("send"));
  app->OnText(" Now");  // the player keeps typing
  WaitUntil([this] { return !Chats().Chat().Messages.empty(); });
  driver->Wait(0.1);
  // The field held "Shall we play? Now" when the response arrived. Just the part that was sent may
  // be removed, along with the space after it, which leaves "Now".
  EXPECT_EQ(TextsOf(Chats().Chat().Messages), std::vector<std::string>{"Shall we play?"});
  EXPECT_EQ(field.GetText(), "Now");

  // The service stores the message, but the response is cut off. The client must discover that it
  // was sent, and neither keep the text nor send it twice.
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","isCut":true,"times":1}]})");
  driver->Wait(1);
  driver->Tap(FindControl("send"));
  WaitUntil([&field] { return field.GetText().empty(); });
  EXPECT_EQ(TextsOf(Chats().Chat().Messages), (std::vector<std::string>{"Shall we play?", "Now"}));
}

/// The connection breaks before the response arrives.
TEST_F(ChatsTest, AllowRepeatingAMessageWhoseResponseWasLost) {
  StartInLobby();
  OpenChatAndWait(Befriend(5));
  auto& field = FindControl<QuarnMobileInput>("field");
  auto typeAndSend = [&] {
    driver->Tap(field);
    app->OnText("Yes");
    driver->Tap(FindControl("send"));
  };
  // The first fault loses the response to the message. The second, on the shorter path, keeps the
  // client from asking whether it has arrived.
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","isCut":true,"times":1},
                       {"path":"/api/v1/chats","isLost":true}]})");
  typeAndSend();
  WaitUntil([this] { return !Chats().Draft(5).IsSending; });
  EXPECT_EQ(field.GetText(), "Yes") << "the outcome is unknown, so the text must stay";
  // Once the service can be reached again, the client finds its message in the chat and may empty
  // the field.
  ConfigureService(R"({"faults":[]})");
  WaitUntil([this] { return Chats().Chat().Messages.size() == 1; });
  driver->Wait(0.1);
  EXPECT_EQ(field.GetText(), "");
  // The same words again are a new message. They must not be mistaken for the one that has just
  // been recognised.
  typeAndSend();
  WaitUntil([&field] { return field.GetText().empty(); });
  EXPECT_EQ(TextsOf(Chats().Chat().Messages), (std::vector<std::string>{"Yes", "Yes"}));
}

TEST_F(ChatsTest, OpeningTheirListUpdatesTheRedDot) {
  StartInLobby();
  WaitForResync(Get<SocialSocketActions>(GetOwnStage()));
  Befriend(5);
  driver->Wait(1);
  auto isDotShown = [this] {
    return GetOwnStage().Root().FindInTree<SocialTabRedDot>()->GetNode().FindInTree("dot")->IsShown();
  };
  EXPECT_FALSE(isDotShown());
  PerformBotAction(5, "gift");
  WaitUntil(isDotShown);
  // This skips ChatsService, so the client still believes that the chat is unread, and the dot
  // stays until the list is loaded.
  Await(Get<ChatServerMethods>(GetOwnStage()).ReadChatAsync(5));  // as the other game does
  driver->Tap(driver->Find("Friends"));                           // opens the list of chats
  WaitUntil([&] { return !isDotShown(); });
  PerformBotAction(6, "ask");
  WaitUntil(isDotShown);
  // Loading the list marks nothing as answered, so a pending friend request must keep the dot.
  Await(Chats().LoadChatPreviews(data::ChatsFolder::All));
  driver->WaitForPictures();
  EXPECT_TRUE(isDotShown()) << "the player hasn't answered the friend request yet";
}

// Both chats use the same input field, so opening another chat has to exchange its text and close
// the smiles.
TEST_F(ChatsTest, KeepADraftForEachChat) {
  StartInLobby();
  data::PlayerPublic one = Befriend(5);
  data::PlayerPublic other = Befriend(6);
  OpenChatAndWait(one);
  auto& field = FindControl<QuarnMobileInput>("field");
  driver->Tap(field);
  app->OnText("For one");
  driver->Tap(FindControl("smiles"));
  EXPECT_TRUE(FindControl<ReactionMessagesInputComponent>("reactions").IsReactionsOpen());
  OpenChatAndWait(other);  // as a toast would
  EXPECT_EQ(field.GetText(), "");
  EXPECT_FALSE(FindControl<ReactionMessagesInputComponent>("reactions").IsReactionsOpen());
  OpenChatAndWait(one);
  EXPECT_EQ(field.GetText(), "For one");

  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","delay":1.5,"times":1}]})");
  driver->Tap(FindControl("send"));
  // The response is still 1.5 s away, so it arrives while the other chat is open.
  OpenChatAndWait(other);
  driver->Tap(field);
  // Starts with the same words as the message being sent. If the response affected the visible
  // field instead of the draft of chat 5, "or the other" would remain.
  app->OnText("For one or the other");
  WaitUntil([this] { return Chats().Draft(5).Text.empty(); });
  driver->Wait(1);
  EXPECT_EQ(field.GetText(), "For one or the other") << "the text for the first chat must not affect this one";
  EXPECT_TRUE(Chats().Chat().Messages.empty());

  // The body is JSON inside JSON, hence the escaped quotes. The client translates the key in it to
  // the toast below. A rejected text must survive even closing the chat.
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","status":400,
                        "body":"{\"key\":\"social_message_too_long\"}","times":1}]})");
  driver->Tap(FindControl("send"));
  driver->WaitFor("This message is too long");
  driver->Tap(FindControl("back"));
  driver->Wait(1);
  OpenChatAndWait(other);
  EXPECT_EQ(field.GetText(), "For one or the other");
}

TEST_F(ChatsTest, ADoubleClickSendsOneSmile) {
  StartInLobby();
  OpenChatAndWait(Befriend(5));
  driver->Tap(FindControl("smiles"));
  driver->WaitForPictures();
  Node& group = GetOwnStage().Root().FindInTree<CollectionItemsGroupPreview>()->GetNode();
  // Counts the smiles after each tap. A second tap on the group that is already open must neither
  // close it nor add its smiles again.
  std::vector<std::size_t> counts;
  for (int tap = 0; tap < 2; ++tap) {
    driver->Tap(group);
    driver->Wait(1);
    counts.push_back(GetOwnStage().FindAll<SmileReactionItem>().size());
  }
  EXPECT_EQ(counts[0], counts[1]) << "a second tap on the same group must change nothing";
  Node& smile = GetOwnStage().Root().FindInTree<SmileReactionItem>()->GetNode();
  // No frame passes between these clicks, so the second one comes before the interface could hide
  // or disable the smile. The chat must still contain a single message.
  PointerInput::SimulateClick(smile);
  PointerInput::SimulateClick(smile);
  driver->Wait(2);
  EXPECT_EQ(Chats().Chat().Messages.size(), 1);
}

TEST_F(ChatsTest, ShowSmilesEvenIfTheCollectionsLoadLater) {
  StartInLobby();
  data::PlayerPublic player = Befriend(5);
  EXPECT_TRUE(Await(Chats().SendMessage(5, data::ChatMessageType::Reaction, "smile-laugh")));
  // Restarts the client, so that it has to load both the chat and the collections again. The
  // message is already stored in the service and arrives about five seconds before the collections
  // do.
  StartInLobby(R"(,"faults":[{"path":"/api/v1/collections","delay":5,"times":1}])");
  OpenChatAndWait(player);
  EXPECT_EQ(Chats().Chat().Messages.size(), 1);
  WaitUntil([this] { return Get<CollectionsService>(GetOwnStage()).AreCollectionsFetched(); });
  driver->Wait(0.5);
  // The bubble was created before its smile was known, so it must be updated when the collections
  // arrive.
  EXPECT_FALSE(driver->IsVisible("Update the game"));
}

TEST_F(ChatsTest, ShowTheWholeTableInvitePanel) {
  // Start passes the game to the client, so it must be set before.
  game = "domino";
  StartInLobby(R"(,"features":{"tableSettingsVariant":"WithDropdown"})");  // the tallest design
  OpenChatAndWait(Befriend(5));
  // The first round stands for a hardware keyboard, which takes no space and may keep the focus.
  // The second stands for one on the screen, which must lose it when the panel opens.
  for (float keyboardHeight : {0.0F, 0.4F}) {
    driver->Tap(FindControl("field"));  // closes the panel
    app->OnKeyboardHeightChanged(keyboardHeight);
    driver->Wait(0.5);
    driver->Tap(driver->Find("🎲"));
    EXPECT_EQ(Get<Keyboard>(GetOwnStage()).FocusedControl() == nullptr, keyboardHeight > 0)
        << "an on-screen keyboard must close, or it would push the bet out of view";
  }
  app->OnKeyboardHeightChanged(0);
  driver->Wait(0.5);
  SaveScreenshot("invite");
  const Node& play = *GetOwnStage().Root().FindInTree<TableInviteSender>()->GetNode().FindInTree("play");
  // Compares the bottom edge of the button with the top edge of the field. Stage coordinates grow
  // downwards, so the smaller one is higher up.
  EXPECT_LT(play.ToStage()({0, play.Size(Height)}).y, FindControl("field").GetNode().ToStage()({}).y);
}

TEST_F(ChatsTest, ShowEachMessageOnceAndInOrder) {
  StartInLobby();
  WaitForResync(Get<SocialSocketActions>(GetOwnStage()));  // a later resync would remove the messages faked below
  data::PlayerPublic one = Befriend(5);
  data::PlayerPublic other = Befriend(6);
  SendText(one.Id, "for one");
  SendText(other.Id, "for the other");
  // The most recent chat is first in the list, so this is the time of "for the other". The faked
  // messages get later times by adding their delay.
  std::int64_t lastUpdateTime = Chats().Previews().front().ChatPreview.UpdateTime;
  // Raises the event as if it came from the hub. The service doesn't know these messages, so they
  // exist in this client alone. `other` is captured by reference, so a change of its name shows in
  // later events.
  auto receiveMessage = [&](const char* text, std::int64_t delay) {
    data::ChatMessageSchema message{.FromId = other.Id,
                                    .Type = data::ChatMessageType::Text,
                                    .Data = json::Raw{json::ToText(data::TextPayload{text}, json::Plain)},
                                    .Timestamp = lastUpdateTime + delay};
    Get<SocialSocketActions>(GetOwnStage())
        .ChatMessageReceived.Raise({.PlayerId = other.Id, .PlayerPublic = other, .LastMessage = message});
  };
  // Delays both chats, so that their loading overlaps, and messages arrive before the first page.
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/getChat","delay":0.5}]})");
  OpenChat(one);
  OpenChat(other);  // before the first one has loaded
  // The later message arrives first, so the client has to sort them by timestamp. Neither may be
  // lost when the page arrives without them.
  receiveMessage("third", 3);
  receiveMessage("second", 2);
  WaitUntil([this] { return Chats().Chat().IsFirstPageLoaded; });
  other.Name = "Somebody new";
  // Repeats a message that is already there. It must not be added again, but the new name of its
  // sender must be adopted.
  receiveMessage("third", 3);
  EXPECT_EQ(TextsOf(Chats().Chat().Messages), (std::vector<std::string>{"for the other", "second", "third"}));
  driver->Wait(0.5);
  EXPECT_TRUE(driver->IsVisible("third"));
  EXPECT_TRUE(driver->IsVisible("Somebody new")) << "messages must show the sender's current name";
  EXPECT_FALSE(driver->IsVisible("for one"));

  OpenChat(one);
  // The response must not reopen a chat that the player has left.
  driver->Tap(FindControl("back"));  // before it has loaded
  driver->Wait(1);
  EXPECT_TRUE(driver->IsVisible("Search"));
  receiveMessage("fourth", 4);
  // The hub may deliver a message twice, for example after a reconnect. The repetition must not
  // raise the number of unread messages to 2.
  receiveMessage("fourth", 4);
  EXPECT_EQ(Chats().Previews().front().ChatPreview.UnreadMessagesCount, 1);
}

TEST_F(ChatsTest, AMessageStaysUnreadWhileAnotherChatIsRead) {
  StartInLobby();
  PerformBotAction(5, "gift");
  // After the restart, the client knows of the gift only what the service tells it, not from the
  // event.
  StartInLobby();
  WaitForResync(Get<SocialSocketActions>(GetOwnStage()));
  EXPECT_TRUE(Chats().IsAnyChatUnread());
  Befriend(6);
  driver->Wait(1);
  EXPECT_TRUE(Chats().IsAnyChatUnread()) << "the list of chats has not been opened yet";
  // Loads a single preview. The chat with bot 6 is more recent, so the unread one with bot 5 isn't
  // included.
  EXPECT_TRUE(Await(Chats().LoadChatPreviews(data::ChatsFolder::All, 1)));
  // With chat 6 read, nothing in the loaded part is unread. The client must not conclude that this
  // holds for the rest.
  EXPECT_TRUE(Await(Chats().ReadChat(6)));
  driver->Wait(1);
  EXPECT_TRUE(Chats().IsAnyChatUnread()) << "the unread chat is further down the list";
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/readChat","way":1}]})");
  // The task isn't awaited yet, so that the list is requested while the chat is being marked as
  // read.
  Task<bool> readTask = Chats().ReadChat(5);
  EXPECT_TRUE(Await(Chats().LoadChatPreviews(data::ChatsFolder::All)));
  EXPECT_TRUE(Await(readTask));
  EXPECT_FALSE(Chats().IsAnyChatUnread()) << "a list that was requested earlier must not make the chat unread again";
  // The hub is hushed before the gift, so the resync raised by hand must reveal it.
  Control("hub", R"({"hub":"/social","method":"hush"})");
  PerformBotAction(5, "gift");
  Get<SocialSocketActions>(GetOwnStage()).ResyncNeeded.Raise();
  WaitUntil([this] { return Chats().IsAnyChatUnread(); });
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/getChats","status":500,"times":1}]})");
  // After this failure, the list is incomplete although further previews can be loaded. Reading
  // chat 6 must not clear the state of a chat that it doesn't contain.
  EXPECT_FALSE(Await(Chats().LoadChatPreviews(data::ChatsFolder::All)));
  EXPECT_TRUE(Await(Chats().LoadMoreChatPreviews()));
  EXPECT_TRUE(Await(Chats().ReadChat(6)));
  driver->Wait(1);
  EXPECT_TRUE(Chats().IsAnyChatUnread()) << "the unread chat is missing from the list";
}

TEST_F(ChatsTest, StayUnreadUntilTheirMessagesAreShown) {
  StartInLobby();
  data::PlayerPublic one = Befriend(5);
  data::PlayerPublic other = Befriend(6);
  // The ID is checked too, because the chat with the latest message moves to the front, and
  // another one there would say nothing about bot 5.
  auto isUnread = [this] { return Chats().Previews()[0].PlayerId() == 5 && Chats().Previews()[0].IsUnread(); };
  auto leave = [this] { driver->Tap(FindControl("back")); };
  OpenChatAndWait(one);
  leave();
  PerformBotAction(5, "gift");
  WaitUntil(isUnread);
  Get<GiftsService>(GetOwnStage()).GiftSent.Raise(one, {});  // the purchase took longer than the player stayed
  driver->Wait(2);
  EXPECT_TRUE(isUnread()) << "the chat is closed";
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/getChat","delay":1}]})");
  OpenChatAndWait(other);
  EXPECT_TRUE(isUnread()) << "another chat is open, so the player has not seen the message";
  leave();
  // Remembered so that the wait below can tell the new gift from the one that is already unread.
  std::int64_t lastUpdateTime = Chats().Previews()[0].ChatPreview.UpdateTime;
  // The chat takes a second to load. The gift arrives and the player leaves in the meantime, so
  // its messages have not been on the screen.
  OpenChat(one);
  PerformBotAction(5, "gift");
  WaitUntil([&] { return Chats().Previews()[0].ChatPreview.UpdateTime > lastUpdateTime; });
  leave();
  driver->Wait(3);
  EXPECT_TRUE(isUnread()) << "the player left the chat before the message was shown";

  OpenChatAndWait(one);
  leave();
  // Ending the friendship removes this chat from the list. The chat that is opened next must still
  // be the one with bot 6.
  PerformBotAction(5, "part");
  WaitUntil([this] { return Chats().Previews().size() == 1; });
  OpenChatAndWait(other);
  EXPECT_TRUE(GetOwnStage().Root().FindInTree<SocialTab>()->IsChatOpenWithPlayer(6));
}

TEST_F(ChatsTest, KeepMessagesThatArriveDuringReadOrClear) {
  StartInLobby();
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/chats/readChat","delay":1},{"path":"/api/v1/chats/clearChat","delay":1}]})");
  // The unary plus converts both lambdas to function pointers. Without it, they would have
  // different types, and the loop could not iterate over them.
  for (auto call : {+[](ChatsService& chats) { return chats.ReadChat(5); },
                    +[](ChatsService& chats) { return chats.ClearChat(5); }}) {
    PerformBotAction(5, "gift");
    WaitUntil([this] { return Chats().IsAnyChatUnread(); });
    Task<bool> task = call(Chats());
    // The call takes a second, so the next gift arrives halfway through. The response concerns the
    // messages before it, so this one must stay unread, and must remain as the last message of the
    // preview.
    driver->Wait(0.5);
    PerformBotAction(5, "gift");
    EXPECT_TRUE(Await(task));
    ASSERT_EQ(Chats().Previews().size(), 1);
    EXPECT_TRUE(Chats().Previews().front().ChatPreview.IsUnread());
    EXPECT_TRUE(Chats().Previews().front().ChatPreview.LastMessage);
  }
}

/// The player closes the dialog before the response arrives, and opens the chat.
TEST_F(ChatsTest, WorkEvenIfOpenedWhileBeingCleared) {
  StartInLobby();
  data::PlayerPublic player = Befriend(5);
  SendText(5, "Old news");
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/clearChat","delay":1}]})");
  // Not awaited, so that the chat opens while the request is under way. Its page may still contain
  // the old message, which must vanish when the chat has been cleared.
  Task<bool> clearing = Chats().ClearChat(5);
  OpenChatAndWait(player);
  EXPECT_TRUE(Await(clearing));
  SendText(5, "Good morning");
  driver->Wait(0.5);
  EXPECT_TRUE(driver->IsVisible("Good morning"));
  EXPECT_FALSE(driver->IsVisible("Old news"));
}

/// The player has ended the friendship in the other game, which this client hears of only when the chat loads.
TEST_F(ChatsTest, StayOpenIfTheFriendshipHadAlreadyEnded) {
  StartInLobby();
  data::PlayerPublic player = Befriend(5);
  OpenChatAndWait(player);
  driver->Tap(FindControl("back"));
  // Ends the friendship in the service alone. SocialService would update the client as well, and
  // there would be nothing left to discover.
  EXPECT_TRUE(Await(Get<SocialServerMethods>(GetOwnStage()).AbortFriendship(5)));
  OpenChat(player);
  WaitUntil([this] { return Chats().Chat().FriendStatus == data::FriendStatus::FriendshipAborted; });
  driver->Wait(0.5);
  EXPECT_TRUE(GetOwnStage().Root().FindInTree<SocialTab>()->IsChatOpenWithPlayer(5));
}

/// Without the request, only an empty chat closes. This one contains a gift.
TEST_F(ChatsTest, StayOpenIfAFriendRequestIsCancelledWhileTheyLoad) {
  StartInLobby();
  PerformBotAction(5, "gift");
  PerformBotAction(5, "ask");
  driver->Wait(0.5);  // until the client has heard of both
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/getChat","delay":1}]})");
  OpenChat({.Id = 5, .Name = "Somebody"});
  // The page takes a second to load, so the request is cancelled halfway through, after the chat
  // has opened and before its messages are there.
  driver->Wait(0.5);
  PerformBotAction(5, "cancel");
  driver->Wait(3);
  EXPECT_TRUE(GetOwnStage().Root().FindInTree<SocialTab>()->IsChatOpenWithPlayer(5));
}

TEST_F(ChatsTest, KeepTheScrollPositionWhileMessagesLoad) {
  StartInLobby();
  data::PlayerPublic player = Befriend(5);
  std::size_t count = 250;
  for (std::size_t i = 0; i < count; ++i) {
    // The condition is true for message 249 alone. It is sent right after loading has started, and
    // must be neither missing nor repeated.
    if (i == count - 1) {
      OpenChat(player);  // so that the last message arrives while the chat is loading
    }
    // Numbers 0, 7, 14 and so on are longer, so that rows differ in height and the list can't rely
    // on an equal height when it inserts older ones above.
    SendText(player.Id,
             "Message " + std::to_string(i) + (i % 7 == 0 ? " that is so long that it needs a second line" : ""));
  }
  driver->Wait(1);
  List& list = FindControl<List>("messages");
  EXPECT_TRUE(driver->IsVisible("Message 249"));
  EXPECT_EQ(Chats().Chat().Messages.size(), 100) << "older messages must not load until the player scrolls up";
  // The first two requests for older messages fail, so the client has to repeat them without any
  // action by the player.
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/getChat","status":500,"times":2}]})");
  constexpr float Step = 150;
  auto areAllLoaded = [&] { return Chats().Chat().Messages.size() == count; };
  // Scrolls up by one step per frame until the list is near its start and everything has loaded.
  // The limit of 400 frames ends the loop if that never happens.
  for (int frame = 0; frame < 400 && (list.DistanceToStart() > Step || !areAllLoaded()); ++frame) {
    std::map<std::string, float> positions;
    auto forEachBubble = [&](const std::function<void(const std::string& text, float y)>& callback) {
      list.ForEachVisible<ChatMessageBubble>([&](ChatMessageBubble& bubble, std::size_t) {
        callback(bubble.GetNode().FindInTree<Text>()->GetText(), bubble.GetNode().ToStage()({}).y);
      });
    };
    // Positions are noted after scrolling and compared before the next scrolling. Whatever moves a
    // row in between is caused by messages that were inserted.
    forEachBubble([&](const std::string& text, float y) { positions[text] = y; });
    // Adds a message at the end in frames 10, 30, 50 and so on, so that the chat grows at both
    // ends. `count` grows with it, because areAllLoaded compares with it.
    if (frame % 20 == 10) {
      SendText(player.Id, "meanwhile");
      ++count;
    }
    app->Step(1 / 60.0);
    int stillVisibleCount = 0;
    forEachBubble([&](const std::string& text, float y) {
      if (positions.contains(text)) {
        ++stillVisibleCount;
        EXPECT_NEAR(y, positions[text], 0.1) << text;
      }
    });
    // Without this, the comparison would also pass if the visible rows were replaced completely,
    // since it would have nothing to compare.
    EXPECT_GT(stillVisibleCount, 3);
    list.ScrollBy(-Step);
    // Takes back what went beyond the edge of the list. Otherwise, the list would spring back in
    // the next frame, and its rows would move for that reason.
    list.ScrollBy(-list.Overshoot());
  }
  EXPECT_TRUE(areAllLoaded());
  EXPECT_TRUE(driver->IsVisible("Message 1"));
}

TEST_F(ChatsTest, ShowTextVerbatim) {
  StartInLobby();
  OpenChatAndWait(Befriend(5));
  std::string longText;
  // Each word adds five bytes, so the result has 2000 words.
  while (longText.size() < 10'000) {
    longText += "word ";
  }
  SendText(5, longText);
  SaveScreenshot("long");
  // Contains tags that would end escaping or change the size, a placeholder, text that runs from
  // right to left, an empty line, a word without a place to break, and an emoji. Each must appear
  // exactly as written.
  const std::string texts[] = {"</noparse><size=200>huge</size>",
                               "<color=red>{0}",
                               "مرحبا، هل تريد أن تلعب معي الليلة؟ سأكون على الطاولة",
                               "שלום",
                               "one\n\nthree lines",
                               "Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft",
                               "👍"};
  for (const std::string& text : texts) {
    SendText(5, text);
  }
  driver->Wait(1);
  for (const std::string& text : texts) {
    driver->Find(text);
  }
  SaveScreenshot("odd");
  PerformBotAction(5, "gift");
  driver->WaitFor("Until ");
  SaveScreenshot("gift");
}

TEST_F(ChatsTest, AGiftUnlocksMessagesToAStranger) {
  StartInLobby();
  std::int64_t selfId = GetPlayerOf(GetOwnStage()).Id;
  // Pays for the gift below.
  Control("pay", R"({"currency":"Tickets","amount":100,"playerId":)" + std::to_string(selfId) + "}");
  OpenChatAndWait({.Id = 9, .Name = "<b>Somebody"});
  SaveScreenshot("stranger");
  driver->Tap(FindControl("field"));
  // A stranger has no messages left before the gift, so tapping the field and the button must have
  // no effect.
  driver->Tap(FindControl("send"));
  EXPECT_EQ(FindControl<QuarnMobileInput>("field").CanSend(), false);
  driver->Tap(driver->Find("Choose a gift"));
  driver->WaitFor("an extra message");
  ConfigureService(R"({"faults":[{"path":"/api/v1/gifts/send","delay":2.5,"times":1}]})");
  driver->Tap(FindControl("buy"));
  app->OnKey(device::Key::Back, false, false);  // before the response arrives
  // Leaves the chat and returns while the purchase is still unanswered. The page then brings the
  // gift before the response does, and the two must not become separate messages.
  OpenChatAndWait({.Id = 8, .Name = "Somebody else"});
  OpenChatAndWait({.Id = 9, .Name = "<b>Somebody"});  // this chat already contains the gift
  driver->WaitFor("Your gift is on its way!");
  driver->Wait(1);
  EXPECT_EQ(Chats().Chat().Messages.size(), 1);
  EXPECT_TRUE(driver->IsVisible("Not friends yet. Messages left: 1"));
  EXPECT_TRUE(driver->IsVisible("Until "));
  SaveScreenshot("stranger-gift");
  driver->Tap(FindControl("field"));
  app->OnText("Do you like roses?");
  driver->Tap(FindControl("send"));
  // The gift allowed one message, so the counter falls from 1 to 0. From then on, the field must
  // ignore typing as well.
  WaitUntil([this] { return Chats().Chat().MessagesAvailable == 0; });
  driver->Wait(0.5);
  EXPECT_TRUE(driver->IsVisible("Do you like roses?"));
  EXPECT_FALSE(FindControl<QuarnMobileInput>("field").CanSend());
  app->OnText("Or tulips?");
  EXPECT_EQ(FindControl<QuarnMobileInput>("field").GetText(), "");
}

/// The first purchase takes so long that the player believes it has failed.
TEST_F(ChatsTest, ReopeningTheGiftShopSendsNoSecondGift) {
  StartInLobby();
  std::int64_t selfId = GetPlayerOf(GetOwnStage()).Id;
  Control("pay", R"({"currency":"Tickets","amount":100,"playerId":)" + std::to_string(selfId) + "}");
  OpenChatAndWait({.Id = 9, .Name = "Somebody"});
  ConfigureService(R"({"faults":[{"path":"/api/v1/gifts/send","delay":4}]})");
  // The first purchase takes four seconds and the dialog closes after half a second, so the second
  // round taps the button while the first one is pending.
  for (int tries = 0; tries < 2; ++tries) {
    driver->Tap(FindControl("gift"));
    driver->WaitFor("Send a gift");
    driver->Tap(FindControl("buy"));
    app->OnKey(device::Key::Back, false, false);
    driver->Wait(0.5);
  }
  driver->WaitFor("Your gift is on its way!");
  ConfigureService(R"({"faults":[]})");
  driver->Wait(3);
  // Asks the service rather than the client, because a second gift would be paid for even if the
  // chat didn't show it.
  EXPECT_EQ(Await(Get<ChatServerMethods>(GetOwnStage()).GetChatAsync(9)).Item.Messages.size(), 1);
}

TEST_F(ChatsTest, DeclineAFriendRequestUnlessUndone) {
  StartInLobby();
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("chatsToggle"));
  PerformBotAction(5, "ask");
  PerformBotAction(6, "ask");
  driver->WaitFor("Wants to be your friend");
  // Finds the row anew at each call and uses the first in the tree. Which request it acts on
  // therefore depends on the current order, with the latest one first.
  auto tap = [this](const char* button) {
    driver->Tap(*GetOwnStage().Root().FindInTree<ChatsTableTileCell>()->GetNode().FindInTree(button));
  };
  tap("reject");
  SaveScreenshot("undo");
  driver->Tap(driver->Find("Undo"));
  // Longer than a decline can be undone. Both requests must still be there, because the decline
  // was taken back.
  driver->Wait(6);
  EXPECT_EQ(Chats().Previews().size(), 2);
  tap("reject");
  // The decline of bot 6 is still pending when this request takes the first place. It must be
  // carried out for bot 6, not for whoever is now in that row, which leaves 7 and 5.
  PerformBotAction(7, "ask");  // the new request is first in the list
  WaitUntil([this] { return Chats().Previews().size() == 3; });
  driver->Wait(6);
  WaitUntil([this] { return Chats().Previews().size() == 2; });
  EXPECT_EQ(Chats().Previews()[0].PlayerId(), 7);
  EXPECT_EQ(Chats().Previews()[1].PlayerId(), 5);
  tap("accept");
  driver->WaitFor("You're friends now!");
  SendText(7, "Hi");
  driver->Tap(FindControl("menuButton"));
  SaveScreenshot("menu");
  driver->Tap(driver->Find("Clear chat"));
  driver->Tap(driver->Find("Yes"));
  // The preview showed "Hi" before. Clearing removes the message, so the preview falls back to the
  // notice about the friendship.
  driver->WaitFor("You're friends now!");
  PerformBotAction(7, "part");
  WaitUntil([this] { return Chats().Previews().size() == 1; });
  tap("reject");
  driver->WaitFor("Undo");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("Search")) << "Back must leave the tab, even while something can be undone";
}

/// Their list is loaded when it opens, and must show whichever is newer.
TEST_F(ChatsTest, ShowAFriendRequestDespiteAnEarlierGift) {
  StartInLobby();
  PerformBotAction(5, "gift");
  // Makes the request later than the gift, so that it is the newer of the two.
  driver->Wait(1);
  PerformBotAction(5, "ask");
  driver->Wait(10);  // until the toasts have closed
  driver->Tap(driver->Find("Friends"));
  driver->WaitFor("Wants to be your friend");
  // With the request gone, the gift is the newest again, and the preview must return to it.
  PerformBotAction(5, "cancel");
  driver->WaitFor("A gift for you!");
  PerformBotAction(5, "ask");
  driver->WaitFor("Wants to be your friend");
  driver->Tap(FindControl("accept"));
  driver->WaitFor("You're friends now!");
}

TEST_F(ChatsTest, ADoubleClickAcceptsOneFriendRequest) {
  StartInLobby();
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("chatsToggle"));
  PerformBotAction(5, "ask");
  PerformBotAction(6, "ask");
  driver->WaitFor("Wants to be your friend");
  driver->Wait(1);
  auto rows = GetOwnStage().FindAll<ChatsTableTileCell>();
  // The largest y is the lowest row. Bot 5 asked first, so this is its request, and the one by bot
  // 6 is above it.
  auto* lowest = *std::ranges::max_element(rows, {}, [](auto* row) { return row->GetNode().ToStage()({}).y; });
  // Accepting changes the list under the finger. The second click must not accept the request of
  // bot 6, wherever its row is by then.
  DoubleClick(*lowest->GetNode().FindInTree("accept"));
  driver->Wait(1);
  EXPECT_EQ(Await(Get<SocialService>(GetOwnStage()).GetFriendship(5))->Status, data::FriendStatus::Friend);
  EXPECT_EQ(Await(Get<SocialService>(GetOwnStage()).GetFriendship(6))->Status, data::FriendStatus::RequestReceived);
}

/// New requests come first in the list, so the others move down.
TEST_F(ChatsTest, NeitherATapNorEnterAcceptsARequestThatHasJustArrived) {
  StartInLobby();
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("chatsToggle"));
  PerformBotAction(5, "ask");
  driver->WaitFor("Wants to be your friend");
  // Prepares both ways to accept: the button has the focus, and a finger is pressed on it. The new
  // request then arrives before Enter or the release, so both could hit the wrong row.
  Get<Keyboard>(GetOwnStage()).Focus(&FindControl("accept"));
  driver->Press(FindControl("accept"));
  PerformBotAction(6, "ask");
  WaitUntil([this] { return Chats().Previews().size() == 2; });
  app->OnKey(device::Key::Enter, true, false);
  driver->Release();
  driver->Wait(1);
  EXPECT_EQ(Chats().Previews()[0].PlayerId(), 6);
  EXPECT_EQ(Chats().Previews()[0].ChatPreview.FriendStatus, data::FriendStatus::RequestReceived);
}

TEST_F(ChatsTest, DeclineAFriendRequestEvenIfThePlayerLeaves) {
  StartInLobby();
  // Calls `leave` while the decline can still be undone, and then asks the service. Leaving must
  // therefore carry it out instead of dropping it.
  auto declineAndLeave = [this](int botId, const std::function<void()>& leave) {
    PerformBotAction(botId, "ask");
    OpenChatAndWait({.Id = botId, .Name = "Friend"});
    driver->Tap(FindControl("reject"));
    driver->WaitFor("Undo");
    leave();
    // Get looks for the lobby again, which is necessary because the first case logs out and enters
    // a new one.
    auto friendship = Await(Get<SocialService>(GetOwnStage()).GetFriendship(botId));
    EXPECT_EQ(friendship->Status, data::FriendStatus::FriendshipAborted);
  };
  declineAndLeave(5, [this] {
    app->GetScope().Get<IApplicationServices>().Logout();
    driver->Wait(0.1);
    driver->WaitFor("Play as a guest");
    driver->Tap(driver->Find("Play as a guest"));
    WaitUntil([this] { return IsInLobby(GetOwnStage()); });
  });
  declineAndLeave(6, [this] {
    app->OnQuit();
    driver->Wait(1);
  });
}

/// They can still accept it in the profile.
TEST_F(ChatsTest, LetAPlayerChangeTheirMindAboutADeclinedFriendRequest) {
  StartInLobby();
  PerformBotAction(5, "ask");
  OpenChatAndWait({.Id = 5, .Name = "Friend"});
  driver->Tap(FindControl("reject"));
  driver->WaitFor("Undo");
  // The decline is still pending here. Accepting must cancel it and remove the offer to undo it,
  // and the row must not send an acceptance of its own.
  EXPECT_TRUE(Await(Get<SocialService>(GetOwnStage()).AcceptFriendship({.Id = 5, .Name = "Friend"})));
  WaitUntil([this] { return !driver->IsVisible("Undo"); });
  driver->Wait(0.5);
  EXPECT_FALSE(driver->IsVisible("You're already friends"));
}

TEST_F(ChatsTest, ShowNoEmptyStateAfterAFailedLoad) {
  StartInLobby();
  Befriend(5);
  driver->Tap(driver->Find("Friends"));
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/getChats","status":500,"times":2},
                       {"path":"/api/v1/tableInvites/getTableInvites","status":500,"times":2},
                       {"path":"/api/v1/social/searchPlayer","status":500,"times":2}]})");
  // The hint is checked before each step, so even a single frame in which a failed load looks like
  // an empty list fails the test.
  auto waitFor = [this](const char* text, const char* emptyHint) {
    WaitUntil([&] {
      EXPECT_FALSE(driver->IsVisible(emptyHint));
      return driver->IsVisible(text);
    });
  };
  driver->Tap(FindControl("chatsToggle"));
  waitFor("You're friends now!", "No chats yet");
  driver->Wait(6);  // until the client has reloaded what it may have missed
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/getChats","status":500,"times":2}]})");
  // The hub stays silent about this request, so the list must be reloaded to show it, and this
  // fails twice at first.
  Control("hub", R"({"hub":"/social","method":"hush"})");
  PerformBotAction(6, "ask");
  Get<SocialSocketActions>(GetOwnStage()).ResyncNeeded.Raise();
  waitFor("Wants to be your friend", "No chats yet");
  driver->Tap(FindControl("searchToggle"));
  driver->Tap(FindControl("field"));
  app->OnText("Anna");
  waitFor("Other players", "Nobody called");
  PerformBotAction(5, "invite");
  driver->Tap(FindControl("invitesToggle"));
  waitFor("Today", "Nobody has invited you");
}

/// The player leaves the tab before the list of friends has loaded.
TEST_F(ChatsTest, NeverShowFriendsAsAllChats) {
  StartInLobby();
  Befriend(5);
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("chatsToggle"));
  driver->WaitFor("You're friends now!");
  ConfigureService(R"({"faults":[{"path":"/api/v1/chats/getChats","delay":2}]})");
  driver->Tap(FindControl("friendsToggle"));
  driver->Tap(FindControl("invitesToggle"));
  // The response for the friends arrives while the invitations are shown. It replaces the previews
  // that the list of all chats had shown before.
  WaitUntil([this] { return Chats().LoadedFolder() == data::ChatsFolder::Friends; });
  driver->Tap(FindControl("chatsToggle"));
  // Loading takes two seconds, so after 0.1 s the client still holds the friends. It must not
  // present them as the complete list.
  driver->Wait(0.1);
  EXPECT_FALSE(driver->IsVisible("You're friends now!"));
}

TEST_F(ChatsTest, StayInPlaceBehindAnOpenMenu) {
  StartInLobby();
  // Twenty rows are more than fit on the screen. With fewer, the list could not scroll anyway, and
  // the test would prove nothing.
  for (std::int64_t id = 1; id <= 20; ++id) {
    Befriend(id);
  }
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("chatsToggle"));
  driver->WaitFor("You're friends now!");
  driver->Tap(FindControl("menuButton"));
  driver->WaitFor("Clear chat");
  app->OnWheel(0.5f, 0.5f, -1);
  driver->Wait(0.5);
  EXPECT_EQ(FindControl<List>("chats").DistanceToStart(), 0);
}

/// Errors need no toast, because the list retries by itself.
TEST_F(ChatsTest, ShowNoErrorToastsWhileScrolling) {
  StartInLobby();
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("chatsToggle"));
  driver->Tap(FindControl("searchToggle"));
  driver->Tap(FindControl("field"));
  ConfigureService(R"({"faults":[{"path":"/api/v1/social/searchPlayer","status":503}]})");
  app->OnText("Anna");
  // Each swipe moves the finger up and so asks for more results. A hundred of them take ten
  // seconds, in which the client keeps retrying against a service that keeps failing.
  for (int swipes = 0; swipes < 100; ++swipes) {
    app->OnFinger(device::FingerPhase::Down, 0, 0.5f, 0.7f);
    app->OnFinger(device::FingerPhase::Up, 0, 0.5f, 0.5f);
    driver->Wait(0.1);
    ASSERT_FALSE(driver->IsVisible("The server isn't responding"));
  }
}

TEST_F(ChatsTest, KeepTheEmptyInvitesHintWhileReloading) {
  StartInLobby();
  auto& social = Get<SocialSocketActions>(GetOwnStage());
  WaitForResync(social);
  driver->Tap(driver->Find("Friends"));
  driver->WaitFor("Invit");
  driver->Tap(driver->Find("Invit"));
  const Node& emptyHint =
      *GetOwnStage().Root().FindInTree<TableInvitesTabController>()->GetNode().FindInTree("noResults");
  WaitUntil([&] { return emptyHint.IsShown(); });
  ConfigureService(R"({"faults":[{"path":"/api/v1/tableInvites","delay":1}]})");
  social.ResyncNeeded.Raise();
  // Halfway through the reload, which takes a second.
  driver->Wait(0.5);
  EXPECT_TRUE(emptyHint.IsShown());
}

TEST_F(ChatsTest, GroupInvitationsByLocalDay) {
  // In POSIX notation, +3 means three hours behind UTC. The C library reads the variable again
  // only when tzset is called.
  setenv("TZ", "West+3", 1);
  tzset();
  StartInLobby();
  Befriend(5);
  driver->Tap(driver->Find("Friends"));
  PerformBotAction(5, "invite");
  auto& time = Get<TimeService>(GetOwnStage());
  constexpr std::int64_t Hour = 60 * 60;
  time.SetServerTimestamp(time.ServerTimestampSeconds() + 13 * Hour);  // 1 am in UTC, but 10 pm in the local time zone
  driver->Tap(FindControl("invitesToggle"));
  // The invitation was sent at noon in UTC, which is 9 am local time, and it is now 10 pm of the
  // same local day. Counted in UTC, it would belong to the day before.
  driver->WaitFor("Today");
}

TEST_F(ChatsTest, OnlyTheLastSearchCounts) {
  StartInLobby();
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("chatsToggle"));
  driver->Tap(FindControl("searchToggle"));
  auto& field = FindControl<QuarnMobileInput>("field");
  driver->Tap(field);
  ConfigureService(R"({"faults":[{"path":"/api/v1/social/searchPlayer","times":1,"delay":1}]})");
  app->OnText("Anna");
  driver->Wait(1);
  field.SelectAll();
  app->OnText("Boris ");  // on-screen keyboards add a space after suggested words
  driver->WaitFor("Other players");
  SaveScreenshot("search");
  driver->Wait(2);
  driver->Find("Boris");
  // The delayed results for the first name arrive after those for the second. They must be
  // dropped, even though they come last.
  app->GetStage().Root().FindInTree<SocialTab>()->GetNode().ForEachInTree<Text>(
      [](Text& text) { EXPECT_FALSE(text.GetNode().IsShown() && text.GetText().starts_with("Anna")); });
  field.SelectAll();
  // The hint repeats the search text, so it must show this literally instead of making it bold.
  app->OnText("<b>");
  driver->WaitFor("Nobody called");
  SaveScreenshot("search-nobody");
  ConfigureService(R"({"faults":[{"path":"/api/v1/social/searchPlayer","times":1,"delay":1}]})");
  field.SelectAll();
  app->OnText("Anna");
  driver->Wait(1);
  // The search is still pending, and its results must not appear under an empty field.
  driver->Tap(FindControl("clear"));
  driver->Wait(2);
  EXPECT_FALSE(driver->IsVisible("Other players")) << "the player has cleared the search";
}

/// A request may be accepted while the player is still searching.
TEST_F(ChatsTest, KeepANewFriendInPlaceInTheSearchResults) {
  StartInLobby();
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("chatsToggle"));
  driver->Tap(FindControl("searchToggle"));
  driver->Tap(FindControl<QuarnMobileInput>("field"));
  app->OnText("ina");
  driver->WaitFor("Other players");
  auto& foundPlayers = FindControl<PlayersListAdapter>("players");
  // Rounds the positions, so that tiny differences between frames don't count as a move.
  auto getNamesByY = [&] {
    std::map<long, std::string> namesByY;
    foundPlayers.ForEachVisible<PlayerTableCell>([&](PlayerTableCell& cell, std::size_t) {
      namesByY[std::lround(cell.GetNode().ToStage()({}).y)] =
          cell.GetNode().FindInTree<PlayerNameComponent>()->GetText();
    });
    return namesByY;
  };
  auto before = getNamesByY();
  // Repeats the search to get a player who is certainly among the results. As a friend, they would
  // rank elsewhere in a new search, but the list on the screen must not change.
  std::int64_t id = Await(Get<SocialService>(GetOwnStage()).SearchPlayers("ina", 0, 1, {})).Item.at(0).Id;
  Befriend(id);
  SaveScreenshot("search-friend");
  EXPECT_EQ(getNamesByY(), before);
  driver->Tap(FindControl<TrophyComponent>("trophy"));  // only friends have one here
  WaitUntil([&] { return Chats().Chat().PlayerId == id; });
}

TEST_F(ChatsTest, OpenAtTheEndEvenIfThatIsASmile) {
  StartInLobby();
  // The row visited last is the lowest visible one. Its bottom edge must meet that of the list,
  // less the padding, within one unit. A smile that gets its height too late would end up below
  // it.
  auto expectScrolledToEnd = [this] {
    driver->Wait(1);
    auto& list = FindControl<List>("messages");
    Component* last = nullptr;
    list.ForEachVisible<Component>([&](Component& row, std::size_t) { last = &row; });
    float end = last->GetNode().ToStage()({0, last->GetNode().Size(Height)}).y;
    EXPECT_NEAR(end, list.GetNode().ToStage()({0, list.GetNode().Size(Height)}).y - list.Padding().bottom, 1);
  };
  data::PlayerPublic player = Befriend(5);
  for (int i = 0; i < 30; ++i) {
    SendText(player.Id, "Message " + std::to_string(i));
  }
  EXPECT_TRUE(Await(Chats().SendMessage(player.Id, data::ChatMessageType::Reaction, "smile-happy")));
  data::GlobalChatFullState state;
  for (int i = 0; i < 30; ++i) {
    auto& message = state.Messages.emplace_back();
    message.Id = std::to_string(i);
    message.PlayerId = i + 1;
    message.Payload = data::GlobalChatMessageTextPayload{"Number " + std::to_string(i)};
  }
  state.Messages.back().Payload = data::GlobalChatMessageReactionPayload{"smile-happy"};
  // Raised before the tab is opened, so that the list has to start at the end instead of being
  // scrolled there by new messages.
  Get<SocialSocketActions>(GetOwnStage()).GlobalChatFullState.Raise(state);
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("globalToggle"));
  expectScrolledToEnd();
  SaveScreenshot("first-opening");
  OpenChat(player);
  expectScrolledToEnd();
}

TEST_F(ChatsTest, PlayANewSmileToItsEnd) {
  StartInLobby();
  data::PlayerPublic player = Befriend(5);
  data::GlobalChatFullState state;
  for (int i = 0; i < 30; ++i) {
    SendText(player.Id, "Message " + std::to_string(i));
    state.Messages.push_back({.Id = std::to_string(i), .Payload = data::GlobalChatMessageTextPayload{"Number"}});
  }
  auto& actions = Get<SocialSocketActions>(GetOwnStage());
  actions.GlobalChatFullState.Raise(state);
  // The state above uses the IDs 0 to 29, so new ones continue at 30. The lambda is mutable
  // because it counts them itself.
  auto receiveMessage = [&, nextId = 30](const data::GlobalChatMessagePayload& payload) mutable {
    actions.GlobalChatNewMessage.Raise({.Id = std::to_string(nextId++), .PlayerId = 2, .Payload = payload});
  };
  auto isPlaying = [this] {
    auto animations = GetOwnStage().FindAll<LottiePlayerQuarn>();
    return std::ranges::any_of(animations,
                               [](auto* animation) { return animation->IsPlaying() && !animation->IsLoading(); });
  };
  auto expectFullAnimation = [&](const std::function<void()>& sendSmile, const std::function<void()>& sendWords) {
    // The first animation has to be loaded, and the second is taken from the cache, so the two
    // start at different moments.
    for (bool isAnimationCached : {false, true}) {
      sendSmile();
      WaitUntil(isPlaying);
      // Sent while the smile is playing. The new row moves it up, which must not stop or restart
      // the animation.
      sendWords();
      int frames = 0;
      for (; isPlaying(); ++frames) {
        app->Step(1 / 60.0);
      }
      // More than 60 frames of 1/60 s mean that it played for over a second after the text.
      EXPECT_GT(frames, 60) << isAnimationCached;
    }
  };
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("globalToggle"));
  driver->Wait(1);
  expectFullAnimation([&] { receiveMessage(data::GlobalChatMessageReactionPayload{"smile-happy"}); },
                      [&] { receiveMessage(data::GlobalChatMessageTextPayload{"Well said"}); });
  OpenChatAndWait(player);
  expectFullAnimation(
      [&] { EXPECT_TRUE(Await(Chats().SendMessage(5, data::ChatMessageType::Reaction, "smile-cool"))); },
      [&] { SendText(5, "Well said"); });
}

TEST_F(ChatsTest, FollowTheServiceOnWhoMayWriteGlobally) {
  StartInLobby();
  auto& actions = Get<SocialSocketActions>(GetOwnStage());
  std::int64_t selfId = GetPlayerOf(GetOwnStage()).Id;
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("globalToggle"));
  driver->WaitFor("How to join in");
  SaveScreenshot("global-conditions");

  // Gives the client the permissions that the service has refused so far. The service itself still
  // refuses, which matters when the player writes below.
  data::GlobalChatFullState state{.IsChatAvailable = true, .HasBindings = true, .CooldownBetweenMessagesSeconds = 5};
  for (int i = 0; i < 150; ++i) {
    auto& message = state.Messages.emplace_back();
    message.Id = std::to_string(i);
    message.PlayerId = i % 10 + 1;
    message.Type = i % 3 == 0 ? data::GlobalChatMessageType::TableInvite : data::GlobalChatMessageType::Text;
    message.Payload = data::GlobalChatMessageTextPayload{"Number " + std::to_string(i)};
  }
  actions.GlobalChatFullState.Raise(state);
  driver->Wait(0.5);
  EXPECT_TRUE(driver->IsVisible("Number 149"));
  FindControl<List>("messages").ScrollBy(-3000);
  std::string firstMessageText = GetFirstMessageText();
  // Keeps the messages 145 to 149 and adds a copy of the last one under a new ID. The client must
  // merge these six with those it already shows, so that the player's place in the list stays the
  // same.
  state.Messages.erase(state.Messages.begin(), state.Messages.end() - 5);
  state.Messages.emplace_back(state.Messages.back()).Id = "new";
  actions.GlobalChatFullState.Raise(state);  // simulates a reconnect
  driver->Wait(0.5);
  EXPECT_EQ(GetFirstMessageText(), firstMessageText);
  FindControl<List>("messages").ScrollBy(100'000);
  SaveScreenshot("global-rules");
  driver->Tap(driver->Find("I agree"));
  auto& field = FindControl<QuarnMobileInput>("field");
  EXPECT_TRUE(field.CanSend());
  driver->Tap(field);
  std::string longText;
  // Each of these letters takes two bytes in UTF-8, so a limit in bytes would cut the text after
  // 500 of them.
  for (int i = 0; i < 1200; ++i) {
    longText += "ж";
  }
  app->OnText(longText);
  EXPECT_EQ(field.Length(), 1000) << "the service accepts no longer texts";
  driver->Tap(FindControl("send"));  // rejected, because the player has not played yet
  driver->WaitFor("The server isn't responding");
  EXPECT_EQ(field.Length(), 1000);
  // Imitates the hub delivering a message by this player. The timestamp is the current time of the
  // service, because the pause between messages is measured from it.
  auto receiveMessage = [&](const std::string& id, const data::GlobalChatMessagePayload& payload) {
    actions.GlobalChatNewMessage.Raise({.Id = id,
                                        .PlayerId = selfId,
                                        .Payload = payload,
                                        .Timestamp = Get<TimeService>(GetOwnStage()).ServerTimestampMs()});
    driver->Wait(1);
  };
  auto receiveOwnText = [&](const std::string& text) {
    receiveMessage(text, data::GlobalChatMessageTextPayload{text});
  };
  receiveOwnText(field.GetText());
  EXPECT_EQ(field.GetText(), "") << "the message has arrived after all";
  WaitUntil([&field] { return field.CanSend(); });

  driver->Tap(field);
  app->OnText("<b>My own words");
  driver->Tap(FindControl("send"));
  // Has the player's own ID, so it starts the pause of five seconds, but it isn't the text that is
  // being sent.
  receiveMessage("smile", data::GlobalChatMessageReactionPayload{"smile-happy"});  // sent just before the text
  EXPECT_EQ(field.GetText(), "<b>My own words") << "the service rejects a text right after a smile, so it must stay";
  WaitUntil([&field] { return field.CanSend(); });
  driver->Tap(FindControl("send"));
  driver->Tap(FindControl("smiles"));
  EXPECT_TRUE(driver->IsVisible("🕘"));
  receiveOwnText("<b>My own words");
  EXPECT_TRUE(driver->IsVisible("<b>My own words"));
  EXPECT_FALSE(field.CanSend());
  EXPECT_FALSE(driver->IsVisible("🕘")) << "the service would reject a smile now";
  EXPECT_EQ(field.GetText(), "");
  driver->Tap(FindControl("smiles"));
  driver->Wait(0.5);
  EXPECT_FALSE(driver->IsVisible("You need to be friends to chat"));
  SaveScreenshot("global-pause");
  WaitUntil([&field] { return field.CanSend(); });

  driver->Tap(field);
  app->OnText("In the middle of a wo");
  // A ban with 3 ends by itself, and the field must come back. The one with -1 below leads to a
  // different notice.
  Control("globalChat", R"({"ban":3,"playerId":)" + std::to_string(selfId) + "}");
  driver->WaitFor("Read-only for now");
  SaveScreenshot("global-ban");
  WaitUntil([&field] { return field.GetNode().IsShown() && field.CanSend(); });
  Control("globalChat", R"({"ban":-1,"playerId":)" + std::to_string(selfId) + "}");
  driver->WaitFor("You're banned from the chat");
}

TEST_F(ChatsTest, AllowWritingGloballyAfterTheClockIsSetBack) {
  // Takes seconds relative to the usual start, which is noon on a Tuesday. A whole day therefore
  // means Wednesday noon.
  auto setClock = [this](std::int64_t seconds) {
    ConfigureService(R"({"clockShift":)" + std::to_string(clockShift + seconds) + "}");
  };
  auto openChat = [this] {
    StartInLobby();
    driver->Tap(driver->Find("Friends"));
    driver->Tap(FindControl("globalToggle"));
  };
  auto write = [this](const char* text) {
    auto& field = FindControl<QuarnMobileInput>("field");
    ASSERT_TRUE(driver->WaitUntil([&] { return field.CanSend(); })) << text;
    driver->Tap(field);
    app->OnText(text);
    driver->Tap(FindControl("send"));
    EXPECT_TRUE(driver->WaitUntil([&] { return field.GetText().empty(); })) << text;
  };
  setClock(Day);
  StartInLobby();
  // The games and the linked account below are what the service requires of those who write
  // globally. Both are stored there, so they outlast the restarts.
  Control("games", R"({"won":3,"playerId":)" + std::to_string(GetPlayerOf(GetOwnStage()).Id) + "}");
  EXPECT_TRUE(Await(Get<AuthServerMethods>(GetOwnStage()).BindWithAccountCheck("vkid_vk", "token")).Success());
  openChat();
  driver->Tap(driver->Find("I agree"));
  write("It's Wednesday");
  // Sets the clock back by a day while the chat is open. The last message now lies in the future,
  // and a pause counted from its timestamp would last a day instead of seconds.
  setClock(0);
  write("It's Tuesday");
  // A new client learns of the message from Wednesday from the service, so it meets the same
  // difficulty without having seen the clock change. The rules need no second agreement.
  openChat();
  write("It's still Tuesday");
}

TEST_F(ChatsTest, SuggestNoAccountLinkingWhereUnavailable) {
  game = "domino";
  StartInLobby();
  driver->Tap(driver->Find("Friends"));
  driver->Tap(FindControl("globalToggle"));
  driver->WaitFor("This device can't connect one");
  SaveScreenshot("global-no-accounts");
  // Checked after the hint has appeared. Before the chat has loaded, neither text would be visible
  // in any case.
  EXPECT_FALSE(driver->IsVisible("Connect"));
  EXPECT_FALSE(driver->IsVisible("How to join in"));
}

}  // namespace

}  // namespace client
