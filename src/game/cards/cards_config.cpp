/*
 * Converts JSON lists of numbers to points and colours, with one shared check of their length.
 */
#include "cards_config.h"

#include <stdexcept>

namespace client {

namespace {

std::vector<float> ReadNumbers(const json::Reader& reader, std::size_t minCount) {
  std::vector<float> numbers;
  json::Read(reader, numbers);
  // Checked here because the callers access the numbers by index without a check of their own.
  if (numbers.size() < minCount) {
    reader.Fail("the list is too short");
  }
  return numbers;
}

}  // namespace

void Numbers::Read(const json::Reader& reader, draw::Point& value) {
  std::vector<float> numbers = ReadNumbers(reader, 2);
  value = {numbers[0], numbers[1]};
}

void Numbers::Read(const json::Reader& reader, draw::Colour& value) {
  std::vector<float> numbers = ReadNumbers(reader, 3);
  // Alpha is always 1, even if the list has a fourth number.
  value = {numbers[0], numbers[1], numbers[2], 1};
}

}  // namespace client
