#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// The translations of all texts into all languages.
struct TermTable {
  /// Parses a CSV table with one column for the keys and one for each language. The title of a language column can be
  /// any name that FindLanguage accepts. Throws std::invalid_argument if the table is invalid.
  static TermTable Parse(std::string_view csv);

  /// Returns a translation, or null if the key is unknown. `language` is an index into `languages`.
  const std::string* Find(std::string_view key, std::size_t language) const;

  /// Returns the index of a language in `languages`, or 0 if the language is missing.
  std::size_t ColumnOf(std::string_view code) const;

  std::vector<std::string> languages;                                  // codes, by column
  std::map<std::string, std::vector<std::string>, std::less<>> terms;  // by lower-case key
};

}  // namespace client
