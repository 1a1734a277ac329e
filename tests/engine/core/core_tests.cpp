/*
 * Drives scopes, tasks, events, cancellation and clocks, and mostly checks them by the order in
 * which words reach one shared string. Handlers, hooks, coroutines and destructors append to it
 * through RecordEvent, and the fixture's listener adds logged errors. Tests start their tasks
 * first, move the frame on with loop.Step, then compare the string, often emptying it between
 * phases. The fixture finally expects that no scope and no coroutine is left.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <random>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "engine/core/scope.h"

using namespace core;

namespace {

std::string eventLog;

void RecordEvent(const std::string& word) { eventLog += (eventLog.empty() ? "" : " ") + word; }

std::string TakeEventLog() { return std::exchange(eventLog, {}); }

// As a local variable of a coroutine it logs the moment the coroutine's frame is released, even if
// the code after an await is not reached. A copy would log the word a second time.
struct DestructionRecorder {
  std::string word;
  explicit DestructionRecorder(std::string word) : word(std::move(word)) {}
  ~DestructionRecorder() { RecordEvent(word); }
};

/// A view whose coroutines run what a test passes in.
class Actor : public View {
 public:
  explicit Actor(std::string name = "actor") : _name(std::move(name)) {}

  // A normal end logs "-continued" and then "-released". If the coroutine is ended while it waits,
  // only "-released" appears.
  Task<int> Await(Task<> task) {
    DestructionRecorder recorder(_name + "-released");
    co_await task;
    RecordEvent(_name + "-continued");
    co_return 1;
  }

  Task<> Catch(Task<int> task) {
    try {
      co_await task;
    } catch (const OperationCancelled&) {
      RecordEvent(_name + "-cancelled");
    }
  }

  // The callback runs before the first await, so it can destroy the actor while the actor's own
  // coroutine is executing.
  Task<> Run(std::function<void()> before, Task<> task) {
    before();
    RecordEvent(_name + "-still-runs");
    co_await task;
    RecordEvent(_name + "-continued");
  }

  void OnEvent() { RecordEvent(_name); }

 private:
  std::string _name;
};

class CoreTest : public testing::Test {
 protected:
  // The string is global and outlives each test, so words left by the previous one must go.
  CoreTest() { TakeEventLog(); }

  /// Fails the test if it has leaked scopes or coroutines.
  ~CoreTest() override {
    // The scope has to end first. The step then releases the coroutines that were waiting in it,
    // and only after that do the two counts show real leaks.
    scope.reset();
    loop.Step();
    EXPECT_EQ(Scope::LiveCount(), 0);
    EXPECT_EQ(loop.UnfinishedCoroutines().size(), 0u);
  }

  // Members are destroyed in reverse order, so the listener still hears what the loop logs while
  // it ends.
  LogListener log{[](LogLevel, std::string_view line) { RecordEvent("error:" + std::string(line)); }};
  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope&) {});
};

TEST_F(CoreTest, AWaitingTaskEndsWithItsOwner) {
  CompletionSource<> source;
  auto other = [this]() -> Task<> { return scope->Make<Actor>("other").Run([] {}, Delay(1)); };
  // Each round needs its own wait: on a clock, on a source or on a coroutine of another object.
  // Destroy alone logs nothing; the release and the caller's cancellation follow in the next step.
  std::vector<std::function<Task<>()>> waits = {[] { return Delay(1); }, [&] { return source.Wait(); }, other};
  for (const auto& wait : waits) {
    auto& owner = scope->Make<Actor>("owner");
    Start(scope->Make<Actor>("caller").Catch(owner.Await(wait())));
    TakeEventLog();
    owner.Destroy();
    EXPECT_EQ(TakeEventLog(), "");
    loop.Step();
    EXPECT_EQ(TakeEventLog(), "owner-released caller-cancelled");
  }
  // The actor "other" was not destroyed, only the one waiting for it. Its own delay therefore
  // still runs out and lets it continue.
  source.Set();
  loop.Step(1);
  EXPECT_EQ(TakeEventLog(), "other-continued");
}

TEST_F(CoreTest, ARunningTaskEndsAtItsNextAwait) {
  auto& owner = scope->Make<Actor>("owner");
  // Destroying the owner does not interrupt the running code, hence "-still-runs". The next await
  // does not return, hence no "-continued", and for the hasty actor this holds although its source
  // was set beforehand.
  Start(owner.Run([&] { owner.Destroy(); }, NextFrame()));
  auto& hasty = scope->Make<Actor>("hasty");
  CompletionSource<> ready;
  ready.Set();
  Start(hasty.Run([&] { hasty.Destroy(); }, ready.Wait()));
  loop.Step();
  loop.Step();
  EXPECT_EQ(eventLog, "owner-still-runs hasty-still-runs");
}

TEST_F(CoreTest, TaskOfAnotherObjectContinuesUnlessCancelled) {
  auto& service = scope->Make<Actor>("service");
  auto& view = scope->Make<Actor>("view");
  // Both inner coroutines belong to the service, so the end of the view stops only the delay that
  // was given the view's token. That one logs "service-released" at once, and the other continues
  // after its second. The view's own Catch ends silently.
  Start(view.Catch(service.Await(Delay(1))));
  Start(view.Catch(service.Await(Delay(1, view.Lifetime()))));
  view.Destroy();
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "service-released");
  loop.Step(1);
  EXPECT_EQ(TakeEventLog(), "service-continued service-released");
}

TEST_F(CoreTest, ObjectsPassedToATaskStayInMemory) {
  auto use = [](Actor&, Actor& other) -> Task<> {
    co_await Delay(1);
    other.OnEvent();
  };
  auto& other = scope->Make<Actor>("other");
  Start(use(scope->Make<Actor>(), other));
  // The weak reference turns false as soon as Destroy is called, but the waiting coroutine still
  // uses the object a second later. The step without a delay gives a premature release the chance
  // to show.
  WeakRef<Actor> reference = &other;
  other.Destroy();
  EXPECT_FALSE(reference);
  loop.Step();
  loop.Step(1);
  EXPECT_EQ(eventLog, "other");
}

TEST_F(CoreTest, FrameRunsInOrder) {
  struct Ticker : Service {
    explicit Ticker(std::string name) : name(std::move(name)) {}
    void OnTick() override { RecordEvent(name + "-tick"); }
    void OnPostTick() override { RecordEvent(name + "-post"); }
    std::string name;
  };
  struct First : Ticker {
    First() : Ticker("first") {}
    void OnTick() override {
      Ticker::OnTick();
      ticked.Set();
    }
    void OnPostTick() override {
      Ticker::OnPostTick();
      postTicked.Set();
    }
    CompletionSource<> ticked{this};
    CompletionSource<> postTicked{this};
  };
  struct Second : Ticker {
    Second() : Ticker("second") {}
    Inject<First> first;
  };
  // Second is registered first and ticks first, although it depends on First.
  Scope& room = scope->CreateChild("room", [](Scope& room) {
    room.Singleton<Second>();
    room.Singleton<First>();
  });
  auto& actor = scope->Make<Actor>("input");
  loop.Input.Add(&actor, &Actor::OnEvent);
  // This wait begins within the frame, so it is due in the following one and "later" must not
  // appear in the expected text. The wait of "next" began before the step and ends right after the
  // input.
  loop.Input.Add(&actor, [&] { Start(scope->Make<Actor>("later").Await(NextFrame())); });
  Start(scope->Make<Actor>("next").Run([] {}, NextFrame()));
  Start(scope->Make<Actor>("last").Run([] {}, EndOfFrame()));
  loop.FrameEnd.Add(&actor, [] { RecordEvent("end"); });
  Start(scope->Make<Actor>("ticked").Run([] {}, room.Get<First>().ticked.Wait()));
  Start(scope->Make<Actor>("post-ticked").Run([] {}, room.Get<First>().postTicked.Wait()));
  // Drops the "-still-runs" words that the coroutines have logged while starting.
  TakeEventLog();
  loop.Step();
  EXPECT_EQ(eventLog,
            "input next-continued second-tick first-tick ticked-continued second-post first-post post-ticked-continued "
            "end last-continued");
}

TEST_F(CoreTest, EventMayBeChangedWhileItIsRaised) {
  Event<> event;
  auto& first = scope->Make<Actor>("first");
  auto& second = scope->Make<Actor>("second");
  auto& third = scope->Make<Actor>("third");
  auto& last = scope->Make<Actor>("last");
  // The handler changes the list that is being raised. Second and third, destroyed and removed,
  // are skipped, and the thrown fault is logged without stopping the rest. The two additions wait
  // for the next raise, so "last" comes once now and three times then.
  event.Add(&first, [&] {
    first.Destroy();
    second.Destroy();
    event.Remove(&third);
    event.Add(&last, &Actor::OnEvent);
    event.Add(&last, &Actor::OnEvent);
    RecordEvent("first");
    throw std::runtime_error("fault");
  });
  event.Add(&second, &Actor::OnEvent);
  event.Add(&third, &Actor::OnEvent);
  event.Add(&last, &Actor::OnEvent);
  event.Raise();
  EXPECT_EQ(TakeEventLog(), "first error:fault last");
  event.Raise();
  EXPECT_EQ(TakeEventLog(), "last last last");
}

TEST_F(CoreTest, HandlerMayTakeFewerArguments) {
  Event<std::string, int> event;
  auto& owner = scope->Make<Actor>("owner");
  // A handler receives as many leading arguments as it can take: both, the name, none, and for the
  // generic one both again, which logs "2". One Remove by owner drops all four.
  event.Add(WeakRef(&owner), [](const std::string& name, int number) { RecordEvent(name + std::to_string(number)); });
  event.Add(&owner, [](std::string name) { RecordEvent(std::move(name)); });
  event.Add(&owner, &Actor::OnEvent);
  event.Add(&owner, [](auto&&... all) { RecordEvent(std::to_string(sizeof...(all))); });
  event.Raise("chips", 5);
  EXPECT_EQ(TakeEventLog(), "chips5 chips owner 2");
  event.Remove(WeakRef(&owner));
  event.Raise("chips", 5);
  EXPECT_EQ(TakeEventLog(), "");
}

TEST_F(CoreTest, CancellationReachesEachHandlerOnce) {
  auto& actor = scope->Make<Actor>();
  auto source = std::make_unique<CancellationSource>();
  CancellationSource linked{*source, CancellationToken()};
  // The handler cancels the source again and even deletes it while its first Cancel is still
  // running. "called" must follow nevertheless, and just once. A handler added after the
  // cancellation runs immediately, which gives "late".
  linked.OnCancelled(&actor, [&] {
    RecordEvent("linked");
    source->Cancel();
    source.reset();
  });
  source->OnCancelled(&actor, [] { RecordEvent("called"); });
  Start(actor.Catch(actor.Await(Delay(1, linked))));
  source->Cancel();
  linked.OnCancelled(&actor, [] { RecordEvent("late"); });
  EXPECT_EQ(TakeEventLog(), "linked called late");
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "actor-released actor-cancelled");
}

TEST_F(CoreTest, TokenCancelsOnlyItsOwnAwait) {
  auto add = [](Task<int> first, Task<int> second) -> Task<int> { co_return co_await first + co_await second; };
  CompletionSource<int> one;
  CompletionSource<int> two;
  CancellationSource early;
  CancellationSource late;
  Task<int> sum = add(one.Wait(early), two.Wait());
  Start(scope->Make<Actor>().Catch(two.Wait(late)));
  one.Set(1);
  loop.Step();
  // The first await is already over, so its token no longer matters and the sum keeps waiting for
  // the second.
  early.Cancel();
  loop.Step();
  EXPECT_FALSE(sum.IsDone());
  two.Set(2);
  // The source is set before the token is cancelled, but no step lies between them. The waiter
  // with this token is still cancelled, while the sum gets 1 + 2 = 3.
  late.Cancel();
  loop.Step();
  EXPECT_EQ(sum.Result(), 3);
  EXPECT_EQ(eventLog, "actor-cancelled");
}

TEST_F(CoreTest, ScopeCanDisposeItself) {
  struct Room : Service {
    void OnTick() override {
      if (endsInTick) {
        // Disposal runs OnDispose before it returns and the tick then finishes, so "disposed"
        // precedes "tick". Later in the same frame the room still exists but refuses to make
        // objects.
        scope->Dispose();
        RecordEvent("tick");
      }
    }
    void OnDispose() override { RecordEvent("disposed"); }
    Task<> Leave() {
      co_await NextFrame();
      DestructionRecorder recorder("released");
      scope->Dispose();
      RecordEvent("left");
      co_await NextFrame();
      RecordEvent("never");
    }
    Inject<Scope> scope;
    bool endsInTick = false;
  };
  auto install = [](Scope& room) { room.Singleton<Room>(); };
  Scope& room = scope->CreateChild("room", install);
  room.Get<Room>().endsInTick = true;
  loop.Tick.Add(scope.get(), [&] { EXPECT_THROW(room.Make<Actor>(), std::logic_error); });
  loop.Step();
  // The handler refers to the room, which is gone after the step, so it must not run again.
  loop.Tick.Remove(scope.get());
  EXPECT_EQ(TakeEventLog(), "disposed tick");
  EXPECT_EQ(Scope::LiveCount(), 1);

  Event<> leave;
  // The handler is a coroutine that disposes its own scope after one frame. It runs on to its next
  // await and ends there, which releases the recorder and leaves "never" unlogged.
  leave.Add(&scope->CreateChild("room", install).Get<Room>(), &Room::Leave);
  leave.Raise();
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "disposed left released");
  EXPECT_EQ(Scope::LiveCount(), 1);

  scope->Dispose();
  loop.Step();
  EXPECT_TRUE(scope->Lifetime().IsCancelled());
}

TEST_F(CoreTest, DisposalRunsInReverseOrderAndMayStillResolve) {
  struct Late : Service {
    void Record() { RecordEvent("late"); }
  };
  struct Base : Service {
    void OnDispose() override { RecordEvent("base"); }
  };
  struct Top : Service {
    void OnDispose() override {
      RecordEvent("top");
      scope->Get<Late>().Record();
    }
    Inject<Base> base;
    Inject<Scope> scope;
  };
  // Top is registered first, but Base must exist before it can be injected, so the reverse order
  // ends Top before Base. The callback and Top's hook both still resolve services from the room
  // being disposed.
  Scope& room = scope->CreateChild("room", [](Scope& room) {
    room.Singleton<Top>();
    room.Singleton<Base>();
    room.Scoped<Late>();
    room.Built.Add(&room, [](Scope&) { RecordEvent("built"); });
    room.Disposing.Add(&room, [](Scope& room) {
      room.Get<Base>();
      RecordEvent("callback");
    });
  });
  room.Make<Actor>();
  WeakRef<Base> base = &room.Get<Base>();
  room.Dispose();
  EXPECT_EQ(eventLog, "built callback top late base");
  EXPECT_FALSE(base);
}

TEST_F(CoreTest, WorkerResultReachesTheSurvivingOwner) {
  CancellationSource cancellation;
  auto work = [token = CancellationToken(cancellation)] {
    // The workers spin until the token is cancelled, so the room is certainly disposed before its
    // result arrives.
    while (!token.IsCancelled()) {
      std::this_thread::yield();
    }
    return std::make_unique<std::thread::id>(std::this_thread::get_id());
  };
  auto receive = [](Actor&, Task<std::unique_ptr<std::thread::id>> task, std::string name) -> Task<> {
    auto worker = co_await std::move(task);
    RecordEvent(name + (*worker == std::this_thread::get_id() ? "-here" : "-elsewhere"));
  };
  Scope& room = scope->CreateChild("room", [](Scope&) {});
  Start(receive(room.Make<Actor>(), RunOnWorker(work), "gone"));
  Start(receive(scope->Make<Actor>(), RunOnWorker(work), "left"));
  Start(RunOnWorker([] { throw std::runtime_error("fault"); }));
  room.Dispose();
  loop.Step();
  // The disposed room still counts beside the test's scope, as a worker is busy for its coroutine.
  EXPECT_EQ(Scope::LiveCount(), 2);
  cancellation.Cancel();
  // The result and the error may arrive in either order, so the loop waits for their total length,
  // 14 + 1 + 11 = 26 characters, instead of a fixed text.
  while (eventLog.size() < std::string("left-elsewhere error:fault").size()) {
    loop.Step();
  }
  EXPECT_EQ(eventLog.find("gone"), std::string::npos);
}

TEST_F(CoreTest, TasksCanBeCombined) {
  auto after = [](double seconds, std::string result) -> Task<std::string> {
    co_await Delay(seconds);
    if (result == "fault") {
      throw std::runtime_error(result);
    }
    co_return result;
  };
  auto all = [](auto... tasks) -> Task<> {
    auto [first, second, nothing] = co_await WhenAll(tasks...);
    RecordEvent(first + second);
  };
  auto each = [](std::vector<Task<std::string>> tasks) -> Task<> {
    for (const std::string& result : co_await WhenAll(std::move(tasks))) {
      RecordEvent(result);
    }
  };
  auto any = [](auto... tasks) -> Task<> { RecordEvent(std::to_string(co_await WhenAny(tasks...))); };
  CancellationSource source;
  Start(all(after(3, "a"), after(1, "b"), Delay(2)));
  Start(all(after(1, "fault"), after(2, "b"), Delay(2)));
  Start(each({after(4, "c"), after(1, "d")}));
  Start(any(after(3, "slow"), after(1, "quick"), after(2, "fault")));
  Start(any(Delay(9), Delay(9, source)));
  source.Cancel();
  // Each text is what one more second adds. After one second both WhenAny calls report index 1:
  // the quick task and the cancelled delay. After two, the failed WhenAll reports its fault,
  // having waited for its other tasks, and the leftover task of the first WhenAny fails too. "ab"
  // and "c d" follow the order of the arguments, although b and d finished first.
  for (std::string expected : {"", "1 1", "error:fault error:fault", "ab", "c d"}) {
    EXPECT_EQ(TakeEventLog(), expected);
    loop.Step(1);
  }
  // The uncancelled delay of nine seconds must run out, or the fixture would find an unfinished
  // coroutine.
  loop.Step(9);
}

TEST_F(CoreTest, UnhandledExceptionIsLogged) {
  auto fail = []() -> Task<> {
    co_await NextFrame();
    throw std::runtime_error("fault");
  };
  auto handle = [](Task<> task) -> Task<> {
    try {
      co_await task;
    } catch (const std::runtime_error&) {
      RecordEvent("caught");
    }
  };
  Start(fail());
  Start(handle(fail()));
  Start(Delay(1, scope->Lifetime()));
  loop.Step();
  EXPECT_EQ(eventLog, "error:fault caught");
}

TEST_F(CoreTest, ManyTasksFinishInOneFrame) {
  auto follow = [](Task<int> task) -> Task<int> { co_return co_await task + 1; };
  CompletionSource<int> source;
  Task<int> last = source.Wait();
  // Each task waits for the one before and adds 1, so 0 becomes 10'000 only if every link has run.
  // Resuming them inside one another would nest as deep as the chain is long.
  for (int i = 0; i < 10'000; ++i) {
    last = follow(last);
  }
  source.Set(0);
  loop.Step();
  ASSERT_TRUE(last.IsDone());
  EXPECT_EQ(last.Result(), 10'000);
}

TEST_F(CoreTest, CompletionSourceCompletesAllWaitersOnce) {
  auto recordResult = [](Task<std::string> task) -> Task<> { RecordEvent(co_await task); };
  CompletionSource<std::string> source;
  Start(recordResult(source.Wait()));
  Start(recordResult(source.Wait()));
  EXPECT_TRUE(source.Set("first"));
  EXPECT_FALSE(source.Set("second"));
  loop.Step();
  EXPECT_EQ(eventLog, "first first");
}

TEST_F(CoreTest, CompletionSourceEndsWithItsOwner) {
  struct Dialog : View {
    // With a fallback value, the end of the dialog completes the wait with false. Without one, as
    // for the number below, it cancels the waiter.
    CompletionSource<bool> answer{this, false};
    CompletionSource<int> number{this};
  };
  auto& dialog = scope->Make<Dialog>();
  auto& caller = scope->Make<Actor>("caller");
  Task<bool> answer = dialog.answer.Wait();
  Start(caller.Catch(dialog.number.Wait()));
  dialog.Destroy();
  loop.Step();
  EXPECT_FALSE(answer.Result());
  EXPECT_EQ(eventLog, "caller-cancelled");
}

TEST_F(CoreTest, ClocksRunIndependently) {
  auto recordAfter = [](Task<> task, std::string word) -> Task<> {
    co_await task;
    RecordEvent(word);
  };
  Start(recordAfter(Delay(2), "real2"));
  Start(recordAfter(Delay(1), "real1"));
  Start(recordAfter(DelayScaled(1), "game"));
  Start(recordAfter(loop.FrameClock.Wait(3), "frame"));
  // Two real seconds now count as half a game second. Both real delays end in the first step, by
  // due time and not by start. The game delay needs two steps (0.5 + 0.5), and the frame clock's
  // wait needs three, whatever their length.
  loop.TimeScale = 0.25;
  loop.Step(2);
  EXPECT_EQ(TakeEventLog(), "real1 real2");
  EXPECT_EQ(loop.GameTime.Delta(), 0.5);
  loop.Step(2);
  EXPECT_EQ(TakeEventLog(), "game");
  loop.Step(2);
  EXPECT_EQ(TakeEventLog(), "frame");
}

TEST_F(CoreTest, UnfinishedCoroutinesReportWhereTheyWait) {
  CompletionSource<> never;
  // Must stay directly above the lambda, whose await is expected to be reported with this line
  // number.
  unsigned line = __LINE__ + 1;
  auto wait = [](Task<> task) -> Task<> { co_await task; };
  Start(wait(never.Wait()));
  ASSERT_EQ(loop.UnfinishedCoroutines().size(), 1u);
  EXPECT_EQ(loop.UnfinishedCoroutines()[0].line(), line);
  EXPECT_STREQ(loop.UnfinishedCoroutines()[0].file_name(), __FILE__);
}

struct IStep {
  virtual ~IStep() = default;
  virtual std::string Name() const = 0;
};

TEST_F(CoreTest, ScopeResolvesDependencies) {
  // A virtual base lies at an offset known only at run time, so the scope has to convert the real
  // Step to find its IStep.
  struct Step : Service, virtual IStep {
    explicit Step(std::string name) : name(std::move(name)) {}
    std::string Name() const override { return name; }
    std::string name;
  };
  struct Shared : Service {};
  struct PerScope : Service {};
  struct Part : Service {
    void OnStart() override { RecordEvent("part"); }
  };
  struct Whole : Service {
    Inject<Shared> shared;
    Inject<PerScope> perScope;
    Inject<Part> part;
    Inject<IStep> step;
    InjectOptional<std::string> existing;
    InjectOptional<int> missing;
  };
  struct Window : View {
    Inject<PerScope> perScope;
  };
  auto install = [](Scope& room) {
    room.Singleton<Whole>();
    room.Singleton<Step>("inner").As<IStep>();
  };
  std::string text = "text";
  Scope& game = scope->CreateChild("game", [&text](Scope& game) {
    game.Existing(text);
    game.Singleton<Step>("first").As<IStep>();
    game.Singleton<Step>("second").As<IStep>();
    game.Singleton<Shared>();
    game.Scoped<PerScope>();
    game.Transient<Part>();
  });
  // Both rooms share the game's singleton but have their own PerScope, which the window in room
  // one shares. Every Part is new. The step registered in the room hides the game's two for a
  // single injection, whereas GetAll lists all three, outer scope first.
  Scope& room = game.CreateChild("one", install);
  auto& one = room.Get<Whole>();
  auto& two = game.CreateChild("two", install).Get<Whole>();
  EXPECT_EQ(&*one.shared, &*two.shared);
  EXPECT_NE(&*one.perScope, &*two.perScope);
  EXPECT_EQ(&*one.perScope, &*room.Make<Window>().perScope);
  EXPECT_NE(&*one.part, &*two.part);
  EXPECT_EQ(&*one.existing, &text);
  EXPECT_FALSE(one.missing);
  EXPECT_EQ(one.step->Name(), "inner");
  for (IStep* step : room.GetAll<IStep>()) {
    RecordEvent(step->Name());
  }
  EXPECT_EQ(eventLog, "part part first second inner");
}

struct Hen;
struct Egg : Service {
  Inject<Hen> hen;
};
struct Hen : Service {
  Inject<Egg> egg;
};
struct Wife;
// Injecting each other directly, as Egg and Hen do, leaves nothing that could be built first. The
// lazy reference breaks the circle here.
struct Husband : Service {
  InjectLazy<Wife> wife;
};
struct Wife : Service {
  Inject<Husband> husband;
};

TEST_F(CoreTest, CircularDependenciesAreReported) {
  Scope& room = scope->CreateChild("room", [](Scope& room) {
    room.Singleton<Egg>();
    room.Singleton<Hen>();
    room.Singleton<Wife>();
    room.Singleton<Husband>();
  });
  EXPECT_EQ(&*room.Get<Husband>().wife, &room.Get<Wife>());
  try {
    room.Get<Egg>();
    FAIL();
  } catch (const std::logic_error& error) {
    EXPECT_NE(std::string(error.what()).find("Egg > (anonymous namespace)::Hen > (anonymous namespace)::Egg"),
              std::string::npos)
        << error.what();
  }
}

TEST_F(CoreTest, ObjectMayEndInItsConstructor) {
  struct Faulty : Actor {
    explicit Faulty(Scope* room) {
      // The coroutine refers to an object whose constructor is about to throw or to dispose the
      // scope it is made in. Both must release the coroutine, and in the second case Make still
      // returns a reference, for which a weak reference is already empty.
      Start(Await(NextFrame()));
      if (!room) {
        throw std::runtime_error("fault");
      }
      room->Dispose();
    }
  };
  EXPECT_THROW(scope->Make<Faulty>(nullptr), std::runtime_error);
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "actor-released");

  Scope& room = scope->CreateChild("room", [](Scope&) {});
  WeakRef<Faulty> faulty = &room.Make<Faulty>(&room);
  EXPECT_FALSE(faulty);
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "actor-released");
}

TEST_F(CoreTest, TestDoubleReplacesAService) {
  struct Server : Service {
    void OnStart() override { RecordEvent("connect"); }
    virtual int Answer() { return 1; }
  };
  struct FakeServer : Server {
    void OnStart() override {}
    int Answer() override { return 2; }
  };
  struct Client : Service {
    void OnStart() override { RecordEvent(std::to_string(server->Answer())); }
    Inject<Server> server;
  };
  scope->CreateChild("room", [](Scope& room) {
    room.Singleton<Server>();
    room.Singleton<Client>();
    // The removed server must not start, so "connect" is missing from the log. Nothing requests
    // the client, so its "2" also shows that creating the room starts it.
    room.Remove<Server>();
    room.Singleton<FakeServer>().As<Server>();
  });
  EXPECT_EQ(eventLog, "2");
}

/// Performs random actions wherever an application runs its own code: in constructors, hooks, handlers, coroutines and
/// destructors. The sanitizers and the fixture detect errors.
class RandomActor : public View {
 public:
  struct World {
    // Seeded with 1 to 10, so that a failing sequence of actions can be repeated.
    std::minstd_rand random;
    // Weak, because any action may end these objects, also while another action is using the
    // lists.
    std::vector<WeakRef<Scope>> scopes;
    std::vector<WeakRef<RandomActor>> actors;
    Event<> event;
    CancellationSource cancellation;
    std::unique_ptr<CompletionSource<>> source = std::make_unique<CompletionSource<>>();
    int depth = 0;
  };

  explicit RandomActor(World* world) : _world(*world) {
    _world.event.Add(this, &RandomActor::Act);
    Act();
  }
  ~RandomActor() override { Act(); }

  void Act() {
    ++_actions.back();
    // An action can create or destroy actors, which act in turn. The limit ends this recursion,
    // and catching the error below keeps the count balanced.
    if (_world.depth < 4) {
      ++_world.depth;
      try {
        RunRandomAction(_world);
      } catch (const std::logic_error&) {  // the action needed a scope that has been disposed
      }
      --_world.depth;
    }
  }

  // The list of scopes must not be empty because of the modulo. An action that lacks its object
  // falls through to a later branch: 3 without a scope destroys the actor, if there is one.
  static void RunRandomAction(World& world) {
    Scope* scope = world.scopes[world.random() % world.scopes.size()].Get();
    RandomActor* actor = world.actors.empty() ? nullptr : world.actors[world.random() % world.actors.size()].Get();
    unsigned action = world.random() % 16;
    if (action < 6 && scope && world.actors.size() < 50) {
      world.actors.push_back(&scope->Make<RandomActor>(&world));
    } else if (action < 8 && scope && world.scopes.size() < 10) {
      world.scopes.push_back(&scope->CreateChild("child", [](Scope&) {}));
    } else if (action < 10 && actor) {
      actor->Destroy();
    } else if (action == 10 && scope) {
      scope->Dispose();
    } else if (action == 11) {
      // The new source is in place before the old one is cancelled, so code that runs during
      // Cancel already finds the fresh one.
      std::exchange(world.cancellation, {}).Cancel();
    } else if (action == 12) {
      world.source = std::make_unique<CompletionSource<>>();
    } else if (action == 13) {
      world.event.Raise();
    } else if (actor) {
      Start(actor->AwaitRandomly());
    }
  }

 private:
  void OnStart() override { Start(AwaitRandomly()); }
  void OnDispose() override { Act(); }

  Task<> AwaitRandomly() {
    // Acts when the coroutine's frame is released, also after cancellation, when the actor may
    // already be gone.
    struct ActOnExit {
      WeakRef<RandomActor> actor;
      ~ActOnExit() {
        if (actor) {
          actor->Act();
        }
      }
    } actOnExit{this};
    for (int i = 0; i < 5; ++i) {
      try {
        co_await WhenAny(NextFrame(), _world.source->Wait());
        co_await Delay(_world.random() % 3, _world.cancellation);
        if (RandomActor* other = _world.actors.front().Get()) {
          co_await other->AwaitRandomly();
        }
      } catch (const OperationCancelled&) {
      }
      Act();
    }
  }

  World& _world;
  // Kept on the heap, so that the address sanitizer notices an action of an actor already
  // destroyed.
  std::vector<int> _actions = std::vector<int>(1);
};

TEST_F(CoreTest, SurvivesRandomOperations) {
  for (unsigned seed = 1; seed <= 10; ++seed) {
    RandomActor::World world;
    world.random.seed(seed);
    for (int frame = 0; frame < 300; ++frame) {
      // The limits of 10 scopes and 50 actors count entries, so dead ones would soon block all
      // creation.
      std::erase_if(world.scopes, [](const auto& scope) { return !scope; });
      std::erase_if(world.actors, [](const auto& actor) { return !actor; });
      if (world.scopes.empty()) {
        world.scopes.push_back(&scope->CreateChild("room", [](Scope&) {}));
      }
      RandomActor::RunRandomAction(world);
      loop.Step(1);
    }
    for (const auto& room : world.scopes) {
      if (room) {
        room->Dispose();
      }
    }
    // Actors act on the world even in their destructors, so they must be gone before it goes out
    // of scope.
    loop.Step();
    EXPECT_EQ(Scope::LiveCount(), 1);
  }
}

}  // namespace
