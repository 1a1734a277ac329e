#include "dirty_rect_tracker.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <utility>

namespace draw {
namespace {

constexpr std::uint32_t NoItem = std::numeric_limits<std::uint32_t>::max();  // in free slots of the hash table
constexpr std::size_t MaxDirtyRects = 8;
constexpr std::size_t MaxBufferAge = 3;        // older buffers are repainted completely
constexpr float RectOverheadPixels = 64 * 64;  // painting another rect costs as much as this many pixels

float Area(const Rect& rect) { return rect.width * rect.height; }

/// Adds a rect. Merges it with others if that is cheaper than painting them separately, or if there are too many.
void AddRect(std::vector<Rect>& dirtyRects, Rect rect) {
  auto containsRect = [&](const Rect& other) { return Unite(other, rect) == other; };
  if (rect.IsEmpty() || std::ranges::any_of(dirtyRects, containsRect)) {
    return;
  }
  for (std::size_t i = 0; i < dirtyRects.size();) {
    Rect merged = Unite(dirtyRects[i], rect);
    bool isMergingCheaper = Area(merged) <= Area(dirtyRects[i]) + Area(rect) + RectOverheadPixels;
    if (isMergingCheaper || dirtyRects.size() == MaxDirtyRects) {
      rect = merged;
      dirtyRects.erase(dirtyRects.begin() + static_cast<std::ptrdiff_t>(i));
      i = 0;  // the larger rect may be worth merging with rects that were skipped
    } else {
      ++i;
    }
  }
  dirtyRects.push_back(rect);
}

/// Removes the area hidden by `opaqueRect` from the dirty rects. Returns them unchanged if this would split them into
/// too many parts.
std::vector<Rect> SubtractRect(const std::vector<Rect>& dirtyRects, const Rect& opaqueRect) {
  std::vector<Rect> remaining;
  for (const Rect& rect : dirtyRects) {
    Rect overlap = Intersect(rect, opaqueRect);
    if (Area(overlap) <= RectOverheadPixels) {
      remaining.push_back(rect);
      continue;
    }
    Rect above{rect.x, rect.y, rect.width, overlap.y - rect.y};
    Rect left{rect.x, overlap.y, overlap.x - rect.x, overlap.height};
    Rect right{overlap.Right(), overlap.y, rect.Right() - overlap.Right(), overlap.height};
    Rect below{rect.x, overlap.Bottom(), rect.width, rect.Bottom() - overlap.Bottom()};
    for (const Rect& side : {above, left, right, below}) {
      if (!side.IsEmpty()) {
        remaining.push_back(side);
      }
    }
  }
  return remaining.size() <= MaxDirtyRects ? remaining : dirtyRects;
}

}  // namespace

std::vector<Rect> DirtyRectTracker::Update(std::vector<DrawnItem> items, int bufferAge) {
  Rects dirtyRects = FindDirtyRects(items);
  if (dirtyRects.empty()) {
    return {};  // this frame is not shown, so the buffers do not age
  }
  _lastItems = std::move(items);
  _recentDirtyRects.push_front(dirtyRects);
  _recentDirtyRects.resize(std::min(_recentDirtyRects.size(), MaxBufferAge));
  auto age = static_cast<std::size_t>(bufferAge);
  bool isBufferContentKnown = age > 0 && age <= _recentDirtyRects.size();
  if (!isBufferContentKnown) {
    const DrawnItem& background = _lastItems.front();
    return {background.bounds};
  }
  for (std::size_t framesAgo = 1; framesAgo < age; ++framesAgo) {
    for (const Rect& rect : _recentDirtyRects[framesAgo]) {
      AddRect(dirtyRects, rect);
    }
  }
  return dirtyRects;
}

void DirtyRectTracker::Reset() {
  _lastItems.clear();
  _firstChangedIndex = 0;
  _recentDirtyRects.clear();
}

/// Returns the areas in which these items look different from those of the last frame.
DirtyRectTracker::Rects DirtyRectTracker::FindDirtyRects(const std::vector<DrawnItem>& items) {
  auto isSame = [](const DrawnItem& a, const DrawnItem& b) { return a.hash == b.hash; };
  auto firstChange = std::ranges::mismatch(_lastItems, items, isSame).in2;
  _firstChangedIndex = static_cast<std::size_t>(firstChange - items.begin());
  std::size_t oldEnd = _lastItems.size();
  std::size_t end = items.size();
  while (oldEnd > _firstChangedIndex && end > _firstChangedIndex && isSame(_lastItems[oldEnd - 1], items[end - 1])) {
    --oldEnd;
    --end;
  }
  auto changedItems = std::span(items).subspan(_firstChangedIndex, end - _firstChangedIndex);
  Rects dirtyRects = CompareItems(_firstChangedIndex, oldEnd, changedItems);
  for (const DrawnItem& itemOnTop : std::span(items).subspan(end)) {
    if (Area(itemOnTop.opaqueRect) > RectOverheadPixels) {
      dirtyRects = SubtractRect(dirtyRects, itemOnTop.opaqueRect);
    }
  }
  return dirtyRects;
}

/// Compares a range of items from the last frame with the items that replace it. An item is dirty if it was added or
/// removed, or if it was moved in front of or behind other items.
DirtyRectTracker::Rects DirtyRectTracker::CompareItems(std::size_t oldBegin, std::size_t oldEnd,
                                                       std::span<const DrawnItem> items) {
  IndexLastItems(oldBegin, oldEnd);
  Rects dirtyRects;
  std::size_t oldIndex = oldBegin;
  auto addSkippedItems = [&](std::size_t begin, std::size_t end) {
    for (std::size_t i = begin; i < end; ++i) {
      AddRect(dirtyRects, _lastItems[i].bounds);
    }
  };
  for (const DrawnItem& item : items) {
    std::uint32_t matchingIndex = _hashTable[FindHashSlot(item.hash)];
    bool isNew = matchingIndex == NoItem;
    bool wasMoved = matchingIndex < oldIndex;
    if (isNew || wasMoved) {
      AddRect(dirtyRects, item.bounds);
    } else {
      addSkippedItems(oldIndex, matchingIndex);
      oldIndex = matchingIndex + 1;
    }
  }
  addSkippedItems(oldIndex, oldEnd);
  return dirtyRects;
}

/// Fills the hash table with this range of _lastItems. If several items have the same hash, stores only the first. The
/// others count as changed, which only costs some unnecessary painting.
void DirtyRectTracker::IndexLastItems(std::size_t begin, std::size_t end) {
  _hashTable.assign(std::bit_ceil(2 * (end - begin) + 1), NoItem);
  for (std::size_t i = begin; i < end; ++i) {
    std::uint32_t& slot = _hashTable[FindHashSlot(_lastItems[i].hash)];
    if (slot == NoItem) {
      slot = static_cast<std::uint32_t>(i);
    }
  }
}

std::size_t DirtyRectTracker::FindHashSlot(std::uint64_t hash) const {
  std::size_t mask = _hashTable.size() - 1;  // the size is a power of two
  std::size_t slot = hash & mask;
  while (_hashTable[slot] != NoItem && _lastItems[_hashTable[slot]].hash != hash) {
    slot = (slot + 1) & mask;
  }
  return slot;
}

}  // namespace draw
