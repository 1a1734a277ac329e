#include "changes.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace draw {
namespace {

constexpr std::size_t MostParts = 8;
constexpr std::size_t MostFrames = 3;  // which a window may have at once
constexpr float Worth = 64 * 64;       // so many pixels cost as much as another part

float Area(const Rect& rect) { return rect.width * rect.height; }

/// What lies close together becomes one part.
void Add(std::vector<Rect>& parts, Rect place) {
  auto holds = [&](const Rect& part) { return Unite(part, place) == part; };
  if (place.width <= 0 || place.height <= 0 || std::ranges::any_of(parts, holds)) {
    return;
  }
  for (std::size_t i = 0; i < parts.size();) {
    Rect both = Unite(parts[i], place);
    if (Area(both) <= Area(parts[i]) + Area(place) + Worth || parts.size() == MostParts) {
      place = both;
      parts.erase(parts.begin() + static_cast<std::ptrdiff_t>(i));
      i = 0;
    } else {
      ++i;
    }
  }
  parts.push_back(place);
}

/// What is left of the parts around a place in which nobody sees them. If there were too many then, they stay as they
/// are.
std::vector<Rect> Around(const std::vector<Rect>& parts, const Rect& hidden) {
  std::vector<Rect> left;
  for (const Rect& part : parts) {
    Rect inner = Intersect(part, hidden);
    if (Area(inner) <= Worth) {
      left.push_back(part);
      continue;
    }
    for (const Rect& side :
         {Rect{part.x, part.y, part.width, inner.y - part.y}, Rect{part.x, inner.y, inner.x - part.x, inner.height},
          Rect{inner.Right(), inner.y, part.Right() - inner.Right(), inner.height},
          Rect{part.x, inner.Bottom(), part.width, part.Bottom() - inner.Bottom()}}) {
      if (side.width > 0 && side.height > 0) {
        left.push_back(side);
      }
    }
  }
  return left.size() <= MostParts ? left : parts;
}

}  // namespace

std::vector<Rect> Changes::Find(std::vector<Mark> marks, int age) {
  Parts parts = Compare(marks);
  if (parts.empty()) {
    return parts;
  }
  _last = std::move(marks);
  _former.push_front(parts);
  _former.resize(std::min(_former.size(), MostFrames));
  auto missed = static_cast<std::size_t>(age);
  if (missed == 0 || missed > _former.size()) {
    return {_last.front().place};
  }
  for (std::size_t i = 1; i < missed; ++i) {
    for (const Rect& part : _former[i]) {
      Add(parts, part);
    }
  }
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
  auto [firstBefore, firstNow] = std::ranges::mismatch(_last, marks, isSame);
  _same = static_cast<std::size_t>(firstNow - marks.begin());
  std::size_t before = _same;
  std::size_t beforeEnd = _last.size();
  std::size_t nowEnd = marks.size();
  while (beforeEnd > before && nowEnd > _same && isSame(_last[beforeEnd - 1], marks[nowEnd - 1])) {
    --beforeEnd;
    --nowEnd;
  }
  Note(before, beforeEnd);
  Parts parts;
  auto removeUntil = [&](std::size_t end) {
    for (; before < end; ++before) {
      Add(parts, _last[before].place);
    }
  };
  for (std::size_t now = _same; now < nowEnd; ++now) {
    std::size_t found = _places[PlaceOf(marks[now].look)];  // counted from 1
    if (found <= before) {
      Add(parts, marks[now].place);
    } else {
      removeUntil(found - 1);
      ++before;
    }
  }
  removeUntil(beforeEnd);
  for (std::size_t above = nowEnd; above < marks.size(); ++above) {
    if (Area(marks[above].hidden) > Worth) {
      parts = Around(parts, marks[above].hidden);
    }
  }
  return parts;
}

/// Each has the first free place from where its look leads. Of those that look the same, the first counts.
void Changes::Note(std::size_t begin, std::size_t end) {
  _places.assign(std::bit_ceil(2 * (end - begin) + 1), 0);
  for (std::size_t i = begin; i < end; ++i) {
    std::uint32_t& place = _places[PlaceOf(_last[i].look)];
    place = place == 0 ? static_cast<std::uint32_t>(i + 1) : place;
  }
}

std::size_t Changes::PlaceOf(std::uint64_t look) const {
  std::size_t last = _places.size() - 1;  // a power of two less one
  std::size_t place = look & last;
  while (_places[place] != 0 && _last[_places[place] - 1].look != look) {
    place = (place + 1) & last;
  }
  return place;
}

}  // namespace draw
