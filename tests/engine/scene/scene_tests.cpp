/*
 * Tests the scene from end to end: the order of component hooks, templates and their errors,
 * layout, drawing, touch input and bodies in 3D space. The tests make nodes from templates, change
 * them or let time pass, and compare the event log, a drawing in text form or a pose. SpaceTest
 * and PieceTest extend the common fixture with a space and with a piece that travels between two
 * bodies. Expected coordinates refer to the stage of 1000 by 1000 units, where a node without an
 * anchor is centred. Tables of cases destroy their nodes after a case, so that one drawing does
 * not contain another.
 */
#include <random>

#include "scene_test.h"

using namespace scene;

namespace {

// Children get their hooks before their parent when the tree is created, enabled and updated,
// while destruction goes from the root in reverse order of creation. An inactive node is created
// without being enabled, and its OnStart waits for the first frame in which it is enabled.
TEST_F(SceneTest, HooksAreCalledInOrder) {
  Node& outer = Make(
      R"(<HookRecorder name="outer"><HookRecorder name="a"/><HookRecorder name="b" active="false"/></HookRecorder>)");
  EXPECT_EQ(TakeEventLog(), "a-create b-create outer-create a-enable outer-enable");
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "a-start outer-start a-update outer-update a-late outer-late");
  // Here b is enabled and disabled again before a frame begins, so it gets no start yet. Switching
  // a off below an inactive parent does not change what is shown and calls no hook.
  outer.Children()[1]->SetActive(true);
  outer.SetActive(false);
  outer.Children()[0]->SetActive(false);
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "b-enable outer-disable a-disable b-disable");
  outer.SetActive(true);
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "b-enable outer-enable b-start b-update outer-update b-late outer-late");
  outer.Destroy();
  EXPECT_EQ(TakeEventLog(), "outer-disable b-disable outer-destroy b-destroy a-destroy");
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "");
}

TEST_F(SceneTest, HooksMayChangeTheTree) {
  struct Case {
    const char* hook;
    std::function<void(HookRecorder&)> action;
    const char* expectedLog;
  };
  auto fail = [](HookRecorder&) { throw std::runtime_error("fault"); };
  auto hide = [](HookRecorder& recorder) { recorder.GetNode().Parent()->SetActive(false); };
  auto destroy = [](HookRecorder& recorder) { recorder.GetNode().Parent()->Destroy(); };
  auto leave = [](HookRecorder& recorder) { recorder.GetNode().SetParent(recorder.GetStage().Root()); };
  // How to read the expected logs: if a hook throws, the error is logged and the other hooks go
  // on. Hiding the parent during a hook skips the hooks that have not run yet and disables the
  // components that were enabled. A node that moves to another parent keeps its turn in the
  // current round.
  const Case cases[] = {
      {"a-enable", fail,
       "a-create b-create outer-create a-enable error:fault b-enable outer-enable a-start b-start outer-start "
       "a-update b-update outer-update a-late b-late outer-late"},
      {"a-enable", hide, "a-create b-create outer-create a-enable a-disable"},
      {"a-enable", leave,
       "a-create b-create outer-create a-enable b-enable outer-enable a-start b-start outer-start a-update b-update "
       "outer-update a-late b-late outer-late"},
      {"a-start", hide,
       "a-create b-create outer-create a-enable b-enable outer-enable a-start "
       "outer-disable a-disable b-disable"},
      {"b-update", destroy,
       "a-create b-create outer-create a-enable b-enable outer-enable a-start b-start outer-start a-update b-update "
       "outer-disable a-disable b-disable outer-destroy b-destroy a-destroy"},
  };
  for (const Case& test : cases) {
    // Set before Make, because the first hooks run while the nodes are being made.
    HookRecorder::actions = {{test.hook, test.action}};
    core::WeakRef<Node> outer =
        &Make(R"(<HookRecorder name="outer"><HookRecorder name="a"/><HookRecorder name="b"/></HookRecorder>)");
    loop.Step();
    EXPECT_EQ(TakeEventLog(), test.expectedLog) << test.hook;
    HookRecorder::actions.clear();
    if (outer) {
      outer->Destroy();
    }
    TakeEventLog();
  }
}

// Destroying a node from its own disable hook must still disable the rest of the tree and give
// both recorders of the node one disable and one destroy. The action also runs for the second
// recorder, where Destroy is called again without effect.
TEST_F(SceneTest, CanBeDestroyedWhileBeingHidden) {
  HookRecorder::actions = {{"outer-disable", [](HookRecorder& recorder) { recorder.Destroy(); }}};
  // The `layout` attribute adds a second recorder to the same node.
  Node& outer = Make(R"(<HookRecorder name="outer" layout="HookRecorder"><HookRecorder name="a"/></HookRecorder>)");
  TakeEventLog();
  outer.SetActive(false);
  EXPECT_EQ(eventLog, "outer-disable a-disable outer-disable outer-destroy outer-destroy a-destroy");
}

// Both handlers belong to components of one template. Removing by their common lifetime would take
// away the handler of the outer one as well and give a count of 0.
TEST_F(SceneTest, ComponentsRemoveOnlyTheirOwnHandlers) {
  Node& outer = Make(R"(<HookRecorder name="outer"><HookRecorder name="inner"/></HookRecorder>)");
  auto* inner = outer.Children()[0]->Find<HookRecorder>();
  core::Event<> event;
  int callCount = 0;
  event.Add(outer.Find<HookRecorder>(), [&] { ++callCount; });
  event.Add(inner, [&] { ++callCount; });
  event.Remove(inner);
  event.Raise();
  EXPECT_EQ(callCount, 1) << "components of a template share their lifetime";
}

/// Checks that its hooks are called in pairs, and lets a test run code in them.
class HookPairChecker : public Component {
 public:
  // Must hold a function before a checker gets its first hook, as calling an empty std::function
  // throws.
  inline static std::function<void(Node&)> onHook;

  void OnEnable() override { Change(_isEnabled, true); }
  void OnStart() override {
    EXPECT_TRUE(_isEnabled);
    Change(_isStarted, true);
  }
  void OnUpdate() override {
    EXPECT_TRUE(_isEnabled && _isStarted);
    onHook(*this);
  }
  void OnDisable() override { Change(_isEnabled, false); }
  void OnDestroy() override {
    EXPECT_FALSE(_isEnabled);
    Change(_isDestroyed, true);
  }

  void Check() const { EXPECT_EQ(_isEnabled, GetNode().IsShown()); }

 private:
  // The new state is stored before onHook runs, because the code in it may cause further hooks of
  // the same component, which then compare with this state.
  void Change(bool& state, bool newValue) {
    EXPECT_NE(state, newValue);
    state = newValue;
    onHook(*this);
  }

  bool _isEnabled = false;
  bool _isStarted = false;
  bool _isDestroyed = false;
};

// Lets random changes happen inside and between hooks, while the checkers watch for a hook that is
// missing, doubled or out of order. The fixed seed makes a failure repeatable.
TEST_F(SceneTest, HooksStayPairedWhateverTheyDo) {
  Write(
      "Checkers",
      R"(<HookPairChecker><HookPairChecker><HookPairChecker active="false"/></HookPairChecker><HookPairChecker/></HookPairChecker>)");
  scope->Get<Templates>().RegisterComponents<HookPairChecker>();
  std::mt19937 random(1);
  std::vector<core::WeakRef<Node>> nodes;
  // Forgets destroyed nodes first and falls back to the root, so the caller gets a live node.
  auto pick = [&]() -> Node& {
    std::erase_if(nodes, [](const auto& node) { return !node; });
    return nodes.empty() ? stage->Root() : *nodes[random() % nodes.size()];
  };
  auto act = [&](Node& node) {
    Node* target = node.Parent() && random() % 2 == 0 ? node.Parent() : &node;
    try {
      // Of ten draws, three create, one destroys, one reparents and five show or hide, showing
      // twice as often as hiding.
      switch (random() % 10) {
        case 0:
        case 1:
        case 2:
          if (nodes.size() < 50) {
            Node& newNode = MakeNode(*scope, "Checkers", node);
            newNode.ForEachInTree<HookPairChecker>(
                [&](HookPairChecker& checker) { nodes.push_back(&checker.GetNode()); });
          }
          break;
        case 3:
          target->Destroy();
          break;
        case 4:
          node.SetParent(pick());
          break;
        default:
          target->SetActive(random() % 3 != 0);
      }
    } catch (const std::logic_error&) {  // not possible for parts of templates, destroyed nodes and cycles
    }
  };
  int depth = 0;
  HookPairChecker::onHook = [&](Node& node) {
    // Limits the nesting, because an action in a hook causes hooks that may act in turn.
    if (depth < 3 && random() % 4 == 0) {
      ++depth;
      act(random() % 2 == 0 ? node : pick());
      --depth;
    }
  };
  for (int i = 0; i < 5000; ++i) {
    act(pick());
    stage->Root().ForEachInTree<HookPairChecker>([](HookPairChecker& checker) { checker.Check(); });
    // Start and update hooks need a frame. Leaving nine rounds out of ten without one lets changes
    // pile up in between.
    if (i % 10 == 0) {
      loop.Step();
      stage->LayOut();
    }
  }
  // The function above refers to local variables, and the fixture still destroys the remaining
  // nodes after this test has returned. An empty function would not do, because the checkers call
  // it unconditionally.
  HookPairChecker::onHook = [](Node&) {};
}

// Destroy clears the references at once, including those into the second instance placed inside
// the dialog, whereas the memory lasts at least until the loop steps. Until then the nodes can be
// read but refuse a new parent or new children.
TEST_F(SceneTest, RefsBecomeNullOnDestroy) {
  Node& dialog = Make(R"(<Node><HookRecorder name="part"/></Node>)");
  Node& inner = MakeNode(*scope, "Test1", *dialog.Children()[0]);
  core::WeakRef<HookRecorder> part = dialog.FindInTree<HookRecorder>();
  core::WeakRef<Node> row = &inner;
  TakeEventLog();
  dialog.Destroy();
  dialog.Destroy();  // a second call does nothing
  EXPECT_FALSE(part);
  EXPECT_FALSE(row);
  EXPECT_EQ(dialog.Children()[0]->Parent(), &dialog);  // the memory is still valid
  EXPECT_TRUE(stage->Root().Children().empty());
  EXPECT_THROW(inner.SetParent(stage->Root()), std::logic_error);
  EXPECT_THROW(MakeNode(*scope, "Test1", inner), std::logic_error);
  loop.Step();
  EXPECT_EQ(core::Scope::LiveCount(), 1);
}

// A part can be moved out of its template instance but still belongs to it: destroying the
// template root also removes the part that now hangs below the stage root.
TEST_F(SceneTest, PartsCannotBeDestroyedAlone) {
  Node& whole = Make("<Node><Node/></Node>");
  Node& part = *whole.Children()[0];
  EXPECT_THROW(part.Destroy(), std::logic_error);
  part.SetParent(stage->Root());
  part.TemplateRoot().Destroy();
  EXPECT_TRUE(stage->Root().Children().empty());
}

// With StagePose the local values are recomputed: a child of scale 1 under a parent of scale 2
// needs 2 / 0.5 = 4 under the new one. Comparing the corner at (4, 0) rather than the origin also
// detects a wrong rotation. Without that argument the local position is kept.
TEST_F(SceneTest, ReparentingKeepsThePoseOrThePosition) {
  Node& from = Make(R"(<Node anchor="left top" x="100" y="50" scale="2" width="10" height="10"><Node id="child"
                        anchor="left top" x="30" rotation="90" width="4" height="4"/></Node>)");
  Node& to = Make(R"(<Node anchor="right bottom" rotation="30" scale="0.5" width="100" height="100"/>)");
  Node& child = *from.Children()[0];
  stage->LayOut();
  Point corner = child.ToStage()({4, 0});
  child.SetParent(to, Node::Keep::StagePose);
  EXPECT_NEAR(child.ToStage()({4, 0}).x, corner.x, 0.01);
  EXPECT_NEAR(child.ToStage()({4, 0}).y, corner.y, 0.01);
  EXPECT_NEAR(child.Get(Property::ScaleX), 4, 0.01);
  child.SetPosition({7, 8});
  child.SetParent(from);
  EXPECT_EQ(child.Position(), Point(7, 8));
}

TEST_F(SceneTest, ComponentsAreFoundByType) {
  Node& root =
      Make(R"(<Box fill="#FFFFFF"><Node><HookRecorder name="first"/><HookRecorder name="second"/></Node></Box>)");
  HookRecorder* first = root.FindInTree<HookRecorder>();
  ASSERT_TRUE(first);
  EXPECT_EQ(first->GetNode().Index(), 0u);
  EXPECT_EQ(first->GetNode().FindAncestor<Box>(), root.Find<Box>());
  EXPECT_FALSE(root.Find<HookRecorder>());
  // The index is beyond the two children and moves the node to the end, so the search in tree
  // order meets the other recorder first.
  first->GetNode().SetIndex(5);
  EXPECT_NE(root.FindInTree<HookRecorder>(), first);
  int count = 0;
  root.ForEachInTree<Component>([&](Component&) { ++count; });
  EXPECT_EQ(count, 3);
}

// A node is named by its id, or else by its template. A search goes through used templates as well
// and returns the first match in tree order, so the second "eye" is found once the first has
// another name.
TEST_F(SceneTest, NodesAreFoundByName) {
  Write("Face", R"(<Node><Box id="eye"/><Node/></Node>)");
  Node& root = Make(R"(<Node><Use template="Face" id="left"/><Use template="Face"/></Node>)");
  Node& stageRoot = stage->Root();
  EXPECT_EQ(root.Name(), "Test1");
  EXPECT_EQ(stageRoot.FindInTree("left"), root.Children()[0]);
  EXPECT_EQ(stageRoot.FindInTree("Face"), root.Children()[1]);
  EXPECT_EQ(stageRoot.FindInTree("eye"), root.Children()[0]->Children()[0]);
  stageRoot.FindInTree("eye")->SetName("nose");
  EXPECT_EQ(stageRoot.FindInTree("eye"), root.Children()[1]->Children()[0]);
  EXPECT_FALSE(stageRoot.FindInTree("ear"));
}

// Disabling a component takes it out of hooks, searches, drawing and touch input, while its node
// and children stay in use.
TEST_F(SceneTest, ComponentsCanBeDisabledIndividually) {
  scope->Get<Templates>().RegisterComponents<TouchRecorder>();
  Node& root = Make(R"(<TouchRecorder name="outer" anchor="left top"><TouchRecorder name="inner">
                         <Box anchor="left top" fill="#FFFFFF" width="50" height="20"/>
                         <HookRecorder name="a"/><HookRecorder name="b"/>
                       </TouchRecorder></TouchRecorder>)");
  loop.Step();
  TakeEventLog();
  EXPECT_EQ(stage->FindAll<HookRecorder>().size(), 2u);
  Component& box = *root.FindInTree<Box>();
  Component& recorder = *root.FindInTree<HookRecorder>();
  Component& inner = *root.Children()[0]->Find<TouchRecorder>();
  recorder.SetEnabled(false);
  loop.Step();
  EXPECT_EQ(TakeEventLog(), "a-disable b-update b-late");
  EXPECT_NE(stage->Find<HookRecorder>(), &recorder);
  root.SetActive(false);
  // The node is inactive at this moment, so enabling the component calls no hook until the root is
  // shown again.
  recorder.SetEnabled(true);
  EXPECT_EQ(TakeEventLog(), "b-disable");
  root.SetActive(true);
  EXPECT_EQ(TakeEventLog(), "a-enable b-enable");

  EXPECT_EQ(Draw(), "box 0 0 50 20\n");
  box.SetEnabled(false);
  EXPECT_EQ(Draw(), "");
  box.SetEnabled(true);
  for (const char* expectedEvent : {"inner-press", "outer-press"}) {
    stage->GetPointerInput().Press({10, 10});
    EXPECT_EQ(TakeEventLog(), expectedEvent);
    stage->GetPointerInput().Cancel();
    loop.Step(1);  // so that the next press is not part of a double click
    TakeEventLog();
    inner.SetEnabled(false);
  }
}

// Templates.

enum class Mood { Calm, VeryGlad };

// Declares members that a template fills in: the string is the attribute or element id to read,
// and a second argument is the value that applies without the attribute.
class Sampler : public Component {
 public:
  Setting<float> number{"number", 1.5f};
  Setting<std::string> text{"text"};
  Setting<std::string> name{"name", "nobody"};
  Setting<Mood> mood{"mood"};
  Setting<Colour> colour{"colour"};
  Setting<Margins> margins{"margins"};
  Setting<Node*> target{"target"};
  Setting<std::vector<draw::Fill>> fills{"fills"};
  Child<Text> label{"label"};
  Children<Text> lines{"lines"};
  OptionalChild<Node> missing{"missing"};
};

// Theme values may refer to others: margins="frame" becomes "wide low" and then 40 and 8,
// horizontal before vertical. The value veryGlad has its own name as content and must still end as
// the enumerator. A string member keeps the word "gold" as it is, and the attribute number="2"
// beats the 3 of the style.
TEST_F(SceneTest, MembersAreSetFromTheTemplate) {
  Write("theme", R"(<Theme>
                      <Values wide="40" low="8" frame="wide low" gold="#FF8000" veryGlad="veryGlad"/>
                      <Style name="loud" mood="veryGlad" number="3"/>
                    </Theme>)");
  scope->Get<Templates>().RegisterComponents<Sampler>();
  Node& root = Make(R"(<Sampler style="loud" number="2" text="gold" colour="gold" margins="frame" target="label"
                              fills="gold | #000000 gold radial">
                         <Text id="label" text="Hello"/>
                         <Node id="lines"><Text text="a"/><Node><Text text="b"/></Node><Text text="c"/></Node>
                       </Sampler>)");
  auto& sampler = *root.Find<Sampler>();
  EXPECT_EQ(sampler.number, 2);
  EXPECT_EQ(*sampler.text, "gold");
  EXPECT_EQ(*sampler.name, "nobody");  // not the name of the style
  EXPECT_EQ(sampler.mood, Mood::VeryGlad);
  EXPECT_EQ(*sampler.colour, draw::Rgb(0xFF8000));
  EXPECT_EQ(sampler.margins->left, 40);
  EXPECT_EQ(sampler.margins->bottom, 8);
  EXPECT_EQ(sampler.target, root.Children()[0]);
  EXPECT_EQ(sampler.label->GetText(), "Hello");
  EXPECT_EQ(sampler.fills->at(0).corners[3], draw::Rgb(0xFF8000));
  EXPECT_TRUE(sampler.fills->at(1).isRadial);
  // Direct children of the element count, and the nested "b" does not.
  EXPECT_EQ(sampler.lines.size(), 2u);
  EXPECT_EQ(sampler.lines.back()->GetText(), "c");
  EXPECT_FALSE(sampler.missing);

  core::Event<std::string> event;
  event.Add(sampler.label, &Text::SetText);
  event.Raise("Bye");
  EXPECT_EQ(sampler.label->GetText(), "Bye");
}

TEST_F(SceneTest, TemplateErrorsAreLoggedAndMarked) {
  scope->Get<Templates>().RegisterComponents<Sampler>();
  // The messages contain the number of the file that Make writes, so a case has to stay at its
  // position, and the seventh refers to itself as Test7.
  const std::pair<const char*, const char*> cases[] = {
      {"<Node>", "Test1.xml at byte 5"},
      {R"(<Node><Sampler id="s"/></Node>)", R"(Test2: <Sampler id="s">: there is no Text with the id label)"},
      {R"(<Text id="a" colour="gren"/>)",
       R"(Test3: <Text id="a">: colour: "gren" is neither a colour nor a theme value)"},
      {R"(<Text id="a" colur="#FFFFFF"/>)", R"(Test4: <Text id="a">: unknown attribute colur)"},
      {R"(<Node id="a"><Buton/></Node>)", R"(Test5: <Node id="a">: unknown class <Buton>)"},
      {R"(<Node><Node id="a"/><Node id="a"/></Node>)", R"(Test6: <Node id="a">: another element has this id)"},
      {R"(<Node><Use id="a" template="Test7"/></Node>)", R"(Test7: <Use id="a">: the template uses itself)"},
      {R"(<Node id="a" anchor="top middle"/>)", R"(Test8: <Node id="a">: anchor: "middle" is not a valid)"},
      {R"(<Node style="none"/>)", "Test9: <Node>: unknown style none"},
      {R"(<Node title.text="a"/>)", "Test10: <Node>: no element found for title.text"},
      {R"(<Node><Use id="a" template="Gone" title.text="a"/></Node>)", "unknown template Gone"},
      {R"(<Picture picture="gone"/>)", "Test12: <Picture>: picture: unknown picture gone"},
      {R"(<Node><Animator><Flag name="a" opacity="0 x"/></Animator></Node>)",
       R"(Test13: <Animator>: "x" is neither a number)"},
      {R"(<Text align="9"/>)", R"(Test14: <Text>: align: "9" is not a valid)"},
  };
  for (const auto& [xml, expectedError] : cases) {
    Node& node = Make(xml);
    EXPECT_NE(TakeEventLog().find(expectedError), std::string::npos) << expectedError;
    // The faulty template still gives a node, with a marker in it that is drawn. The second
    // instance made from the same file shows that the error is reported per template.
    EXPECT_TRUE(node.FindInTree<ErrorMarker>()) << xml;
    MakeNode(*scope, node.Name(), stage->Root());
    EXPECT_EQ(TakeEventLog(), "");  // not logged again for each instance
    EXPECT_NE(Draw(), "");
    stage->Root().DestroyChildren();
  }
}

TEST_F(SceneTest, ElementsWithADuplicateIdAreShown) {
  Write("Label", "<Text/>");
  Node& root = Make(R"(<Node><Use template="Label" id="a"/><Use template="Label" id="a"/></Node>)");
  EXPECT_NE(TakeEventLog().find("another element has this id"), std::string::npos);
  EXPECT_TRUE(root.Children()[1]->Find<Text>());
  EXPECT_TRUE(root.Children()[1]->Find<ErrorMarker>());
}

class ThrowingComponent : public Row {
 public:
  ThrowingComponent() { throw std::invalid_argument("invalid data"); }
};

// The exception costs the node its component, but not its children. The log holds a single error,
// so the attribute fill, which belonged to the omitted component, is not reported in addition.
TEST_F(SceneTest, ComponentsThatThrowAreOmitted) {
  scope->Get<Templates>().RegisterComponents<ThrowingComponent>();
  Node& root = Make(
      R"(<ThrowingComponent fill="#FFFFFF" anchor="left top"><Box anchor="fill" width="30" height="20"/></ThrowingComponent>)");
  EXPECT_EQ(TakeEventLog(), "error:Test1: <ThrowingComponent>: invalid data");
  EXPECT_FALSE(root.Find<ThrowingComponent>());
  EXPECT_TRUE(root.Find<Box>());
  EXPECT_NE(Draw(), "");
}

TEST_F(SceneTest, ViewsWorkWithIncompleteTemplates) {
  scope->Get<Templates>().RegisterComponents<Text>();
  for (const char* xml : {"", "<Node", "<Box/>", "<Sampler/>"}) {
    std::string path = "View" + std::to_string(std::string_view(xml).size());
    Write(path, xml);
    RegisterView<Sampler>(*scope, path);
    // Qualified, because the Make of the fixture hides the function of the namespace. It has to
    // return a sampler with a usable label even when the file is empty, cut off or has another
    // root.
    auto& sampler = scene::Make<Sampler>(*scope);
    sampler.label->SetText("goes on");
    EXPECT_EQ(sampler.number, 1.5f);
    EXPECT_FALSE(TakeEventLog().empty());
  }
}

class Frame : public Component {
 public:
  Child<Text> title{"title"};
  Setting<std::string> text{"text"};
};

class Dialog : public Component {
 public:
  Child<Frame> frame{"frame"};
  Child<Text> body{"body"};
  OptionalChild<Text> title{"title"};
};

class NewDialog : public Dialog {};

// The attribute of the Use element replaces the one at the root of the used file, while opacity,
// which is not given there, keeps its value. The element inside Use becomes a child of the frame.
TEST_F(SceneTest, TemplatesUseOneAnother) {
  Write("Frame", R"(<Frame opacity="0.5" text="inner"><Text id="title" text="a"/></Frame>)");
  Write("Dialog", R"(<Dialog><Use template="Frame" id="frame" text="outer"><Text id="body" text="b"/></Use></Dialog>)");
  scope->Get<Templates>().RegisterComponents<Frame>();
  RegisterView<Dialog>(*scope, "Dialog");
  auto& dialog = scene::Make<Dialog>(*scope, stage->Root());
  EXPECT_EQ(*dialog.frame->text, "outer");
  EXPECT_EQ(dialog.frame->GetNode().Get(Property::Opacity), 0.5f);
  EXPECT_EQ(dialog.frame->title->GetText(), "a");
  EXPECT_EQ(dialog.body->GetNode().Parent(), &dialog.frame->GetNode());
  EXPECT_FALSE(dialog.title);  // that id belongs to the other file
}

// For title.text the order of precedence is the Use element, then the style, then the file itself,
// even through the intermediate file Warning. The children of Use take the place of Content, so
// "last" follows "first" in one instance and is absent from the other.
TEST_F(SceneTest, UseOverridesAttributesInTheFile) {
  Write("theme", R"(<Theme><Style name="loud" title.size="90" title.text="style"/></Theme>)");
  Write("Frame", R"(<Frame><Text id="title" text="own"/><Column><Text text="first"/><Content/></Column></Frame>)");
  Write("Warning", R"(<Use template="Frame" style="loud"/>)");
  scope->Get<Templates>().RegisterComponents<Frame>();
  Node& root = Make(R"(<Node><Use id="a" template="Warning" title.text="outer"><Text text="last"/></Use>
                         <Use template="Warning"/></Node>)");
  std::string texts;
  root.ForEachInTree<Text>([&](Text& text) { texts += text.GetText() + " "; });
  EXPECT_EQ(texts, "outer first last style first ");
  stage->LayOut();
  EXPECT_GT(root.FindInTree<Text>()->GetNode().Size(Height), 90);
}

// A view registered in a child scope applies there and leaves the parent scope with its own.
// Disposing the room removes the dialog made from it, so one of the two remains.
TEST_F(SceneTest, LastRegisteredViewWins) {
  Write("Old", R"(<Dialog><Frame id="frame"><Text id="title"/></Frame><Text id="body"/></Dialog>)");
  Write("New", R"(<NewDialog><Frame id="frame"><Text id="title"/></Frame><Text id="body"/></NewDialog>)");
  scope->Get<Templates>().RegisterComponents<Frame>();
  RegisterView<Dialog>(*scope, "Old");
  core::Scope& room =
      scope->CreateChild("room", [](core::Scope& room) { RegisterView<NewDialog>(room, "New").As<Dialog>(); });
  EXPECT_FALSE(dynamic_cast<NewDialog*>(&scene::Make<Dialog>(*scope, stage->Root())));
  EXPECT_TRUE(dynamic_cast<NewDialog*>(&scene::Make<Dialog>(room, stage->Root())));
  room.Dispose();
  EXPECT_EQ(stage->Root().Children().size(), 1u);
}

// Layout and drawing.

class B : public Box {};

// In the row with weights, 20 of the 1000 units go to padding, 40 to gaps and 140 to the fixed
// box; the remaining 800 are split 1 to 3 into 200 and 600. In the grid, two gaps of 20 leave
// (1000 - 40) / 3 = 320 per column, and the tallest cell, 30, sets the height of the first row.
TEST_F(SceneTest, LayoutPlacesEverything) {
  scope->Get<Templates>().RegisterComponents<B>();
  // In the column that fits its content, margins count towards the size: 50 + 2 * 3 + 2 * 10 = 76
  // wide, and 5 + 0 + 2 + 10 + 2 + 26 + 5 = 50 high. The inactive box takes neither space nor a
  // gap.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"anchors and margins",
       R"(<Node anchor="fill" margin="100 0">
            <B width="10" height="20"/>
            <B anchor="right top" margin="5" width="10" height="20"/>
            <B anchor="bottom fill" margin="5" height="20"/>
            <B anchor="left top" pivot="1 1" width="10" height="20"/>
          </Node>)",
       "box 495 490 10 20\nbox 885 5 10 20\nbox 105 975 790 20\nbox 90 -20 10 20\n"},
      {"row with weights",
       R"(<Row anchor="fill" padding="10" spacing="20" justify="end">
            <B weight="1" anchor="fill"/>
            <B width="140" height="50" anchor="top"/>
            <B weight="3" anchor="bottom" height="8"/>
          </Row>)",
       "box 10 10 200 980\nbox 230 10 140 50\nbox 390 982 600 8\n"},
      {"column that fits its content",
       R"(<Column fill="#000000" anchor="left top" padding="10 5" spacing="2">
            <B/>
            <B width="30" height="10"/>
            <B width="99" height="99" active="false"/>
            <B width="50" height="20" margin="3"/>
          </Column>)",
       "box 0 0 76 50\nbox 38 5 0 0\nbox 23 7 30 10\nbox 13 22 50 20\n"},
      {"justified column",
       R"(<Column anchor="fill" justify="end"><B width="10" height="10"/><B width="10" height="30"/></Column>)",
       "box 495 960 10 10\nbox 495 970 10 30\n"},
      {"grid",
       R"(<Grid anchor="top fill" columns="3" spacing="20 10">
            <B anchor="fill" height="10"/>
            <B height="30" width="5"/>
            <B anchor="fill"/>
            <B anchor="fill" height="7"/>
          </Grid>)",
       "box 0 10 320 10\nbox 498 0 5 30\nbox 680 0 320 30\nbox 0 40 320 7\n"},
      {"grid without columns", R"(<Grid anchor="left top" columns="0"><B width="10" height="20"/></Grid>)",
       "box 0 0 10 20\n"},
      {"minimum sizes and aspect ratio",
       R"(<Column anchor="left top">
            <B minWidth="60" aspect="2"/>
            <B height="8" aspect="2"/>
            <B width="8" height="8" aspect="2"/>
          </Column>)",
       "box 0 0 60 30\nbox 22 30 16 8\nbox 26 38 8 8\n"},
      {"maximum sizes",
       R"(<Column anchor="left top">
            <B maxWidth="30"><B width="50" height="10"/></B>
            <B width="8" height="80" maxHeight="10"/>
          </Column>)",
       "box 0 0 30 10\nbox -10 0 50 10\nbox 11 10 8 10\n"},
      {"minimum sizes in a small parent",
       R"(<Node anchor="fill">
            <B anchor="fill" minWidth="1100" height="6"/>
            <Row anchor="left top" width="100"><B weight="1" minWidth="80" height="6"/><B width="60" height="6"/></Row>
          </Node>)",
       "box -50 497 1100 6\nbox 0 0 80 6\nbox 80 0 60 6\n"},
  };
  // Where sizes conflict, a minimum wins over the space available: the box of at least 1100 in
  // 1000 sticks out by 50 on both sides, and the weighted box gets 80 although 40 are left. An
  // aspect ratio is ignored if both sizes are given.
  for (const auto& [name, xml, drawing] : cases) {
    Node& root = Make(xml);
    EXPECT_EQ(Draw(), drawing) << name;
    root.Destroy();
  }
}

TEST_F(SceneTest, OnlyDirtyNodesAreLaidOut) {
  struct Counter : Component {
    void OnLayout() override { ++count; }
    int count = 0;
  };
  scope->Get<Templates>().RegisterComponents<Counter>();
  Node& root = Make(R"(<Row anchor="fill"><Counter width="100" height="100"><Box id="a" fill="#FFFFFF"/></Counter>
                         <Counter><Text text="a"/></Counter></Row>)");
  stage->LayOut();
  // Returns one digit for each Counter and resets it. A longer text lays out its own parent and
  // not the neighbour, moving a box lays out neither, and a request from a child reaches its
  // parent.
  auto counts = [&] {
    std::string text;
    root.ForEachInTree<Counter>([&](Counter& counter) { text += std::to_string(std::exchange(counter.count, 0)); });
    return text;
  };
  EXPECT_EQ(counts(), "11");
  root.FindInTree<Text>()->SetText("longer");
  stage->LayOut();
  EXPECT_EQ(counts(), "01");
  root.Children()[0]->Children()[0]->SetPosition({5, 5});
  stage->LayOut();
  EXPECT_EQ(counts(), "00");
  root.Children()[0]->Children()[0]->RequestLayout();
  stage->LayOut();
  EXPECT_EQ(counts(), "10");
}

// Compares the drawing after a partial layout with the one after the collected nodes have asked
// for layout. A difference means that some change has not marked a node that depends on it.
TEST_F(SceneTest, PartialLayoutMatchesFullLayout) {
  const char* xml = R"(<Column anchor="fill" padding="10" spacing="5">
      <Row anchor="fill" spacing="3"><Text weight="1" text="one two three"/><Box fill="#FFFFFF" width="40" aspect="2"/></Row>
      <Grid anchor="fill" columns="3"><Text text="a"/><Text text="b c"/><Column><Text text="d"/><Text text="e"/></Column></Grid>
      <Box fill="#FFFFFF" anchor="fill" weight="1"><Text anchor="fill" text="f g h"/></Box>
      <Box fill="#FFFFFF" width="200" height="100"><Row><Text text="i"/><Text text="j"/></Row></Box>
    </Column>)";
  std::mt19937 random(1);
  for (int round = 0; round < 60; ++round) {
    stage->Root().DestroyChildren();
    std::vector<Node*> nodes;
    Make(xml).ForEachInTree<Component>([&](Component& component) { nodes.push_back(&component.GetNode()); });
    auto change = [&](Node& node) {
      Text* text = node.Find<Text>();
      switch (random() % 4) {
        case 0:
          return text ? text->SetText(std::string(random() % 60, 'm') + " " + std::string(random() % 60, 'm')) : void();
        case 1:
          return node.SetActive(random() % 4 != 0);
        case 2:
          return node.SetSize(random() % 2 == 0 ? Width : Height,
                              random() % 2 == 0 ? AxisPlacement::FitContent : static_cast<float>(random() % 300));
        default:
          return node.SetParent(*nodes[random() % nodes.size()]);
      }
    };
    for (int i = 0; i < 60; ++i) {
      try {
        change(*nodes[random() % nodes.size()]);
      } catch (const std::logic_error&) {  // it would create a cycle
      }
      // Drawing after about half of the changes lets several of them add up before a layout.
      if (random() % 2 == 0) {
        std::string drawing = Draw();
        std::ranges::for_each(nodes, &Node::RequestLayout);
        ASSERT_EQ(drawing, Draw()) << round << " " << i;
      }
    }
  }
}

TEST_F(SceneTest, DrawsOnlyWhatChanges) {
  Node& root =
      Make(R"(<Box anchor="left top" x="10" width="100" height="80" fill="#FFFFFF" opacity="0.5" clipRadius="8">
                         <Box anchor="fill" margin="10" fill="#FFFFFF" opacity="0.5"/>
                         <Box fill="#FFFFFF" active="false"/><Box fill="#FFFFFF" opacity="0"/>
                       </Box>)");
  Recorder recorder;
  EXPECT_TRUE(stage->NeedsRedraw());
  stage->Draw(recorder);
  // Opacities multiply, so the child is drawn at 50% of 50%. The inactive and the fully
  // transparent box leave no line.
  EXPECT_EQ(recorder.Take(), "box 10 0 100 80 at 50%\nclip 10 0 100 80 at 50%\nbox 20 10 80 60 at 25%\n");
  loop.Step();
  EXPECT_FALSE(stage->NeedsRedraw());
  root.Children()[0]->Set(Property::ScaleX, 0.5f);
  EXPECT_TRUE(stage->NeedsRedraw());
  stage->Draw(recorder);
  // Scaling by 0.5 around the middle turns 80 units from 20 into 40 units from 40.
  EXPECT_NE(recorder.Take().find("box 40 10 40 60"), std::string::npos);

  Node& hidden = *root.Children()[1];
  // The changes build on one another, so their order matters: the first finds the box still
  // inactive, where a new position is not visible.
  const std::pair<std::function<void()>, bool> changes[] = {
      {[&] { hidden.Set(Property::X, 7); }, false}, {[&] { hidden.SetActive(true); }, true},
      {[&] { hidden.SetIndex(0); }, true},          {[&] { hidden.SetParent(stage->Root()); }, true},
      {[&] { hidden.SetActive(false); }, true},
  };
  for (const auto& [change, needsRedraw] : changes) {
    change();
    EXPECT_EQ(stage->NeedsRedraw(), needsRedraw);
    stage->Draw(recorder);
  }
}

// A group at full opacity is drawn without a layer, so no "group" is recorded. With mask, the
// children are drawn first and the node's own box follows as the mask.
TEST_F(SceneTest, GroupsAndMasksAreDrawnAsOneLayer) {
  const std::string content = R"( anchor="left top" width="100" height="80" fill="#FFFFFF">
                                  <Box anchor="fill" margin="10" fill="#FFFFFF"/></Box>)";
  const std::pair<std::string, std::string> cases[] = {
      {R"(group="true" opacity="0.5")", "group\nbox 0 0 100 80 at 50%\nbox 10 10 80 60 at 50%\n"},
      {R"(group="true")", "box 0 0 100 80\nbox 10 10 80 60\n"},
      {R"(mask="true")", "group\nbox 10 10 80 60\nmask\nbox 0 0 100 80\n"},
  };
  for (const auto& [attributes, drawing] : cases) {
    Node& root = Make("<Box " + attributes + content);
    EXPECT_EQ(Draw(), drawing);
    root.Destroy();
  }
}

TEST_F(SceneTest, OffscreenLayersAreDrawnAsPictures) {
  Node& root = Make(R"(<Node anchor="fill">
                         <OffscreenLayer anchor="right top" width="64" height="32" scale="2"><Box anchor="fill"/></OffscreenLayer>
                         <Picture anchor="left top" width="100" height="100"/>
                       </Node>)");
  auto* layer = root.FindInTree<OffscreenLayer>();
  Sprite picture = layer->MakeLivePicture();
  root.FindInTree<Picture>()->SetPicture(picture);
  // The content of the layer is not drawn on the stage itself, which shows just the picture: 64 by
  // 32 fits into 100 by 100 as 100 by 50, 25 below the top.
  EXPECT_EQ(Draw(), "picture 0 25 100 50\n");
  Recorder recorder;
  picture->DrawFunction()(recorder);
  EXPECT_EQ(recorder.Take(), "box 0 0 64 32\n") << "the position of the layer must not affect its content";
  // The sprite outlives the layer, and its function must then draw nothing instead of reaching for
  // destroyed nodes.
  root.Destroy();
  loop.Step();
  picture->DrawFunction()(recorder);
  EXPECT_EQ(recorder.Take(), "");
}

TEST_F(SceneTest, PicturesShowExternalPixels) {
  Node& root = Make(R"(<Picture anchor="left top" width="100" height="100"/>)");
  auto* picture = root.Find<Picture>();
  std::vector<std::uint8_t> pixels(8, 255);
  // The same buffer is refilled in place, so its address cannot tell the rounds apart: a redraw is
  // due if the size or the content differs from the previous round. The height is 2 / width, which
  // keeps the two pixels of 8 bytes in use.
  for (auto [width, colour, isNew] :
       {std::tuple(2, 255, true), {2, 255, false}, {2, 0, true}, {1, 0, true}, {1, 0, false}}) {
    std::ranges::fill(pixels, static_cast<std::uint8_t>(colour));
    picture->SetPixels(width, 2 / width, pixels);
    EXPECT_EQ(stage->NeedsRedraw(), isNew);
    Draw();
  }
  EXPECT_EQ(Draw(), "picture 25 0 50 100\n");
}

TEST_F(SceneTest, PictureKeepsItsAspectRatio) {
  scope->Get<draw::Fonts>().FindPicture = [](std::string_view name) {
    return name == "flat" ? std::make_shared<draw::Picture>(2, 1, std::vector<std::uint8_t>(8)) : nullptr;
  };
  Make(R"(<Picture picture="flat" anchor="left top" width="100" height="100"/>)");
  EXPECT_EQ(Draw(), "picture 0 25 100 50\n");
}

TEST_F(SceneTest, TextFitsItsBounds) {
  Node& root = Make(R"(<Node width="300"><Text text="one two three four five six seven"/></Node>)");
  stage->LayOut();
  float height = root.Size(Height);
  EXPECT_LE(root.Children()[0]->Size(Width), 300);
  root.SetSize(Height, height / 2);
  Recorder recorder;
  stage->Draw(recorder);
  int x, y, width, drawnHeight;
  ASSERT_EQ(std::sscanf(recorder.Take().c_str(), "text %d %d %d %d", &x, &y, &width, &drawnHeight), 4);
  EXPECT_LE(drawnHeight, height / 2);
  root.SetSize(Height, AxisPlacement::FitContent);
  root.FindInTree<Text>()->SetText("one");
  stage->LayOut();
  EXPECT_LT(root.Size(Height), height / 2);
}

// Touch input.

TEST_F(SceneTest, TouchesReachTheNearestHandler) {
  scope->Get<Templates>().RegisterComponents<TouchRecorder>();
  scope->Get<Templates>().RegisterComponents<DragRecorder>();
  Make(R"(<DragRecorder name="page" anchor="fill">
            <TouchRecorder name="row" anchor="left top" width="100" height="100"><Box fill="#FFFFFF" anchor="fill"/></TouchRecorder>
            <DragRecorder name="inner" anchor="left top" x="100" width="100" height="100"/>
            <Box fill="#FFFFFF" anchor="left top" x="200" width="100" height="100" touchable="false"/>
            <TouchRecorder name="hidden" anchor="left top" width="1000" height="100" active="false"/>
            <TouchRecorder name="gone" anchor="fill" scale="0"/>
          </DragRecorder>)");
  struct Case {
    Point from;
    Point to;
    const char* expectedLog;
  };
  // No move is sent, so a release far from the press acts as the whole drag. The row takes no
  // drags, so page is asked and accepts the horizontal one, which costs the row its click. Page
  // refuses the vertical one, and the row still gets no click because the finger has left it.
  // After a vertical drag of 40, inner is still under the finger and keeps its click. The
  // untouchable box lets the press through to page.
  const Case cases[] = {
      {{50, 50}, {60, 50}, "row-press row-release row-click"},
      {{50, 50}, {150, 50}, "row-press page-begin row-release page-drag100 page-end"},
      {{50, 50}, {50, 500}, "row-press page-begin row-release"},
      {{150, 50}, {190, 50}, "inner-press inner-begin inner-drag40 inner-release inner-end"},
      {{150, 50}, {150, 90}, "inner-press inner-begin page-begin inner-release inner-click"},
      {{250, 50}, {250, 50}, "page-press page-release page-click"},
  };
  for (const Case& test : cases) {
    stage->GetPointerInput().Press(test.from);
    stage->GetPointerInput().Release(test.to);
    EXPECT_EQ(TakeEventLog(), test.expectedLog);
  }
}

/// Without this rule, a double click that closes a window would also press what is below, and could play a card.
TEST_F(SceneTest, ADoubleClickBelongsToTheNodeHitFirst) {
  scope->Get<Templates>().RegisterComponents<TouchRecorder>();
  scope->Get<Templates>().RegisterComponents<GrabRecorder>();
  Make(R"(<GrabRecorder name="table" anchor="fill"/>)");
  Node& window = Make(R"(<TouchRecorder name="window" anchor="fill"/>)");
  // Leaves about 0.1 s between two clicks, so the next one belongs to a double click unless a
  // pause of 0.4 s is added.
  auto click = [this](int finger = 0) {
    stage->GetPointerInput().Press({50, 50}, finger);
    stage->GetPointerInput().Release({50, 50}, finger);
    Run(0.1);
    return TakeEventLog();
  };
  click();
  EXPECT_EQ(click(), "window-press window-release window-click");
  Run(0.4);
  click();
  // CancelInput has the same effect as replacing the window: the second half of the double click
  // is swallowed although the node is still there.
  stage->GetPointerInput().CancelInput(window);
  EXPECT_EQ(click(), "") << "the window shows something else now";
  Run(0.4);
  click();
  window.Destroy();
  EXPECT_EQ(click(), "");
  EXPECT_EQ(click(1), "") << "another finger must be ignored, too";
  Run(0.4);
  click();
  EXPECT_EQ(click(), "table-grab1 table-end1");
}

/// The second tap is ignored only by nodes that have appeared under the finger since the first one.
TEST_F(SceneTest, NeighboursCanBeTappedQuickly) {
  scope->Get<Templates>().RegisterComponents<TouchRecorder>();
  Make(R"(<TouchRecorder name="a" anchor="left top" width="100" height="100"/>)");
  Node& neighbour = Make(R"(<TouchRecorder name="b" anchor="left top" x="100" width="100" height="100"/>)");
  auto tap = [this](Point position) {
    stage->GetPointerInput().Press(position);
    stage->GetPointerInput().Release(position);
    Run(0.1);
    return TakeEventLog();
  };
  // This tap sets up the next, which is close in time and place. As a was there before the first
  // tap, it must accept the second.
  EXPECT_EQ(tap({80, 110}), "") << "the tap hits neither node";
  EXPECT_EQ(tap({80, 90}), "a-press a-release a-click");
  EXPECT_EQ(tap({120, 90}), "b-press b-release b-click");
  neighbour.Destroy();
  EXPECT_EQ(tap({80, 90}), "") << "the second tap of a double click must be ignored";
}

TEST_F(SceneTest, ADragMayStartOnPress) {
  scope->Get<Templates>().RegisterComponents<GrabRecorder>();
  Make(R"(<GrabRecorder name="table" anchor="fill"/>)");
  PointerInput& fingers = stage->GetPointerInput();
  fingers.Press({50, 50});
  fingers.Move({51, 50});
  fingers.Press({500, 500}, 1);
  fingers.Release({51, 50});
  fingers.Cancel(1);
  // The finger count includes the finger that the event is about: two are held when the first is
  // released, hence "end2", and one when the second is cancelled.
  EXPECT_EQ(TakeEventLog(), "table-grab1 table-drag1 table-grab2 table-end2 table-cancel1");
}

void ExpectNear(Vector a, Vector b, float tolerance = 0.01f) {
  EXPECT_NEAR(a.x, b.x, tolerance);
  EXPECT_NEAR(a.y, b.y, tolerance);
  EXPECT_NEAR(a.z, b.z, tolerance);
}

// A product applies its right factor first. The last check ties the sense of rotation around z to
// that of the flat Transform.
TEST(PoseTest, ComposesAndInverts) {
  const Pose outer{{10, 20, 30}, Rotation::Around({1, 0, 0}, 40) * Rotation::Around({0, 0, 1}, 70), 2};
  const Pose inner{{-5, 3, 8}, Rotation::Around({0, 1, 0}, 190), 0.5f};
  const Vector point{7, -4, 1};
  ExpectNear((outer * inner)(point), outer(inner(point)));
  ExpectNear((outer * inner).Inverse()(outer(inner(point))), point);
  ExpectNear(Mix(outer, inner, 1)(point), inner(point));
  Point flat = draw::Transform::Rotate(70)({7, -4});
  ExpectNear(Rotation::Around({0, 0, 1}, 70)({7, -4, 1}), {flat.x, flat.y, 1});
}

// The angles are relative to 10 degrees: 0.3 of 90 is 27, 270 is reached backwards as -90 and
// gives -45 at half, and 1.2 of 100 goes beyond the end to 120.
TEST(PoseTest, RotatesInTheShorterDirection) {
  const Vector up{0, 1, 0};
  for (auto [to, fraction, degrees] : {std::tuple{90.f, 0.3f, 27.f}, {270.f, 0.5f, -45.f}, {100.f, 1.2f, 120.f}}) {
    Rotation rotation = Mix(Rotation::Around(up, 10), Rotation::Around(up, to + 10), fraction);
    ExpectNear(rotation({5, 2, 1}), Rotation::Around(up, degrees + 10)({5, 2, 1}));
  }
}

// For uniform directions the mean is 0 and the mean square of a coordinate is 1/3, as the three
// squares add up to 1; the factor 3 turns that into 1. With 10000 samples the standard errors are
// about 0.006 and 0.009, well below the tolerances.
TEST(PoseTest, RandomRotationsAreUniform) {
  core::Random random(1);
  Vector sum;
  Vector squares;
  constexpr int Count = 10000;
  for (int i = 0; i < Count; ++i) {
    Vector v = RandomRotation(random)({0, 0, 1});
    sum = sum + v * (1.0f / Count);
    squares = squares + Vector{v.x * v.x, v.y * v.y, v.z * v.z} * (3.0f / Count);
  }
  ExpectNear(sum, {}, 0.03f);
  ExpectNear(squares, {1, 1, 1}, 0.05f);
}

class SpaceTest : public SceneTest {
 protected:
  /// Creates a space that fills the stage.
  Node& MakeSpace(const std::string& attributes, const std::string& bodies) {
    Node& node = Make("<Space anchor=\"fill\" " + attributes + ">" + bodies + "</Space>");
    stage->LayOut();
    return node;
  }
};

TEST_F(SpaceTest, ShowsDepth) {
  struct Case {
    const char* space;
    const char* body;
    const char* drawing;
  };
  // Perspective scales by distance / (distance - z): 1000 / 500 = 2 doubles the 200 by 100 box
  // around the middle of the stage. Half a turn around z swaps the corners, so the recorder
  // reports negative sizes. The body behind the camera is moved a million units to the left:
  // -1000000 - 100 = -1000100.
  const Case cases[] = {
      {"", "", "box 400 450 200 100\n"},                                       // as if it were flat
      {"distance=\"1000\"", "position=\"0 0 500\"", "box 300 400 400 200\n"},  // closer, so larger
      {"", "rotation3D=\"0 0 180\"", "box 600 550 -200 -100\n"},
      {"", "rotation3D=\"0 180 0\"", "box 400 450 200 100\n"},  // nothing is mirrored
      {"tilt=\"30\"", "rotation3D=\"-30 0 0\"", "box 400 450 200 100\n"},
      {"", "position=\"0 0 3000\"", "box -1000100 -50 200 100\n"},  // not visible
  };
  for (const Case& test : cases) {
    Node& space = MakeSpace(test.space, std::string("<Body width=\"200\" height=\"100\" ") + test.body +
                                            "><Box anchor=\"fill\" fill=\"#FFFFFF\"/></Body>");
    EXPECT_EQ(Draw(), test.drawing) << test.space << test.body;
    space.Destroy();
  }
}

TEST_F(SpaceTest, ShowsTheSideThatFacesTheCamera) {
  auto& body =
      *MakeSpace("distance=\"1000\"", R"(<Body position="400 0 0" width="200" height="100" front="front" back="back">
                                                <Box id="front" anchor="fill" fill="#FFFFFF"/>
                                                <Box id="back" fill="#FFFFFF" width="20" height="20"/></Body>)")
           .FindInTree<Body>();
  // The body stands 400 to the side of a camera 1000 away, so it turns its back before 90 degrees:
  // at tan(angle) = 1000 / 400, about 68 degrees. Hence 60 shows the front and 75 the back.
  for (auto [degrees, isFront] : {std::pair{0.f, true}, {60.f, true}, {75.f, false}, {180.f, false}, {300.f, true}}) {
    body.SetPose({{400, 0, 0}, Rotation::Around({0, 1, 0}, degrees)});
    Draw();
    std::string drawing = Draw();
    EXPECT_EQ(std::ranges::count(drawing, '\n'), 1);
    bool isLarge = body.GetNode().Children()[0]->Get(Property::Opacity) == 1;
    EXPECT_EQ(isLarge, isFront) << degrees;
  }
}

TEST_F(SpaceTest, TouchesAreMappedOntoPlanes) {
  auto& space = *MakeSpace("tilt=\"25\" distance=\"1500\"", "").Find<Space>();
  const Pose plane{{40, -90, 70}, Rotation::Around({0, 1, 0}, 35), 1.5f};
  for (Point point : {Point{0, 0}, {100, 50}, {-200, 120}}) {
    // Project and PointOnPlane have to be inverse to each other, with the tilt of the space and
    // the turn and scale of the plane included.
    Point touchPoint = space.PointOnPlane(space.Project(plane)(point), plane);
    EXPECT_NEAR(touchPoint.x, point.x, 0.01);
    EXPECT_NEAR(touchPoint.y, point.y, 0.01);
  }
  Point middle = space.PointOnPlane(space.ToStage(plane.position), plane);
  EXPECT_NEAR(std::hypot(middle.x, middle.y), 0, 0.01);

  // If a plane is seen edge-on, a touch hits it at the position of the camera.
  Ray sight = space.RayThrough({500, 500});
  EXPECT_EQ(sight.Intersect({sight.origin + Vector{1, 0, 0}, Rotation::Around({0, 1, 0}, 90)}).y, sight.origin.y);
}

// The call reports a change once and then resets. A moved parent counts for the child, although
// the child's own pose stays the same.
TEST_F(SpaceTest, BodiesMoveWithTheirParent) {
  Node& space = MakeSpace("", R"(<Body position="10 0 0"><Body position="0 5 0"/></Body>)");
  Body& outer = *space.FindInTree<Body>();
  Body& inner = *outer.GetNode().Children()[0]->Find<Body>();
  EXPECT_TRUE(inner.HasMovedSinceLastCall());
  EXPECT_FALSE(inner.HasMovedSinceLastCall());
  outer.SetPose({{20, 0, 0}});
  EXPECT_TRUE(inner.HasMovedSinceLastCall());
  EXPECT_FALSE(inner.HasMovedSinceLastCall());
}

// The order of a nested body adds to that of its parent: c has 2 + 4 = 6 and comes before a and d
// with 5. Of these two, the later one, d, is on top.
TEST_F(SpaceTest, AHigherOrderIsDrawnOnTopAndTouchedFirst) {
  scope->Get<Templates>().RegisterComponents<TouchRecorder>();
  const char* size = "width=\"100\" height=\"100\"";
  auto body = [&](const std::string& name, const std::string& order, const std::string& inside = "") {
    return "<Body " + std::string(size) + " order=\"" + order + "\"><TouchRecorder name=\"" + name +
           "\" anchor=\"fill\"/>" + inside + "</Body>";
  };
  Node& space = MakeSpace("", body("a", "5") + body("b", "2", body("c", "4")) + body("d", "5") + body("e", "0"));
  std::string touchOrder;
  for (int lowest = -10; lowest >= -50; lowest -= 10) {
    stage->GetPointerInput().Press({500, 500});
    stage->GetPointerInput().Cancel();
    touchOrder += TakeEventLog().substr(0, 1);
    // The last of the sorted bodies is the topmost. Sinking it below the others lets the next
    // press reach the body beneath.
    space.Find<Space>()->SortedBodies().back().body->SetOrder(lowest);
    loop.Step(1);  // so that the next press is not part of a double click
  }
  EXPECT_EQ(touchOrder, "cdabe");
  Body* highest = space.Find<Space>()->FindAt<Body>({500, 500});
  highest->GetNode().SetTouchable(false);
  EXPECT_NE(space.Find<Space>()->FindAt<Body>({500, 500}), highest);
}

/// A card in a raised hand casts its shadow on the hand, and a card on the table casts it on the table.
TEST_F(SpaceTest, ShadowsFallOnTheBodyBelow) {
  // The first pair puts the card at (0, 0, 1) in the space both times, since 300 - 300 = 0 and 200
  // - 199 = 1, and the shadow lies on the table. The second puts it at (0, 300, 201), which is 1
  // above the hand or 201 above the table, so the shadows differ.
  auto draw = [this](const std::string& hand, const std::string& at) {
    Node& space =
        MakeSpace("tilt=\"20\"",
                  "<Body " + hand + R"(><Body shadow="0 5 16 #000000" width="100" height="100" )" + at + "/></Body>");
    std::string drawing = Draw();
    space.Destroy();
    return drawing;
  };
  EXPECT_EQ(draw("position=\"0 300 200\"", "position=\"0 -300 -199\""), draw("", "position=\"0 0 1\""));
  EXPECT_NE(draw("position=\"0 300 200\"", "position=\"0 0 1\""), draw("", "position=\"0 300 201\""));
}

class PieceTest : public SpaceTest {
 protected:
  // The two bodies differ in position, height and rotation, so confusing the coordinates of one
  // with those of the other shows up in the results.
  PieceTest() {
    Node& space = MakeSpace("tilt=\"20\"",
                            R"(<Body position="-300 0 0" rotation3D="0 0 50"><Piece width="100" height="140"/></Body>
                                           <Body position="300 200 40" rotation3D="30 0 -60"/>)");
    from = space.Children()[0]->Find<Body>();
    to = space.Children()[1]->Find<Body>();
    piece = from->GetNode().FindInTree<Piece>();
  }

  Vector PiecePosition() const { return piece->WorldPose().position; }

  Body* from = nullptr;
  Body* to = nullptr;
  Piece* piece = nullptr;
};

// The piece changes its parent while it is moving. Its world position must stay the same at that
// moment, and so must its velocity, which the predicted position reveals. It then has to settle
// although its new parent keeps moving.
TEST_F(PieceTest, KeepsItsMomentumWhenReparented) {
  piece->SetTargetPose({{400, 0, 0}});
  Run(0.1);
  Vector position = PiecePosition();
  Vector predictedPosition = piece->PredictPosition(1);
  piece->Reparent(to->GetNode(), {{20, 0, 0}, Rotation::Around({0, 1, 0}, 180)});
  ExpectNear(PiecePosition(), position);
  ExpectNear(piece->PredictPosition(1), predictedPosition, 0.5f);
  float maxStep = 0;
  for (int frame = 0; frame < 128; ++frame) {
    position = PiecePosition();
    Pose targetPose = to->GetPose();
    targetPose.position.y -= 1;  // the target may move
    to->SetPose(targetPose);
    Run(1 / 64.0);
    maxStep = std::max(maxStep, Length(PiecePosition() - position));
  }
  EXPECT_LT(maxStep, 60) << "the piece must not jump";
  EXPECT_TRUE(piece->IsSettled());
  ExpectNear(PiecePosition(), to->WorldPose()({20, 0, 0}));
}

TEST_F(PieceTest, RisesOnlyOnLongMoves) {
  for (auto [distance, isLifted] : {std::pair(60.0f, false), {600.0f, true}}) {
    piece->SetTargetPose({{distance, 0, 0}});
    float highest = 0;
    for (int frame = 0; frame < 64; ++frame) {
      Run(1 / 64.0);
      Pose pose = piece->GetPose();
      // Looks at both edges of the piece, 50 to the left and right of its middle, so tilting
      // counts as rising, too.
      highest = std::max({highest, pose(Vector{50, 0, 0}).z, pose(Vector{-50, 0, 0}).z});
    }
    EXPECT_EQ(highest > 1, isLifted) << distance << ' ' << highest;
    piece->SetTargetPose({});
    piece->Settle();
  }
}

// One step of 0.125 s and eight of 1/64 s must lead to the same place. Settling at height 100
// first gives both rounds the same start, with no movement left over.
TEST_F(PieceTest, IsFrameRateIndependent) {
  Vector positions[2];
  for (int frames : {1, 8}) {
    piece->SetTargetPose({{0, 0, 100}});
    piece->Settle();
    piece->SetTargetPose({});
    for (int i = 0; i < frames; ++i) {
      loop.Step(0.125 / frames);
    }
    positions[frames == 8] = PiecePosition();
  }
  ExpectNear(positions[0], positions[1]);
}

// The delay of 0.25 s is 16 frames and the flight of 0.5 s is 32, so "off" comes in frame 16 and
// "landed" in frame 48. During the delay the piece stays where it was, although its new parent is
// already moving.
TEST_F(PieceTest, FliesToAMovingTarget) {
  const Vector start = PiecePosition();
  piece->Reparent(to->GetNode(), {{20, 0, 0}});
  piece->Fly({.seconds = 0.5f,
              .delay = 0.25f,
              .onStart = [] { RecordEvent("off"); },
              .onLanding = [] { RecordEvent("landed"); }});
  float maxStep = 0;
  for (int frame = 1; frame <= 48; ++frame) {
    Vector position = PiecePosition();
    Pose targetPose = to->GetPose();
    targetPose.position.y -= 1;
    to->SetPose(targetPose);
    if (frame == 32) {
      piece->SetTargetPose({{-20, 30, 0}});
    }
    Run(1 / 64.0);
    if (frame < 16) {
      ExpectNear(PiecePosition(), start);
      EXPECT_FALSE(piece->HasFlightStarted());
    }
    maxStep = std::max(maxStep, Length(PiecePosition() - position));
    EXPECT_EQ(eventLog, frame < 16 ? "" : frame < 48 ? "off" : "off landed");
  }
  EXPECT_LT(maxStep, 60) << "the piece must not jump";
  Run(1);
  ExpectNear(PiecePosition(), to->WorldPose()({-20, 30, 0}));
  EXPECT_TRUE(piece->IsSettled());
  EXPECT_EQ(TakeEventLog(), "off landed");
}

// Settle ends a flight properly: both callbacks run and the piece is at its target. A replaced or
// cancelled flight loses its landing callback, and after CancelFlight the piece goes on to the
// target, 300, without a flight.
TEST_F(PieceTest, EndsAFlightWithOrWithoutItsCallbacks) {
  auto fly = [this](float delay) {
    piece->SetTargetPose({{piece->TargetPose().position.x + 100, 0, 0}});
    piece->Fly({.delay = delay, .onStart = [] { RecordEvent("off"); }, .onLanding = [] { RecordEvent("landed"); }});
  };
  fly(1);
  piece->Settle();
  EXPECT_EQ(TakeEventLog(), "off landed");
  ExpectNear(piece->GetPose().position, {100, 0, 0});
  fly(0);
  Run(0.1);
  fly(0);  // replaces the first flight
  Run(0.1);
  Vector position = piece->GetPose().position;
  piece->CancelFlight();
  ExpectNear(piece->GetPose().position, position);
  Run(2);
  ExpectNear(piece->GetPose().position, {300, 0, 0});
  EXPECT_EQ(TakeEventLog(), "off off");
}

TEST(FlightTest, FollowsDifferentTrajectories) {
  const Pose from{{100, 0, 0}};
  const Pose to{{300, 0, 0}, Rotation::Around({0, 0, 1}, 90), 3};
  struct Case {
    const char* name;
    Trajectory trajectory;
    Vector middle;
  };
  // A bend gives a fraction of the way and an offset: 0.25 of the way from 100 to 300 is 150,
  // moved to y = 60. This single bend is passed at half time although it lies nearer to the start.
  // With bends at both ends, half time is the middle between them.
  const Case cases[] = {
      {"straight", {}, {200, 0, 0}},
      {"arc", {.bends = {{0.25f, {0, 60, 0}}}}, {150, 60, 0}},
      {"through points", {.bends = {{0, {0, 50, 0}}, {1, {0, 50, 0}}}, .pathShape = PathShape::Straight}, {200, 50, 0}},
      {"lifted", {.lift = std::vector<Point>{{0, 0}, {0.5f, 70}, {1, 0}}}, {200, 0, 70}},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.name);
    ExpectNear(test.trajectory(from, to, 0).position, from.position);
    ExpectNear(test.trajectory(from, to, 0.5f).position, test.middle);
    ExpectNear(test.trajectory(from, to, 1)({1, 2, 3}), to({1, 2, 3}));
  }
  // At half time the scale between 1 and 3 is 2, and the growth of 2 doubles it.
  EXPECT_NEAR((Trajectory{.growth = std::vector<Point>{{0, 1}, {0.5f, 2}, {1, 1}}}(from, to, 0.5f).scale), 4, 0.01);
}

// The three animations of one pose must not overwrite one another. After 0.25 s the scale is
// halfway from 1 to 3, and after 0.5 s the body is at the first of its two points with rotation
// and scale complete.
TEST_F(PieceTest, AnimatesPositionRotationAndScaleSeparately) {
  scope->Get<Templates>().RegisterComponents<Mover>();
  auto& mover = *Make("<Mover/>").Find<Mover>();
  const Rotation rotation = Rotation::Around({0, 1, 0}, 180);
  Vector start = to->GetPose().position;
  mover.Play(FollowPath(*to, {{0, 100, 300}, {100, 0, 0}}, 1, Ease::Linear))
      .With(Rotate(*to, rotation, 0.25f))
      .With(Scale(*to, 3, 0.5f, Ease::Linear));
  Run(0.25);
  EXPECT_GT(to->GetPose().position.z, start.z);
  EXPECT_NEAR(to->GetPose().scale, 2, 0.01);
  Run(0.25);
  ExpectNear(to->GetPose()({1, 2, 3}), Pose{{0, 100, 300}, rotation, 3}({1, 2, 3}));
  mover.Play(Move(*to, {7, 8, 9}, 1)).Complete();
  ExpectNear(to->GetPose().position, {7, 8, 9});
}

TEST_F(PieceTest, FliesThroughPoses) {
  scope->Get<Templates>().RegisterComponents<Mover>();
  auto& mover = *Make("<Mover/>").Find<Mover>();
  const Pose waypoint{{0, -100, 200}, Rotation::Around({0, 1, 0}, 90)};
  const Pose end{{300, 0, 0}, Rotation::Around({0, 1, 0}, 180), 2};
  mover.Play(Fly(*from, {waypoint, end}, 1, Ease::Linear));
  Run(0.5);
  ExpectNear(from->GetPose()({1, 2, 3}), waypoint({1, 2, 3}));
  Run(0.25);
  // On a straight line from 200 to 0 the height would be 100 here.
  EXPECT_GT(from->GetPose().position.z, 110) << "the path must be curved";
  Run(0.25);
  ExpectNear(from->GetPose()({1, 2, 3}), end({1, 2, 3}));
}

}  // namespace
