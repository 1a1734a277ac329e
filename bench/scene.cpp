// What the most frequent work costs: a view copied from its template, a frame in which nothing happens, a list that
// scrolls.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <new>

#include "engine/ui/ui.h"

using namespace ui;

namespace {

std::size_t allocations = 0;

}  // namespace

void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) {
    return memory;
  }
  throw std::bad_alloc();
}

void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {

/// Draws nothing, so that only the scene is measured.
class NoCanvas : public draw::Canvas {
 public:
  void DrawBox(const Rect&, const draw::Box&) override {}
  void DrawPicture(const draw::Picture&, const Rect&, const draw::PictureStyle&) override {}
  void DrawText(const draw::Text&, Point, const draw::TextEffect&) override {}
  void PushTransform(const draw::Transform&) override {}
  void PushClip(const Rect&, float) override {}
  void PushOpacity(float) override {}
  void Pop() override {}
};

/// Does something many times and tells how long it takes and how often it allocates. `after` is not counted.
void Measure(const char* name, const std::function<void()>& action, const std::function<void()>& after = [] {}) {
  constexpr std::size_t Count = 2000;
  std::vector<double> times(Count);
  std::size_t allocated = 0;
  for (double& time : times) {
    std::size_t before = allocations;
    auto start = std::chrono::steady_clock::now();
    action();
    time = std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
    allocated += allocations - before;
    after();
  }
  std::ranges::sort(times);
  std::printf("%-28s median %7.2f us, 99 %% %7.2f us, %6.1f allocations\n", name, times[Count / 2],
              times[Count * 99 / 100], static_cast<double>(allocated) / Count);
}

struct Table {
  int bet = 0;
};

class TableRow : public Component {
 public:
  void Show(const Table& table) { _bet->SetText(std::to_string(table.bet)); }

 private:
  Child<Text> _bet{"bet"};
  Child<Button> _join{"join"};
};

/// The root of 200 nodes.
class Screen : public Component {
 public:
  using Component::Play;

 private:
  core::Inject<Stage> _stage;
  Child<Button> _first{"join0"};
  Child<Button> _last{"join39"};
};

void Write(const std::string& path, const std::string& text) { std::ofstream("made/bench/" + path) << text; }

void WriteTemplates() {
  std::filesystem::create_directories("made/bench");
  std::string screen = "<Screen anchor=\"fill\" layout=\"Grid\" columns=\"2\" spacing=\"24\" padding=\"40\">";
  for (int i = 0; i < 40; ++i) {
    std::string id = std::to_string(i);
    screen += R"(<Box fill="#1E9B72 #0B5F48" radius="36" anchor="fill" layout="Row" padding="20">
                   <Column weight="1"><Text id="bet)" +
              id + R"(" text="500" size="42"/><Text text="36 cards"/></Column>
                   <Button id="join)" +
              id + R"(" fill="#2FC36B" radius="36" width="160" height="112"/>
                 </Box>)";
  }
  Write("theme.xml", "<Theme/>");
  Write("Screen.xml", screen + "</Screen>");
  Write("TableRow.xml", R"(<TableRow fill="#1E9B72 #0B5F48" radius="36" layout="Row" padding="36 28" spacing="24">
                             <Column weight="1"><Text id="bet"/><Text text="36 cards"/></Column>
                             <Button id="join" fill="#2FC36B" width="160" height="112"><Text text="Join"/></Button>
                           </TableRow>)");
  Write("Tables.xml", R"(<List anchor="fill" spacing="24"/>)");
}

}  // namespace

int main() {
  WriteTemplates();
  core::Loop loop;
  auto app = core::Scope::Create("app", [](core::Scope& app) {
    InstallUi(app, "made/bench");
    RegisterView<Screen>(app, "Screen");
    RegisterView<TableRow>(app, "TableRow");
    RegisterView<List>(app, "Tables");
  });
  app->Get<draw::Fonts>().Add({{"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600}});
  Stage& stage = app->Get<Stage>();
  stage.Resize({1080, 1920});
  NoCanvas canvas;
  auto frame = [&] {
    loop.Step(1 / 60.0);
    if (stage.NeedsDrawing()) {
      stage.Draw(canvas);
    }
  };
  auto clear = [&] {
    stage.Root().DestroyChildren();
    loop.Step();
  };

  Measure("copy of 200 nodes", [&] { Make<Screen>(*app, stage.Root()); }, clear);
  Measure("the same, laid out", [&] { Make<Screen>(*app, stage.Root()), stage.LayOut(); }, clear);

  auto& screen = Make<Screen>(*app, stage.Root());
  frame();
  Measure("still frame", frame);
  Measure("frame drawn anew", [&] { stage.Root().MarkPicture(), frame(); });
  screen.GetNode().ForEachBelow<Button>([&](Button& button) { screen.Play(Move(button, {100, 0}, 1000)); });
  Measure("frame with 40 motions", frame);
  clear();

  auto& list = Make<List>(*app, stage.Root());
  frame();
  std::vector<Table> tables(200);
  for (int i = 0; i < 200; ++i) {
    tables[i].bet = 500 * i;
  }
  list.Show<TableRow>(tables);
  int frames = 0;
  Measure("list of 200 tables, scrolling", [&] {
    list.ScrollBy(frames++ / 500 % 2 == 0 ? 30 : -30);
    frame();
  });
}
