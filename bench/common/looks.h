#pragma once

#include <array>
#include <map>
#include <string>

#include "engine/draw/canvas.h"
#include "engine/draw/picture.h"
#include "engine/draw/text.h"

namespace draw {

/// The colours of a button, from its top to the edge below it.
struct Tone {
  Colour top;
  Colour bottom;
  Colour edge;
};

/// The look of the client, drawn by hand for the gallery and the measurements.
class Looks {
 public:
  /// Takes the pictures from this folder.
  explicit Looks(const std::string& folder);

  Fonts& AllFonts() { return _fonts; }

  void DrawParts(Canvas& canvas);
  void DrawLobby(Canvas& canvas);
  void DrawSky(Canvas& canvas);
  void DrawSign(Canvas& canvas, std::string_view name, Point centre, float size, Colour colour = White);

 private:
  void Write(Canvas& canvas, std::string_view content, const Rect& room, const TextStyle& style,
             const TextEffect& effect = {});
  void DrawButton(Canvas& canvas, std::string_view label, const Rect& place, const Tone& tone, float size = 42);
  void DrawToggle(Canvas& canvas, Point corner, bool isOn);
  void DrawDialog(Canvas& canvas);
  void DrawHead(Canvas& canvas);
  void DrawOffers(Canvas& canvas);
  void DrawStake(Canvas& canvas);
  void DrawTables(Canvas& canvas);
  void DrawTabs(Canvas& canvas);

  Fonts _fonts;
  std::map<std::string, std::shared_ptr<const Picture>, std::less<>> _pictures;
};

/// A table in the lobby. It keeps its texts laid out, and their memory when it becomes another table.
class TableCard {
 public:
  static constexpr Point Size{488, 248};

  struct Player {
    const char* emoji = "";  // none: the seat is free
    Fill back;
  };

  void Set(Fonts& fonts, std::string_view stake, std::string_view rules, std::span<const Player> players, int felt);
  void Draw(Canvas& canvas, Looks& looks) const;

 private:
  static constexpr std::size_t MostSeats = 4;

  Text _stake;
  Text _rules;
  std::array<Text, MostSeats> _emoji;
  std::array<Fill, MostSeats> _backs;
  std::size_t _seatCount = 0;
  int _felt = 0;
};

}  // namespace draw
