/*
 * Runs SQL on one SQLite connection and keeps each prepared statement for reuse. The templates in
 * the header call Prepare, bind the values, then call Step until it returns false, reading columns
 * between steps. All of these share `_statement`, so a new statement must not start while rows of
 * another are still being read. Errors surface as exceptions from Check, which Transaction uses to
 * roll back.
 */
#include "database.h"

#include <sqlite3.h>

#include <stdexcept>
#include <utility>

namespace service {

Database::Database(const std::filesystem::path& file) : _name(file.stem()) {
  std::filesystem::create_directories(file.parent_path());
  sqlite3* database = nullptr;
  int result = sqlite3_open(file.c_str(), &database);
  // Taken over before the check, because SQLite usually returns a handle even on failure. Check
  // reads its message, and it still gets closed.
  _database.reset(database);
  Check(result == SQLITE_OK);
  std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  // Set before WAL mode, so that SQLite needs no shared memory file.
  Run("pragma locking_mode = exclusive");
  Run("pragma journal_mode = wal");
  Run("pragma synchronous = normal");  // changes survive a crash of the program, but possibly not a power failure
  // SQLite needs this for each connection. Without it, `on delete cascade` has no effect.
  Run("pragma foreign_keys = on");
}

// Closing fails while statements exist. `_statements` is declared after `_database`, so it is
// destroyed first.
void Database::Deleter::operator()(sqlite3* database) const { sqlite3_close(database); }
void Database::Deleter::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

std::int64_t Database::LastId() const { return sqlite3_last_insert_rowid(_database.get()); }

void Database::Transaction(const std::function<void()>& change) {
  if (_isInTransaction) {
    change();
    return;
  }
  // If this throws, the flag is still false and there is nothing to undo.
  Run("begin immediate");
  _isInTransaction = true;
  try {
    change();
    Run("commit");
  } catch (...) {
    _isInTransaction = false;
    _afterCommitActions.clear();
    // Some errors, such as a full disk, roll back the transaction automatically.
    bool isStillOpen = !sqlite3_get_autocommit(_database.get());
    if (isStillOpen) {
      // Without an open transaction, this would throw and hide the original error.
      Run("rollback");
    }
    throw;
  }
  // Cleared before the actions run, so that a transaction started by an action really begins and
  // commits.
  _isInTransaction = false;
  // Move the actions out first, because they may start new transactions, which add more actions.
  std::vector<std::function<void()>> actions = std::exchange(_afterCommitActions, {});
  for (const auto& action : actions) {
    action();
  }
}

void Database::AfterCommit(std::function<void()> action) {
  if (_isInTransaction) {
    _afterCommitActions.push_back(std::move(action));
  } else {
    action();
  }
}

void Database::Prepare(const char* sql) {
  auto cachedStatement = _statements.find(std::string_view(sql));
  if (cachedStatement == _statements.end()) {
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v3(_database.get(), sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) == SQLITE_OK);
    cachedStatement = _statements.emplace(sql, std::unique_ptr<sqlite3_stmt, Deleter>(statement)).first;
  }
  _statement = cachedStatement->second.get();
  // SQLite refuses to bind to a running statement. Clearing makes skipped optionals null instead
  // of keeping the previous call's values.
  sqlite3_reset(_statement);
  sqlite3_clear_bindings(_statement);
}

void Database::BindNumber(int index, std::int64_t value) {
  Check(sqlite3_bind_int64(_statement, index, value) == SQLITE_OK);
}

void Database::BindText(int index, std::string_view text) {
  const char* bytes = text.data() ? text.data() : "";  // a null pointer would be stored as null, not as an empty text
  Check(sqlite3_bind_text64(_statement, index, bytes, text.size(), SQLITE_TRANSIENT, SQLITE_UTF8) == SQLITE_OK);
}

bool Database::Step() {
  int result = sqlite3_step(_statement);
  if (result == SQLITE_ROW) {
    return true;
  }
  sqlite3_reset(_statement);  // keeps the error message
  Check(result == SQLITE_DONE);
  return false;
}

// Only inserts, updates and deletes set this count; other statements leave the previous one.
int Database::CountChanges() const { return sqlite3_changes(_database.get()); }

bool Database::IsNull(int column) const { return sqlite3_column_type(_statement, column) == SQLITE_NULL; }

std::int64_t Database::ReadNumber(int column) const { return sqlite3_column_int64(_statement, column); }

std::string Database::ReadText(int column) const {
  const void* text = sqlite3_column_blob(_statement, column);
  return text ? std::string(static_cast<const char*>(text), sqlite3_column_bytes(_statement, column)) : "";
}

void Database::Check(bool isOk) const {
  if (!isOk) {
    throw std::runtime_error(_name + ": " + sqlite3_errmsg(_database.get()));
  }
}

}  // namespace service
