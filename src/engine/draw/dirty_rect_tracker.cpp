#include "dirty_rect_tracker.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace draw {
namespace {

constexpr std::size_t MaxDirtyRects = 8;
constexpr std::size_t MaxBuffers = 3;          // that a window may cycle through
constexpr float RectOverheadPixels = 64 * 64;  // painting another rect costs as much as this many pixels

float Area(const Rect& rect) { return rect.width * rect.height; }

/// Adds a rect. Merges it with others if that is cheaper than painting them separately.
void AddRect(std::vector<Rect>& dirtyRects, Rect rect) {
  auto contains = [&](const Rect& part) { return Unite(part, rect) == part; };
  if (rect.width <= 0 || rect.height <= 0 || std::ranges::any_of(dirtyRects, contains)) {
    return;
  }
  for (std::size_t i = 0; i < dirtyRects.size();) {
    Rect merged = Unite(dirtyRects[i], rect);
    if (Area(merged) <= Area(dirtyRects[i]) + Area(rect) + RectOverheadPixels || dirtyRects.size() == MaxDirtyRects) {
      rect = merged;
      dirtyRects.erase(dirtyRects.begin() + static_cast<std::ptrdiff_t>(i));
      i = 0;
    } else {
      ++i;
    }
  }
  dirtyRects.push_back(rect);
}

/// Removes the area that `opaqueRect` hides. If that would split the rects into too many, returns them unchanged.
std::vector<Rect> SubtractRect(const std::vector<Rect>& dirtyRects, const Rect& opaqueRect) {
  std::vector<Rect> remaining;
  for (const Rect& rect : dirtyRects) {
    Rect overlap = Intersect(rect, opaqueRect);
    if (Area(overlap) <= RectOverheadPixels) {
      remaining.push_back(rect);
      continue;
    }
    for (const Rect& side : {Rect{rect.x, rect.y, rect.width, overlap.y - rect.y},
                             Rect{rect.x, overlap.y, overlap.x - rect.x, overlap.height},
                             Rect{overlap.Right(), overlap.y, rect.Right() - overlap.Right(), overlap.height},
                             Rect{rect.x, overlap.Bottom(), rect.width, rect.Bottom() - overlap.Bottom()}}) {
      if (side.width > 0 && side.height > 0) {
        remaining.push_back(side);
      }
    }
  }
  return remaining.size() <= MaxDirtyRects ? remaining : dirtyRects;
}

}  // namespace

std::vector<Rect> DirtyRectTracker::Update(std::vector<DrawnItem> items, int bufferAge) {
  Rects dirtyRects = Compare(items);
  if (dirtyRects.empty()) {
    return dirtyRects;
  }
  _lastItems = std::move(items);
  _previousDirtyRects.push_front(dirtyRects);
  _previousDirtyRects.resize(std::min(_previousDirtyRects.size(), MaxBuffers));
  auto missedFrames = static_cast<std::size_t>(bufferAge);
  if (missedFrames == 0 || missedFrames > _previousDirtyRects.size()) {
    return {_lastItems.front().bounds};
  }
  for (std::size_t i = 1; i < missedFrames; ++i) {
    for (const Rect& rect : _previousDirtyRects[i]) {
      AddRect(dirtyRects, rect);
    }
  }
  return dirtyRects;
}

void DirtyRectTracker::Reset() {
  _lastItems.clear();
  _unchangedCount = 0;
  _previousDirtyRects.clear();
}

/// Compares the old and the new items in order. Items that exist on one side only are dirty, and so are those that were
/// moved above or below others.
DirtyRectTracker::Rects DirtyRectTracker::Compare(const std::vector<DrawnItem>& items) {
  auto isSame = [](const DrawnItem& a, const DrawnItem& b) { return a.hash == b.hash; };
  auto [oldMismatch, newMismatch] = std::ranges::mismatch(_lastItems, items, isSame);
  _unchangedCount = static_cast<std::size_t>(newMismatch - items.begin());
  std::size_t oldIndex = _unchangedCount;
  std::size_t oldEnd = _lastItems.size();
  std::size_t newEnd = items.size();
  while (oldEnd > oldIndex && newEnd > _unchangedCount && isSame(_lastItems[oldEnd - 1], items[newEnd - 1])) {
    --oldEnd;
    --newEnd;
  }
  IndexLastItems(oldIndex, oldEnd);
  Rects dirtyRects;
  auto addRemovedUntil = [&](std::size_t end) {
    for (; oldIndex < end; ++oldIndex) {
      AddRect(dirtyRects, _lastItems[oldIndex].bounds);
    }
  };
  for (std::size_t newIndex = _unchangedCount; newIndex < newEnd; ++newIndex) {
    std::size_t oldPosition = _hashTable[FindHashSlot(items[newIndex].hash)];  // index + 1, or 0 if there is none
    if (oldPosition <= oldIndex) {
      AddRect(dirtyRects, items[newIndex].bounds);
    } else {
      addRemovedUntil(oldPosition - 1);
      ++oldIndex;
    }
  }
  addRemovedUntil(oldEnd);
  for (std::size_t index = newEnd; index < items.size(); ++index) {
    if (Area(items[index].opaqueRect) > RectOverheadPixels) {
      dirtyRects = SubtractRect(dirtyRects, items[index].opaqueRect);
    }
  }
  return dirtyRects;
}

/// Fills the hash table with this range of _lastItems. Of items with the same hash, only the first is stored.
void DirtyRectTracker::IndexLastItems(std::size_t begin, std::size_t end) {
  _hashTable.assign(std::bit_ceil(2 * (end - begin) + 1), 0);
  for (std::size_t i = begin; i < end; ++i) {
    std::uint32_t& slot = _hashTable[FindHashSlot(_lastItems[i].hash)];
    slot = slot == 0 ? static_cast<std::uint32_t>(i + 1) : slot;
  }
}

std::size_t DirtyRectTracker::FindHashSlot(std::uint64_t hash) const {
  std::size_t mask = _hashTable.size() - 1;  // the size is a power of two
  std::size_t slot = hash & mask;
  while (_hashTable[slot] != 0 && _lastItems[_hashTable[slot] - 1].hash != hash) {
    slot = (slot + 1) & mask;
  }
  return slot;
}

}  // namespace draw
