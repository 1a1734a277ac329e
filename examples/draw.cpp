// How to use engine/draw: draws a dialog and saves it as a picture. Screens are usually built from templates, as in
// ui.cpp, which make the same calls.

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"

using namespace draw;

constexpr Shadow DialogShadow{{0, 20}, 48, Rgb(0x000000, 0.35f)};

/// Centres text vertically. `style` has to centre its lines.
void DrawCentredText(Canvas& canvas, Fonts& fonts, std::string_view content, const Rect& rect, const TextStyle& style) {
  Text text(fonts, content, style, {rect.width, rect.height});
  canvas.DrawText(text, {rect.x, rect.y + (rect.height - text.Size().y) / 2});
}

void DrawButton(Canvas& canvas, Fonts& fonts, std::string_view label, const Rect& rect, const Fill& fill) {
  canvas.DrawBox(rect, {.fill = fill, .radius = 36, .shadow = {{0, 12}, 24, Rgb(0x000000, 0.28f)}});
  DrawCentredText(canvas, fonts, label, rect, {.size = 42, .weight = 800, .align = Align::Centre});
}

void DrawDialog(Canvas& canvas, Fonts& fonts) {
  constexpr Rect DialogRect{70, 70, 940, 512};
  constexpr Rect HeaderRect{DialogRect.x, DialogRect.y, DialogRect.width, 134};
  canvas.DrawBox(DialogRect, {.fill = Rgb(0x1B2F4E), .radius = 48, .shadow = DialogShadow});
  canvas.PushClip(DialogRect, 48);  // gives the header the dialog's rounded corners
  canvas.DrawBox(HeaderRect, {.fill = {Rgb(0x345A90), Rgb(0x28477A)}});
  canvas.Pop();
  DrawCentredText(canvas, fonts, "Leave the table?", HeaderRect, {.size = 48, .weight = 800, .align = Align::Centre});
  DrawCentredText(canvas, fonts, "Your bet of <color=#FFC84A>500 chips</color> stays on the table.",
                  {160, 250, 760, 130}, {.align = Align::Centre, .lineHeight = 56, .isRich = true});
  DrawButton(canvas, fonts, "Leave", {124, 412, 400, 122}, {Rgb(0xFF8A80), Rgb(0xE5534B)});
  DrawButton(canvas, fonts, "Stay", {556, 412, 400, 122}, {Rgb(0x5FE08D), Rgb(0x2FC36B)});
}

int main() {
  auto screen = Screen::CreateOffscreen(1080, 652);  // needs no window
  Fonts fonts;
  fonts.AddFamily({{"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600},
                   {"/usr/share/fonts/truetype/manrope/Manrope-ExtraBold.ttf", 800}});
  Renderer renderer(fonts);
  renderer.Begin(screen->Width(), screen->Height(), 1, Rgb(0x101E33));
  DrawDialog(renderer, fonts);
  renderer.End();
  TakeScreenshot(*screen).Save("dialog.png");
}
