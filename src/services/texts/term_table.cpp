#include "term_table.h"

#include <algorithm>
#include <stdexcept>

#include "client.h"
#include "engine/core/text.h"
#include "languages.h"

namespace client {

namespace {

using Row = std::vector<std::string>;

/// Splits CSV text into rows and fields. A quoted field can contain commas and line breaks; two consecutive quotes
/// inside it mean one quote.
std::vector<Row> ReadRows(std::string_view csv) {
  std::vector<Row> rows(1, Row(1));
  for (std::size_t i = 0; i < csv.size(); ++i) {
    std::string& field = rows.back().back();
    if (csv[i] == '"' && field.empty()) {
      for (++i; i < csv.size() && (csv[i] != '"' || csv.substr(i + 1, 1) == "\""); ++i) {
        i += csv[i] == '"';
        field += csv[i];
      }
    } else if (csv[i] == ',') {
      rows.back().emplace_back();
    } else if (csv[i] == '\n' || csv[i] == '\r') {
      i += csv.substr(i, 2) == "\r\n";
      rows.emplace_back(1);
    } else {
      field += csv[i];
    }
  }
  if (rows.back().size() == 1 && rows.back()[0].empty()) {
    rows.pop_back();
  }
  return rows;
}

std::string FieldOf(const Row& row, std::size_t column) {
  return std::string(column < row.size() ? Trim(row[column]) : "");
}

}  // namespace

TermTable TermTable::Parse(std::string_view csv) {
  std::vector<Row> rows = ReadRows(csv);
  if (rows.empty()) {
    throw std::invalid_argument("CSV is empty");
  }
  auto isKeyTitle = [](const std::string& title) {
    std::string name = ToLowerCase(Trim(title));
    return name == "key" || name == "keys" || name == "term" || name == "terms";
  };
  const Row& titles = rows[0];
  std::size_t keyColumn = static_cast<std::size_t>(std::ranges::find_if(titles, isKeyTitle) - titles.begin());
  if (keyColumn == titles.size()) {
    throw std::invalid_argument("Can't find keys column, must be named 'key', 'keys', 'term' or 'terms'");
  }
  TermTable table;
  for (std::size_t column = 0; column < titles.size(); ++column) {
    std::optional<std::string> code = column == keyColumn ? "" : FindLanguage(titles[column]);
    if (!code) {
      throw std::invalid_argument("Can't find language '" + FieldOf(titles, column) + "'");
    }
    if (column != keyColumn) {
      table.languages.push_back(*code);
    }
  }
  if (table.languages.empty() || rows.size() < 2) {
    throw std::invalid_argument("CSV has no translations");
  }
  for (std::size_t i = 1; i < rows.size(); ++i) {
    std::string key = ToLowerCase(FieldOf(rows[i], keyColumn));
    if (key.empty()) {
      throw std::invalid_argument("Can't find term '" + key + "'");
    }
    std::vector<std::string> translations;
    for (std::size_t column = 0; column < titles.size(); ++column) {
      if (column != keyColumn) {
        translations.push_back(FieldOf(rows[i], column));
      }
    }
    table.terms.try_emplace(std::move(key), std::move(translations));
  }
  return table;
}

const std::string* TermTable::Find(std::string_view key, std::size_t language) const {
  auto found = terms.find(ToLowerCase(key));
  return found == terms.end() || language >= found->second.size() ? nullptr : &found->second[language];
}

std::size_t TermTable::ColumnOf(std::string_view code) const {
  auto found = std::ranges::find(languages, code);
  return found == languages.end() ? 0 : static_cast<std::size_t>(found - languages.begin());
}

}  // namespace client
