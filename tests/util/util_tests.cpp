#include <gtest/gtest.h>

#include <thread>

#include "util/atomic_bool.h"
#include "util/data_pipe.h"
#include "util/rate_limiter.h"
#include "util/shown_item.h"
#include "util/task_helper.h"

namespace client {

using Words = std::vector<std::string>;

class UtilTest : public testing::Test {
 protected:
  Words words;
  LogListener log{[this](LogLevel level, std::string_view line) {
    words.push_back(std::string(NameOf(level)) + ": " + std::string(line));
  }};
  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope&) {});
};

TEST_F(UtilTest, SafeDelaysAlwaysEndWell) {
  CancellationSource source;
  Task<bool> cancelled = SafeDelay(1, source);
  Task<bool> real = SafeDelay(1);
  Task<bool> game = SafeDelayLight(1);
  Task<bool> frames = SafeDelayFrame(2);
  Task<bool> random = RandomSafeDelay(1, 1);
  source.Cancel();
  loop.TimeScale = 0.5;
  loop.Step(1);
  EXPECT_FALSE(cancelled.Result());
  EXPECT_EQ(words, Words{"info: A wait has ended early: operation cancelled"});
  EXPECT_TRUE(real.Result());
  EXPECT_TRUE(random.Result());
  EXPECT_FALSE(game.IsDone());
  EXPECT_FALSE(frames.IsDone());
  loop.Step(1);
  EXPECT_TRUE(game.Result());
  EXPECT_TRUE(frames.Result());
  EXPECT_FALSE(SafeDelay(1, source).Result()) << "One that is cancelled before ends at once.";
}

TEST_F(UtilTest, OneRunAtATime) {
  AtomicBool flag;
  {
    AtomicBool::Run first(flag);
    AtomicBool::Run second(flag);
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
  EXPECT_TRUE(limiter.TryCapturePerformAction()) << "The first may happen at once, also right after the start.";
  loop.Step(0.875);
  EXPECT_FALSE(limiter.TryCapturePerformAction());
  limiter.Reset();
  EXPECT_TRUE(limiter.TryCapturePerformAction());
  loop.Step(1);
  EXPECT_TRUE(limiter.CanPerformAction());
  limiter.ForceCapturePerformAction();
  EXPECT_FALSE(limiter.CanPerformAction());

  for (int round = 0; round < 50; ++round) {
    loop.Step(1);
    std::atomic<int> winners = 0;
    {
      std::vector<std::jthread> threads;
      for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] { winners += limiter.TryCapturePerformAction(); });
      }
    }
    EXPECT_EQ(winners, 1);
  }
}

TEST_F(UtilTest, AnswersGoOnlyToTheItemThatIsShown) {
  struct Row : View {
    Task<> Load(Task<std::string> name) {
      item.Change();
      words->push_back(co_await item.Await(std::move(name)));
    }
    Task<> ChangeAfter(Task<std::string> news) {
      co_await std::move(news);
      item.Change();
      words->push_back("another item");
    }
    ShownItem item;
    Words* words = nullptr;
  };
  scope = Scope::Create("test", [](Scope&) {});
  auto& row = scope->Make<Row>();
  row.words = &words;
  CompletionSource<std::string> first;
  CompletionSource<std::string> second;
  Start(row.Load(first.Wait()));
  Start(row.Load(second.Wait()));
  second.Set("second");
  first.Set("first");
  loop.Step();
  loop.Step();
  EXPECT_EQ(words, Words{"second"});

  CompletionSource<std::string> third;
  Start(row.Load(third.Wait()));
  Start(row.ChangeAfter(third.Wait()));
  third.Set("third");
  loop.Step();
  EXPECT_EQ(words, (Words{"second", "third", "another item"})) << "and not the other way round";
}

TEST_F(UtilTest, PipeTakesDataToTheCommandsOfItsType) {
  struct Profile;
  struct Owner : View {
    void AcceptName(const std::string& name) { words->push_back("name " + name); }
    Words* words = nullptr;
  };
  scope = Scope::Create("test", [](Scope& scope) { scope.Singleton<DataPipe<Profile>>(); });
  auto& pipe = scope->Get<DataPipe<Profile>>();
  auto& owner = scope->Make<Owner>();
  owner.words = &words;

  pipe.AcceptData(5);
  pipe.RegisterCommand<std::string>(&owner, &Owner::AcceptName);
  pipe.RegisterCommand<std::string>(&owner, [this] { words.emplace_back("again"); });
  pipe.RegisterCommand<int>(&owner, [this](int chips) { words.push_back("chips " + std::to_string(chips)); });
  pipe.AcceptData(std::string("Ann"));
  pipe.AcceptData(5);
  owner.Destroy();
  pipe.AcceptData(5);
  EXPECT_EQ(words, (Words{"error: No pipe command found for int", "name Ann", "again", "chips 5"}));
}

}  // namespace client
