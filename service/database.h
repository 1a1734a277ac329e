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

/// An SQLite database. Committed changes survive a crash of the program.
class Database {
 public:
  /// Throws if another process is using the file.
  explicit Database(const std::filesystem::path& file);

  /// Runs a statement with `values` bound to its parameters. Returns the number of changed rows.
  template <class... Values>
  int Run(const char* statement, const Values&... values) {
    PrepareAndBind(statement, values...);
    while (Step()) {
      // Some pragmas return rows.
    }
    return CountChanges();
  }

  /// Runs a query and returns all rows, for example
  /// Get<std::string, int>("select name, age from players where id = ?", id).
  template <class... Columns, class... Values>
  std::vector<std::tuple<Columns...>> Get(const char* statement, const Values&... values) {
    std::vector<std::tuple<Columns...>> rows;
    PrepareAndBind(statement, values...);
    while (Step()) {
      int column = 0;
      rows.push_back(std::tuple<Columns...>{Read<Columns>(column++)...});
    }
    return rows;
  }

  /// Runs a query and returns the first column of the first row, or nothing if there are no rows.
  template <class Column, class... Values>
  std::optional<Column> Find(const char* statement, const Values&... values) {
    auto rows = Get<Column>(statement, values...);
    return rows.empty() ? std::nullopt : std::optional(std::get<0>(std::move(rows.front())));
  }

  std::int64_t LastId() const;

  /// Runs `change` in a transaction, and rolls back if it throws. A nested call joins the outer transaction.
  void Transaction(const std::function<void()>& change);

  /// Calls `action` after the current transaction has been committed, or immediately if there is none. Doesn't call it
  /// if the transaction is rolled back.
  void AfterCommit(std::function<void()> action);

 private:
  template <class... Values>
  void PrepareAndBind(const char* statement, const Values&... values) {
    Prepare(statement);
    int index = 0;
    (Bind(++index, values), ...);
  }

  template <class T>
  void Bind(int index, const T& value) {
    if constexpr (std::is_integral_v<T>) {
      BindNumber(index, value);
    } else if constexpr (std::is_convertible_v<T, std::string_view>) {
      BindText(index, value);
    } else if (value) {  // `value` is an optional; unbound parameters are null
      Bind(index, *value);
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

  void Prepare(const char* sql);
  void BindNumber(int index, std::int64_t value);
  void BindText(int index, std::string_view text);
  bool Step();  // returns false after the last row
  int CountChanges() const;
  bool IsNull(int column) const;
  std::int64_t ReadNumber(int column) const;
  std::string ReadText(int column) const;
  void Check(bool isOk) const;  // throws the database's last error if `isOk` is false

  struct Deleter {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
  };

  const std::string _name;  // for error messages
  std::unique_ptr<sqlite3, Deleter> _database;
  std::map<std::string, std::unique_ptr<sqlite3_stmt, Deleter>, std::less<>> _statements;
  sqlite3_stmt* _statement = nullptr;  // currently running
  bool _isInTransaction = false;
  std::vector<std::function<void()>> _afterCommitActions;
};

}  // namespace service
