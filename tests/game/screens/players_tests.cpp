#include <SDL2/SDL_mixer.h>

#include "game/cards/table_test.h"
#include "game/table/player_frame_component.h"
#include "game/table/timer_component.h"

namespace client {

namespace {

class PlayersAtTheTable : public TableTest {
 protected:
  using State = Dealer::State;

  PlayersAtTheTable() : TableTest(2) {}

  /// Lets the server tell how things stand, but for what `change` makes of the other player.
  void Tell(const std::function<void(data::LobbyRoomUpdatePlayerData<data::QuarnGame>& other)>& change) {
    auto update = dealer.Tell();
    change(update->Players.at(1));
    TableRoom::Send(update);
    Run(0.5);
  }

  Node* PartOfOther(const std::string& part) {
    Node* node = nullptr;
    stage->Root().ForEachBelow<PlayerFrameComponent>([&](const PlayerFrameComponent& frame) {
      node = frame.PlayerId() == 2 ? frame.GetNode().FindBelow(part) : node;
    });
    return node;
  }

  bool Shows(const std::string& part) {
    const Node* node = PartOfOther(part);
    return node && node->IsShown();
  }
};

TEST_F(PlayersAtTheTable, HaveTheirTimeAndTheirLine) {
  std::int64_t now = scope->Get<TimeService>().ServerTimestampSeconds();
  Tell([&](auto& other) { other.Timer = {.StartTime = now - 5, .EndTime = now + 20}; });
  EXPECT_TRUE(Shows("timer") && Shows("ring"));
  EXPECT_FALSE(Shows("serverConnection"));
  Tell([&](auto& other) {
    other.Timer = {.StartTime = now - 20, .EndTime = now};  // is over
    other.IsConnected = false;
  });
  EXPECT_FALSE(Shows("ring"));
  EXPECT_TRUE(Shows("serverConnection"));
  dealer.room = data::LobbyRoomState::Waiting;  // when nobody minds
  Tell([](auto& other) { other.IsConnected = false; });
  EXPECT_FALSE(Shows("timer") || Shows("serverConnection"));
  EXPECT_EQ(errors, "");
}

TEST_F(PlayersAtTheTable, AreHurriedUntilTheyAreReady) {
  std::int64_t now = scope->Get<TimeService>().ServerTimestampSeconds();
  for (bool isReady : {true, false}) {
    Mix_AllocateChannels(0);  // which forgets what has been played
    Mix_AllocateChannels(1);
    auto& timer = *MakeNode(*room, "TimerComponent", RootOf(*room)).Find<TimerComponent>();
    timer.SetState(data::TimerDataResponse{now - 80, now + 20}, true, isReady);
    EXPECT_EQ(Mix_GetChunk(0) == nullptr, isReady) << "a clock that ticks";
  }
}

TEST_F(PlayersAtTheTable, HideTheirFacesBeforeATournament) {
  auto tell = [&, number = 0](data::TournamentRoomPlayerState state) mutable {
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
    model->UpdateRoomData(update);
    processor->FindRoomUpdateStateDifference(update, nullptr);
    Run(0.5);
  };
  tell(data::TournamentRoomPlayerState::Confirmation);
  EXPECT_TRUE(Find("🎭") && Find("Found"));
  EXPECT_FALSE(Shows("timer"));
  Photograph("anonymized");
  tell(data::TournamentRoomPlayerState::Ready);
  EXPECT_TRUE(Find("Ready"));
  EXPECT_EQ(errors, "");
}

TEST_F(PlayersAtTheTable, SayWhatTheyDo) {
  using enum data::LobbyRoomPlayerState;
  auto tellBefore = [this](data::LobbyRoomPlayerState state) {
    Tell([state](auto& other) {
      other.State = state;
      other.GameData.reset();
    });
  };
  tellBefore(RaiseBetInitiate);
  EXPECT_TRUE(Find("Play for"));
  auto& frame = *PartOfOther("bubbles")->FindAbove<PlayerFrameComponent>();
  frame.ShowPhrase("Good luck!");
  tellBefore(RaiseBetInitiate);  // which is no news
  auto isSeen = [this](const char* words) { return Find(words)->GetNode().Parent()->Get(Property::Opacity) > 0; };
  EXPECT_TRUE(isSeen("Good luck!") && !isSeen("Play for"));  // as there is no room for both
  Run(3);
  EXPECT_TRUE(isSeen("Play for"));
  frame.ShowPhrase("Good luck!");
  tellBefore(Waiting);             // as somebody has left
  EXPECT_FALSE(Find("Play for"));  // which would come back for a moment
  Run(2);
  EXPECT_FALSE(Find("Play for"));
  tellBefore(RaiseBetDecline);
  EXPECT_TRUE(Find("No, thanks"));
  dealer.Start();
  frame.ShowPhrase("Good luck!");
  Run(1.2);
  Tell([](auto& other) { other.GameData->State = State::Taker; });
  EXPECT_TRUE(Find("I take!"));
  Tell([](auto&) {});
  Run(0.6);
  EXPECT_FALSE(Find("Good luck!"));  // which has hardly any time left
  Run(4);
  EXPECT_FALSE(Find("I take!") || Find("No, thanks"));
  Tell([](auto& other) { other.GameData->State = State::Passer; });
  EXPECT_TRUE(Find("Done!"));
  auto getOut = [](auto& other) { other.GameData->State = State::Finisher; };
  Tell(getOut);  // as after updates that were missed
  EXPECT_TRUE(Find("No cards left!") && Find("🏁"));
  Photograph("player-out");
  Run(4);
  Tell(getOut);
  EXPECT_FALSE(Find("No cards left!") || Find("Done!"));  // he says it once
  for (int revenue : {0, 900}) {
    Tell([](auto&) {});
    Tell([revenue](auto& other) {
      other.Revenue = revenue;
      other.Place = 1;
    });
    EXPECT_EQ(PartOfOther("coins")->Find<Particles>()->IsPlaying(), revenue > 0) << revenue;
  }
  EXPECT_TRUE(Find("900"));
  Photograph("players");
  Run(2);
  EXPECT_FALSE(Find("900"));
  Tell([](auto& other) { other.GameData->State = State::Taker; });
  EXPECT_TRUE(Find("I take!"));
  dealer.isOver = true;
  Tell(getOut);  // as all are then, the loser, too
  Run(2);
  EXPECT_FALSE(Find("I take!"));
  auto update = dealer.Tell();
  data::PlayerResultData& result = update->GameOver->PlayerResults.emplace().emplace_back();
  result.Id = 2;
  result.Type = data::PlayerGameResultType::Surrender;
  update->Players[1].GameData->State = State::Finisher;
  TableRoom::Send(update);
  Run(2);
  EXPECT_TRUE(Find("I give up"));
  dealer.room = data::LobbyRoomState::Checking;
  Tell([](auto&) {});
  Run(1);
  EXPECT_FALSE(Find("I give up"));
  EXPECT_EQ(errors, "");
}

/// Whoever changes seats sees the others in other places.
TEST_F(PlayersAtTheTable, SpeakForNobodyElse) {
  Tell([](auto& other) { other.State = data::LobbyRoomPlayerState::RaiseBetDecline; });
  dealer.room = data::LobbyRoomState::Waiting;
  Tell([](auto&) {});
  auto& frame = *PartOfOther("bubbles")->FindAbove<PlayerFrameComponent>();
  frame.ShowPhrase("Good luck!");
  EXPECT_TRUE(Find("Good luck!") && Find("No, thanks"));  // which is about to go
  Tell([](auto& other) { other.Id = 3; });
  EXPECT_EQ(frame.PlayerId(), 3);
  EXPECT_FALSE(Find("Good luck!") || Find("No, thanks"));
}

}  // namespace

}  // namespace client
