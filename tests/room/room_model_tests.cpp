/*
 * Tests the room's data model, the memory of the last game and the queue that spaces out the steps
 * of a game. The model tests send numbered updates and count the notifications, because an
 * outdated update must neither be applied nor reported. The queue tests add steps that log their
 * names and may ask for a delay, and then advance time by hand, so the log shows both the order
 * and the moment of each step.
 */
#include <gtest/gtest.h>

#include "room/delayable_action_queue.h"
#include "test_room.h"

namespace client {

namespace {

using data::QuarnGame;

struct RoomModel : testing::Test {
  TestRoom<QuarnGame> test;
  RoomDataModelOf<QuarnGame>& room = test.Get<RoomDataModelOf<QuarnGame>>();
  RoomStateService& state = test.Get<RoomStateService>();
  int updates = 0;

  RoomModel() {
    room.Updated.Add(&room, [this] { ++updates; });
  }

  static RoomUpdate<QuarnGame> MakeUpdate(int number, const std::string& roomId = "a") {
    auto update = std::make_shared<data::LobbyRoomUpdateData<QuarnGame>>();
    update->Id = roomId;
    update->SequentialNumber = number;
    // The bet is derived from the number, so a test can tell from the settings which update was
    // applied last.
    update->Bet = 100 * number;
    update->RoomState = data::LobbyRoomState::Gameplay;
    return update;
  }
};

TEST_F(RoomModel, AppliesUpdatesInOrder) {
  room.UpdateRoomSettings({});
  // Also checks that there is exactly one notification for an accepted update and none for an old
  // one. An earlier update is available only if the new one directly follows it, hence "next" or
  // "new".
  auto applyUpdate = [&](const RoomUpdate<QuarnGame>& update) -> std::string {
    int before = updates;
    bool isNew = room.UpdateRoomData(update);
    EXPECT_EQ(updates - before, isNew);
    return !isNew ? "old" : room.LastRoomUpdateData() ? "next" : "new";
  };
  EXPECT_EQ(applyUpdate(MakeUpdate(7)), "new");
  EXPECT_EQ(applyUpdate(MakeUpdate(8)), "next");
  EXPECT_EQ(room.LastRoomUpdateData()->SequentialNumber, 7);
  EXPECT_EQ(applyUpdate(MakeUpdate(8)), "old");
  EXPECT_EQ(applyUpdate(MakeUpdate(5)), "old");
  EXPECT_EQ(room.RoomUpdateData()->SequentialNumber, 8);
  EXPECT_EQ(applyUpdate(MakeUpdate(10)), "new") << "an update was lost";
  EXPECT_EQ(applyUpdate(MakeUpdate(11)), "next");
  // Numbers are compared only within a room: 3 is accepted after 11 because the ID differs.
  EXPECT_EQ(applyUpdate(MakeUpdate(3, "b")), "new");
  EXPECT_EQ(applyUpdate(MakeUpdate(4, "b")), "next");
  int before = updates;
  room.ClearRoomStateWithoutNotification();
  EXPECT_EQ(updates, before);
  // After clearing, even 2 is accepted although 4 came before. Its bet of 100 * 2 = 200 must reach
  // the settings.
  EXPECT_EQ(applyUpdate(MakeUpdate(2, "b")), "new") << "the connection was lost";
  EXPECT_EQ(room.RoomSettings()->Bet, 200);
  EXPECT_TRUE(state.IsInGameplay());
}

TEST_F(RoomModel, IsClearedWithTheRoom) {
  int changes = 0;
  for (Event<>* event : {&state.RoomStateChanged, &state.GameplayStateChanged, &state.ResultsStateChanged}) {
    event->Add(&state, [&] { ++changes; });
  }
  room.UpdateRoomConnectionData(data::RoomConnectionData{.RoomId = "a"});
  room.SetSelfPlayerId(7);
  room.UpdateRoomData(MakeUpdate(1));
  EXPECT_EQ(state.RoomId(), "a");
  // One notification for each of the three calls above.
  EXPECT_EQ(updates, 3);
  EXPECT_EQ(changes, 2);

  room.UpdateRoomConnectionData({});
  EXPECT_FALSE(state.IsInRoom() || state.IsInGameplay());
  EXPECT_EQ(changes, 4);
  EXPECT_EQ(updates, 4);
  room.ClearModel();
  EXPECT_EQ(updates, 6) << "clearing must report the update and the player separately";
  EXPECT_EQ(room.RoomUpdateData(), nullptr);
}

TEST(LastGame, IsRememberedForSixMinutes) {
  TestRoom<QuarnGame> test;
  auto& keeper = test.Get<LastGameDataKeeper>();
  EXPECT_FALSE(keeper.GameEnded() || keeper.LastBetUnavailable());
  keeper.LastRoomBet = 500;
  std::int64_t now = test.Get<TimeService>().ServerTimestampSeconds();
  keeper.UpdateLastGameEnd(now - 350);
  EXPECT_TRUE(keeper.GameEnded() && keeper.LastBetUnavailable());
  // The limit itself is already too late: 360 seconds are six minutes. The 350 above leave ten
  // seconds for a slow test.
  keeper.UpdateLastGameEnd(now - 360);
  EXPECT_FALSE(keeper.GameEnded());
}

/// Runs steps that record their names.
struct Steps : testing::Test {
  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope& test) { test.Singleton<Service>(); });
  Service& owner = scope->Get<Service>();
  DelayableActionQueue queue;
  std::string eventLog;

  // The step asks for its delay while it runs, so the delay holds back the step after it. The
  // handler logs "(a cut)" if that delay of step a is cancelled.
  void Add(const std::string& name, double seconds = 0, const CancellationToken& token = {}) {
    auto action = [this, name, seconds] {
      eventLog += name;
      queue.AccumulateDelay(seconds, &owner, [this, name] { eventLog += "(" + name + " cut)"; });
    };
    queue.Enqueue(action, nullptr, token);
  }

  std::string ExecuteFor(double seconds) {
    queue.ExecuteActions(seconds);
    return std::exchange(eventLog, {});
  }
};

TEST_F(Steps, RunInSequence) {
  Add("a");
  Add("b");
  Add("c", 0.5);
  Add("d", 1);
  Add("e");
  EXPECT_EQ(ExecuteFor(0.1), "abc");
  // Only time after the call that ran c counts: 0.4 of 0.5 seconds are over. The next 0.3 exceed
  // the delay by 0.2, which d's delay of 1 must not inherit, so another 0.9 are too few.
  EXPECT_EQ(ExecuteFor(0.4), "");
  EXPECT_EQ(ExecuteFor(0.3), "d") << "time beyond the end of a delay must not shorten the next one";
  EXPECT_EQ(ExecuteFor(0.9), "");
  queue.ResetDelay();
  EXPECT_EQ(ExecuteFor(0), "e");
  EXPECT_FALSE(queue.Any());

  queue.AccumulateDelay(1);  // applies after the next step
  Add("f");
  Add("g");
  EXPECT_EQ(ExecuteFor(0), "f");
  EXPECT_EQ(ExecuteFor(1), "g");
  queue.AccumulateDelay(1);
  // Closes the delay without a step, so it already holds back h.
  queue.EndAccumulatingDelay();
  Add("h");
  EXPECT_EQ(ExecuteFor(0.5), "");
  EXPECT_EQ(ExecuteFor(0.5), "h");
}

TEST_F(Steps, WaitForTheirConditions) {
  bool isAllowed = false;
  // A step that may not start also blocks those behind it, however much time passes.
  queue.Enqueue([this] { eventLog += "a"; }, [&] { return isAllowed; });
  Add("b");
  EXPECT_EQ(ExecuteFor(1), "");
  isAllowed = true;
  EXPECT_EQ(ExecuteFor(0), "ab");
  Add("c");
  isAllowed = false;
  // Applies to the queue as a whole, as c has no condition of its own.
  queue.SetContinuationCondition([&] { return isAllowed; });
  EXPECT_EQ(ExecuteFor(1), "");
  isAllowed = true;
  EXPECT_EQ(ExecuteFor(0), "c");
}

TEST_F(Steps, CanBeCancelled) {
  CancellationSource source;
  Add("a", 3, source);
  Add("b", 3);
  Add("c");
  EXPECT_EQ(ExecuteFor(0), "a");
  source.Cancel();
  EXPECT_EQ(ExecuteFor(0), "(a cut)b");
  // Each step also has a source of its own, so b's delay can be ended although b was added without
  // a token.
  queue.GetCurrentActionCancellationTokenSource().Cancel();
  EXPECT_EQ(ExecuteFor(0), "(b cut)c");

  // The token is already cancelled. That doesn't prevent the step, it only cuts the delay.
  Add("d", 3, source);  // without a next step, its cancellation handler runs in each frame
  EXPECT_EQ(ExecuteFor(0), "d(d cut)");
  EXPECT_EQ(ExecuteFor(0), "(d cut)");
}

TEST_F(Steps, CanSkipTheirDelays) {
  Add("a", 3);
  queue.Enqueue([this] { eventLog += "b"; }, [] { return false; });
  Add("c", 3);
  EXPECT_EQ(ExecuteFor(0), "a");
  // CancelDelays must get past this condition and past that of b, which would both block forever.
  queue.SetContinuationCondition([] { return false; });
  queue.CancelDelays();
  Add("d", 1);
  Add("e");
  EXPECT_EQ(ExecuteFor(0), "(a cut)bc(c cut)d") << "steps that are added later must keep their delays";
  EXPECT_EQ(ExecuteFor(1), "e");
}

TEST_F(Steps, CanBeCleared) {
  Add("a", 3);
  EXPECT_EQ(ExecuteFor(0), "a");
  // This step adds another one while the queue is being cleared. Clear(true) has to run that, too,
  // after b and regardless of the condition.
  queue.Enqueue([this] { Add("c", 3); }, [] { return false; });
  Add("b", 3);
  queue.Clear(true);
  EXPECT_EQ(std::exchange(eventLog, {}), "(a cut)b(b cut)c(c cut)");
  Add("d");
  // With false, waiting steps are dropped without being run. The queue must still work afterwards,
  // including its delays.
  queue.Clear(false);
  EXPECT_EQ(eventLog, "");
  Add("e", 1);
  Add("f");
  EXPECT_EQ(ExecuteFor(0), "e");
}

}  // namespace

}  // namespace client
