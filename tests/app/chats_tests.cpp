#include "app_test.h"
#include "data/global_chat.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/chat_server_methods.h"
#include "other_player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "players/collections/collection_items_group_preview.h"
#include "players/collections/smile_reaction_item.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "social/chats/chat_message_bubble.h"
#include "social/chats/chats_table_tile_cell.h"
#include "social/chats/reaction_messages_input_component.h"
#include "social/chats/table_invite_sender.h"
#include "social/friends/players_list_adapter.h"
#include "social/friends/social_service.h"
#include "social/invites/table_invites_tab_controller.h"
#include "social/social_tab.h"
#include "ui/widgets/lottie_player_quarn.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

namespace {

class ChatsTest : public AppTest {
 protected:
  void Begin(const std::string& situation = "") {
    Change(R"({"opponentWhims":0,"tableChanges":0,"opponentDelay":1000)" + situation + "}");
    Start().WaitFor("·");
    WaitUntil([this] { return IsInLobby(Mine()); });
  }

  Stage& Mine() { return app->GetStage(); }

  void WaitUntil(const std::function<bool()>& isDone) {
    for (int i = 0; i < 6000 && !isDone(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      app->Step(1 / 60.0);
    }
    ASSERT_TRUE(isDone());
  }

  template <class T>
  T Await(Task<T> task) {
    WaitUntil([&task] { return task.IsDone(); });
    return task.Result();
  }

  template <class T>
  static T& Get(Stage& stage) {
    return stage.Root().FindBelow<LobbyScreen>()->Home()->template Get<T>();
  }

  static bool IsInLobby(Stage& stage) {
    return stage.Root().FindBelow<LobbyScreen>() && Get<SocialSocketService>(stage).IsConnected();
  }

  static data::PlayerPublic CardOf(Stage& stage) { return Get<PlayerProfileService>(stage).GetPlayerPublic(); }

  /// Somebody who is made up does something to the player; see the service.
  void Do(std::int64_t from, const std::string& what) {
    Control("acquaintance", R"({"from":)" + std::to_string(from) + R"(,"playerId":)" +
                                std::to_string(CardOf(Mine()).Id) + R"(,"what":")" + what + "\"}");
  }

  data::PlayerPublic Befriend(std::int64_t id) {
    Do(id, "ask");
    data::PlayerPublic card{.Id = id, .Name = "Friend " + std::to_string(id)};
    EXPECT_TRUE(Await(Get<SocialService>(Mine()).AcceptFriendship(card)));
    return card;
  }

  ChatsService& Chats() { return Get<ChatsService>(Mine()); }

  void Say(std::int64_t to, const std::string& text) {
    EXPECT_TRUE(Await(Chats().SendMessage(to, data::ChatMessageType::Text, text)));
  }

  void Open(const data::PlayerPublic& player) { Get<IPlayerChats>(Mine()).OpenChatWithPlayer(player); }

  void OpenAndWait(const data::PlayerPublic& player) {
    Open(player);
    WaitUntil([&] { return Chats().Chat().PlayerId == player.Id && Chats().Chat().HasFirstPage; });
    visitor->Wait(0.5);
  }

  static std::vector<std::string> TextsOf(const std::vector<data::ChatMessageSchema>& messages) {
    std::vector<std::string> texts;
    for (const data::ChatMessageSchema& message : messages) {
      texts.push_back(message.GetPayload<data::TextPayload>()->value().Text);
    }
    return texts;
  }

  /// The part of this name that can be seen.
  template <class T = ui::Control>
  T& FindPart(std::string_view name) {
    for (T* part : Mine().FindAll<T>()) {
      if (part->GetNode().Name() == name) {
        return *part;
      }
    }
    throw std::runtime_error("nobody sees " + std::string(name));
  }

  /// Of the messages to all.
  std::string FirstText() {
    std::string text;
    FindPart<List>("messages").ForEach<Component>([&](Component& row, std::size_t) {
      text = text.empty() ? row.GetNode().FindBelow("text")->Find<Text>()->GetText() : text;
    });
    return text;
  }

  void Save(const std::string& name) {
    visitor->WaitForPictures();
    visitor->SavePicture("pictures/chats-" + name + ".png");
  }
};

TEST_F(ChatsTest, TwoTalkWhateverBecomesOfTheLine) {
  constexpr double Seconds = 600;
  constexpr double SecondsBetweenDrops = 20;
  Begin();
  OtherPlayer other(*app, folder / "other");
  Stage* stages[] = {&Mine(), &other.GetStage()};
  WaitUntil([&] { return IsInLobby(*stages[1]); });
  data::PlayerPublic players[] = {CardOf(*stages[0]), CardOf(*stages[1])};
  EXPECT_TRUE(Await(Get<SocialService>(*stages[0]).RequestFriendship(players[1])));
  EXPECT_TRUE(Await(Get<SocialService>(*stages[1]).AcceptFriendship(players[0])));
  for (int i : {0, 1}) {
    Get<IPlayerChats>(*stages[i]).OpenChatWithPlayer(players[1 - i]);
  }
  Random random(3);
  double drop = SecondsBetweenDrops;
  std::size_t said = 0;
  auto pass = [&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    app->Step(0.1);
  };
  for (double time = 0; time < Seconds; time += 0.1) {
    if (time >= drop) {
      drop += SecondsBetweenDrops;
      Control("hub", R"({"hub":"/social","method":"drop"})");
    }
    if (random.Integer(0, 15) == 0) {
      int i = random.Integer(0, 2);
      core::Start(Get<ChatsService>(*stages[i])
                      .SendMessage(players[1 - i].Id, data::ChatMessageType::Text, std::to_string(++said)));
    }
    pass();
  }
  for (int i = 0; i < 300; ++i) {
    pass();
  }
  Save("talk");
  auto answer = Await(Get<ChatServerMethods>(*stages[0]).GetChatAsync(players[1].Id));
  std::vector<std::string> texts = TextsOf(answer.Item.Messages);
  EXPECT_EQ(texts.size(), 100);
  for (Stage* stage : stages) {
    std::vector<std::string> shown = TextsOf(Get<ChatsService>(*stage).Chat().Messages);
    ASSERT_EQ(shown.size(), said);
    EXPECT_TRUE(std::ranges::equal(texts, std::span(shown).last(texts.size())));
  }
}

/// By hand, or when the machine has found out what time it is.
TEST_F(ChatsTest, AnAnswerIsHeardAlsoAfterTheClockHasBeenSetBack) {
  Begin();
  WaitForNews(Get<SocialSocketActions>(Mine()));
  Change(R"({"opponentDelay":0})");
  OpenAndWait(Befriend(5));
  for (std::int64_t shift : {clockShift, clockShift - 3600}) {
    Change(R"({"clockShift":)" + std::to_string(shift) + "}");
    std::size_t before = Chats().Chat().Messages.size();
    Say(5, "Hello");
    WaitUntil([&] { return Chats().Chat().Messages.size() == before + 2; });
    EXPECT_EQ(Chats().Chat().Messages.back().FromId, 5);
  }
}

TEST_F(ChatsTest, WordsStayInTheFieldUntilTheServiceHasThem) {
  Begin();
  OpenAndWait(Befriend(5));
  auto& field = FindPart<QuarnMobileInput>("field");
  visitor->Tap(field);
  app->OnText("   ");
  visitor->Tap(FindPart("send"));
  EXPECT_TRUE(Chats().Chat().Messages.empty());
  field.SetText("");
  app->OnText("Shall we play?");
  Change(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","status":500,"times":1}]})");
  visitor->Tap(FindPart("send"));
  visitor->Wait(1);
  EXPECT_EQ(field.GetText(), "Shall we play?");
  EXPECT_TRUE(Chats().Chat().Messages.empty());

  visitor->Tap(FindPart("gift"));
  visitor->WaitFor("Send a gift");
  app->OnText("nobody sees this");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("Send a gift"));
  EXPECT_EQ(field.GetText(), "Shall we play?");
  visitor->Tap(field);

  Change(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","delay":2}]})");
  visitor->Tap(FindPart("send"));
  app->OnText(" Now");  // who types fast goes on
  WaitUntil([this] { return !Chats().Chat().Messages.empty(); });
  visitor->Wait(0.1);
  EXPECT_EQ(TextsOf(Chats().Chat().Messages), std::vector<std::string>{"Shall we play?"});
  EXPECT_EQ(field.GetText(), "Now");

  Change(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","isCut":true,"times":1}]})");
  visitor->Wait(1);
  visitor->Tap(FindPart("send"));
  WaitUntil([&field] { return field.GetText().empty(); });
  EXPECT_EQ(TextsOf(Chats().Chat().Messages), (std::vector<std::string>{"Shall we play?", "Now"}));
}

/// The answer to his words is lost, and with it the line.
TEST_F(ChatsTest, WhoseWordsHaveComeAfterAllMaySayThemAgain) {
  Begin();
  OpenAndWait(Befriend(5));
  auto& field = FindPart<QuarnMobileInput>("field");
  auto say = [&] {
    visitor->Tap(field);
    app->OnText("Yes");
    visitor->Tap(FindPart("send"));
  };
  Change(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","isCut":true,"times":1},
                       {"path":"/api/v1/chats","isLost":true}]})");
  say();
  WaitUntil([this] { return !Chats().Draft(5).IsOnItsWay; });
  EXPECT_EQ(field.GetText(), "Yes") << "as nobody knows";
  Change(R"({"faults":[]})");
  WaitUntil([this] { return Chats().Chat().Messages.size() == 1; });
  visitor->Wait(0.1);
  EXPECT_EQ(field.GetText(), "");
  say();
  WaitUntil([&field] { return field.GetText().empty(); });
  EXPECT_EQ(TextsOf(Chats().Chat().Messages), (std::vector<std::string>{"Yes", "Yes"}));
}

TEST_F(ChatsTest, WordsReachWhomTheyAreMeantFor) {
  Begin();
  data::PlayerPublic one = Befriend(5);
  data::PlayerPublic other = Befriend(6);
  OpenAndWait(one);
  auto& field = FindPart<QuarnMobileInput>("field");
  visitor->Tap(field);
  app->OnText("For one");
  visitor->Tap(FindPart("smiles"));
  EXPECT_TRUE(FindPart<ReactionMessagesInputComponent>("reactions").IsReactionsOpen());
  OpenAndWait(other);  // as a toast does
  EXPECT_EQ(field.GetText(), "");
  EXPECT_FALSE(FindPart<ReactionMessagesInputComponent>("reactions").IsReactionsOpen());
  OpenAndWait(one);
  EXPECT_EQ(field.GetText(), "For one");

  Change(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","delay":1.5,"times":1}]})");
  visitor->Tap(FindPart("send"));
  OpenAndWait(other);
  visitor->Tap(field);
  app->OnText("For one or the other");
  WaitUntil([this] { return Chats().Draft(5).Text.empty(); });
  visitor->Wait(1);
  EXPECT_EQ(field.GetText(), "For one or the other") << "whatever has come of the words for one";
  EXPECT_TRUE(Chats().Chat().Messages.empty());

  Change(R"({"faults":[{"path":"/api/v1/chats/sendTextMessage","status":400,
                        "body":"{\"key\":\"social_message_too_long\"}","times":1}]})");
  visitor->Tap(FindPart("send"));
  visitor->WaitFor("This message is too long");
  visitor->Tap(FindPart("back"));
  visitor->Wait(1);
  OpenAndWait(other);
  EXPECT_EQ(field.GetText(), "For one or the other");
}

TEST_F(ChatsTest, ADoubleClickSendsOneSmile) {
  Begin();
  OpenAndWait(Befriend(5));
  visitor->Tap(FindPart("smiles"));
  visitor->WaitForPictures();
  Node& group = Mine().Root().FindBelow<CollectionItemsGroupPreview>()->GetNode();
  std::vector<std::size_t> counts;
  for (int tap = 0; tap < 2; ++tap) {
    visitor->Tap(group);
    visitor->Wait(1);
    counts.push_back(Mine().FindAll<SmileReactionItem>().size());
  }
  EXPECT_EQ(counts[0], counts[1]) << "as the same group is chosen";
  Node& smile = Mine().Root().FindBelow<SmileReactionItem>()->GetNode();
  Pointers::Click(smile);
  Pointers::Click(smile);
  visitor->Wait(2);
  EXPECT_EQ(Chats().Chat().Messages.size(), 1);
}

TEST_F(ChatsTest, ATableForAFriendIsChosenAboveTheMessage) {
  game = "domino";
  Begin(R"(,"features":{"tableSettingsVariant":"WithDropdown"})");  // the highest design
  OpenAndWait(Befriend(5));
  for (float keyboard : {0.0F, 0.4F}) {
    visitor->Tap(FindPart("field"));  // which closes the panel
    app->OnKeyboard(keyboard);
    visitor->Wait(0.5);
    visitor->Tap(visitor->Find("🎲"));
    EXPECT_EQ(Get<Keyboard>(Mine()).Focused() == nullptr, keyboard > 0) << "as it would push the stake out of view";
  }
  app->OnKeyboard(0);
  visitor->Wait(0.5);
  Save("invite");
  const Node& play = *Mine().Root().FindBelow<TableInviteSender>()->GetNode().FindBelow("play");
  EXPECT_LT(play.ToStage()({0, play.Size(Height)}).y, FindPart("field").GetNode().ToStage()({}).y);
}

TEST_F(ChatsTest, EachMessageIsThereOnceAndInItsPlace) {
  Begin();
  WaitForNews(Get<SocialSocketActions>(Mine()));  // the service does not know what is made up here
  data::PlayerPublic one = Befriend(5);
  data::PlayerPublic other = Befriend(6);
  Say(one.Id, "for one");
  Say(other.Id, "for the other");
  std::int64_t now = Chats().Previews().front().ChatPreview.UpdateTime;
  auto hear = [&](const char* text, std::int64_t time) {
    data::ChatMessageSchema message{.FromId = other.Id,
                                    .Type = data::ChatMessageType::Text,
                                    .Data = json::Raw{json::ToText(data::TextPayload{text}, json::Plain)},
                                    .Timestamp = now + time};
    Get<SocialSocketActions>(Mine()).ChatMessageReceived.Raise(
        {.PlayerId = other.Id, .PlayerPublic = other, .LastMessage = message});
  };
  Change(R"({"faults":[{"path":"/api/v1/chats/getChat","delay":0.5}]})");
  Open(one);
  Open(other);  // before the first one is there
  hear("third", 3);
  hear("second", 2);
  WaitUntil([this] { return Chats().Chat().HasFirstPage; });
  other.Name = "Somebody new";
  hear("third", 3);
  EXPECT_EQ(TextsOf(Chats().Chat().Messages), (std::vector<std::string>{"for the other", "second", "third"}));
  visitor->Wait(0.5);
  EXPECT_TRUE(visitor->Sees("third"));
  EXPECT_TRUE(visitor->Sees("Somebody new")) << "as who writes is shown as he is now";
  EXPECT_FALSE(visitor->Sees("for one"));

  Open(one);
  visitor->Tap(FindPart("back"));  // before it is there
  visitor->Wait(1);
  EXPECT_TRUE(visitor->Sees("Search"));
  hear("fourth", 4);
  hear("fourth", 4);
  EXPECT_EQ(Chats().Previews().front().ChatPreview.UnreadMessagesCount, 1);
}

TEST_F(ChatsTest, AMessageStaysUnreadWhileAnotherChatIsRead) {
  Begin();
  Do(5, "gift");
  Begin();
  WaitForNews(Get<SocialSocketActions>(Mine()));
  EXPECT_TRUE(Chats().IsAnyChatUnread());
  Befriend(6);
  visitor->Wait(1);
  EXPECT_TRUE(Chats().IsAnyChatUnread()) << "as nobody has looked at the list";
  EXPECT_TRUE(Await(Chats().LoadChatPreviews(data::ChatsFolder::All, 1)));
  EXPECT_TRUE(Await(Chats().ReadChat(6)));
  visitor->Wait(1);
  EXPECT_TRUE(Chats().IsAnyChatUnread()) << "as it is further down there";
  Change(R"({"faults":[{"path":"/api/v1/chats/readChat","way":1}]})");
  Task<bool> answer = Chats().ReadChat(5);
  EXPECT_TRUE(Await(Chats().LoadChatPreviews(data::ChatsFolder::All)));
  EXPECT_TRUE(Await(answer));
  EXPECT_FALSE(Chats().IsAnyChatUnread()) << "though the list has come meanwhile";
  Control("hub", R"({"hub":"/social","method":"hush"})");
  Do(5, "gift");
  Get<SocialSocketActions>(Mine()).NewsMissed.Raise();
  WaitUntil([this] { return Chats().IsAnyChatUnread(); });
  Change(R"({"faults":[{"path":"/api/v1/chats/getChats","status":500,"times":1}]})");
  EXPECT_FALSE(Await(Chats().LoadChatPreviews(data::ChatsFolder::All)));
  EXPECT_TRUE(Await(Chats().LoadMoreChatPreviews()));
  EXPECT_TRUE(Await(Chats().ReadChat(6)));
  visitor->Wait(1);
  EXPECT_TRUE(Chats().IsAnyChatUnread()) << "as the list does not know of it";
}

TEST_F(ChatsTest, AChatOpensWhateverHasBecomeOfTheOneBefore) {
  Begin();
  data::PlayerPublic one = Befriend(5);
  data::PlayerPublic other = Befriend(6);
  auto isUnread = [this] { return Chats().Previews()[0] == 5 && Chats().Previews()[0].ChatPreview.IsUnread(); };
  auto leave = [this] { visitor->Tap(FindPart("back")); };
  OpenAndWait(one);
  leave();
  Do(5, "gift");
  WaitUntil(isUnread);
  Change(R"({"faults":[{"path":"/api/v1/chats/getChat","delay":1}]})");
  OpenAndWait(other);
  EXPECT_TRUE(isUnread()) << "as nobody has seen it";
  leave();
  std::int64_t last = Chats().Previews()[0].ChatPreview.UpdateTime;
  Open(one);
  Do(5, "gift");
  WaitUntil([&] { return Chats().Previews()[0].ChatPreview.UpdateTime > last; });
  leave();
  visitor->Wait(3);
  EXPECT_TRUE(isUnread()) << "as the player has left before it was there";

  OpenAndWait(one);
  leave();
  Do(5, "part");
  WaitUntil([this] { return Chats().Previews().size() == 1; });
  OpenAndWait(other);
  EXPECT_TRUE(Mine().Root().FindBelow<SocialTab>()->IsChatOpenWithPlayer(6));
}

TEST_F(ChatsTest, WhatComesBeforeAnAnswerIsNeitherReadNorCleared) {
  Begin();
  Change(R"({"faults":[{"path":"/api/v1/chats/readChat","delay":1},{"path":"/api/v1/chats/clearChat","delay":1}]})");
  for (auto call : {+[](ChatsService& chats) { return chats.ReadChat(5); },
                    +[](ChatsService& chats) { return chats.ClearChat(5); }}) {
    Do(5, "gift");
    WaitUntil([this] { return Chats().IsAnyChatUnread(); });
    Task<bool> answer = call(Chats());
    visitor->Wait(0.5);
    Do(5, "gift");
    EXPECT_TRUE(Await(answer));
    ASSERT_EQ(Chats().Previews().size(), 1);
    EXPECT_TRUE(Chats().Previews().front().ChatPreview.IsUnread());
    EXPECT_TRUE(Chats().Previews().front().ChatPreview.LastMessage);
  }
}

TEST_F(ChatsTest, NothingMovesBeforeTheEyesOfWhoReads) {
  Begin();
  data::PlayerPublic player = Befriend(5);
  std::size_t count = 250;
  for (std::size_t i = 0; i < count; ++i) {
    Say(player.Id, "Message " + std::to_string(i) + (i % 7 == 0 ? " that is so long that it needs a second line" : ""));
  }
  OpenAndWait(player);
  List& list = FindPart<List>("messages");
  EXPECT_TRUE(visitor->Sees("Message 249"));
  EXPECT_EQ(Chats().Chat().Messages.size(), 100) << "as nobody has looked for older ones";
  Change(R"({"faults":[{"path":"/api/v1/chats/getChat","status":500,"times":2}]})");
  constexpr float Step = 150;
  auto areAllThere = [&] { return Chats().Chat().Messages.size() == count; };
  for (int frame = 0; frame < 400 && (list.Before() > Step || !areAllThere()); ++frame) {
    std::map<std::string, float> places;
    auto look = [&](const std::function<void(const std::string& text, float y)>& see) {
      list.ForEach<ChatMessageBubble>([&](ChatMessageBubble& bubble, std::size_t) {
        see(bubble.GetNode().FindBelow<Text>()->GetText(), bubble.GetNode().ToStage()({}).y);
      });
    };
    look([&](const std::string& text, float y) { places[text] = y; });
    if (frame % 20 == 10) {
      Say(player.Id, "meanwhile");
      ++count;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    app->Step(1 / 60.0);
    int same = 0;
    look([&](const std::string& text, float y) {
      if (places.contains(text)) {
        ++same;
        EXPECT_NEAR(y, places[text], 0.1) << text;
      }
    });
    EXPECT_GT(same, 3);
    list.ScrollBy(-Step);
    list.ScrollBy(-list.Overshoot());
  }
  EXPECT_TRUE(areAllThere());
  EXPECT_TRUE(visitor->Sees("Message 1"));
}

TEST_F(ChatsTest, WhateverIsWrittenIsShownAsItIs) {
  Begin();
  OpenAndWait(Befriend(5));
  std::string words;
  while (words.size() < 10'000) {
    words += "word ";
  }
  Say(5, words);
  Save("long");
  const std::string texts[] = {"</noparse><size=200>huge</size>",
                               "<color=red>{0}",
                               "مرحبا، هل تريد أن تلعب معي الليلة؟ سأكون على الطاولة",
                               "שלום",
                               "one\n\nthree lines",
                               "Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft",
                               "👍"};
  for (const std::string& text : texts) {
    Say(5, text);
  }
  visitor->Wait(1);
  for (const std::string& text : texts) {
    visitor->Find(text);
  }
  Save("odd");
  Do(5, "gift");
  visitor->WaitFor("Until ");
  Save("gift");
}

TEST_F(ChatsTest, AGiftLetsOneWriteToAStranger) {
  Begin();
  std::int64_t me = CardOf(Mine()).Id;
  Control("pay", R"({"currency":"Tickets","amount":100,"playerId":)" + std::to_string(me) + "}");
  OpenAndWait({.Id = 9, .Name = "<b>Somebody"});
  Save("stranger");
  visitor->Tap(FindPart("field"));
  visitor->Tap(FindPart("send"));
  EXPECT_EQ(FindPart<QuarnMobileInput>("field").CanSend(), false);
  visitor->Tap(visitor->Find("Choose a gift"));
  visitor->WaitFor("one more message");
  Change(R"({"faults":[{"path":"/api/v1/gifts/send","delay":2.5,"times":1}]})");
  visitor->Tap(FindPart("buy"));
  app->OnKey(device::Key::Back, false, false);  // before there is an answer
  OpenAndWait({.Id = 8, .Name = "Somebody else"});
  OpenAndWait({.Id = 9, .Name = "<b>Somebody"});  // which has the gift already
  visitor->WaitFor("Your gift is on its way!");
  visitor->Wait(1);
  EXPECT_EQ(Chats().Chat().Messages.size(), 1);
  EXPECT_TRUE(visitor->Sees("Messages left until you are friends: 1"));
  EXPECT_TRUE(visitor->Sees("Until "));
  Save("stranger-gift");
  visitor->Tap(FindPart("field"));
  app->OnText("Do you like roses?");
  visitor->Tap(FindPart("send"));
  WaitUntil([this] { return Chats().Chat().MessagesAvailable == 0; });
  visitor->Wait(0.5);
  EXPECT_TRUE(visitor->Sees("Do you like roses?"));
  EXPECT_FALSE(FindPart<QuarnMobileInput>("field").CanSend());
  app->OnText("Or tulips?");
  EXPECT_EQ(FindPart<QuarnMobileInput>("field").GetText(), "");
}

TEST_F(ChatsTest, ARequestIsDeclinedUnlessThatIsUndone) {
  Begin();
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindPart("chatsToggle"));
  Do(5, "ask");
  Do(6, "ask");
  visitor->WaitFor("Wants to be your friend");
  auto tap = [this](const char* button) {
    visitor->Tap(*Mine().Root().FindBelow<ChatsTableTileCell>()->GetNode().FindBelow(button));
  };
  tap("reject");
  Save("undo");
  visitor->Tap(visitor->Find("Undo"));
  visitor->Wait(6);
  EXPECT_EQ(Chats().Previews().size(), 2);
  tap("reject");
  Do(7, "ask");  // who is first in the list then
  WaitUntil([this] { return Chats().Previews().size() == 3; });
  visitor->Wait(6);
  WaitUntil([this] { return Chats().Previews().size() == 2; });
  EXPECT_EQ(Chats().Previews()[0], 7);
  EXPECT_EQ(Chats().Previews()[1], 5);
  tap("accept");
  visitor->WaitFor("You are friends now!");
  Say(7, "Hi");
  visitor->Tap(FindPart("menuButton"));
  Save("menu");
  visitor->Tap(visitor->Find("Clear the chat"));
  visitor->Tap(visitor->Find("Yes"));
  visitor->WaitFor("You are friends now!");
  Do(7, "part");
  WaitUntil([this] { return Chats().Previews().size() == 1; });
  tap("reject");
  visitor->WaitFor("Undo");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("Search")) << "as Back leaves the tab, whatever can be undone";
}

TEST_F(ChatsTest, NothingIsCalledEmptyThatCouldNotBeLoaded) {
  Begin();
  Befriend(5);
  visitor->Tap(visitor->Find("Friends"));
  Change(R"({"faults":[{"path":"/api/v1/chats/getChats","status":500,"times":2},
                       {"path":"/api/v1/tableInvites/getTableInvites","status":500,"times":2},
                       {"path":"/api/v1/social/searchPlayer","status":500,"times":2}]})");
  auto waitFor = [this](const char* words, const char* emptyHint) {
    WaitUntil([&] {
      EXPECT_FALSE(visitor->Sees(emptyHint));
      return visitor->Sees(words);
    });
  };
  visitor->Tap(FindPart("chatsToggle"));
  waitFor("You are friends now!", "No chats yet");
  visitor->Wait(6);  // until the client has asked for what it may have missed before it was connected
  Change(R"({"faults":[{"path":"/api/v1/chats/getChats","status":500,"times":2}]})");
  Control("hub", R"({"hub":"/social","method":"hush"})");
  Do(6, "ask");
  Get<SocialSocketActions>(Mine()).NewsMissed.Raise();
  waitFor("Wants to be your friend", "No chats yet");
  visitor->Tap(FindPart("searchToggle"));
  visitor->Tap(FindPart("field"));
  app->OnText("Anna");
  waitFor("Other players", "Nobody is called");
  Do(5, "invite");
  visitor->Tap(FindPart("invitesToggle"));
  waitFor("Today", "Nobody has invited you");
}

/// The list asks again and again by itself.
TEST_F(ChatsTest, WhoScrollsIsNotToldWhatDoesNotCome) {
  Begin();
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindPart("chatsToggle"));
  visitor->Tap(FindPart("searchToggle"));
  visitor->Tap(FindPart("field"));
  Change(R"({"faults":[{"path":"/api/v1/social/searchPlayer","status":503}]})");
  app->OnText("Anna");
  for (int swipes = 0; swipes < 100; ++swipes) {
    app->OnFinger(device::FingerPhase::Down, 0, 0.5f, 0.7f);
    app->OnFinger(device::FingerPhase::Up, 0, 0.5f, 0.5f);
    visitor->Wait(0.1);
    ASSERT_FALSE(visitor->Sees("The service does not answer"));
  }
}

TEST_F(ChatsTest, ThatNobodyInvitesIsSaidAlsoWhileThatIsAskedAnew) {
  Begin();
  auto& social = Get<SocialSocketActions>(Mine());
  WaitForNews(social);
  visitor->Tap(visitor->Find("Friends"));
  visitor->WaitFor("Invit");
  visitor->Tap(visitor->Find("Invit"));
  const Node& empty = *Mine().Root().FindBelow<TableInvitesTabController>()->GetNode().FindBelow("noResults");
  WaitUntil([&] { return empty.IsShown(); });
  Change(R"({"faults":[{"path":"/api/v1/tableInvites","delay":1}]})");
  social.NewsMissed.Raise();
  visitor->Wait(0.5);
  EXPECT_TRUE(empty.IsShown());
}

TEST_F(ChatsTest, InvitationsAreOfTheDayThatThePlayerHas) {
  setenv("TZ", "West+3", 1);
  tzset();
  Begin();
  Befriend(5);
  visitor->Tap(visitor->Find("Friends"));
  Do(5, "invite");
  auto& time = Get<TimeService>(Mine());
  constexpr std::int64_t Hour = 60 * 60;
  time.SetServerTimestamp(time.ServerTimestampSeconds() + 13 * Hour);  // one at night, but ten in the evening here
  visitor->Tap(FindPart("invitesToggle"));
  visitor->WaitFor("Today");
}

TEST_F(ChatsTest, OnlyTheLastSearchCounts) {
  Begin();
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindPart("chatsToggle"));
  visitor->Tap(FindPart("searchToggle"));
  auto& field = FindPart<QuarnMobileInput>("field");
  visitor->Tap(field);
  Change(R"({"faults":[{"path":"/api/v1/social/searchPlayer","times":1,"delay":1}]})");
  app->OnText("Anna");
  visitor->Wait(1);
  field.SelectAll();
  app->OnText("Boris");
  visitor->WaitFor("Other players");
  Save("search");
  std::this_thread::sleep_for(std::chrono::seconds(1));
  visitor->Wait(1);
  visitor->Find("Boris");
  app->GetStage().Root().FindBelow<SocialTab>()->GetNode().ForEachBelow<Text>(
      [](Text& text) { EXPECT_FALSE(text.GetNode().IsShown() && text.GetText().starts_with("Anna")); });
  field.SelectAll();
  app->OnText("<b>");
  visitor->WaitFor("Nobody is called");
  Save("search-nobody");
}

/// Who asks several players is answered while he still looks for more.
TEST_F(ChatsTest, WhoBecomesAFriendStaysWhereASearchHasFoundHim) {
  Begin();
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindPart("chatsToggle"));
  visitor->Tap(FindPart("searchToggle"));
  visitor->Tap(FindPart<QuarnMobileInput>("field"));
  app->OnText("ina");
  visitor->WaitFor("Other players");
  auto& found = FindPart<PlayersListAdapter>("players");
  auto places = [&] {
    std::map<long, std::string> places;
    found.ForEach<PlayerTableCell>([&](PlayerTableCell& cell, std::size_t) {
      places[std::lround(cell.GetNode().ToStage()({}).y)] = cell.GetNode().FindBelow<PlayerNameComponent>()->GetText();
    });
    return places;
  };
  auto before = places();
  std::int64_t id = Await(Get<SocialService>(Mine()).SearchPlayers("ina", 0, 1, {})).Item.at(0).Id;
  Befriend(id);
  Save("search-friend");
  EXPECT_EQ(places(), before);
  visitor->Tap(FindPart<TrophyComponent>("trophy"));  // which only friends have there
  WaitUntil([&] { return Chats().Chat().PlayerId == id; });
}

TEST_F(ChatsTest, AChatOpensAtItsEndAlsoIfThatIsASmile) {
  Begin();
  auto expectEnd = [this] {
    visitor->Wait(1);
    auto& list = FindPart<List>("messages");
    Component* last = nullptr;
    list.ForEach<Component>([&](Component& row, std::size_t) { last = &row; });
    float end = last->GetNode().ToStage()({0, last->GetNode().Size(Height)}).y;
    EXPECT_NEAR(end, list.GetNode().ToStage()({0, list.GetNode().Size(Height)}).y - list.Padding().bottom, 1);
  };
  data::PlayerPublic player = Befriend(5);
  for (int i = 0; i < 30; ++i) {
    Say(player.Id, "Message " + std::to_string(i));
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
  Get<SocialSocketActions>(Mine()).GlobalChatFullState.Raise(state);
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindPart("globalToggle"));
  expectEnd();
  Save("first-opening");
  Open(player);
  expectEnd();
}

TEST_F(ChatsTest, ANewSmilePlaysToItsEndWhateverFollows) {
  Begin();
  data::PlayerPublic player = Befriend(5);
  data::GlobalChatFullState state;
  for (int i = 0; i < 30; ++i) {
    Say(player.Id, "Message " + std::to_string(i));
    state.Messages.push_back({.Id = std::to_string(i), .Payload = data::GlobalChatMessageTextPayload{"Number"}});
  }
  auto& actions = Get<SocialSocketActions>(Mine());
  actions.GlobalChatFullState.Raise(state);
  auto hear = [&, count = 30](const data::GlobalChatMessagePayload& payload) mutable {
    actions.GlobalChatNewMessage.Raise({.Id = std::to_string(count++), .PlayerId = 2, .Payload = payload});
  };
  auto isPlaying = [this] {
    auto films = Mine().FindAll<LottiePlayerQuarn>();
    return std::ranges::any_of(films, [](auto* film) { return film->IsPlaying() && !film->IsLoading(); });
  };
  auto expectFilm = [&](const std::function<void()>& sendSmile, const std::function<void()>& sendWords) {
    for (bool isFilmKnown : {false, true}) {
      sendSmile();
      WaitUntil(isPlaying);
      sendWords();
      int frames = 0;
      for (; isPlaying(); ++frames) {
        app->Step(1 / 60.0);
      }
      EXPECT_GT(frames, 60) << isFilmKnown;
    }
  };
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindPart("globalToggle"));
  visitor->Wait(1);
  expectFilm([&] { hear(data::GlobalChatMessageReactionPayload{"smile-happy"}); },
             [&] { hear(data::GlobalChatMessageTextPayload{"Well said"}); });
  OpenAndWait(player);
  expectFilm([&] { EXPECT_TRUE(Await(Chats().SendMessage(5, data::ChatMessageType::Reaction, "smile-cool"))); },
             [&] { Say(5, "Well said"); });
}

TEST_F(ChatsTest, WhoMayWriteToAllIsToldByTheService) {
  Begin();
  auto& actions = Get<SocialSocketActions>(Mine());
  std::int64_t me = CardOf(Mine()).Id;
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindPart("globalToggle"));
  visitor->WaitFor("How to join in");
  Save("global-conditions");

  data::GlobalChatFullState state{.IsChatAvailable = true, .HasBindings = true, .CooldownBetweenMessagesSeconds = 5};
  for (int i = 0; i < 150; ++i) {
    auto& message = state.Messages.emplace_back();
    message.Id = std::to_string(i);
    message.PlayerId = i % 10 + 1;
    message.Type = i % 3 == 0 ? data::GlobalChatMessageType::TableInvite : data::GlobalChatMessageType::Text;
    message.Payload = data::GlobalChatMessageTextPayload{"Number " + std::to_string(i)};
  }
  actions.GlobalChatFullState.Raise(state);
  visitor->Wait(0.5);
  EXPECT_TRUE(visitor->Sees("Number 149"));
  FindPart<List>("messages").ScrollBy(-3000);
  std::string read = FirstText();
  state.Messages.erase(state.Messages.begin(), state.Messages.end() - 5);
  state.Messages.emplace_back(state.Messages.back()).Id = "new";
  actions.GlobalChatFullState.Raise(state);  // as after a break of the line
  visitor->Wait(0.5);
  EXPECT_EQ(FirstText(), read);
  FindPart<List>("messages").ScrollBy(100'000);
  Save("global-rules");
  visitor->Tap(visitor->Find("I agree"));
  auto& field = FindPart<QuarnMobileInput>("field");
  EXPECT_TRUE(field.CanSend());
  visitor->Tap(field);
  std::string words;
  for (int i = 0; i < 1200; ++i) {
    words += "ж";
  }
  app->OnText(words);
  EXPECT_EQ(field.Length(), 1000) << "which is what the service takes";
  visitor->Tap(FindPart("send"));  // who has not played yet is not heard by the service
  visitor->WaitFor("The service does not answer");
  EXPECT_EQ(field.Length(), 1000);
  auto hear = [&](const std::string& id, const data::GlobalChatMessagePayload& payload) {
    actions.GlobalChatNewMessage.Raise(
        {.Id = id, .PlayerId = me, .Payload = payload, .Timestamp = Get<TimeService>(Mine()).ServerTimestampMs()});
    visitor->Wait(1);
  };
  auto hearOwn = [&](const std::string& text) { hear(text, data::GlobalChatMessageTextPayload{text}); };
  hearOwn(field.GetText());
  EXPECT_EQ(field.GetText(), "") << "as they have come after all";
  WaitUntil([&field] { return field.CanSend(); });

  visitor->Tap(field);
  app->OnText("<b>My own words");
  visitor->Tap(FindPart("send"));
  hear("smile", data::GlobalChatMessageReactionPayload{"smile-happy"});  // sent just before
  EXPECT_EQ(field.GetText(), "<b>My own words") << "which the service refuses behind it";
  WaitUntil([&field] { return field.CanSend(); });
  visitor->Tap(FindPart("send"));
  visitor->Tap(FindPart("smiles"));
  EXPECT_TRUE(visitor->Sees("🕘"));
  hearOwn("<b>My own words");
  EXPECT_TRUE(visitor->Sees("<b>My own words"));
  EXPECT_FALSE(field.CanSend());
  EXPECT_FALSE(visitor->Sees("🕘")) << "as the service would not hear a smile now";
  EXPECT_EQ(field.GetText(), "");
  visitor->Tap(FindPart("smiles"));
  visitor->Wait(0.5);
  EXPECT_FALSE(visitor->Sees("You can write once you are friends"));
  Save("global-pause");
  WaitUntil([&field] { return field.CanSend(); });

  visitor->Tap(field);
  app->OnText("In the middle of a wo");
  Control("globalChat", R"({"ban":3,"playerId":)" + std::to_string(me) + "}");
  visitor->WaitFor("Reading only for now");
  Save("global-ban");
  WaitUntil([&field] { return field.GetNode().IsShown() && field.CanSend(); });
  Control("globalChat", R"({"ban":-1,"playerId":)" + std::to_string(me) + "}");
  visitor->WaitFor("The chat is closed for you");
}

TEST_F(ChatsTest, NobodyIsSentToConnectAnAccountWhereThatIsImpossible) {
  game = "domino";
  Begin();
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindPart("globalToggle"));
  visitor->WaitFor("This device can't connect one");
  Save("global-no-accounts");
  EXPECT_FALSE(visitor->Sees("Connect"));
  EXPECT_FALSE(visitor->Sees("How to join in"));
}

}  // namespace

}  // namespace client
