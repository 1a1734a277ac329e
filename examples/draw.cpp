// A dialog drawn by hand and saved as a picture. Screens are made of templates instead, which end in the same calls.

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"

using namespace draw;

constexpr Shadow Deep{{0, 20}, 48, Rgb(0x000000, 0.35f)};

/// Puts a text into the middle of a place.
void Write(Canvas& canvas, Fonts& fonts, std::string_view content, const Rect& place, const TextStyle& style) {
  Text text(fonts, content, style, {place.width, place.height});
  canvas.DrawText(text, {place.x, place.y + (place.height - text.Size().y) / 2});
}

void DrawButton(Canvas& canvas, Fonts& fonts, std::string_view label, const Rect& place, const Fill& fill) {
  canvas.DrawBox(place, {.fill = fill, .radius = 36, .shadow = {{0, 12}, 24, Rgb(0x000000, 0.28f)}});
  Write(canvas, fonts, label, place, {.size = 42, .weight = 800, .align = Align::Centre});
}

void DrawDialog(Canvas& canvas, Fonts& fonts) {
  constexpr Rect Place{70, 70, 940, 512};
  constexpr Rect Head{Place.x, Place.y, Place.width, 134};
  canvas.DrawBox(Place, {.fill = Rgb(0x1B2F4E), .radius = 48, .shadow = Deep});
  canvas.PushClip(Place, 48);
  canvas.DrawBox(Head, {.fill = {Rgb(0x345A90), Rgb(0x28477A)}});
  canvas.Pop();
  Write(canvas, fonts, "Leave the table?", Head, {.size = 48, .weight = 800, .align = Align::Centre});
  Write(canvas, fonts, "Your stake of <color=#FFC84A>500 chips</color> stays on the table.", {160, 250, 760, 130},
        {.align = Align::Centre, .lineHeight = 56, .isRich = true});
  DrawButton(canvas, fonts, "Leave", {124, 412, 400, 122}, {Rgb(0xFF8A80), Rgb(0xE5534B)});
  DrawButton(canvas, fonts, "Stay", {556, 412, 400, 122}, {Rgb(0x5FE08D), Rgb(0x2FC36B)});
}

int main() {
  auto screen = Screen::Offscreen(1080, 652);
  Fonts fonts;
  fonts.Add({{"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600},
             {"/usr/share/fonts/truetype/manrope/Manrope-ExtraBold.ttf", 800}});
  Renderer renderer(fonts);
  renderer.Begin(screen->Width(), screen->Height(), 1, Rgb(0x101E33));
  DrawDialog(renderer, fonts);
  renderer.End();
  Read(*screen).Save("dialog.png");
}
