#include "app/core_scope.h"
#include "app_test.h"
#include "engine/device/folders.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_service.h"
#include "net/rest/methods/chat_server_methods.h"
#include "profile/badge/player_info_component_with_profile_button.h"
#include "services/player/player_profile_service.h"
#include "social/chats/chat_message_component.h"
#include "social/chats/chats_table_tile_cell.h"
#include "social/friends/social_service.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

namespace {

/// Somebody else who plays on the same machine, in the loop of the application. Nobody looks at his screen.
class OtherPlayer {
 public:
  OtherPlayer(Application& app, const std::filesystem::path& data)
      : _folders(device::Folders::In(data)), _scope(app.GetScope().Child("other player", [&](Scope& scope) {
          RegisterDevice(scope, _folders);
          RegisterCore(scope, app.GetScope().Get<AppRuntimeConfig>(), _folders, app.GetScreen(), {});
        })) {
    _scope.Get<Stage>().Resize({1080, 1920});
    RunApplication(_scope);
  }
  ~OtherPlayer() { _scope.Dispose(); }

  Stage& GetStage() const { return _scope.Get<Stage>(); }

 private:
  device::Folders _folders;
  Scope& _scope;
};

class ChatsTest : public AppTest {
 protected:
  void WaitUntil(const std::function<bool()>& isDone, double step = 1 / 60.0) {
    for (int i = 0; i < 6000 && !isDone(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      app->Step(step);
    }
    ASSERT_TRUE(isDone());
  }

  template <class T>
  static T& Get(Stage& stage) {
    return stage.Root().FindBelow<LobbyScreen>()->Home()->template Get<T>();
  }

  static data::PlayerPublic CardOf(Stage& stage) { return Get<PlayerProfileService>(stage).GetPlayerPublic(); }

  static bool IsInLobby(Stage& stage) {
    return stage.Root().FindBelow<LobbyScreen>() && Get<SocialSocketService>(stage).IsConnected();
  }

  void Befriend(Stage& one, Stage& other) {
    Task<bool> asked = Get<SocialService>(one).RequestFriendship(CardOf(other));
    WaitUntil([&asked] { return asked.IsDone(); });
    Task<bool> accepted = Get<SocialService>(other).AcceptFriendship(CardOf(one));
    WaitUntil([&accepted] { return accepted.IsDone(); });
    EXPECT_TRUE(accepted.Result());
  }

  /// The texts that the service has for a player, the oldest first.
  std::vector<std::string> AskFor(Stage& stage, std::int64_t friendId) {
    auto answer = Get<ChatServerMethods>(stage).GetChatAsync(friendId);
    WaitUntil([&] { return answer.IsDone(); });
    return TextsOf(answer.Result().Item.Messages);
  }

  static std::vector<std::string> TextsOf(const std::vector<data::ChatMessageSchema>& messages) {
    std::vector<std::string> texts;
    for (const data::ChatMessageSchema& message : messages) {
      texts.push_back(message.GetPayload<data::TextPayload>()->value().Text);
    }
    return texts;
  }
};

TEST_F(ChatsTest, TwoTalkWhateverBecomesOfTheLine) {
  constexpr double Seconds = 600;
  constexpr double SecondsBetweenDrops = 20;
  Change(R"({"opponentWhims":0,"tableChanges":0})");
  Start().WaitFor("·");
  OtherPlayer other(*app, folder / "other");
  Stage* stages[] = {&app->GetStage(), &other.GetStage()};
  WaitUntil([&] { return IsInLobby(*stages[0]) && IsInLobby(*stages[1]); });
  data::PlayerPublic players[] = {CardOf(*stages[0]), CardOf(*stages[1])};
  Befriend(*stages[0], *stages[1]);
  for (int i : {0, 1}) {
    Get<IPlayerChats>(*stages[i]).OpenChatWithPlayer(players[1 - i]);
  }
  visitor->Wait(1);
  visitor->SavePicture("pictures/chat-new.png");

  Random random(3);
  double drop = SecondsBetweenDrops;
  int said = 0;
  for (double time = 0; time < Seconds; time += 0.1) {
    if (time >= drop) {
      drop += SecondsBetweenDrops;
      Control("hub", R"({"hub":"/social","method":"drop"})");
    }
    if (random.Integer(0, 15) == 0) {
      int i = random.Integer(0, 2);
      core::Start(
          Get<ChatsService>(*stages[i])
              .SendMessage(players[1 - i].Id, data::ChatMessageType::Text, "Message " + std::to_string(++said)));
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    app->Step(0.1);
  }
  for (int i = 0; i < 100; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    app->Step(0.1);
  }
  app->Draw();
  visitor->SavePicture("pictures/chat-talk.png");
  std::vector<std::string> texts = AskFor(*stages[0], players[1].Id);
  EXPECT_EQ(texts.size(), 100);
  for (int i : {0, 1}) {
    std::vector<std::string> shown = TextsOf(Get<ChatsService>(*stages[i]).Chat().Messages);
    EXPECT_EQ(static_cast<int>(shown.size()), said);
    EXPECT_TRUE(std::ranges::equal(texts, std::span(shown).last(texts.size())));
  }
}

class ChatTourTest : public ChatsTest {
 protected:
  void Do(int from, const std::string& what) {
    std::int64_t me = CardOf(app->GetStage()).Id;
    Control("acquaintance", R"({"from":)" + std::to_string(from) + R"(,"playerId":)" + std::to_string(me) +
                                R"(,"what":")" + what + "\"}");
  }

  Node& FindNode(std::string_view name) {
    Node* found = nullptr;
    app->GetStage().Root().ForEachBelow<Component>([&](Component& component) {
      if (component.GetNode().Name() == name && component.GetNode().IsShown()) {
        found = &component.GetNode();
      }
    });
    if (!found) {
      throw std::runtime_error("nobody sees " + std::string(name));
    }
    return *found;
  }

  void Save(const std::string& name) {
    visitor->WaitForPictures();
    visitor->SavePicture("pictures/chats-" + name + ".png");
  }
};

TEST_F(ChatTourTest, WhateverIsWrittenIsShownAsItIs) {
  Change(R"({"opponentWhims":0,"tableChanges":0,"opponentDelay":1000})");
  Start().WaitFor("·");
  WaitUntil([&] { return IsInLobby(app->GetStage()); });
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindNode("chatsToggle"));
  Do(5, "ask");
  visitor->WaitFor("Wants to be your friend");
  visitor->Tap(*app->GetStage().Root().FindBelow<ChatsTableTileCell>()->GetNode().FindBelow("accept"));
  visitor->WaitFor("You are friends now!");
  visitor->Tap(visitor->Find("You are friends now!"));
  std::string words;
  while (words.size() < 10'000) {
    words += "word ";
  }
  auto say = [&](const std::string& text) {
    Task<bool> sent = Get<ChatsService>(app->GetStage()).SendMessage(5, data::ChatMessageType::Text, text);
    WaitUntil([&sent] { return sent.IsDone(); });
    EXPECT_TRUE(sent.Result());
  };
  say(words);
  Save("long");
  for (const char* text : {"</noparse><size=200>huge</size>", "<color=red>{0} {1}", "مرحبا، هل تريد أن تلعب معي الليلة؟ سأكون على الطاولة",
                           "שלום", "Hello שלום", "one\n\nthree lines", "Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft",
                           "👍", "שלום עולם\nHello"}) {
    say(text);
  }
  Do(5, "gift");
  visitor->Wait(1);
  Save("odd");
  app->OnKey(device::Key::Back, false, false);
  Save("odd-list");
}

TEST_F(ChatTourTest, ShowsAll) {
  Change(R"({"opponentWhims":0,"tableChanges":0,"opponentDelay":0.1})");
  Start().WaitFor("·");
  WaitUntil([&] { return IsInLobby(app->GetStage()); });
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(FindNode("chatsToggle"));
  for (int i = 5; i < 16; ++i) {
    Do(i, "ask");
  }
  Save("1-requests");
  Node& tile = app->GetStage().Root().FindBelow<ChatsTableTileCell>()->GetNode();
  visitor->Tap(*tile.FindBelow("reject"));
  Save("2-undo");
  visitor->Tap(visitor->Find("Undo"));
  visitor->Tap(*tile.FindBelow("accept"));
  visitor->WaitFor("You are friends now!");
  visitor->Tap(visitor->Find("You are friends now!"));
  Save("3-chat");
  visitor->Tap(FindNode("field"));
  app->OnKeyboard(0.4f);
  app->OnText("Привет! Сыграем сегодня вечером? Я приду домой часов в восемь, после ужина буду за столом.");
  Save("4-written");
  visitor->Tap(FindNode("send"));
  app->OnKeyboard(0);
  visitor->Wait(1);
  Save("5-answer");
  visitor->Tap(FindNode("smiles"));
  Save("6-smiles");
  visitor->Tap(*FindNode("smilesList").Children().front());
  Save("7-smile");
  visitor->Tap(FindNode("button"));
  Save("8-invite");
  for (int i = 0; i < 3; ++i) {
    app->OnKey(device::Key::Back, false, false);
    visitor->Wait(0.5);
  }
  Save("9-list");
  visitor->Tap(FindNode("menuButton"));
  Save("10-menu");
  visitor->Tap(visitor->Find("Clear the chat"));
  Save("11-clear");
  visitor->Tap(visitor->Find("Yes"));
  Save("12-cleared");
  visitor->Tap(FindNode("searchToggle"));
  visitor->Tap(FindNode("field"));
  app->OnText("nna");
  visitor->WaitFor("Other players");
  Save("13-search");
  visitor->Tap(FindNode("globalToggle"));
  Save("14-global");
  std::int64_t me = CardOf(app->GetStage()).Id;
  Control("globalChat", R"({"ban":60,"playerId":)" + std::to_string(me) + "}");
  Save("15-banned");
}

}  // namespace

}  // namespace client
