/*
 * Checks how a pool assigns lobby tables to slots while tables appear, change and vanish. Calls to
 * Replace and Update only queue a change, and a step of the loop applies it, so the tests read the
 * slots after stepping. The slots are compared as a string of one-letter ids, with a dash for an
 * empty slot.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/core/random.h"
#include "matchmaking/tables_pool.h"

namespace client {

namespace {

// Makes the two methods public, so that the tests can feed the pool directly.
class TestTablesPool : public TablesPool {
 public:
  using TablesPool::Replace;
  using TablesPool::Update;
};

class TablesPoolTest : public testing::Test {
 protected:
  static std::vector<LobbyTable> MakeTables(const std::string& ids) {
    std::vector<LobbyTable> tables;
    for (char id : ids) {
      tables.push_back({.Id = std::string(1, id)});
    }
    return tables;
  }

  /// Returns the tables after `seconds`, in the order of their slots.
  std::string TablesAfter(double seconds) {
    // A single step applies at most one queued update, whatever its length.
    loop.Step(seconds);
    std::string ids;
    for (std::size_t i = 0; i < pool.Size(); ++i) {
      ids += pool.At(i) ? pool.At(i)->Id : "-";
    }
    return ids;
  }

  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope& test) { test.Singleton<TestTablesPool>(); });
  // Refers to an object owned by the scope, so it must be declared after it.
  TestTablesPool& pool = scope->Get<TestTablesPool>();
};

TEST_F(TablesPoolTest, TablesStayInTheirPlaces) {
  pool.Replace(MakeTables("abc"));
  EXPECT_EQ(TablesAfter(0.1), "abc-");
  // Table b is already shown and keeps its slot. The new ones are appended, and a sixth, empty
  // slot keeps the size even.
  pool.Update(MakeTables("dbe"), {});
  EXPECT_EQ(TablesAfter(0.1), "abcde-");
  pool.Update({}, {"b"});
  EXPECT_EQ(TablesAfter(0.1), "a-cde-");
  pool.Update(MakeTables("f"), {});
  EXPECT_EQ(TablesAfter(2), "a-cdef");  // the slot of b stays empty for a while
  pool.Update(MakeTables("g"), {});
  EXPECT_EQ(TablesAfter(4), "agcdef");
  // Table h is both changed and removed, and the removal wins, so it gets no slot. The unknown id
  // has no effect.
  pool.Update(MakeTables("hg"), {"h", "f", "unknown"});
  EXPECT_EQ(TablesAfter(0.1), "agcde-");
}

/// After a reconnect, the server sends the tables in a different order.
TEST_F(TablesPoolTest, TablesStayInTheirPlacesAfterAFullUpdate) {
  pool.Replace(MakeTables("cab"));
  EXPECT_EQ(TablesAfter(0.1), "cab-");
  std::string changedIds;
  // The pool must already hold the new table when it raises this event, because the listener reads
  // the slot. The events follow the order of the received list, not that of the slots.
  pool.SlotChanged.Add(&pool, [&](std::size_t slot) { changedIds += pool.At(slot) ? pool.At(slot)->Id : "-"; });
  pool.Replace(MakeTables("abcd"));
  EXPECT_EQ(TablesAfter(0.1), "cabd");
  EXPECT_EQ(changedIds, "abcd") << "no slot may become empty in between";
  pool.Replace(MakeTables("ed"));
  EXPECT_EQ(TablesAfter(0.1), "ed--") << "when all tables have changed, there must be no gaps";
}

TEST_F(TablesPoolTest, OneUpdateIsAppliedPerFrame) {
  for (const char* id : {"a", "b", "c"}) {
    pool.Update(MakeTables(id), {});
  }
  EXPECT_EQ(TablesAfter(0.1), "a-");
  EXPECT_EQ(TablesAfter(0.1), "ab");
  pool.Update(MakeTables("x"), {});
  pool.Replace(MakeTables("abcdefgh"));  // discards the pending updates
  // If the queued x had survived, it would take a ninth slot in a later step.
  EXPECT_EQ(TablesAfter(0.1), "abcdefgh");
  pool.Replace(MakeTables("xyz"));
  EXPECT_EQ(TablesAfter(0.1), "xyz-");
}

TEST_F(TablesPoolTest, ManyUpdatesNeitherLoseNorDuplicateATable) {
  for (int updatesPerFrame : {1, 4}) {
    SCOPED_TRACE(updatesPerFrame);
    // The fixed seed makes a failure repeatable.
    Random random(7);
    std::set<std::string> openIds;
    pool.Replace({});
    loop.Step(6);  // until all slots are free
    for (int frame = 0; frame < 3000; ++frame) {
      std::vector<LobbyTable> changed;
      std::vector<std::string> removed;
      for (int i = 0; i < updatesPerFrame; ++i) {
        std::string id = std::to_string(random.Integer(0, 60));
        // Together with the check of the removed ids below, this keeps an id from being in both
        // lists of one update, so the expected set does not depend on which list wins.
        if (std::ranges::find(changed, id, &LobbyTable::Id) != changed.end()) {
          continue;
        }
        if (random.Integer(0, 3) == 0) {
          removed.push_back(id);
          openIds.erase(id);
        } else if (std::ranges::find(removed, id) == removed.end()) {
          changed.push_back({.Id = id});
          openIds.insert(id);
        }
      }
      pool.Update(std::move(changed), std::move(removed));
      // One step per update, so that none is still queued when the slots are compared.
      loop.Step(1 / 60.0);
    }
    // A multiset keeps duplicates, so a table shown in two slots makes the comparison fail. Both
    // sets have the same sort order, which the comparison relies on.
    std::multiset<std::string> shownIds;
    for (std::size_t i = 0; i < pool.Size(); ++i) {
      if (pool.At(i)) {
        shownIds.insert(pool.At(i)->Id);
      }
    }
    EXPECT_TRUE(std::ranges::equal(shownIds, openIds));
    EXPECT_EQ(pool.Size() % 2, 0u);
  }
}

}  // namespace

}  // namespace client
