#include "changes.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

namespace draw {
namespace {

constexpr std::size_t MostParts = 8;
constexpr std::size_t MostFrames = 3;  // which a window may have at once
constexpr float Worth = 64 * 64;       // so many pixels cost as much as another part

float Size(const Rect& rect) { return rect.width * rect.height; }

/// What lies close together becomes one part.
void Add(std::vector<Rect>& parts, Rect place) {
  if (place.width <= 0 || place.height <= 0) {
    return;
  }
  for (std::size_t i = 0; i < parts.size();) {
    Rect both = Unite(parts[i], place);
    if (Size(both) <= Size(parts[i]) + Size(place) + Worth || parts.size() == MostParts) {
      place = both;
      parts.erase(parts.begin() + static_cast<std::ptrdiff_t>(i));
      i = 0;
    } else {
      ++i;
    }
  }
  parts.push_back(place);
}

}  // namespace

std::vector<Rect> Changes::Find(std::vector<Mark> marks, int age) {
  Parts parts = Compare(marks);
  if (parts.empty()) {
    return parts;
  }
  _last = std::move(marks);
  _former.push_front(parts);
  auto missed = static_cast<std::size_t>(age);
  if (missed == 0 || missed > _former.size()) {
    return {_last.front().place};
  }
  for (std::size_t i = 1; i < missed; ++i) {
    for (const Rect& part : _former[i]) {
      Add(parts, part);
    }
  }
  _former.resize(std::min(_former.size(), MostFrames));
  return parts;
}

void Changes::Forget() {
  _last.clear();
  _same = 0;
  _former.clear();
}

/// What was there and what is there now are gone through together. What is found only on one side has changed, and so
/// has what lies behind something now that it covered before.
Changes::Parts Changes::Compare(const std::vector<Mark>& marks) {
  auto isSame = [](const Mark& a, const Mark& b) { return a.look == b.look; };
  auto [before, now] = std::ranges::mismatch(_last, marks, isSame);
  _same = static_cast<std::size_t>(now - marks.begin());
  auto beforeEnd = _last.end();
  auto nowEnd = marks.end();
  while (beforeEnd != before && nowEnd != now && isSame(beforeEnd[-1], nowEnd[-1])) {
    --beforeEnd;
    --nowEnd;
  }
  std::unordered_map<std::uint64_t, decltype(before)> known;
  for (auto mark = before; mark != beforeEnd; ++mark) {
    known.emplace(mark->look, mark);
  }
  Parts parts;
  auto removeUntil = [&](auto end) {
    for (; before != end; ++before) {
      Add(parts, before->place);
    }
  };
  for (; now != nowEnd; ++now) {
    auto found = known.find(now->look);
    if (found == known.end() || found->second < before) {
      Add(parts, now->place);
    } else {
      removeUntil(found->second);
      ++before;
    }
  }
  removeUntil(beforeEnd);
  return parts;
}

}  // namespace draw
