#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// The translations into all languages, by key.
struct TermTable {
  /// Parses a CSV table with a column of keys and one column per language. Language columns can have any title that
  /// FindLanguage accepts. Throws std::invalid_argument if the table is invalid.
  static TermTable Parse(std::string_view csv);

  /// Returns null if the key is unknown. `language` is a column index.
  const std::string* Find(std::string_view key, std::size_t language) const;

  /// Returns the column of a language, or the first one if it is missing.
  std::size_t ColumnOf(std::string_view code) const;

  std::vector<std::string> languages;                                  // codes, by column
  std::map<std::string, std::vector<std::string>, std::less<>> terms;  // by lower-case key
};

}  // namespace client
