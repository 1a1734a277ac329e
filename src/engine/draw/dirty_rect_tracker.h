#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <vector>

#include "canvas.h"

namespace draw {

/// Finds the areas of a frame that look different from earlier frames, by comparing everything that was drawn.
class DirtyRectTracker {
 public:
  /// The background or a drawn quad. Items with the same hash look the same.
  struct DrawnItem {
    std::uint64_t hash;
    Rect bounds;        // of the visible part
    Rect opaqueRect{};  // hides everything behind it
  };

  /// Returns the areas to repaint in a buffer that was last painted `bufferAge` frames ago. The areas may overlap. If
  /// `bufferAge` is 0, the content of the buffer is unknown, so the whole frame is returned. If the frame looks the
  /// same as the last one, returns nothing and does not count it as a frame.
  std::vector<Rect> Update(std::vector<DrawnItem> items, int bufferAge);

  /// The index of the first item that changed in the last frame, or the number of items if none did.
  std::size_t FirstChangedIndex() const { return _firstChangedIndex; }

  /// Forgets the previous frames, so that the next one is repainted completely.
  void Reset();

 private:
  using Rects = std::vector<Rect>;

  Rects FindDirtyRects(const std::vector<DrawnItem>& items);
  Rects CompareItems(std::size_t oldBegin, std::size_t oldEnd, std::span<const DrawnItem> items);
  void IndexLastItems(std::size_t begin, std::size_t end);
  std::size_t FindHashSlot(std::uint64_t hash) const;

  std::vector<DrawnItem> _lastItems;
  std::vector<std::uint32_t> _hashTable;  // indices into _lastItems; std::unordered_map would allocate each one
  std::size_t _firstChangedIndex = 0;
  std::deque<Rects> _recentDirtyRects;  // one per frame, newest first
};

}  // namespace draw
