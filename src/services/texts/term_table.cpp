/*
 * Parses a CSV table of translations and looks terms up by key and language. The text is split
 * into rows first, then the title row determines which column has the keys and which language each
 * other column holds. Translations are stored without the key column, so a position in `languages`
 * is also the position in each term's translations. Parse throws on a missing key column, an
 * unknown language or an empty key, so callers never get half a table.
 */
#include "term_table.h"

#include <algorithm>
#include <stdexcept>

#include "client.h"
#include "engine/core/text.h"
#include "languages.h"

namespace client {

namespace {

using Row = std::vector<std::string>;

/// Appends the text between `begin` and the closing quote to `field`, and returns the position of the closing quote.
/// Two consecutive quotes stand for one quote in the text.
std::size_t ReadQuotedField(std::string_view csv, std::size_t begin, std::string& field) {
  std::size_t i = begin;
  while (i < csv.size()) {
    if (csv[i] == '"') {
      // In "a""b" the middle pair yields one quote, giving a"b. At the end of the text substr
      // returns an empty view, so a final quote counts as closing.
      bool isEscapedQuote = csv.substr(i + 1, 1) == "\"";
      if (!isEscapedQuote) {
        break;
      }
      ++i;
    }
    field += csv[i];
    ++i;
  }
  // Without a closing quote this is the end of the text, which also ends the caller's loop.
  return i;
}

/// Splits CSV text into rows and fields. A quoted field can contain commas and line breaks.
std::vector<Row> ReadRows(std::string_view csv) {
  const Row emptyRow(1);  // has one empty field
  std::vector<Row> rows{emptyRow};
  for (std::size_t i = 0; i < csv.size(); ++i) {
    // Fetched anew for each character, because adding a field or row can invalidate the reference.
    std::string& field = rows.back().back();
    // A quote opens a quoted field only while the field is empty. In 5" it is ordinary text.
    if (csv[i] == '"' && field.empty()) {
      i = ReadQuotedField(csv, i + 1, field);
    } else if (csv[i] == ',') {
      rows.back().emplace_back();
    } else if (csv[i] == '\n' || csv[i] == '\r') {
      // Counting "\r\n" as two breaks would add an empty row, which Parse would reject for its
      // empty key.
      if (csv.substr(i, 2) == "\r\n") {
        ++i;
      }
      rows.push_back(emptyRow);
    } else {
      field += csv[i];
    }
  }
  // A line break at the end of the text leaves an empty row behind. Empty input also loses its
  // only row here, which lets Parse report it.
  if (rows.back() == emptyRow) {
    rows.pop_back();
  }
  return rows;
}

std::string FieldOf(const Row& row, std::size_t column) {
  // Rows can be shorter than the title row, and their missing fields count as empty translations.
  return std::string(column < row.size() ? Trim(row[column]) : "");
}

std::size_t FindKeyColumn(const Row& titles) {
  auto isKeyTitle = [](const std::string& title) {
    std::string name = ToLowerCase(Trim(title));
    return name == "key" || name == "keys" || name == "term" || name == "terms";
  };
  auto found = std::ranges::find_if(titles, isKeyTitle);
  if (found == titles.end()) {
    throw std::invalid_argument("Can't find keys column, must be named 'key', 'keys', 'term' or 'terms'");
  }
  return static_cast<std::size_t>(found - titles.begin());
}

/// Returns the language codes of all columns except the one with the keys.
std::vector<std::string> ReadLanguages(const Row& titles, std::size_t keyColumn) {
  std::vector<std::string> languages;
  for (std::size_t column = 0; column < titles.size(); ++column) {
    if (column == keyColumn) {
      continue;
    }
    std::string name = FieldOf(titles, column);
    std::optional<std::string> code = FindLanguage(name);
    if (!code) {
      throw std::invalid_argument("Can't find language '" + name + "'");
    }
    languages.push_back(*code);
  }
  return languages;
}

}  // namespace

TermTable TermTable::Parse(std::string_view csv) {
  std::vector<Row> rows = ReadRows(csv);
  if (rows.empty()) {
    throw std::invalid_argument("CSV is empty");
  }
  const Row& titles = rows[0];
  std::size_t keyColumn = FindKeyColumn(titles);
  TermTable table{.languages = ReadLanguages(titles, keyColumn)};
  if (table.languages.empty() || rows.size() < 2) {
    throw std::invalid_argument("CSV has no translations");
  }
  for (std::size_t i = 1; i < rows.size(); ++i) {
    // Find lowers its key in the same way, so lookups ignore case.
    std::string key = ToLowerCase(FieldOf(rows[i], keyColumn));
    if (key.empty()) {
      throw std::invalid_argument("Can't find term ''");
    }
    std::vector<std::string> translations;
    for (std::size_t column = 0; column < titles.size(); ++column) {
      // With the titles "en,key,ru", Russian is in CSV column 2 but at index 1 here and in
      // `languages`.
      if (column != keyColumn) {
        translations.push_back(FieldOf(rows[i], column));
      }
    }
    // If a key occurs twice, the first row wins.
    table.terms.try_emplace(std::move(key), std::move(translations));
  }
  return table;
}

const std::string* TermTable::Find(std::string_view key, std::size_t language) const {
  auto found = terms.find(ToLowerCase(key));
  // The pointer refers to text inside the table, so it must not be kept after the table is
  // replaced.
  return found == terms.end() || language >= found->second.size() ? nullptr : &found->second[language];
}

std::size_t TermTable::ColumnOf(std::string_view code) const {
  auto found = std::ranges::find(languages, code);
  // A language that the table lacks gets column 0, so its texts come from the first language.
  return found == languages.end() ? 0 : static_cast<std::size_t>(found - languages.begin());
}

}  // namespace client
