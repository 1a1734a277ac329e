#include <gtest/gtest.h>

#include <set>

#include "engine/core/random.h"
#include "matchmaking/tables_pool.h"

namespace client {

namespace {

class OpenPool : public TablesPool {
 public:
  using TablesPool::Replace;
  using TablesPool::Update;
};

class TablesPoolTest : public testing::Test {
 protected:
  static std::vector<LobbyTable> Tables(const std::string& ids) {
    std::vector<LobbyTable> tables;
    for (char id : ids) {
      tables.push_back({.Id = std::string(1, id)});
    }
    return tables;
  }

  /// The tables by their places, after so many seconds.
  std::string After(double seconds) {
    loop.Step(seconds);
    std::string ids;
    for (std::size_t i = 0; i < pool.Size(); ++i) {
      ids += pool.At(i) ? pool.At(i)->Id : "-";
    }
    return ids;
  }

  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope& test) { test.Singleton<OpenPool>(); });
  OpenPool& pool = scope->Get<OpenPool>();
};

TEST_F(TablesPoolTest, TablesStayInTheirPlaces) {
  pool.Replace(Tables("abc"));
  EXPECT_EQ(After(0.1), "abc-");
  pool.Update(Tables("dbe"), {});
  EXPECT_EQ(After(0.1), "abcde-");
  pool.Update({}, {"b"});
  EXPECT_EQ(After(0.1), "a-cde-");
  pool.Update(Tables("f"), {});
  EXPECT_EQ(After(2), "a-cdef");  // the place of b is still empty
  pool.Update(Tables("g"), {});
  EXPECT_EQ(After(4), "agcdef");
  pool.Update(Tables("hg"), {"h", "f", "unknown"});
  EXPECT_EQ(After(0.1), "agcde-");
}

/// After a break the server tells them in an order of its own.
TEST_F(TablesPoolTest, TablesStayInTheirPlacesAlsoIfAllAreToldAnew) {
  pool.Replace(Tables("cab"));
  EXPECT_EQ(After(0.1), "cab-");
  std::string changed;
  pool.PlaceChanged.Add(&pool, [&](std::size_t place) { changed += pool.At(place) ? pool.At(place)->Id : "-"; });
  pool.Replace(Tables("abcd"));
  EXPECT_EQ(After(0.1), "cabd");
  EXPECT_EQ(changed, "abcd") << "none has gone in between";
  pool.Replace(Tables("ed"));
  EXPECT_EQ(After(0.1), "ed--") << "there are no gaps, as after a long game";
}

TEST_F(TablesPoolTest, OneStepIsDoneInAFrame) {
  for (const char* id : {"a", "b", "c"}) {
    pool.Update(Tables(id), {});
  }
  EXPECT_EQ(After(0.1), "a-");
  EXPECT_EQ(After(0.1), "ab");
  pool.Update(Tables("x"), {});
  pool.Replace(Tables("abcdefgh"));  // what came before it no longer counts
  EXPECT_EQ(After(0.1), "abcdefgh");
  pool.Replace(Tables("xyz"));
  EXPECT_EQ(After(0.1), "xyz-");
}

TEST_F(TablesPoolTest, AMinuteFullOfUpdatesLosesNoneAndShowsNoTableTwice) {
  for (int atOnce : {1, 4}) {
    SCOPED_TRACE(atOnce);
    Random random(7);
    std::set<std::string> open;
    pool.Replace({});
    loop.Step(6);  // so that all places are free
    for (int frame = 0; frame < 3000; ++frame) {
      std::vector<LobbyTable> changed;
      std::vector<std::string> removed;
      for (int i = 0; i < atOnce; ++i) {
        std::string id = std::to_string(random.Integer(0, 60));
        if (std::ranges::find(changed, id, &LobbyTable::Id) != changed.end()) {
          continue;
        }
        if (random.Integer(0, 3) == 0) {
          removed.push_back(id);
          open.erase(id);
        } else if (std::ranges::find(removed, id) == removed.end()) {
          changed.push_back({.Id = id});
          open.insert(id);
        }
      }
      pool.Update(std::move(changed), std::move(removed));
      loop.Step(1 / 60.0);
    }
    std::multiset<std::string> shown;
    for (std::size_t i = 0; i < pool.Size(); ++i) {
      if (pool.At(i)) {
        shown.insert(pool.At(i)->Id);
      }
    }
    EXPECT_TRUE(std::ranges::equal(shown, open));
    EXPECT_EQ(pool.Size() % 2, 0u);
  }
}

}  // namespace

}  // namespace client
