/*
 * Fills a list of players by category and checks which rows appear and in which order. The fixture
 * registers a minimal cell class, writes the templates for it and for the list, and builds one
 * list on the stage. Tests change the list and then compare a string made from the visible rows,
 * which is laid out afresh for each comparison.
 */
#include "players/badge/register_badge.h"
#include "social/friends/friend_cell_group_category.h"
#include "social/friends/players_list_adapter.h"
#include "tests/ui/view_test.h"

namespace client {

namespace {

/// Shows the player's name, followed by "!" if tapping the cell would open the chat.
class NameCell : public PlayerTableCell {
 public:
  void SetData(const data::PlayerPublic& player, bool openChatByClick) override {
    PlayerTableCell::SetData(player, openChatByClick);
    _label->SetText(player.Name + (openChatByClick ? "!" : ""));
  }

 private:
  Child<Text> _label{"label"};
};

class PlayersListTest : public ViewTest {
 protected:
  // The order matters: classes are registered and templates written before MakeNode builds the
  // list from them, and the cell type is set before any players are added.
  PlayersListTest() {
    RegisterBadgeViews(*scope);
    scope->Get<Templates>().RegisterComponents<PlayersListAdapter>();
    RegisterViews<FriendCellGroupCategory, NameCell>(*scope);
    Write("NameCell", R"(<NameCell anchor="fill" height="100">
      <PlayerInfoComponentWithProfileButton id="player"><Button id="openProfile"/></PlayerInfoComponentWithProfileButton>
      <StatusIndicatorComponent id="online"><States id="look" default="Offline"><State name="Offline"/></States>
      </StatusIndicatorComponent>
      <Text id="label"/></NameCell>)");
    Write("Players", R"(<PlayersListAdapter anchor="fill"/>)");
    players = MakeNode(*scope, "Players", stage->Root()).Find<PlayersListAdapter>();
    players->SetCellType<NameCell>();
    stage->LayOut();
  }

  static data::PlayerPublic MakePlayer(int id, bool isOnline = false) {
    data::PlayerPublic player;
    player.Id = id;
    player.Name = "P" + std::to_string(id);
    player.IsOnline = isOnline;
    return player;
  }

  /// Returns the texts of the visible rows, from top to bottom.
  std::string DescribeRows() {
    stage->LayOut();
    // Sorted by row index, so the result does not depend on the order in which the list visits its
    // cells.
    std::map<std::size_t, std::string> rows;
    players->ForEachVisible<Component>([&](Component& row, std::size_t index) {
      row.GetNode().ForEachInTree<Text>([&](Text& label) { rows[index] += std::string(label.GetText()); });
    });
    std::string text;
    for (const auto& [index, words] : rows) {
      text += words + ", ";
    }
    return text;
  }

  // Points into the node tree of the stage, which owns the list.
  PlayersListAdapter* players = nullptr;
};

TEST_F(PlayersListTest, ShowsEachPlayerOnceInACategory) {
  players->AddCategory({MakePlayer(1), MakePlayer(2, true), MakePlayer(3, true)}, "ui.friends.separator.friends", true);
  players->AddCategory({}, "ui.friend_invitations.separator.offline", true);
  players->AddCategory({MakePlayer(4), MakePlayer(4), MakePlayer(5)}, "ui.friends.separator.other_players", false);
  players->InitAndResetData();
  // Online players come first and otherwise keep their order, so P1 moves behind P2 and P3. The
  // empty category gets no heading, and the second P4 is dropped.
  EXPECT_EQ(DescribeRows(), "Friends, P2!, P3!, P1!, Other players, P4, P5, ");

  players->InsertAtCategoryEnd("ui.friends.separator.friends", {MakePlayer(5), MakePlayer(6)});
  players->InsertAtCategoryEnd("ui.friends.nobody", {MakePlayer(7)});
  players->InsertAtStart({MakePlayer(1, true)});
  players->DeletePlayerById(4);
  // P5 has moved out of the other category, and P1 has moved up because its new data says it is
  // online. P7 is ignored, since its category does not exist. Deleting P4 empties the last
  // category, so its heading goes too.
  EXPECT_EQ(DescribeRows(), "Friends, P1!, P2!, P3!, P5!, P6!, ");
  players->Clear();
  // Clear removes the categories as well, so these players have nowhere to go.
  players->InsertAtStart({MakePlayer(8)});
  players->InsertAtEnd({MakePlayer(8)});
  EXPECT_EQ(DescribeRows(), "");
}

TEST_F(PlayersListTest, KeepsItsScrollPositionWhilePlayersAreAdded) {
  PlayersListAdapter::Players many;
  for (int id = 1; id <= 5000; ++id) {
    many.push_back(MakePlayer(id));
  }
  players->AddCategory(many, "ui.friends.separator.friends", false);
  players->InitAndResetData();
  // The 5000 players and one heading.
  EXPECT_EQ(players->Count(), 5001u);
  players->JumpTo(2500);
  std::string before = DescribeRows();
  // All rows together would take more than 30,000 characters.
  EXPECT_LT(before.size(), 300u) << "only visible rows may exist";
  players->InsertAtStart({MakePlayer(6001, true), MakePlayer(6002, true)});
  players->InitAndResetData();
  // Two rows were added above the visible ones, so the list must shift its position by two rows to
  // keep showing the same players.
  EXPECT_EQ(DescribeRows(), before);
}

}  // namespace

}  // namespace client
