#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "client.h"
#include "engine/core/random.h"
#include "engine/core/text.h"

namespace client {

/// Returns up to `count` random items.
template <class T>
std::vector<T> GetRandomItems(std::vector<T> items, int count) {
  Random().Shuffle(items);
  items.resize(static_cast<std::size_t>(std::clamp(count, 0, static_cast<int>(items.size()))));
  return items;
}

/// Returns null if `items` is empty.
template <class T>
const T* GetRandomItem(const std::vector<T>& items) {
  if (items.empty()) {
    return nullptr;
  }
  int index = Random().Integer(0, static_cast<int>(items.size()));
  return &items[static_cast<std::size_t>(index)];
}

/// Shuffles the items deterministically: lists of the same length are always shuffled in the same way.
template <class T>
std::vector<T> Shuffle(std::vector<T> items) {
  Random(0).Shuffle(items);
  return items;
}

/// Moves the last `amount` - 1 items to the front.
template <class T>
std::vector<T> WrapAround(std::vector<T> items, int amount) {
  if (!items.empty() && amount > 1) {
    auto steps = static_cast<std::ptrdiff_t>(static_cast<std::size_t>(amount - 1) % items.size());
    std::ranges::rotate(items, items.end() - steps);
  }
  return items;
}

/// Returns the index of the best number that satisfies `predicate`, or -1 if there is none.
template <class Predicate, class Order>
int FindBestIndex(const std::vector<int>& numbers, Predicate predicate, Order isBetter) {
  auto best = numbers.end();
  for (auto number = numbers.begin(); number != numbers.end(); ++number) {
    if (predicate(*number) && (best == numbers.end() || isBetter(*number, *best))) {
      best = number;
    }
  }
  return best == numbers.end() ? -1 : static_cast<int>(best - numbers.begin());
}

template <class Predicate>
int FindMaxIndex(const std::vector<int>& numbers, Predicate predicate) {
  return FindBestIndex(numbers, predicate, std::greater());
}

template <class Predicate>
int FindMinIndex(const std::vector<int>& numbers, Predicate predicate) {
  return FindBestIndex(numbers, predicate, std::less());
}

/// Converts the items to text and joins them. The separator also follows the last item.
template <class T>
std::string ArrayToString(const std::vector<T>& items, std::string_view separator = ", ") {
  std::string text;
  for (const T& item : items) {
    text += Format("{0}", {item});
    text += separator;
  }
  return text;
}

}  // namespace client
