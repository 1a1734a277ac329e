#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// All texts by their keys, in several languages.
struct TermTable {
  /// Reads comma-separated values: a column with the keys, and one for each language under any of its names. Throws
  /// std::invalid_argument for what is no such table.
  static TermTable Parse(std::string_view csv);

  /// None if there is no such key. `language` is a column.
  const std::string* Find(std::string_view key, std::size_t language) const;

  /// The column of a language, or the first one.
  std::size_t ColumnOf(std::string_view code) const;

  std::vector<std::string> languages;                                  // codes, by column
  std::map<std::string, std::vector<std::string>, std::less<>> terms;  // by the key in small letters
};

}  // namespace client
