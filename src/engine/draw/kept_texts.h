#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "painter.h"
#include "texture.h"

namespace draw {

/// Texts that have looked the same for some frames, each as one picture: that costs much less than its letters. They
/// lie in rows on one texture. When it is full, the oldest rows make way.
class KeptTexts {
 public:
  struct Entry {
    std::uint64_t look = 0;
    std::uint64_t firstFrame = 0;
    std::uint64_t lastFrame = 0;
    std::uint64_t keptFrame = 0;  // in which its picture is painted
    std::uint64_t row = 0;
    Rect place;    // of the picture, in whole pixels from where the plane of the text begins
    Point source;  // where it lies on the texture
  };

  KeptTexts();

  /// Begins a frame. Another renderer may have drawn since the last one.
  void Begin(Painter& painter) { painter.SetTexts(_texture.Id()); }

  /// What is known of texts that look like this. Gives none if others take its place.
  Entry* Find(std::uint64_t look);

  bool HasPicture(const Entry& entry) const;

  /// Whether it is time to draw all its letters for a picture: Add each of them, then Keep.
  bool IsDue(const Entry& entry) const;
  void Add(const Painter::Shape& shape, const Painter::Corners& corners) { _letters.push_back({shape, corners}); }
  void Keep(Entry& entry, Point plane);

  /// Ends the frame. What was kept in it has its picture from the next one on, if its letters are still in the atlas.
  void End(Painter& painter, GLuint atlas, bool hasLetters);

 private:
  struct Letter {
    Painter::Shape shape;
    Painter::Corners corners;
  };

  struct Row {
    std::uint64_t begin;  // counted on from one filling of the texture to the next
    std::uint64_t frame;  // in which it began
    int height;
    int width = 0;                // of what is in it
    std::uint64_t lastFrame = 0;  // in which it took a text

    std::uint64_t End() const { return begin + static_cast<std::uint64_t>(height); }
  };

  bool FindRoom(Entry& entry);
  bool AddRow(int height);
  void Paint(Painter& painter, GLuint atlas);

  Texture _texture;
  std::vector<Entry> _entries;  // each has one place, by its look
  std::uint64_t _frame = 2;     // none of what is known has been seen in the last one
  std::uint64_t _lastPainting = 0;
  std::deque<Row> _rows;
  std::uint64_t _firstRow = 0;  // the number of the first of them
  std::vector<Letter> _letters;
  std::size_t _kept = 0;  // of these letters
};

}  // namespace draw
