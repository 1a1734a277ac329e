#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace service {

/// A database in a file. What a statement has changed outlasts the end of the program, however that comes.
class Database {
 public:
  /// Throws if the file is in use.
  explicit Database(const std::filesystem::path& file);

  /// Runs a statement with values in the places of its question marks. Tells how many rows it has changed.
  template <class... Values>
  int Run(const char* statement, const Values&... values) {
    Start(statement, values...);
    while (Step()) {
    }
    return CountChanges();
  }

  /// Gives all rows: Get<std::string, int>("select name, age from players where id = ?", id)
  template <class... Columns, class... Values>
  std::vector<std::tuple<Columns...>> Get(const char* statement, const Values&... values) {
    std::vector<std::tuple<Columns...>> rows;
    Start(statement, values...);
    while (Step()) {
      int column = 0;
      rows.push_back(std::tuple<Columns...>{Read<Columns>(column++)...});
    }
    return rows;
  }

  /// The first column of the first row, or none.
  template <class Column, class... Values>
  std::optional<Column> Find(const char* statement, const Values&... values) {
    auto rows = Get<Column>(statement, values...);
    return rows.empty() ? std::nullopt : std::optional(std::get<0>(std::move(rows.front())));
  }

  std::int64_t LastId() const;

  /// All that `change` does stays, or nothing if it throws. What is done at once within it belongs to it.
  void AtOnce(const std::function<void()>& change);

  /// Runs `tell` when all that has been done so far is sure to stay.
  void WhenKept(std::function<void()> tell);

 private:
  template <class... Values>
  void Start(const char* statement, const Values&... values) {
    Prepare(statement);
    int place = 0;
    (Bind(++place, values), ...);
  }

  template <class T>
  void Bind(int place, const T& value) {
    if constexpr (std::is_integral_v<T>) {
      BindNumber(place, value);
    } else if constexpr (std::is_convertible_v<T, std::string_view>) {
      BindText(place, value);
    } else if (value) {  // others are optional, and a place without a value is null
      Bind(place, *value);
    }
  }

  template <class T>
  T Read(int column) {
    if constexpr (std::is_integral_v<T>) {
      return static_cast<T>(ReadNumber(column));
    } else if constexpr (std::is_same_v<T, std::string>) {
      return ReadText(column);
    } else {
      return IsNull(column) ? T() : T(Read<typename T::value_type>(column));
    }
  }

  void Prepare(const char* statement);
  void BindNumber(int place, std::int64_t value);
  void BindText(int place, std::string_view text);
  bool Step();
  int CountChanges() const;
  bool IsNull(int column) const;
  std::int64_t ReadNumber(int column) const;
  std::string ReadText(int column) const;
  void Check(bool isRight) const;

  struct Closing {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
  };

  std::unique_ptr<sqlite3, Closing> _database;
  std::map<std::string, std::unique_ptr<sqlite3_stmt, Closing>, std::less<>> _statements;
  sqlite3_stmt* _statement = nullptr;  // that runs
  bool _isAtOnce = false;
  std::vector<std::function<void()>> _toTell;
};

}  // namespace service
