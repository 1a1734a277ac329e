#include <SDL.h>

#include <chrono>
#include <iostream>
#include <thread>

#include "application.h"
#include "clock_screen.h"
#include "tour.h"

using namespace client;

namespace {

constexpr std::chrono::milliseconds LeastFrame{8};  // where no display sets the pace

/// Gives false when the window is closed.
bool HandleEvents(Stage& stage) {
  Point size = stage.Root().Size();
  for (SDL_Event event; SDL_PollEvent(&event);) {
    Point place{event.tfinger.x * size.x, event.tfinger.y * size.y};
    auto finger = static_cast<int>(event.tfinger.fingerId % 10);
    switch (event.type) {
      case SDL_FINGERDOWN:
        stage.GetPointers().Press(place, finger);
        break;
      case SDL_FINGERMOTION:
        stage.GetPointers().Move(place, finger);
        break;
      case SDL_FINGERUP:
        stage.GetPointers().Release(place, finger);
        break;
      case SDL_QUIT:
        return false;
    }
  }
  return true;
}

void RunInWindow(const Options& options) {
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");  // so that the mouse is a finger, too
  Application app(draw::Screen::Window(options.game == "domino" ? "Domino" : "Quarn", 540, 960), options);
  Make<ClockScreen>(app.GetScope());
  using Clock = std::chrono::steady_clock;
  for (Clock::time_point last = Clock::now(); HandleEvents(app.GetStage());) {
    std::this_thread::sleep_until(last + LeastFrame);
    Clock::time_point now = Clock::now();
    app.Step(std::chrono::duration<double>(now - last).count());
    last = now;
  }
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Options options = Options::Read(count, arguments);
    options.tour.empty() ? RunInWindow(options) : MakeTour(options);
  } catch (const std::exception& problem) {
    std::cerr << "The client ends: " << problem.what() << '\n';
    return 1;
  }
}
