/*
 * Paints texts that keep being looked up into one texture, for later frames to use. Find gives a
 * text its entry, IsDue tells when to paint it, Keep makes room for the letters added since the
 * last kept text, and End paints them together and starts the next frame. Rows fill the texture as
 * a ring in which the oldest make way.
 */
#include "kept_texts.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "atlas.h"

namespace draw {
namespace {

constexpr int Size = Atlas::PageSize;    // the shader knows only one size
constexpr std::size_t MostLooks = 2039;  // a prime
constexpr std::uint64_t Patience = 8;    // frames until a text counts as one that stays, and between two paintings
constexpr std::uint64_t LeastStay = 60;  // frames; else texts that need more room would oust each other all the time

}  // namespace

KeptTexts::KeptTexts() : _texture(Size, Size, false), _entries(MostLooks) {
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

// Looks that share a slot compete for it. One last used in frame 10 can be replaced from frame 12
// on; before that, the other look gets null.
KeptTexts::Entry* KeptTexts::Find(std::uint64_t look) {
  Entry& entry = _entries[look % MostLooks];
  if (entry.look != look) {
    if (entry.lastFrame + 1 >= _frame) {
      return nullptr;
    }
    entry = {.look = look, .firstFrame = _frame};
  }
  entry.lastFrame = _frame;
  return &entry;
}

// What was kept in this frame is painted only in End, and a row below _firstRow is gone.
bool KeptTexts::HasPicture(const Entry& entry) const {
  return entry.keptFrame != 0 && entry.keptFrame != _frame && entry.row >= _firstRow;
}

bool KeptTexts::IsDue(const Entry& entry) const {
  return entry.firstFrame + Patience <= _frame && _lastPainting + Patience <= _frame && entry.keptFrame != _frame;
}

void KeptTexts::Keep(Entry& entry, Point plane) {
  auto letters = std::span(_letters).subspan(_kept);
  if (letters.empty()) {
    return;
  }
  Point begin = letters.front().corners.front().pixel;
  Point end = begin;
  for (const Letter& letter : letters) {
    const Point& first = letter.corners.front().pixel;
    const Point& last = letter.corners.back().pixel;
    begin = {std::min(begin.x, first.x), std::min(begin.y, first.y)};
    end = {std::max(end.x, last.x), std::max(end.y, last.y)};
  }
  // Moving by whole pixels keeps each letter's fraction of a pixel.
  begin = {std::floor(begin.x), std::floor(begin.y)};
  entry.place = {begin.x - plane.x, begin.y - plane.y, std::ceil(end.x - begin.x), std::ceil(end.y - begin.y)};
  if (!FindRoom(entry)) {
    entry.firstFrame = _frame;  // another time
    _letters.resize(_kept);
    return;
  }
  for (Letter& letter : letters) {
    for (Painter::Corner& corner : letter.corners) {
      corner.pixel = corner.pixel - begin + entry.source;
    }
  }
  _kept = _letters.size();
  entry.keptFrame = _frame;
}

bool KeptTexts::FindRoom(Entry& entry) {
  int width = static_cast<int>(entry.place.width);
  int height = static_cast<int>(entry.place.height);
  if (width > Size || height > Size) {
    return false;
  }
  // A text 20 high takes rows 20 to 30 high, so it does not waste higher ones.
  auto fits = [&](const Row& row) {
    return row.width + width <= Size && height <= row.height && row.height <= height + height / 2;
  };
  auto row = std::ranges::find_if(_rows, fits);
  if (row == _rows.end()) {
    if (!AddRow(height)) {
      return false;
    }
    row = std::prev(_rows.end());
  }
  // Counts removed rows too, so it stays right when others leave at the front.
  entry.row = _firstRow + static_cast<std::uint64_t>(row - _rows.begin());
  entry.source = {static_cast<float>(row->width), static_cast<float>(row->begin % Size)};
  row->width += width;
  row->lastFrame = _frame;
  return true;
}

bool KeptTexts::AddRow(int height) {
  // Runs on past Size; the remainder is the place in the texture. If Size were 1000, a row 80 high
  // after 1950 would start at 2000, as none may wrap around.
  std::uint64_t begin = _rows.empty() ? 0 : _rows.back().End();
  if (begin % Size + static_cast<std::uint64_t>(height) > Size) {
    begin += Size - begin % Size;
  }
  Row row{begin, _frame, height};
  // In that example the row ends at 2080 and ousts those that begin before 1080.
  while (!_rows.empty() && _rows.front().begin + Size < row.End()) {
    // What it took in this frame is still to be painted there.
    if (_rows.front().frame + LeastStay > _frame || _rows.front().lastFrame == _frame) {
      return false;
    }
    _rows.pop_front();
    ++_firstRow;
  }
  _rows.push_back(row);
  return true;
}

void KeptTexts::End(Painter& painter, GLuint atlas, bool hasLetters) {
  if (!_letters.empty()) {
    if (hasLetters) {
      Paint(painter, atlas);
    } else {
      // Nothing was painted, so this makes HasPicture false for all rows given out so far.
      _firstRow += _rows.size();
      _rows.clear();
    }
    _letters.clear();
    _kept = 0;
    _lastPainting = _frame;
  }
  ++_frame;
}

void KeptTexts::Paint(Painter& painter, GLuint atlas) {
  Painter::Ground screen = painter.GetGround();
  painter.SetTexts(0);
  painter.SetGround({_texture.Framebuffer(), Size, Size, true});
  for (const Row& row : _rows) {
    // Older rows hold pictures. A new one is cleaned over its full width, so texts can join it
    // later without cleaning.
    if (row.frame == _frame) {
      painter.Clean({0, static_cast<float>(row.begin % Size), Size, static_cast<float>(row.height)});
    }
  }
  for (const Letter& letter : _letters) {
    if (painter.IsFull()) {
      painter.Flush(atlas);
    }
    painter.Add(letter.shape, letter.corners, 0);
  }
  painter.Flush(atlas);
  painter.SetGround(screen);
}

}  // namespace draw
