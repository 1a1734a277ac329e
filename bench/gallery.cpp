// Draws the parts of the interface and the lobby into pictures, or shows the lobby in a window.

#include <SDL.h>

#include <iostream>

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "looks.h"

using namespace draw;

void DrawPictures(int width) {
  // The pictures keep the shape of 1080 × 1920. The drawing code works in units of a screen 1080
  // wide, and the scale given to Begin converts them: a width of 540 gives 960 pixels of height
  // and a scale of 0.5.
  auto screen = Screen::Offscreen(width, width * 16 / 9);
  Looks looks("made/pictures");
  Renderer renderer(looks.AllFonts());
  for (auto [name, draw] : {std::pair("parts", &Looks::DrawParts), {"lobby", &Looks::DrawLobby}}) {
    renderer.Begin(width, screen->Height(), static_cast<float>(width) / 1080, Rgb(0x101E33));
    (looks.*draw)(renderer);
    renderer.End();
    Read(*screen).Save("gallery-" + std::string(name) + ".png");
    std::cout << name << ": " << renderer.DrawCalls() << " draw call(s)\n";
  }
}

void ShowLobby() {
  auto screen = Screen::Window("Lobby", 540, 960);
  Looks looks("made/pictures");
  Renderer renderer(looks.AllFonts());
  // The zeroed event is not SDL_QUIT, so the lobby is drawn once before the first wait, and then
  // once after each event.
  for (SDL_Event event{}; event.type != SDL_QUIT; SDL_WaitEvent(&event)) {
    renderer.Begin(screen->Width(), screen->Height(), static_cast<float>(screen->Width()) / 1080, Rgb(0x101E33));
    looks.DrawLobby(renderer);
    renderer.End();
    screen->Show();
  }
}

int main(int count, char** arguments) {
  std::string what = count > 1 ? arguments[1] : "1080";
  // Anything but "window" is taken as a width, and std::stoi throws when it doesn't start with a
  // number.
  what == "window" ? ShowLobby() : DrawPictures(std::stoi(what));
}
