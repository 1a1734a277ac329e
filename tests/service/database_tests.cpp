/*
 * Checks that a failed write inside a transaction throws an error with the database's name and
 * SQLite's reason.
 */
#include <gmock/gmock.h>

#include "service/database.h"
#include "temporary_folder.h"

namespace service {

namespace {

TEST(Database, ReportsWhyAWriteFailed) {
  TemporaryFolder folder;
  Database database(folder / "accounts");
  database.Run("create table texts (text text)");
  database.Run("pragma max_page_count = 2");  // as if the disk were full
  auto change = [&] {
    // The text needs more space than the page limit leaves.
    database.Transaction([&] { database.Run("insert into texts values (?)", std::string(9999, 'a')); });
  };
  EXPECT_THAT(change, testing::ThrowsMessage<std::runtime_error>("accounts: database or disk is full"));
}

}  // namespace

}  // namespace service
