// Benchmarks of templates, frames and lists.

#include <fmt/format.h>

#include <filesystem>
#include <fstream>

#include "common/benchmark.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/ui/ui.h"

using namespace ui;
using bench::Benchmark;

namespace {

// A relative path, so the templates land below the folder the benchmark is started from.
const std::string TemplateFolder = "made/bench";
constexpr double FrameSeconds = 1 / 60.0;

struct Table {
  int bet = 0;
};

class TableRow : public Component {
 public:
  void Show(const Table& table) { _bet->SetText(std::to_string(table.bet)); }

 private:
  // These names are the ids in TableRow.xml below, so rename them in both places.
  Child<Text> _bet{"bet"};
  Child<Button> _join{"join"};
};

/// A screen with 40 tables, which has 200 nodes.
class Screen : public Component {
 private:
  core::Inject<Stage> _stage;
  // The ids of the first and the last button that WriteTemplates numbers. With another count of
  // tables, "join39" has to change too.
  Child<Button> _first{"join0"};
  Child<Button> _last{"join39"};
};

void WriteTemplate(const std::string& name, const std::string& text) {
  std::ofstream(TemplateFolder + "/" + name) << text;
}

// Has to run before InstallUi gets the folder. The names Screen.xml and TableRow.xml match the
// component classes, and Tables.xml matches the name given to RegisterView.
void WriteTemplates() {
  std::filesystem::create_directories(TemplateFolder);
  std::string screen = R"(<Screen anchor="fill" layout="Grid" columns="2" spacing="24" padding="40">)";
  for (int i = 0; i < 40; ++i) {
    // Each table adds five nodes, the box, the column, two texts and the button, so 40 tables make
    // the 200. The number replaces both {0}, giving "bet3" and "join3" for table 3. Any other
    // brace in this text would have to be doubled for fmt.
    constexpr const char* TableXml = R"(
      <Box fill="#1E9B72 #0B5F48" radius="36" anchor="fill" layout="Row" padding="20">
        <Column weight="1"><Text id="bet{0}" text="500" size="42"/><Text text="36 cards"/></Column>
        <Button id="join{0}" fill="#2FC36B" radius="36" width="160" height="112"/>
      </Box>)";
    screen += fmt::format(TableXml, i);
  }
  WriteTemplate("theme.xml", "<Theme/>");
  WriteTemplate("Screen.xml", screen + "</Screen>");
  WriteTemplate("TableRow.xml",
                R"(<TableRow fill="#1E9B72 #0B5F48" radius="36" layout="Row" padding="36 28" spacing="24">
                             <Column weight="1"><Text id="bet"/><Text text="36 cards"/></Column>
                             <Button id="join" fill="#2FC36B" width="160" height="112"><Text text="Join"/></Button>
                           </TableRow>)");
  WriteTemplate("Tables.xml", R"(<List anchor="fill" spacing="24"/>)");
}

/// A stage on a screen of 1080 × 1920 pixels.
class Scene {
 public:
  Scene() {
    scope->Get<draw::Fonts>().AddFamily({{"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600}});
    stage.Resize({1080, 1920});
  }

  // Draws only when the stage asks for it, so a frame in which nothing has changed costs just the
  // loop step and this question.
  void Step() {
    _loop.Step(FrameSeconds);
    if (stage.NeedsRedraw()) {
      _renderer.Begin(_screen->Width(), _screen->Height(), 1, {});
      stage.Draw(_renderer);
      _renderer.End();
    }
  }

  void Show() { _screen->Present(); }

  // The step after the destruction lets the loop and the stage deal with the removal now, not in
  // the next measured call.
  void Clear() {
    stage.Root().DestroyChildren();
    Step();
  }

 private:
  std::unique_ptr<draw::Screen> _screen = draw::Screen::CreateOffscreen(1080, 1920);
  core::Loop _loop;

 public:
  // Stands after the loop and before `stage` and `_renderer`, which both take their objects from
  // this scope while they are initialised. Moving it below them would use it before it exists.
  core::Scope::Holder scope = core::Scope::Create("scene", [](core::Scope& scope) {
    WriteTemplates();
    InstallUi(scope, {TemplateFolder});
    RegisterViews<Screen, TableRow>(scope);
    RegisterView<List>(scope, "Tables");
  });
  Stage& stage = scope->Get<Stage>();

 private:
  draw::Renderer _renderer{scope->Get<draw::Fonts>()};
};

/// Returns the time of each frame, without showing it, while a list of 200 tables scrolls.
std::vector<double> ScrollTables() {
  constexpr float WarmUpStep = 80;  // shows every table once, so that no glyph or text has to allocate memory later
  constexpr float MeasuredStep = -24;
  Scene scene;
  // The list is made under the root by hand, because Tables.xml holds nothing but the list itself.
  // Its rows come from Show, which pairs each Table with a TableRow.
  auto& list = Make<List>(*scene.scope, scene.stage.Root());
  scene.Step();
  std::vector<Table> tables;
  for (int i = 0; i < 200; ++i) {
    tables.push_back({.bet = 500 * i});
  }
  list.Show<TableRow>(tables);
  auto scroll = [&](float distance) {
    return bench::MeasureEachCall(
        [&] {
          list.ScrollBy(distance);
          scene.Step();
        },
        [&] { scene.Show(); });
  };
  // The times of the warm-up are dropped. The measured run then scrolls back over rows that have
  // been shown.
  scroll(WarmUpStep);
  return scroll(MeasuredStep);
}

const Benchmark copy("copy-template", "ms", [] {
  Scene scene;
  auto makeScreen = [&] { Make<Screen>(*scene.scope, scene.stage.Root()); };
  // The screen is cleared in the second function, apart from the measured one, so each copy is
  // made into an empty stage and the removal isn't part of its time.
  return bench::Percentile(bench::MeasureEachCall(makeScreen, [&] { scene.Clear(); }));
});

const Benchmark frame("list-frame", "ms", [] { return bench::Percentile(ScrollTables()); });

// Scrolls again in a new scene, so this value and the median above come from separate runs.
const Benchmark slowFrame("list-frame-99", "ms", [] { return bench::Percentile(ScrollTables(), 0.99); });

const Benchmark still("still-allocations", "calls", [] {
  Scene scene;
  Make<Screen>(*scene.scope, scene.stage.Root());
  // What the first two frames allocate for the layout and the drawing is not counted. Only the
  // third frame is, in which nothing has changed since the one before.
  scene.Step();
  scene.Step();
  std::size_t previousCount = bench::GetAllocationCount();
  scene.Step();
  return static_cast<double>(bench::GetAllocationCount() - previousCount);
});

}  // namespace
