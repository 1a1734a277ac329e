#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "canvas.h"

namespace draw {

/// Finds where a frame looks other than those before it, by all that was drawn in them.
class Changes {
 public:
  /// One thing that is drawn. What looks the same has the same number, and as good as nothing else has it.
  struct Mark {
    std::uint64_t look;
    Rect place;     // outside, nothing of it is to be seen
    Rect hidden{};  // here, nothing below it is to be seen
  };

  /// The parts that have changed since the frame that was shown so many times ago. Gives none if there is no difference
  /// to the last one, which is then still the last one. They may overlap.
  std::vector<Rect> Find(std::vector<Mark> marks, int age);

  /// How many things at the beginning of the last frame looked as in the one before it.
  std::size_t Same() const { return _same; }

  /// Says that the frame is not known: all of the next one is new.
  void Forget();

 private:
  using Parts = std::vector<Rect>;

  Parts Compare(const std::vector<Mark>& marks);
  void Note(std::size_t begin, std::size_t end);
  std::size_t PlaceOf(std::uint64_t look) const;

  std::vector<Mark> _last;
  std::vector<std::uint32_t> _places;  // where something is among these, counted from 1, by its look
  std::size_t _same = 0;
  std::deque<Parts> _former;  // of the frames before it, the latest first
};

}  // namespace draw
