/*
 * Runs the asynchronous helpers on a loop that the tests step by hand, so that delays, retries and
 * cancellations happen at known moments. The fixture collects log lines as events, and several
 * tests add entries of their own, so one comparison covers the order, duplicates and unexpected
 * log lines. Tasks that go on in the background are passed to Start, and the loop is stepped
 * before their effects are checked.
 */
#include <gtest/gtest.h>

#include <thread>

#include "util/atomic_bool.h"
#include "util/cancellation_scope.h"
#include "util/data_pipe.h"
#include "util/rate_limiter.h"
#include "util/refresher.h"
#include "util/task_helper.h"

namespace client {

using Events = std::vector<std::string>;

class UtilTest : public testing::Test {
 protected:
  // Declared before the listener that fills it, so it still exists when the listener is destroyed.
  Events events;
  LogListener log{[this](LogLevel level, std::string_view line) {
    events.push_back(std::string(NameOf(level)) + ": " + std::string(line));
  }};
  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope&) {});
};

TEST_F(UtilTest, SafeDelaysNeverThrow) {
  CancellationSource source;
  Task<bool> cancelled = SafeDelay(1, source);
  Task<bool> real = SafeDelay(1);
  Task<bool> game = SafeDelayLight(1);
  Task<bool> frames = SafeDelayFrame(2);
  // Equal limits leave nothing to chance.
  Task<bool> random = RandomSafeDelay(1, 1);
  source.Cancel();
  // Game time now runs at half speed: the first step of one second adds only 0.5 to it, so the
  // light delay needs both steps, while the real delay ends after one.
  loop.TimeScale = 0.5;
  loop.Step(1);
  EXPECT_FALSE(cancelled.Result());
  EXPECT_EQ(events, Events{"info: Delay interrupted: operation cancelled"});
  EXPECT_TRUE(real.Result());
  EXPECT_TRUE(random.Result());
  EXPECT_FALSE(game.IsDone());
  EXPECT_FALSE(frames.IsDone());
  loop.Step(1);
  EXPECT_TRUE(game.Result());
  EXPECT_TRUE(frames.Result());
  EXPECT_FALSE(SafeDelay(1, source).Result()) << "A delay that is already cancelled must end immediately.";
}

TEST_F(UtilTest, AtomicBoolAllowsOneRunAtATime) {
  AtomicBool flag;
  {
    AtomicBool::Guard first(flag);
    // The second guard fails to claim the flag. Once both are gone the flag must be free again, or
    // the next claim would fail.
    AtomicBool::Guard second(flag);
    EXPECT_TRUE(first);
    EXPECT_FALSE(second);
  }
  EXPECT_TRUE(flag.Claim());
  EXPECT_FALSE(flag.Claim());
  flag.Release();
  EXPECT_FALSE(flag);
}

TEST_F(UtilTest, LimiterKeepsActionsApart) {
  RateLimiter limiter(1);
  EXPECT_TRUE(limiter.TryCapturePerformAction())
      << "The first action must be allowed immediately, even right after the start.";
  // Just short of the interval, and exact in binary, so rounding can't decide the result.
  loop.Step(0.875);
  EXPECT_FALSE(limiter.TryCapturePerformAction());
  limiter.Reset();
  EXPECT_TRUE(limiter.TryCapturePerformAction());
  loop.Step(1);
  // Asking doesn't use up the permit. Forcing takes it in any case and starts the interval again.
  EXPECT_TRUE(limiter.CanPerformAction());
  limiter.ForceCapturePerformAction();
  EXPECT_FALSE(limiter.CanPerformAction());

  // Repeated because a race between threads may not show in a single round.
  for (int round = 0; round < 50; ++round) {
    loop.Step(1);
    std::atomic<int> winners = 0;
    {
      // The threads are joined when this vector is destroyed, so the winners are final after the
      // block.
      std::vector<std::jthread> threads;
      for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] { winners += limiter.TryCapturePerformAction(); });
      }
    }
    EXPECT_EQ(winners, 1);
  }
}

TEST_F(UtilTest, ResponsesReachOnlyTheShownItem) {
  struct Row : View {
    Task<> Load(Task<std::string> name) {
      // Cancels the wait of an earlier load before starting its own. The earlier load then never
      // reaches the line that adds its name.
      item.CancelPending();
      events->push_back(co_await item.Await(std::move(name)));
    }
    Task<> ChangeAfter(Task<std::string> news) {
      co_await std::move(news);
      item.CancelPending();
      events->push_back("another item");
    }
    CancellationScope item;
    Events* events = nullptr;
  };
  scope = Scope::Create("test", [](Scope&) {});
  auto& row = scope->Make<Row>();
  row.events = &events;
  CompletionSource<std::string> first;
  CompletionSource<std::string> second;
  Start(row.Load(first.Wait()));
  Start(row.Load(second.Wait()));
  // The responses arrive in reverse order, and the late one for the first item must not replace
  // the second.
  second.Set("second");
  first.Set("first");
  loop.Step();
  loop.Step();
  EXPECT_EQ(events, Events{"second"});

  CompletionSource<std::string> third;
  Start(row.Load(third.Wait()));
  // Waits for the same response as the load, but started later. The load must be resumed first,
  // because this task cancels whatever the item is still waiting for.
  Start(row.ChangeAfter(third.Wait()));
  third.Set("third");
  loop.Step();
  EXPECT_EQ(events, (Events{"second", "third", "another item"}))
      << "the item must receive its result before it changes";
}

TEST_F(UtilTest, ACancelledTaskCanStartItsSuccessor) {
  CancellationScope item;
  CancellationToken successor;
  auto handlerLifetime = std::make_shared<core::Gate>();
  // The handler asks for a token in the middle of the cancellation. It must get one that belongs
  // to the next round, which only the second call cancels.
  item.Token().OnCancelled(handlerLifetime, [&] { successor = item.Token(); });
  item.CancelPending();
  EXPECT_FALSE(successor.IsCancelled());
  item.CancelPending();
  EXPECT_TRUE(successor.IsCancelled());
}

/// For example, a dialog closes when it can't load a player, but not when it loads another one instead.
TEST_F(UtilTest, ACancelledRequestIsNoFailure) {
  auto& dialog = scope->Make<View>();
  CancellationSource cancellation;
  CompletionSource<bool> response;
  auto reportFailure = [this](bool) { events.emplace_back("failure"); };
  Start(RetryUntilSuccess(dialog, [&] { return response.Wait(); }, cancellation, reportFailure));
  // Cancelled before the response arrives, so the false that follows must be neither reported nor
  // logged.
  cancellation.Cancel();
  response.Set(false);
  loop.Step();
  EXPECT_EQ(events, Events());
}

TEST_F(UtilTest, DataIsRequestedUntilItArrivesButNotTooOften) {
  struct Balance : View {
    // Takes the response by value, so an answer that is under way keeps the state the server had
    // when the request was sent.
    static Task<std::optional<int>> Respond(std::optional<int> response) {
      co_await Delay(0.25);
      co_return response;
    }
    Refresher refresher{[this] {
                          ++requestCount;
                          return Respond(onServer);
                        },
                        [this](const auto& response) { known = *response; }};
    std::optional<int> onServer = 1;  // empty during an outage
    int known = 0;
    int requestCount = 0;
  };
  auto& balance = scope->Make<Balance>();
  // Lets time pass and returns how many requests were sent meanwhile. Steps of 0.25 are exact in
  // binary, so 60 seconds are exactly 240 steps.
  auto countRequests = [&](double seconds) {
    int previousCount = balance.requestCount;
    for (double time = 0; time < seconds; time += 0.25) {
      loop.Step(0.25);
    }
    return balance.requestCount - previousCount;
  };
  Start(balance.refresher.Refresh());
  // Called while the first request is still under way, so it must join that one.
  Start(balance.refresher.Refresh());
  countRequests(60);
  EXPECT_EQ(balance.requestCount, 1) << "several callers can share a response";
  EXPECT_EQ(balance.known, 1);

  balance.onServer.reset();
  // Asks once per second during the outage, which must not add up to a crowd of retries in the
  // minute after it.
  for (int i = 0; i < 20; ++i) {
    Start(balance.refresher.Refresh());
    countRequests(1);
  }
  EXPECT_LE(countRequests(60), 7) << "repeated failures must not make an outage worse";
  while (balance.refresher.IsLoading()) {  // or the next call would only join the failing request
    loop.Step(0.25);
  }
  balance.onServer = 2;
  Start(balance.refresher.Refresh());
  countRequests(1);
  EXPECT_EQ(balance.known, 2) << "a new reason to refresh must not wait for the next retry";

  Start(balance.refresher.RefreshAfterRandomDelay());
  Start(balance.refresher.RefreshAfterRandomDelay());
  EXPECT_EQ(countRequests(0.75), 0) << "not all clients may send their requests at once";
  // Gives up after 20 steps, or 5 seconds. It stops right after a request was sent, whose response
  // takes another 0.25 seconds, so the next call comes while it is running.
  for (int i = 0; i < 20 && countRequests(0.25) == 0; ++i) {  // until a request is running
  }
  Start(balance.refresher.RefreshAfterRandomDelay());
  EXPECT_EQ(countRequests(5), 1) << "the response to the running request may be too old for the second event";
}

TEST_F(UtilTest, DataPipeDispatchesByType) {
  // Never defined, as it only serves to tell this type of pipe from others.
  struct Profile;
  struct Owner : View {
    void AcceptName(const std::string& name) { events->push_back("name " + name); }
    Events* events = nullptr;
  };
  scope = Scope::Create("test", [](Scope& scope) { scope.Singleton<DataPipe<Profile>>(); });
  auto& pipe = scope->Get<DataPipe<Profile>>();
  auto& owner = scope->Make<Owner>();
  owner.events = &events;

  // Nobody accepts numbers yet, so this one is logged as an error and not kept for later.
  pipe.AcceptData(5);
  pipe.RegisterCommand<std::string>(&owner, &Owner::AcceptName);
  // A command may ignore the data, and several commands for one type run in the order of their
  // registration.
  pipe.RegisterCommand<std::string>(&owner, [this] { events.emplace_back("again"); });
  pipe.RegisterCommand<int>(&owner, [this](int chips) { events.push_back("chips " + std::to_string(chips)); });
  // A bare literal would have a different type from the one registered.
  pipe.AcceptData(std::string("Ann"));
  pipe.AcceptData(5);
  // Destroying the owner ends its commands. The last number then adds neither an entry nor another
  // error.
  owner.Destroy();
  pipe.AcceptData(5);
  EXPECT_EQ(events, (Events{"error: No pipe command found for int", "name Ann", "again", "chips 5"}));
}

}  // namespace client
