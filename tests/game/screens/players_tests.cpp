/*
 * Checks what the frame of the other player shows: timer, connection, hidden identity, speech
 * bubbles and winnings. Most tests change that player in an update through SendUpdate, let the
 * table run for half a second, and look for texts or named nodes in the frame with player ID 2.
 * Bubbles depend on what came before, so the steps of a test build on each other and on the
 * seconds that have passed between them.
 */
#include <SDL2/SDL_mixer.h>

#include "game/cards/quarn_table_test.h"
#include "game/table/player_frame_component.h"
#include "game/table/timer_component.h"

namespace client {

namespace {

class PlayersAtTheTable : public QuarnTableTest {
 protected:
  using State = QuarnDealer::State;

  PlayersAtTheTable() : QuarnTableTest(2) {}

  /// Sends an update after `change` has modified the other player.
  void SendUpdate(const std::function<void(data::LobbyRoomUpdatePlayerData<data::QuarnGame>& other)>& change) {
    // The change is made to the built update and not to the dealer. Whatever should last for
    // several updates must be set in `dealer`, such as the room state, or be repeated in each
    // call.
    auto update = dealer.BuildUpdate();
    change(update->Players.at(1));
    RoomFixture::Send(update);
    Run(0.5);
  }

  Node* FindOpponentNode(const std::string& name) {
    Node* node = nullptr;
    stage->Root().ForEachInTree<PlayerFrameComponent>([&](const PlayerFrameComponent& frame) {
      // Player 2 is the one whom SendUpdate modifies. The result is null if no frame shows this
      // player or the frame has no node of that name, so once the ID changes, the frame can't be
      // found this way.
      node = frame.PlayerId() == 2 ? frame.GetNode().FindInTree(name) : node;
    });
    return node;
  }

  bool IsOpponentNodeShown(const std::string& name) {
    // A missing node counts as hidden, so a false result doesn't prove that the node exists.
    const Node* node = FindOpponentNode(name);
    return node && node->IsShown();
  }
};

TEST_F(PlayersAtTheTable, ShowTheirTimerAndConnection) {
  std::int64_t now = scope->Get<TimeService>().ServerTimestampSeconds();
  // 5 of 25 seconds are over, so there is still time for the ring to show. In the next update the
  // end equals the current time, which already hides it.
  SendUpdate([&](auto& other) { other.Timer = {.StartTime = now - 5, .EndTime = now + 20}; });
  EXPECT_TRUE(IsOpponentNodeShown("timer") && IsOpponentNodeShown("ring"));
  EXPECT_FALSE(IsOpponentNodeShown("serverConnection"));
  SendUpdate([&](auto& other) {
    other.Timer = {.StartTime = now - 20, .EndTime = now};  // the time is up
    other.IsConnected = false;
  });
  EXPECT_FALSE(IsOpponentNodeShown("ring"));
  EXPECT_TRUE(IsOpponentNodeShown("serverConnection"));
  dealer.room = data::LobbyRoomState::Waiting;  // not shown between games
  SendUpdate([](auto& other) { other.IsConnected = false; });
  EXPECT_FALSE(IsOpponentNodeShown("timer") || IsOpponentNodeShown("serverConnection"));
  EXPECT_EQ(errors, "");
}

TEST_F(PlayersAtTheTable, HearTheTimerTickUntilTheyAreReady) {
  std::int64_t now = scope->Get<TimeService>().ServerTimestampSeconds();
  for (bool isReady : {true, false}) {
    Mix_AllocateChannels(0);  // clears the list of played sounds
    // With a single channel, a sound can only be played on channel 0, which is the one checked
    // below. Resetting the channels in each pass keeps a tick of one pass from counting in the
    // other.
    Mix_AllocateChannels(1);
    auto& timer = *MakeNode(*room, "TimerComponent", GetStageRoot(*room)).Find<TimerComponent>();
    // 80 of 100 seconds are over. No frames run before the check, so the tick must start within
    // this call.
    timer.SetState(data::TimerDataResponse{now - 80, now + 20}, true, isReady);
    EXPECT_EQ(Mix_GetChunk(0) == nullptr, isReady) << "the timer must tick until the player is ready";
  }
}

TEST_F(PlayersAtTheTable, HideTheirFacesBeforeATournament) {
  // The counter lives in the lambda, which is why it is mutable: the two calls send the numbers 1
  // and 2, as successive updates of one room.
  auto sendTournamentUpdate = [&, number = 0](data::TournamentRoomPlayerState state) mutable {
    auto update = std::make_shared<data::TournamentRoomUpdateData<data::QuarnGame>>();
    update->Id = "tournament";
    update->RoomType = data::RoomType::Tournament;
    update->RoomState = data::TournamentRoomState::Checking;
    update->SequentialNumber = ++number;
    for (int seat : {0, 1}) {
      auto& player = update->Players.emplace_back();
      player.Id = seat + 1;
      player.SeatIndex = seat;
      player.Anonymized = seat > 0;
      player.State = state;
    }
    // Send takes lobby updates, so a tournament update goes to the model and the processor
    // directly. The null means that there is no previous update to compare with.
    model->UpdateRoomData(update);
    processor->FindRoomUpdateStateDifference(update, nullptr);
    Run(0.5);
  };
  sendTournamentUpdate(data::TournamentRoomPlayerState::Confirmation);
  EXPECT_TRUE(Find("🎭") && Find("Found"));
  EXPECT_FALSE(IsOpponentNodeShown("timer"));
  SaveScreenshot("anonymized");
  sendTournamentUpdate(data::TournamentRoomPlayerState::Ready);
  EXPECT_TRUE(Find("Ready"));
  EXPECT_EQ(errors, "");
}

TEST_F(PlayersAtTheTable, AnnounceTheirActions) {
  using enum data::LobbyRoomPlayerState;
  auto sendStateBeforeGame = [this](data::LobbyRoomPlayerState state) {
    SendUpdate([state](auto& other) {
      other.State = state;
      // Before a game the players have no game data, so the bubble can only come from the room
      // state of the player.
      other.GameData.reset();
    });
  };
  sendStateBeforeGame(RaiseBetInitiate);
  EXPECT_TRUE(Find("Play for"));
  auto& frame = *FindOpponentNode("bubbles")->FindAncestor<PlayerFrameComponent>();
  frame.ShowPhrase("Good luck!");
  sendStateBeforeGame(RaiseBetInitiate);  // no change
  // Find also returns texts that are fully transparent, so the opacity of the parent tells whether
  // a bubble can be seen. The text must exist, as the result is dereferenced.
  auto isVisible = [this](const char* text) { return Find(text)->GetNode().Parent()->Get(Property::Opacity) > 0; };
  EXPECT_TRUE(isVisible("Good luck!") && !isVisible("Play for"));  // there is no room for both
  Run(3);
  EXPECT_TRUE(isVisible("Play for"));
  frame.ShowPhrase("Good luck!");
  sendStateBeforeGame(Waiting);    // somebody has left
  EXPECT_FALSE(Find("Play for"));  // must not reappear, not even briefly
  Run(2);
  EXPECT_FALSE(Find("Play for"));
  sendStateBeforeGame(RaiseBetDecline);
  EXPECT_TRUE(Find("No, thanks"));
  dealer.Start();
  frame.ShowPhrase("Good luck!");
  // The phrase is 1.2 seconds old when the next bubble arrives, and 2.8 seconds old at the check
  // below that expects it to be gone.
  Run(1.2);
  SendUpdate([](auto& other) { other.GameData->State = State::Taker; });
  EXPECT_TRUE(Find("I'll take it!"));
  SendUpdate([](auto&) {});
  Run(0.6);
  EXPECT_FALSE(Find("Good luck!"));  // its time was almost over
  Run(4);
  EXPECT_FALSE(Find("I'll take it!") || Find("No, thanks"));
  SendUpdate([](auto& other) { other.GameData->State = State::Passer; });
  EXPECT_TRUE(Find("Done!"));
  auto finish = [](auto& other) { other.GameData->State = State::Finisher; };
  SendUpdate(finish);  // simulates missed updates
  EXPECT_TRUE(Find("No cards left!") && Find("🏁"));
  SaveScreenshot("player-out");
  Run(4);
  SendUpdate(finish);
  EXPECT_FALSE(Find("No cards left!") || Find("Done!"));  // shown only once
  for (int revenue : {0, 900}) {
    // An update without a result comes before each result, so that both amounts arrive as news.
    // Only the positive one may start the coins.
    SendUpdate([](auto&) {});
    SendUpdate([revenue](auto& other) {
      other.Revenue = revenue;
      other.Place = 1;
    });
    EXPECT_EQ(FindOpponentNode("coins")->Find<Particles>()->IsPlaying(), revenue > 0) << revenue;
  }
  EXPECT_TRUE(Find("900"));
  SaveScreenshot("players");
  Run(2);
  EXPECT_FALSE(Find("900"));
  SendUpdate([](auto& other) { other.GameData->State = State::Taker; });
  EXPECT_TRUE(Find("I'll take it!"));
  dealer.isOver = true;
  SendUpdate(finish);  // at the end all players have this state, even the loser
  Run(2);
  EXPECT_FALSE(Find("I'll take it!"));
  auto update = dealer.BuildUpdate();
  // The list of results is optional and has to be created first. It gets a single entry, for the
  // other player, whose surrender decides the phrase although the state is Finisher.
  data::PlayerResultData& result = update->GameOver->PlayerResults.emplace().emplace_back();
  result.Id = 2;
  result.Type = data::PlayerGameResultType::Surrender;
  update->Players[1].GameData->State = State::Finisher;
  RoomFixture::Send(update);
  Run(2);
  EXPECT_TRUE(Find("I give up"));
  dealer.room = data::LobbyRoomState::Checking;
  SendUpdate([](auto&) {});
  Run(1);
  EXPECT_FALSE(Find("I give up"));
  EXPECT_EQ(errors, "");
}

/// After a change of seats, the frames show other players.
TEST_F(PlayersAtTheTable, LoseTheirBubblesWhenTheSeatsChange) {
  SendUpdate([](auto& other) { other.State = data::LobbyRoomPlayerState::RaiseBetDecline; });
  dealer.room = data::LobbyRoomState::Waiting;
  SendUpdate([](auto&) {});
  // Fetched while the frame still shows player 2. The same frame is then expected to show player
  // 3, without the bubbles of its former player.
  auto& frame = *FindOpponentNode("bubbles")->FindAncestor<PlayerFrameComponent>();
  frame.ShowPhrase("Good luck!");
  EXPECT_TRUE(Find("Good luck!") && Find("No, thanks"));  // the latter is about to disappear
  SendUpdate([](auto& other) { other.Id = 3; });
  EXPECT_EQ(frame.PlayerId(), 3);
  EXPECT_FALSE(Find("Good luck!") || Find("No, thanks"));
}

}  // namespace

}  // namespace client
