// What a frame of the lobby costs while 200 tables scroll by.

#include <time.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <new>

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "looks.h"

// Counts the calls of operator new in the whole program. Array new is included, because its
// default version calls the one below, but direct calls of malloc are not.
static int allocations = 0;

void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) {
    return memory;
  }
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

using namespace draw;

namespace {

double Milliseconds(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// The second number in statm counts resident pages, taken here as 4096 bytes each. The product is
// formed before the shift, so 25600 pages give 104857600 >> 20 = 100.
long ResidentMegabytes() {
  long all = 0;
  long resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * 4096 >> 20;
}

/// The tables in two columns. Only those in view have a card, which the next one to come takes over.
class TableList {
 public:
  static constexpr float Row = 274;
  static constexpr float Length = 100 * Row;
  static constexpr Rect View{0, 200, 1080, 1530};

  // No table has the index -1, so each card is filled the first time it is used.
  explicit TableList(Looks& looks) : _looks(looks) { _shown.fill(-1); }

  void Draw(Canvas& canvas, float scrolled) {
    canvas.PushClip(View);
    // Rows that are partly in view count too. At 300, `first` is 1 and `last` is 1830 / 274 = 6,
    // so the loop draws tables 2 to 13. Row 1 then starts at 200 + 274 - 300 = 174, and the clip
    // cuts off what is above 200.
    int first = static_cast<int>(scrolled / Row);
    int last = static_cast<int>((scrolled + View.height) / Row);
    for (int index = 2 * first; index < 2 * last + 2; ++index) {
      float y = View.y + static_cast<float>(index / 2) * Row - scrolled;
      canvas.PushTransform(Transform::Move({index % 2 == 0 ? 40.f : 552.f, y}));
      CardOf(index).Draw(canvas, _looks);
      canvas.Pop();
    }
    canvas.Pop();
  }

 private:
  const TableCard& CardOf(int index) {
    static const TableCard::Player players[] = {{"🐼", Rgb(0xFFB067)},
                                                {"🐯", Rgb(0x9CE59C)},
                                                {"🦊", Rgb(0xF9A8C6)},
                                                {"🐸", Rgb(0x9ADBEA)},
                                                {"🐧", Rgb(0xFFB067)},
                                                {"🦄", Rgb(0x9CE59C)},
                                                {},
                                                {}};
    // At most 7 rows are in view, which makes 14 consecutive tables. With 16 cards no two of them
    // share a place, so a card is never refilled while its table is still visible. A higher view
    // or lower rows need more cards.
    std::size_t place = static_cast<std::size_t>(index) % _cards.size();
    if (_shown[place] != index) {
      char stake[16];
      char rules[40];
      // The stakes run from 500 to 4950 in steps of 50: table 7 gets (259 % 90 + 10) * 50 = 4450.
      std::snprintf(stake, sizeof stake, "%d", (index * 37 % 90 + 10) * 50);
      std::snprintf(rules, sizeof rules, "36 cards · throw-in %d", index);
      // Takes four neighbours starting at 0 to 4, so the last window ends exactly at the eighth
      // entry. Starts 0 to 2 give a full table, 3 leaves one seat free and 4 leaves two.
      auto seats = std::span(players).subspan(static_cast<std::size_t>(index) % 5, 4);
      _cards[place].Set(_looks.AllFonts(), stake, rules, seats, index % 3);
      _shown[place] = index;
    }
    return _cards[place];
  }

  Looks& _looks;
  std::array<TableCard, 16> _cards;
  std::array<int, 16> _shown;
};

}  // namespace

int main() {
  auto screen = std::getenv("DISPLAY") ? Screen::Window("Lobby", 1080, 1920) : Screen::Offscreen(1080, 1920);
  screen->Show();
  // Read after the screen exists but before the pictures, fonts and cards, so the reported memory
  // leaves the screen out.
  long empty = ResidentMegabytes();
  Looks looks("made/pictures");
  Renderer renderer(looks.AllFonts());
  TableList list(looks);
  float scrolled = 0;
  auto frame = [&](float step) {
    double start = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
    // Wraps at 27400 - 1530 = 25870, which keeps `last` at row 99 or below and the index below
    // 200.
    scrolled = std::fmod(scrolled + step, TableList::Length - TableList::View.height);
    renderer.Begin(screen->Width(), screen->Height(), 1, Rgb(0x101E33));
    looks.DrawSky(renderer);
    list.Draw(renderer, scrolled);
    renderer.End();
    // Taken before Show, so the returned time excludes the swap.
    double time = Milliseconds(CLOCK_THREAD_CPUTIME_ID) - start;
    screen->Show();
    return time;
  };
  for (int i = 0; i < 200; ++i) {
    frame(TableList::Row);  // past each table, so that all glyphs are known and all texts have their memory
  }

  std::vector<double> times(500);
  // Reset after `times` has its memory, so the vector itself is not counted.
  allocations = 0;
  double thread = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
  double process = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
  double wall = Milliseconds(CLOCK_MONOTONIC);
  // The warm-up ends at 54800 - 2 * 25870 = 3060 and these frames add 12000, so the list doesn't
  // jump back to its start while it is measured.
  for (double& time : times) {
    time = frame(24);
  }
  auto count = static_cast<double>(times.size());
  // These three are averages over whole frames with Show, unlike the sorted times below, which
  // stop before it.
  thread = (Milliseconds(CLOCK_THREAD_CPUTIME_ID) - thread) / count;
  process = (Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - process) / count;
  wall = (Milliseconds(CLOCK_MONOTONIC) - wall) / count;
  int scrolling = allocations;
  // Nothing moves in this frame, so every card keeps its table and only the cost of drawing again
  // remains.
  frame(0);
  int still = allocations - scrolling;
  std::ranges::sort(times);
  std::printf("lobby-frame %.2f ms\n", times[times.size() / 2]);
  std::printf("lobby-frame-99 %.2f ms\n", times[times.size() * 99 / 100]);
  std::printf("lobby-frame-with-swap %.2f ms\n", thread);
  std::printf("lobby-frame-all-threads %.1f ms\n", process);
  std::printf("lobby-frame-until-shown %.1f ms\n", wall);
  std::printf("lobby-draw-calls %d calls\n", renderer.DrawCalls());
  std::printf("lobby-memory %ld MB\n", ResidentMegabytes() - empty);
  std::printf("scroll-allocations %d in %zu frames\n", scrolling, times.size());
  std::printf("still-allocations %d\n", still);
}
