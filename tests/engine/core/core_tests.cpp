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

/// What has happened, in words.
std::string story;

void Tell(const std::string& word) { story += (story.empty() ? "" : " ") + word; }

std::string TakeStory() { return std::exchange(story, {}); }

/// Tells when it goes away.
struct Farewell {
  std::string word;
  explicit Farewell(std::string word) : word(std::move(word)) {}
  ~Farewell() { Tell(word); }
};

/// A view that runs what a test gives it.
class Actor : public View {
 public:
  explicit Actor(std::string name = "actor") : _name(std::move(name)) {}

  Task<int> Await(Task<> task) {
    Farewell farewell(_name + "-released");
    co_await task;
    Tell(_name + "-continued");
    co_return 1;
  }

  Task<> Catch(Task<int> task) {
    try {
      co_await task;
    } catch (const OperationCancelled&) {
      Tell(_name + "-cancelled");
    }
  }

  Task<> Run(std::function<void()> before, Task<> task) {
    before();
    Tell(_name + "-still-runs");
    co_await task;
    Tell(_name + "-continued");
  }

  void Hear() { Tell(_name); }

 private:
  std::string _name;
};

class CoreTest : public testing::Test {
 protected:
  CoreTest() { TakeStory(); }

  /// Whatever a test does, no memory and no coroutine may be left.
  ~CoreTest() override {
    scope.reset();
    loop.Step();
    EXPECT_EQ(Scope::Living(), 0);
    EXPECT_EQ(loop.Unfinished().size(), 0u);
  }

  LogListener log{[](LogLevel, std::string_view line) { Tell("error:" + std::string(line)); }};
  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope&) {});
};

TEST_F(CoreTest, OwnerEndsWhileItsTaskWaits) {
  CompletionSource<> source;
  auto other = [this]() -> Task<> { return scope->Make<Actor>("other").Run([] {}, Delay(1)); };
  std::vector<std::function<Task<>()>> waits = {[] { return Delay(1); }, [&] { return source.Wait(); }, other};
  for (const auto& wait : waits) {
    auto& owner = scope->Make<Actor>("owner");
    Start(scope->Make<Actor>("caller").Catch(owner.Await(wait())));
    TakeStory();
    owner.Destroy();
    EXPECT_EQ(TakeStory(), "");
    loop.Step();
    EXPECT_EQ(TakeStory(), "owner-released caller-cancelled");
  }
  source.Set();
  loop.Step(1);
  EXPECT_EQ(TakeStory(), "other-continued");
}

TEST_F(CoreTest, OwnerEndsWhileItsTaskRuns) {
  auto& owner = scope->Make<Actor>("owner");
  Start(owner.Run([&] { owner.Destroy(); }, NextFrame()));
  auto& hasty = scope->Make<Actor>("hasty");
  CompletionSource<> ready;
  ready.Set();
  Start(hasty.Run([&] { hasty.Destroy(); }, ready.Wait()));
  loop.Step();
  loop.Step();
  EXPECT_EQ(story, "owner-still-runs hasty-still-runs");
}

TEST_F(CoreTest, TaskOfAnotherObjectGoesOnUnlessCancelled) {
  auto& service = scope->Make<Actor>("service");
  auto& view = scope->Make<Actor>("view");
  Start(view.Catch(service.Await(Delay(1))));
  Start(view.Catch(service.Await(Delay(1, view.Lifetime()))));
  view.Destroy();
  loop.Step();
  EXPECT_EQ(TakeStory(), "service-released");
  loop.Step(1);
  EXPECT_EQ(TakeStory(), "service-continued service-released");
}

TEST_F(CoreTest, ObjectsThatATaskGotStayInMemory) {
  auto use = [](Actor&, Actor& other) -> Task<> {
    co_await Delay(1);
    other.Hear();
  };
  auto& other = scope->Make<Actor>("other");
  Start(use(scope->Make<Actor>(), other));
  Ref<Actor> reference = &other;
  other.Destroy();
  EXPECT_FALSE(reference);
  loop.Step();
  loop.Step(1);
  EXPECT_EQ(story, "other");
}

TEST_F(CoreTest, FrameRunsInOrder) {
  struct Ticker : Service {
    explicit Ticker(std::string name) : name(std::move(name)) {}
    void OnTick() override { Tell(name + "-tick"); }
    void OnPostTick() override { Tell(name + "-post"); }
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
  Scope& room = scope->Child("room", [](Scope& room) {
    room.Singleton<Second>();
    room.Singleton<First>();
  });
  auto& actor = scope->Make<Actor>("input");
  loop.Input.Add(&actor, &Actor::Hear);
  loop.Input.Add(&actor, [&] { Start(scope->Make<Actor>("later").Await(NextFrame())); });
  Start(scope->Make<Actor>("next").Run([] {}, NextFrame()));
  Start(scope->Make<Actor>("last").Run([] {}, EndOfFrame()));
  loop.FrameEnd.Add(&actor, [] { Tell("end"); });
  Start(scope->Make<Actor>("ticked").Run([] {}, room.Get<First>().ticked.Wait()));
  Start(scope->Make<Actor>("post-ticked").Run([] {}, room.Get<First>().postTicked.Wait()));
  TakeStory();
  loop.Step();
  EXPECT_EQ(story,
            "input next-continued second-tick first-tick ticked-continued second-post first-post post-ticked-continued "
            "end last-continued");
}

TEST_F(CoreTest, EventMayBeChangedWhileItIsRaised) {
  Event<> event;
  auto& first = scope->Make<Actor>("first");
  auto& second = scope->Make<Actor>("second");
  auto& third = scope->Make<Actor>("third");
  auto& last = scope->Make<Actor>("last");
  event.Add(&first, [&] {
    first.Destroy();
    second.Destroy();
    event.Remove(&third);
    event.Add(&last, &Actor::Hear);
    event.Add(&last, &Actor::Hear);
    Tell("first");
    throw std::runtime_error("fault");
  });
  event.Add(&second, &Actor::Hear);
  event.Add(&third, &Actor::Hear);
  event.Add(&last, &Actor::Hear);
  event.Raise();
  EXPECT_EQ(TakeStory(), "first error:fault last");
  event.Raise();
  EXPECT_EQ(TakeStory(), "last last last");
}

TEST_F(CoreTest, HandlerMayTakeFewerArguments) {
  Event<std::string, int> event;
  auto& owner = scope->Make<Actor>("owner");
  event.Add(Ref(&owner), [](const std::string& name, int number) { Tell(name + std::to_string(number)); });
  event.Add(&owner, [](std::string name) { Tell(std::move(name)); });
  event.Add(&owner, &Actor::Hear);
  event.Add(&owner, [](auto&&... all) { Tell(std::to_string(sizeof...(all))); });
  event.Raise("chips", 5);
  EXPECT_EQ(TakeStory(), "chips5 chips owner 2");
  event.Remove(Ref(&owner));
  event.Raise("chips", 5);
  EXPECT_EQ(TakeStory(), "");
}

TEST_F(CoreTest, CancellingReachesAllOnce) {
  auto& actor = scope->Make<Actor>();
  auto source = std::make_unique<CancellationSource>();
  CancellationSource linked{*source, CancellationToken()};
  linked.OnCancelled(&actor, [&] {
    Tell("linked");
    source->Cancel();
    source.reset();
  });
  source->OnCancelled(&actor, [] { Tell("called"); });
  Start(actor.Catch(actor.Await(Delay(1, linked))));
  source->Cancel();
  linked.OnCancelled(&actor, [] { Tell("late"); });
  EXPECT_EQ(TakeStory(), "linked called late");
  loop.Step();
  EXPECT_EQ(TakeStory(), "actor-released actor-cancelled");
}

TEST_F(CoreTest, TokenCountsForItsOwnAwaitOnly) {
  auto add = [](Task<int> first, Task<int> second) -> Task<int> { co_return co_await first + co_await second; };
  CompletionSource<int> one;
  CompletionSource<int> two;
  CancellationSource early;
  CancellationSource late;
  Task<int> sum = add(one.Wait(early), two.Wait());
  Start(scope->Make<Actor>().Catch(two.Wait(late)));
  one.Set(1);
  loop.Step();
  early.Cancel();
  loop.Step();
  EXPECT_FALSE(sum.IsDone());
  two.Set(2);
  late.Cancel();
  loop.Step();
  EXPECT_EQ(sum.Result(), 3);
  EXPECT_EQ(story, "actor-cancelled");
}

TEST_F(CoreTest, ScopeEndsFromWithin) {
  struct Room : Service {
    void OnTick() override {
      if (endsInTick) {
        scope->Dispose();
        Tell("tick");
      }
    }
    void OnDispose() override { Tell("disposed"); }
    Task<> Leave() {
      co_await NextFrame();
      Farewell farewell("released");
      scope->Dispose();
      Tell("left");
      co_await NextFrame();
      Tell("never");
    }
    Inject<Scope> scope;
    bool endsInTick = false;
  };
  auto install = [](Scope& room) { room.Singleton<Room>(); };
  Scope& room = scope->Child("room", install);
  room.Get<Room>().endsInTick = true;
  loop.Tick.Add(scope.get(), [&] { EXPECT_THROW(room.Make<Actor>(), std::logic_error); });
  loop.Step();
  loop.Tick.Remove(scope.get());
  EXPECT_EQ(TakeStory(), "disposed tick");
  EXPECT_EQ(Scope::Living(), 1);

  Event<> leave;
  leave.Add(&scope->Child("room", install).Get<Room>(), &Room::Leave);
  leave.Raise();
  loop.Step();
  EXPECT_EQ(TakeStory(), "disposed left released");
  EXPECT_EQ(Scope::Living(), 1);

  scope->Dispose();
  loop.Step();
  EXPECT_TRUE(scope->Lifetime().IsCancelled());
}

TEST_F(CoreTest, DisposingGoesBackwardsAndMayStillResolve) {
  struct Late : Service {
    void Hear() { Tell("late"); }
  };
  struct Base : Service {
    void OnDispose() override { Tell("base"); }
  };
  struct Top : Service {
    void OnDispose() override {
      Tell("top");
      scope->Get<Late>().Hear();
    }
    Inject<Base> base;
    Inject<Scope> scope;
  };
  Scope& room = scope->Child("room", [](Scope& room) {
    room.Singleton<Top>();
    room.Singleton<Base>();
    room.Scoped<Late>();
    room.Built.Add(&room, [](Scope&) { Tell("built"); });
    room.Disposing.Add(&room, [](Scope& room) {
      room.Get<Base>();
      Tell("callback");
    });
  });
  room.Make<Actor>();
  Ref<Base> base = &room.Get<Base>();
  room.Dispose();
  EXPECT_EQ(story, "built callback top late base");
  EXPECT_FALSE(base);
}

TEST_F(CoreTest, WorkerResultComesToWhoIsLeft) {
  CancellationSource end;
  auto work = [token = CancellationToken(end)] {
    while (!token.IsCancelled()) {
      std::this_thread::yield();
    }
    return std::make_unique<std::thread::id>(std::this_thread::get_id());
  };
  auto receive = [](Actor&, Task<std::unique_ptr<std::thread::id>> task, std::string name) -> Task<> {
    auto worker = co_await std::move(task);
    Tell(name + (*worker == std::this_thread::get_id() ? "-here" : "-elsewhere"));
  };
  Scope& room = scope->Child("room", [](Scope&) {});
  Start(receive(room.Make<Actor>(), OnWorker(work), "gone"));
  Start(receive(scope->Make<Actor>(), OnWorker(work), "left"));
  Start(OnWorker([] { throw std::runtime_error("fault"); }));
  room.Dispose();
  loop.Step();
  EXPECT_EQ(Scope::Living(), 2);
  end.Cancel();
  while (story.size() < std::string("left-elsewhere error:fault").size()) {
    loop.Step();
  }
  EXPECT_EQ(story.find("gone"), std::string::npos);
}

TEST_F(CoreTest, CombinedTasks) {
  auto after = [](double seconds, std::string result) -> Task<std::string> {
    co_await Delay(seconds);
    if (result == "fault") {
      throw std::runtime_error(result);
    }
    co_return result;
  };
  auto all = [](auto... tasks) -> Task<> {
    auto [first, second, nothing] = co_await WhenAll(tasks...);
    Tell(first + second);
  };
  auto each = [](std::vector<Task<std::string>> tasks) -> Task<> {
    for (const std::string& result : co_await WhenAll(std::move(tasks))) {
      Tell(result);
    }
  };
  auto any = [](auto... tasks) -> Task<> { Tell(std::to_string(co_await WhenAny(tasks...))); };
  CancellationSource source;
  Start(all(after(3, "a"), after(1, "b"), Delay(2)));
  Start(all(after(1, "fault"), after(2, "b"), Delay(2)));
  Start(each({after(4, "c"), after(1, "d")}));
  Start(any(after(3, "slow"), after(1, "quick"), after(2, "fault")));
  Start(any(Delay(9), Delay(9, source)));
  source.Cancel();
  for (std::string expected : {"", "1 1", "error:fault error:fault", "ab", "c d"}) {
    EXPECT_EQ(TakeStory(), expected);
    loop.Step(1);
  }
  loop.Step(9);
}

TEST_F(CoreTest, FailureIsLoggedWhereNobodySeesIt) {
  auto fail = []() -> Task<> {
    co_await NextFrame();
    throw std::runtime_error("fault");
  };
  auto handle = [](Task<> task) -> Task<> {
    try {
      co_await task;
    } catch (const std::runtime_error&) {
      Tell("caught");
    }
  };
  Start(fail());
  Start(handle(fail()));
  Start(Delay(1, scope->Lifetime()));
  loop.Step();
  EXPECT_EQ(story, "error:fault caught");
}

TEST_F(CoreTest, ManyFinishInOneFrame) {
  auto follow = [](Task<int> task) -> Task<int> { co_return co_await task + 1; };
  CompletionSource<int> source;
  Task<int> last = source.Wait();
  for (int i = 0; i < 10'000; ++i) {
    last = follow(last);
  }
  source.Set(0);
  loop.Step();
  ASSERT_TRUE(last.IsDone());
  EXPECT_EQ(last.Result(), 10'000);
}

TEST_F(CoreTest, SourceServesManyOnce) {
  auto tell = [](Task<std::string> task) -> Task<> { Tell(co_await task); };
  CompletionSource<std::string> source;
  Start(tell(source.Wait()));
  Start(tell(source.Wait()));
  EXPECT_TRUE(source.Set("first"));
  EXPECT_FALSE(source.Set("second"));
  loop.Step();
  EXPECT_EQ(story, "first first");
}

TEST_F(CoreTest, SourceEndsWithItsOwner) {
  struct Dialog : View {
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
  EXPECT_EQ(story, "caller-cancelled");
}

TEST_F(CoreTest, ClocksGoTheirOwnWays) {
  auto tell = [](Task<> task, std::string word) -> Task<> {
    co_await task;
    Tell(word);
  };
  Start(tell(Delay(2), "real2"));
  Start(tell(Delay(1), "real1"));
  Start(tell(DelayScaled(1), "game"));
  Start(tell(loop.Frames.Wait(3), "frame"));
  loop.TimeScale = 0.25;
  loop.Step(2);
  EXPECT_EQ(TakeStory(), "real1 real2");
  EXPECT_EQ(loop.GameTime.Passed(), 0.5);
  loop.Step(2);
  EXPECT_EQ(TakeStory(), "game");
  loop.Step(2);
  EXPECT_EQ(TakeStory(), "frame");
}

TEST_F(CoreTest, UnfinishedTellsWhereACoroutineWaits) {
  CompletionSource<> never;
  unsigned line = __LINE__ + 1;
  auto wait = [](Task<> task) -> Task<> { co_await task; };
  Start(wait(never.Wait()));
  ASSERT_EQ(loop.Unfinished().size(), 1u);
  EXPECT_EQ(loop.Unfinished()[0].line(), line);
  EXPECT_STREQ(loop.Unfinished()[0].file_name(), __FILE__);
}

struct IStep {
  virtual ~IStep() = default;
  virtual std::string Name() const = 0;
};

TEST_F(CoreTest, ScopeResolves) {
  struct Step : Service, virtual IStep {
    explicit Step(std::string name) : name(std::move(name)) {}
    std::string Name() const override { return name; }
    std::string name;
  };
  struct Shared : Service {};
  struct PerScope : Service {};
  struct Part : Service {
    void OnStart() override { Tell("part"); }
  };
  struct Whole : Service {
    Inject<Shared> shared;
    Inject<PerScope> perScope;
    Inject<Part> part;
    Inject<IStep> step;
    InjectIfAny<std::string> existing;
    InjectIfAny<int> missing;
  };
  struct Window : View {
    Inject<PerScope> perScope;
  };
  auto install = [](Scope& room) {
    room.Singleton<Whole>();
    room.Singleton<Step>("inner").As<IStep>();
  };
  std::string text = "text";
  Scope& game = scope->Child("game", [&text](Scope& game) {
    game.Existing(text);
    game.Singleton<Step>("first").As<IStep>();
    game.Singleton<Step>("second").As<IStep>();
    game.Singleton<Shared>();
    game.Scoped<PerScope>();
    game.Transient<Part>();
  });
  Scope& room = game.Child("one", install);
  auto& one = room.Get<Whole>();
  auto& two = game.Child("two", install).Get<Whole>();
  EXPECT_EQ(&*one.shared, &*two.shared);
  EXPECT_NE(&*one.perScope, &*two.perScope);
  EXPECT_EQ(&*one.perScope, &*room.Make<Window>().perScope);
  EXPECT_NE(&*one.part, &*two.part);
  EXPECT_EQ(&*one.existing, &text);
  EXPECT_FALSE(one.missing);
  EXPECT_EQ(one.step->Name(), "inner");
  for (IStep* step : room.GetAll<IStep>()) {
    Tell(step->Name());
  }
  EXPECT_EQ(story, "part part first second inner");
}

struct Hen;
struct Egg : Service {
  Inject<Hen> hen;
};
struct Hen : Service {
  Inject<Egg> egg;
};
struct Wife;
struct Husband : Service {
  InjectLater<Wife> wife;
};
struct Wife : Service {
  Inject<Husband> husband;
};

TEST_F(CoreTest, ObjectsThatNeedEachOther) {
  Scope& room = scope->Child("room", [](Scope& room) {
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
      Start(Await(NextFrame()));
      if (!room) {
        throw std::runtime_error("fault");
      }
      room->Dispose();
    }
  };
  EXPECT_THROW(scope->Make<Faulty>(nullptr), std::runtime_error);
  loop.Step();
  EXPECT_EQ(TakeStory(), "actor-released");

  Scope& room = scope->Child("room", [](Scope&) {});
  Ref<Faulty> faulty = &room.Make<Faulty>(&room);
  EXPECT_FALSE(faulty);
  loop.Step();
  EXPECT_EQ(TakeStory(), "actor-released");
}

TEST_F(CoreTest, DoubleTakesThePlaceOfAService) {
  struct Server : Service {
    void OnStart() override { Tell("connect"); }
    virtual int Answer() { return 1; }
  };
  struct FakeServer : Server {
    void OnStart() override {}
    int Answer() override { return 2; }
  };
  struct Client : Service {
    void OnStart() override { Tell(std::to_string(server->Answer())); }
    Inject<Server> server;
  };
  scope->Child("room", [](Scope& room) {
    room.Singleton<Server>();
    room.Singleton<Client>();
    room.Remove<Server>();
    room.Singleton<FakeServer>().As<Server>();
  });
  EXPECT_EQ(story, "2");
}

/// Does things at random wherever an application runs code of its own: in constructors, hooks, handlers, coroutines and
/// destructors. The sanitizers and the fixture tell whether that was well.
class Fool : public View {
 public:
  struct World {
    std::minstd_rand random;
    std::vector<Ref<Scope>> scopes;
    std::vector<Ref<Fool>> fools;
    Event<> event;
    CancellationSource cancellation;
    std::unique_ptr<CompletionSource<>> source = std::make_unique<CompletionSource<>>();
    int depth = 0;
  };

  explicit Fool(World* world) : _world(*world) {
    _world.event.Add(this, &Fool::Act);
    Act();
  }
  ~Fool() override { Act(); }

  void Act() {
    ++_actions.back();
    if (_world.depth < 4) {
      ++_world.depth;
      try {
        DoAnything(_world);
      } catch (const std::logic_error&) {  // something was wanted from a scope that has ended
      }
      --_world.depth;
    }
  }

  static void DoAnything(World& world) {
    Scope* scope = world.scopes[world.random() % world.scopes.size()].Get();
    Fool* fool = world.fools.empty() ? nullptr : world.fools[world.random() % world.fools.size()].Get();
    unsigned action = world.random() % 16;
    if (action < 6 && scope && world.fools.size() < 50) {
      world.fools.push_back(&scope->Make<Fool>(&world));
    } else if (action < 8 && scope && world.scopes.size() < 10) {
      world.scopes.push_back(&scope->Child("child", [](Scope&) {}));
    } else if (action < 10 && fool) {
      fool->Destroy();
    } else if (action == 10 && scope) {
      scope->Dispose();
    } else if (action == 11) {
      std::exchange(world.cancellation, {}).Cancel();
    } else if (action == 12) {
      world.source = std::make_unique<CompletionSource<>>();
    } else if (action == 13) {
      world.event.Raise();
    } else if (fool) {
      Start(fool->Wander());
    }
  }

 private:
  void OnStart() override { Start(Wander()); }
  void OnDispose() override { Act(); }

  Task<> Wander() {
    struct Leaving {
      Ref<Fool> fool;
      ~Leaving() {
        if (fool) {
          fool->Act();
        }
      }
    } leaving{this};
    for (int i = 0; i < 5; ++i) {
      try {
        co_await WhenAny(NextFrame(), _world.source->Wait());
        co_await Delay(_world.random() % 3, _world.cancellation);
        if (Fool* other = _world.fools.front().Get()) {
          co_await other->Wander();
        }
      } catch (const OperationCancelled&) {
      }
      Act();
    }
  }

  World& _world;
  std::vector<int> _actions = std::vector<int>(1);
};

TEST_F(CoreTest, AnythingMayHappenAnywhere) {
  for (unsigned seed = 1; seed <= 10; ++seed) {
    Fool::World world;
    world.random.seed(seed);
    for (int frame = 0; frame < 300; ++frame) {
      std::erase_if(world.scopes, [](const auto& scope) { return !scope; });
      std::erase_if(world.fools, [](const auto& fool) { return !fool; });
      if (world.scopes.empty()) {
        world.scopes.push_back(&scope->Child("room", [](Scope&) {}));
      }
      Fool::DoAnything(world);
      loop.Step(1);
    }
    for (const auto& room : world.scopes) {
      if (room) {
        room->Dispose();
      }
    }
    loop.Step();
    EXPECT_EQ(Scope::Living(), 1);
  }
}

}  // namespace
