/*
 * Builds a list of hats with deliberate oddities, turns it into CollectionsData with and without
 * the VIP group, and compares the ids that each list keeps. MakeResponse() mixes in a repeated
 * group, an untranslated one, one of unknown type and a hat that is in two groups. Ids() joins a
 * list into one string, so the order is checked too.
 */
#include <gtest/gtest.h>

#include "players/collections/collections_data.h"

namespace client {

namespace {

data::CollectionsResponse MakeResponse() {
  data::CollectionsResponse response;
  auto addHat = [&](const char* id, const char* group, std::optional<std::int64_t> price, bool isOwned) {
    auto& hat = response.Decor.Items.emplace_back();
    hat.Id = id;
    hat.GroupId = group;
    hat.NameKey = "known";
    hat.TicketsPrice = price;
    hat.IsUnlocked = hat.IsPurchased = isOwned;
    hat.CanPurchase = price.has_value();
    hat.GroupType = hat.GroupId == "vip" ? data::CollectionGroupType::Vip : data::CollectionGroupType::Default;
  };
  response.Decor.Groups = {{"vip", "known", "", data::CollectionGroupType::Vip},
                           {"old", "known", "", data::CollectionGroupType::Default},
                           {"old", "known", "", data::CollectionGroupType::Default},
                           {"new", "unknown", "", data::CollectionGroupType::Default},
                           {"odd", "known", "", static_cast<data::CollectionGroupType>(7)}};
  addHat("crown", "vip", {}, false);
  addHat("cap", "old", 5, false);
  addHat("cap", "vip", 9, false);
  addHat("bow", "old", 3, true);
  addHat("kept", "old", {}, false);
  addHat("lost", "new", 1, true);
  return response;
}

std::string Ids(const auto& items) {
  std::string ids;
  for (const auto& item : items) {
    ids += item->Id + ' ';
  }
  return ids;
}

TEST(CollectionsData, KeepsOnlyItemsThatCanBeShown) {
  auto isTranslated = [](const std::string& key) { return key == "known"; };
  CollectionsData withVip(MakeResponse(), true, isTranslated);
  // lost drops out with its untranslated group, and cap, which is listed twice, appears once.
  EXPECT_EQ(Ids(withVip.Decor.All), "crown cap bow kept ");
  EXPECT_EQ(withVip.Decor.Groups.size(), 2u);
  EXPECT_EQ(withVip.Decor.TryGet("cap")->TicketsPrice, 9);  // the price in the first group that contains it
  // crown has no price but belongs to the VIP group; kept has no price and isn't owned, so the
  // shop leaves it out.
  EXPECT_EQ(Ids(withVip.Decor.VisibleInShop()), "crown cap bow ");
  EXPECT_EQ(withVip.Decor.GroupsWithUnlockedItems().size(), 1u);
  withVip.Decor.TryGet("cap")->IsUnlocked = true;
  EXPECT_EQ(Ids(withVip.Decor.Unlocked()), "cap bow ");

  CollectionsData withoutVip(MakeResponse(), false, isTranslated);
  // Without VIP, crown is gone and cap has its price of 5 from old, after bow at 3. A hat without
  // a price sorts first.
  EXPECT_EQ(Ids(SortedByPrice(withoutVip.Decor.All)), "kept bow cap ");
}

}  // namespace

}  // namespace client
