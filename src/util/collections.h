#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "client.h"
#include "engine/core/random.h"
#include "engine/core/text.h"

namespace client {

/// At most `count` of the items, in any order.
template <class T>
std::vector<T> GetRandomItems(std::vector<T> items, int count) {
  Random().Shuffle(items);
  items.resize(static_cast<std::size_t>(std::clamp(count, 0, static_cast<int>(items.size()))));
  return items;
}

/// None if there are none.
template <class T>
const T* GetRandomItem(const std::vector<T>& items) {
  int index = items.empty() ? 0 : Random().Integer(0, static_cast<int>(items.size()));
  return items.empty() ? nullptr : &items[static_cast<std::size_t>(index)];
}

/// The items in another order, which is the same for all lists of this length.
template <class T>
std::vector<T> Shuffle(std::vector<T> items) {
  Random(0).Shuffle(items);
  return items;
}

/// The last `amount` - 1 items first, and behind them the others.
template <class T>
std::vector<T> WrapAround(std::vector<T> items, int amount) {
  if (!items.empty() && amount > 1) {
    auto steps = static_cast<std::ptrdiff_t>(static_cast<std::size_t>(amount - 1) % items.size());
    std::ranges::rotate(items, items.end() - steps);
  }
  return items;
}

/// Where the number is that passes and comes before all others that do. -1 if none passes.
template <class Passes, class Order>
int FindFirstIndex(const std::vector<int>& numbers, Passes passes, Order isBefore) {
  auto first = numbers.end();
  for (auto number = numbers.begin(); number != numbers.end(); ++number) {
    if (passes(*number) && (first == numbers.end() || isBefore(*number, *first))) {
      first = number;
    }
  }
  return first == numbers.end() ? -1 : static_cast<int>(first - numbers.begin());
}

template <class Passes>
int FindMaxIndex(const std::vector<int>& numbers, Passes passes) {
  return FindFirstIndex(numbers, passes, std::greater());
}

template <class Passes>
int FindMinIndex(const std::vector<int>& numbers, Passes passes) {
  return FindFirstIndex(numbers, passes, std::less());
}

/// The texts of all items, each with the separator behind it.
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
