/*
 * Tests motions, easing curves, the Animator and particles on a simulated clock. A motion is a
 * sequence built with Then and With and played by a Mover; the tests move time on with Run and
 * compare node properties and the words in the shared event log. Frames last 1/64 second, which
 * binary fractions represent exactly, so many linear results can be compared with EXPECT_EQ.
 * TakeEventLog also empties the log, so an expected text covers what has happened since the
 * previous read.
 */
#include "scene_test.h"

using namespace scene;

namespace {

class MotionTest : public SceneTest {
 protected:
  MotionTest() {
    scope->Get<Templates>().RegisterComponents<Mover>();
    mover = Make(R"(<Node><Mover width="10" height="10"/><Node/></Node>)").FindInTree<Mover>();
    node = mover->GetNode().Parent()->Children()[1];
  }

  static std::function<void()> Call(const std::string& word) {
    return [word] { RecordEvent(word); };
  }

  Mover* mover = nullptr;
  Node* node = nullptr;
};

// The timeline: the move takes 0 to 1 s with the fade until 0.5 s, then come "arrived", a pause
// until 1.5 s and the scaling until 2.5 s. At 2 s the scaling from 1 to 3 is half done, hence 2.
TEST_F(MotionTest, StepsRunInSequenceOrInParallel) {
  Motion motion = mover->Play(Move(*node, {100, 0}, 1, Ease::Linear))
                      .With(Fade(*node, 0, 0.5f, Ease::Linear))
                      .Then(Call("arrived"))
                      .Wait(0.5f)
                      .Then(Scale(*node, 3, 1, Ease::Linear))
                      .At(0.25f, {.apply = [](float) { RecordEvent("quarter"); }});
  Start(mover->Await(motion, "motion"));
  node->SetPosition({20, 0});  // the motion starts from the current position
  Run(0.5);
  EXPECT_EQ(node->Position(), Point(60, 0));
  EXPECT_EQ(node->Get(Property::Opacity), 0);
  EXPECT_EQ(TakeEventLog(), "quarter");
  Run(1.5);
  EXPECT_EQ(TakeEventLog(), "arrived");
  EXPECT_EQ(node->Get(Property::ScaleX), 2);
  EXPECT_TRUE(motion.IsPlaying());
  Run(0.5);
  EXPECT_FALSE(motion.IsPlaying());
  EXPECT_EQ(TakeEventLog(), "motion-done");
  EXPECT_THROW(motion.Then(Call("too-late")), std::logic_error);
}

// At 64 units per second a frame moves the node by 1. In the second frame OnUpdate still sees 1
// and OnLateUpdate sees 2, so motions advance between the two hooks.
TEST_F(MotionTest, MovesBetweenTheUpdates) {
  mover->Play(Move(*mover, {64, 0}, 1, Ease::Linear));
  Run(2 / 64.0);
  EXPECT_EQ(mover->before, Point(1, 0));
  EXPECT_EQ(mover->after, Point(2, 0));
}

// Kill leaves the node at 50, drops the remaining steps with their callbacks and cancels the
// awaiting coroutine. Complete runs the remaining steps to their ends at once, so both callbacks
// are recorded before the coroutine resumes.
TEST_F(MotionTest, KillStopsAndCompleteFinishes) {
  for (bool isKilled : {true, false}) {
    node->SetPosition({});
    Motion motion = mover->Play(Move(*node, {100, 0}, 1, Ease::Linear))
                        .Then(Call("arrived"))
                        .Then(Move(*node, {}, 1))
                        .Then(Call("back"));
    Start(mover->Await(motion, "motion"));
    Run(0.5);
    isKilled ? motion.Kill() : motion.Complete();
    EXPECT_EQ(node->Position().x, isKilled ? 50 : 0);
    Run(3);
    EXPECT_EQ(node->Position().x, isKilled ? 50 : 0);
    EXPECT_EQ(TakeEventLog(), isKilled ? "motion-cancelled" : "arrived back motion-done");
  }
}

// The destroyed component owns the first motion, which is cancelled without its "end". It is
// merely the target of the second, which belongs to mover and still reaches its callback.
TEST_F(MotionTest, MotionsEndWithOwnerAndTarget) {
  auto& other = *Make("<Mover/>").Find<Mover>();
  Motion owned = other.Play(AnimateValue(0, 1, 1, [](float) { RecordEvent("step"); })).Then(Call("end"));
  Start(mover->Await(owned, "owned"));
  Motion targeting = mover->Play(Move(other.GetNode(), {9, 9}, 1)).Then(Call("arrived"));
  loop.Step();
  TakeEventLog();
  other.Destroy();
  Run(2);
  EXPECT_EQ(eventLog, "owned-cancelled arrived");
}

TEST_F(MotionTest, PunchesRestoreTheScale) {
  mover->Play(Punch(*node, 0.5f, 1));
  Run(0.25);
  // Starts while the first punch has the scale displaced. Taking that scale as the one to restore
  // would leave the node at a wrong size.
  mover->Play(Punch(*node, 0.5f, 1));
  EXPECT_NE(node->Get(Property::ScaleX), 1);
  Run(2);
  EXPECT_NEAR(node->Get(Property::ScaleX), 1, 1e-4);
}

TEST_F(MotionTest, PushAndShakeReturnToTheStart) {
  node->SetPosition({5, 7});
  mover->Play(Push(*node, {50, 20}, 1)).With(Shake(*node, 30, 0.8f));
  Run(0.25);
  EXPECT_GT(std::abs(node->Position().x - 5), 5);
  mover->Play(Push(*node, {-50, 0}, 0.5f, {.halfSwingCount = 6, .reboundScale = 0.5f}));
  Run(1);
  EXPECT_NEAR(node->Position().x, 5, 1e-3);
  EXPECT_NEAR(node->Position().y, 7, 1e-3);
}

// A cycle takes 2 s, so 4.5 s are two cycles and half of the way out: x is 50, and "there" has
// been recorded at 1 s and 3 s. Complete finishes the current cycle, with a third "there", and
// does not begin another.
TEST_F(MotionTest, RepeatsUntilItIsKilled) {
  Motion motion = mover->Play(Move(*node, {100, 0}, 1, Ease::Linear))
                      .With(Fade(*node, 0, 0.25f, Ease::Linear))
                      .Then(Call("there"))
                      .Then(Move(*node, {}, 1, Ease::Linear))
                      .With(Fade(*node, 1, 0.25f, Ease::Linear))
                      .Repeat();
  Run(4.5);
  EXPECT_EQ(node->Position(), Point(50, 0));
  EXPECT_EQ(node->Get(Property::Opacity), 0);
  EXPECT_EQ(TakeEventLog(), "there there");
  motion.Complete();
  EXPECT_EQ(node->Position(), Point(0, 0));
  EXPECT_EQ(TakeEventLog(), "there");
  EXPECT_FALSE(motion.IsPlaying());
}

TEST_F(MotionTest, RunsOnItsOwnClock) {
  mover->Play().Wait(1).Then(Call("scaled"));
  mover->Play().Wait(1).Then(Call("real")).InRealTime();
  // At this scale 1.5 s of real time are 0.375 s of game time, too little for the first pause. The
  // 0.5 s at scale 4 add another 2 s.
  loop.TimeScale = 0.25;
  Run(1.5);
  EXPECT_EQ(TakeEventLog(), "real");
  loop.TimeScale = 4;
  Run(0.5);
  EXPECT_EQ(TakeEventLog(), "scaled");
}

TEST_F(MotionTest, WakesTheLoopWhenAPauseEnds) {
  mover->Play().Wait(2).Then(Call("on")).Repeat();
  for (const char* round : {"first", "second"}) {
    Run(0.5);
    // The pause of 2 s has run for 0.5 s. The second round expects the same, which shows that a
    // repetition sets a new alarm.
    EXPECT_NEAR(loop.GameTime.TimeToNextAlarm(), 1.5, 0.05) << round;
    Run(1.5);
    EXPECT_EQ(TakeEventLog(), "on") << round;
  }
}

TEST_F(MotionTest, FollowsAPath) {
  for (PathShape shape : {PathShape::Straight, PathShape::Smooth}) {
    node->SetPosition({});
    // Half of the 200 units is the corner at (100, 0). On the way to (100, 100) a straight path
    // keeps x at 100, while a smooth one swings out.
    mover->Play(FollowPath(*node, {{100, 0}, {100, 100}}, 1, Ease::Linear, shape));
    Run(0.5);
    EXPECT_EQ(node->Position(), Point(100, 0));
    Run(0.25);
    EXPECT_EQ(node->Position().x == 100, shape == PathShape::Straight);
    Run(0.25);
    EXPECT_EQ(node->Position(), Point(100, 100));
  }
}

// Just below 2^63 neighbouring doubles are 1024 apart, more than the whole range of 1000, so
// interpolating the values themselves as doubles could not give the exact bounds.
TEST_F(MotionTest, AnimatesLargeIntegersExactly) {
  constexpr std::int64_t Max = std::numeric_limits<std::int64_t>::max();
  std::vector<std::int64_t> values;
  mover->Play(AnimateInteger(Max - 1000, Max, 1, [&](std::int64_t value) { values.push_back(value); }));
  Run(1);
  EXPECT_TRUE(std::ranges::is_sorted(values));
  EXPECT_GE(values.front(), Max - 1000);
  EXPECT_EQ(values.back(), Max);
}

TEST(EasingTest, GoesFromStartToEnd) {
  // Relies on InOutBack being the last enumerator: one added after it would not be tested.
  for (int i = 0; i <= static_cast<int>(Ease::InOutBack); ++i) {
    auto ease = static_cast<Ease>(i);
    EXPECT_NEAR(ApplyEase(ease, 0), 0, 1e-5) << i;
    EXPECT_NEAR(ApplyEase(ease, 1), 1, 1e-5) << i;
    EXPECT_GT(ApplyEase(ease, 0.75f), ApplyEase(ease, 0.25f)) << i;
  }
  // The exact values are sqrt(1 - 0.5^2), 4 * 0.25^3 and, as an overshoot of 0 leaves a plain
  // cubic, 1 - 0.5^3.
  EXPECT_NEAR(ApplyEase(Ease::OutCirc, 0.5f), std::sqrt(0.75f), 1e-5);
  EXPECT_NEAR(ApplyEase(Ease::InOutCubic, 0.25f), 0.0625f, 1e-5);
  EXPECT_NEAR(ApplyEase(Ease::OutBack, 0.5f, 0), 0.875f, 1e-5);
  EXPECT_GT(ApplyEase(Ease::OutBack, 0.7f, 4), ApplyEase(Ease::OutBack, 0.7f, 1));
}

TEST(EasingTest, ParsesTheTemplateSyntax) {
  Theme theme;
  Curve curve;
  // Pairs of time and value: outside of 0 to 1 the curve keeps its end values, and inside it is
  // symmetric around its peak at 0.5.
  Parse("0 0  0.5 100  1 0", curve, theme);
  EXPECT_EQ(curve(-1), 0);
  EXPECT_EQ(curve(0.5f), 100);
  EXPECT_EQ(curve(2), 0);
  for (float time = 0; time < 0.5f; time += 0.05f) {
    EXPECT_LT(curve(time), curve(time + 0.05f));
    EXPECT_NEAR(curve(time), curve(1 - time), 0.001f);
  }
  Gradient gradient;
  Parse("#000000 #FFFFFF #FF0000", gradient, theme);
  EXPECT_EQ(gradient(0.5f), draw::White);
  EXPECT_EQ(gradient(0.75f), (Colour{1, 0.5f, 0.5f, 1}));
  EXPECT_EQ(gradient(3), (Colour{1, 0, 0, 1}));
  Easing easing;
  Parse("outBack 0", easing, theme);
  EXPECT_NEAR(easing(0.5f), 0.875f, 1e-5);
  Parse("0 0  1 1", easing, theme);
  EXPECT_EQ(easing(0.25f), 0.25f);
  EXPECT_THROW(Parse("0 0  0 1", curve, theme), std::invalid_argument);
  EXPECT_THROW(Parse("sideways", easing, theme), std::invalid_argument);
}

TEST_F(SceneTest, AnimatorMovesBetweenStates) {
  Node& root = Make(R"(<Node><Node id="bar"/>
                         <Animator id="animator">
                           <Flag name="Open" opacity="0 1" bar.y="80 0" seconds="1" ease="linear"/>
                           <Number name="Part" bar.scaleX="0 2" ease="linear"/>
                           <Trigger name="Bump" scale="1 2 1" seconds="1" ease="linear"/>
                         </Animator></Node>)");
  auto& animator = *root.Find<Animator>();
  Node& bar = *root.Children()[0];
  EXPECT_EQ(root.Get(Property::Opacity), 0);
  animator.Set("Open", true);  // takes effect immediately, because no frame has been drawn yet
  EXPECT_EQ(root.Get(Property::Opacity), 1);
  animator.Set("Open", false);
  loop.Step();
  EXPECT_EQ(root.Get(Property::Opacity), 0);
  animator.Set("Open", true);
  // A quarter of the way, bar.y is 80 - 20 = 60. Reversed for 0.125 s, the progress falls to 0.125
  // and bar.y is 70.
  Run(0.25);
  EXPECT_TRUE(animator.IsOn("Open"));
  EXPECT_EQ(root.Get(Property::Opacity), 0.25f);
  EXPECT_EQ(bar.Position().y, 60);
  animator.Set("Open", false);  // reverses from the current position
  Run(0.125);
  EXPECT_EQ(bar.Position().y, 70);
  animator.Set("Part", 0.25f);
  animator.Fire("Bump");
  Run(0.5);
  EXPECT_EQ(bar.Get(Property::ScaleX), 0.5f);
  EXPECT_EQ(root.Get(Property::ScaleY), 2);
  EXPECT_EQ(root.Get(Property::Opacity), 0);
  // While the node is inactive, a change is applied in full at once instead of being animated.
  root.SetActive(false);
  animator.Set("Open", true);
  EXPECT_EQ(root.Get(Property::Opacity), 1);
  EXPECT_TRUE(animator.IsOn("Open"));
  animator.Set("Closed", true);
  EXPECT_EQ(TakeEventLog(), "error:Test1: <Animator id=\"animator\">: unknown parameter Closed");
  EXPECT_TRUE(animator.IsOn("Closed"));

  root.SetActive(true);
  animator.Set("Part", 2);
  animator.Fire("Bump");
  Run(0.5);
  animator.Reset();
  // The second round runs after another 0.5 s, which would reveal a change that Reset has failed
  // to stop.
  for (bool isLater : {false, true}) {
    EXPECT_FALSE(animator.IsOn("Open"));
    EXPECT_EQ(root.Get(Property::Opacity), 0);
    EXPECT_EQ(bar.Position().y, 80);
    EXPECT_EQ(bar.Get(Property::ScaleX), 0);
    EXPECT_EQ(root.Get(Property::ScaleY), 1);
    Run(isLater ? 0 : 0.5);
  }
}

TEST_F(SceneTest, AnimatorPlaysFlagsOfTheSameNameTogether) {
  Node& root = Make(R"(<Node><Node id="a"/><Node id="b"/>
                         <Animator>
                           <Number name="State" a.x="0 10 20" b.x="5 0 5" seconds="1" ease="linear" value="2"/>
                           <Flag name="Open" a.y="0 8" seconds="0.5" ease="linear"/>
                           <Flag name="Open" b.y="0 8" seconds="0.5" ease="linear" delay="0.5"/>
                         </Animator></Node>)");
  auto& animator = *root.Find<Animator>();
  auto positionOf = [&](std::size_t child) { return root.Children()[child]->Position(); };
  loop.Step();
  EXPECT_EQ(positionOf(0), Point(20, 0));
  animator.Set("State", 0);
  Run(0.5);
  EXPECT_EQ(positionOf(0).x, 10);
  EXPECT_EQ(positionOf(1).x, 5);  // does not pass through the state in between
  animator.Set("Open", true);
  Run(0.75);
  EXPECT_EQ(positionOf(0).y, 8);
  EXPECT_EQ(positionOf(1).y, 4);
  animator.Set("Open", false).Complete();
  EXPECT_EQ(positionOf(1).y, 0);
}

TEST_F(SceneTest, AnimatorLoopsOnlyWhileVisible) {
  Node& root = Make(R"(<Node><Animator>
                         <Loop name="Turning" rotation="0 360" seconds="1" ease="linear" value="1"/>
                         <Loop name="Blinking" opacity="1 0 1" seconds="1" ease="linear"/>
                       </Animator></Node>)");
  auto& animator = *root.Find<Animator>();
  Run(2.25);
  EXPECT_EQ(root.Get(Property::Rotation), 90);
  EXPECT_EQ(root.Get(Property::Opacity), 1);
  // Skip starts the cycle at 0.25, so after 0.5 s it is at 0.75, on the way back up from 0 to 1.
  // It is still going 0.125 s after being switched off, with an opacity of 0.75.
  animator.Set("Blinking", true).Skip(0.25f);
  Run(0.5);
  EXPECT_EQ(root.Get(Property::Opacity), 0.5f);
  animator.Set("Blinking", false);  // takes effect after this cycle
  Run(0.125);
  EXPECT_EQ(root.Get(Property::Opacity), 0.75f);
  Run(1);
  EXPECT_EQ(root.Get(Property::Opacity), 1);
  root.SetActive(false);
  float rotation = root.Get(Property::Rotation);
  Run(0.5);
  EXPECT_EQ(root.Get(Property::Rotation), rotation);
  root.SetActive(true);
  Run(0.25);
  // A quarter turn counted from the moment of reactivation: the loop starts anew instead of
  // continuing.
  EXPECT_EQ(root.Get(Property::Rotation), 90);
  animator.Set("Blinking", true);
  Run(0.25);
  root.SetActive(false);
  animator.Set("Blinking", false);
  root.SetActive(true);
  EXPECT_EQ(root.Get(Property::Opacity), 1);
}

TEST_F(SceneTest, AnimatorDrawsSlowLoopsInFewerFrames) {
  for (const auto& [seconds, expectedChanges] : {std::pair(std::string("4"), 64), {"8", 10}}) {
    Node& root = Make(R"(<Node><Animator><Loop name="Swaying" x="0 100" value="1" seconds=")" + seconds +
                      R"("/></Animator></Node>)");
    Run(0.5);
    int changes = 0;
    for (int frame = 0; frame < 64; ++frame) {
      float before = root.Get(Property::X);
      Run(1 / 64.0);
      changes += root.Get(Property::X) != before ? 1 : 0;
    }
    EXPECT_EQ(changes, expectedChanges);
  }
}

TEST_F(SceneTest, ParticlesFlyAndCanBeSteered) {
  Node& root = Make(R"(<Particles width="10" height="10" autoPlay="false" burst="5" rate="8" seconds="1" lifetime="0.5"
                                  speed="100" direction="90" gravity="64" maxCount="7">
                         <Particles autoPlay="false" burst="1" lifetime="0.25"/>
                       </Particles>)");
  auto& particles = *root.Find<Particles>();
  auto& inner = *root.Children()[0]->Find<Particles>();
  Run(0.1);
  EXPECT_FALSE(particles.IsPlaying());
  particles.Play();
  Run(1 / 64.0);
  ASSERT_EQ(particles.LiveParticles().size(), 5u);
  EXPECT_EQ(inner.LiveParticles().size(), 1u);
  Point start = particles.LiveParticles()[0].position;
  Run(0.25);
  EXPECT_NEAR(particles.LiveParticles()[0].position.x, start.x + 25, 0.01);
  EXPECT_GT(particles.LiveParticles()[0].position.y, start.y);
  EXPECT_EQ(particles.LiveParticles().size(), 7u);
  EXPECT_FALSE(inner.IsPlaying());
  particles.LiveParticles()[0].position = {900, 0};
  // The node is 10 wide and centred, so its left edge is at 495. The centre of the particle is
  // thus at 495 + 900 = 1395, which puts a box of 20 at 1385.
  EXPECT_NE(Draw().find("box 1385 485 20 20"), std::string::npos) << Draw();
  Run(0.5);
  // Stop ends the emission, but the particles count as playing until the last ones have expired.
  // Hiding the node ends them at once.
  particles.Stop();
  EXPECT_TRUE(particles.IsPlaying());
  Run(0.5);
  EXPECT_FALSE(particles.IsPlaying());
  particles.Play();
  Run(0.1);
  root.SetActive(false);
  EXPECT_FALSE(particles.IsPlaying());
}

}  // namespace
