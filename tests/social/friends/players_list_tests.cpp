#include "players/badge/register_badge.h"
#include "social/friends/friend_cell_group_category.h"
#include "social/friends/players_list_adapter.h"
#include "tests/ui/ui_test.h"

namespace client {

namespace {

/// Says the name, and whether a tap would open a chat.
class NameCell : public PlayerTableCell {
 public:
  void SetData(const data::PlayerPublic& player, bool openChatByClick) override {
    PlayerTableCell::SetData(player, openChatByClick);
    _label->SetText(player.Name + (openChatByClick ? "!" : ""));
  }

 private:
  Child<Text> _label{"label"};
};

class PlayersListTest : public UiTest {
 protected:
  PlayersListTest() {
    RegisterBadgeViews(*scope);
    scope->Get<Templates>().Add<PlayersListAdapter>();
    RegisterViews<FriendCellGroupCategory, NameCell>(*scope);
    Write("NameCell", R"(<NameCell anchor="fill" height="100">
      <PlayerInfoComponentWithProfileButton id="player"><Button id="openProfile"/></PlayerInfoComponentWithProfileButton>
      <StatusIndicatorComponent id="online"><States id="look" default="Offline"><State name="Offline"/></States>
      </StatusIndicatorComponent>
      <Text id="label"/></NameCell>)");
    Write("Players", R"(<PlayersListAdapter anchor="fill"/>)");
    players = MakeNode(*scope, "Players", stage->Root()).Find<PlayersListAdapter>();
    players->SetCells<NameCell>();
    stage->LayOut();
  }

  static data::PlayerPublic Make(int id, bool isOnline = false) {
    data::PlayerPublic player;
    player.Id = id;
    player.Name = "P" + std::to_string(id);
    player.IsOnline = isOnline;
    return player;
  }

  /// What is to be seen, from above.
  std::string Rows() {
    stage->LayOut();
    std::map<std::size_t, std::string> rows;
    players->ForEach<Component>([&](Component& row, std::size_t index) {
      row.GetNode().ForEachBelow<Text>([&](Text& label) { rows[index] += std::string(label.GetText()); });
    });
    std::string text;
    for (const auto& [index, words] : rows) {
      text += words + ", ";
    }
    return text;
  }

  PlayersListAdapter* players = nullptr;
};

TEST_F(PlayersListTest, ShowsEachPlayerOnceInACategory) {
  players->AddCategory({Make(1), Make(2, true), Make(3, true)}, "ui.friends.separator.friends", true);
  players->AddCategory({}, "ui.friend_invitations.separator.offline", true);
  players->AddCategory({Make(4), Make(4), Make(5)}, "ui.friends.separator.other_players", false);
  players->InitAndResetData();
  EXPECT_EQ(Rows(), "Friends, P2!, P3!, P1!, Other players, P4, P5, ");

  players->InsertAtCategoryEnd("ui.friends.separator.friends", {Make(5), Make(6)});
  players->InsertAtCategoryEnd("ui.friends.nobody", {Make(7)});
  players->InsertAtStart({Make(1, true)});
  players->DeletePlayerById(4);
  EXPECT_EQ(Rows(), "Friends, P1!, P2!, P3!, P5!, P6!, ");
  players->Clear();
  players->InsertAtStart({Make(8)});
  players->InsertAtEnd({Make(8)});
  EXPECT_EQ(Rows(), "");
}

TEST_F(PlayersListTest, KeepsItsPlaceWhileOthersCome) {
  PlayersListAdapter::Players many;
  for (int id = 1; id <= 5000; ++id) {
    many.push_back(Make(id));
  }
  players->AddCategory(many, "ui.friends.separator.friends", false);
  players->InitAndResetData();
  EXPECT_EQ(players->Count(), 5001u);
  players->JumpTo(2500);
  std::string before = Rows();
  EXPECT_LT(before.size(), 300u) << "as only those in view exist";
  players->InsertAtStart({Make(6001, true), Make(6002, true)});
  players->InitAndResetData();
  EXPECT_EQ(Rows(), before);
}

}  // namespace

}  // namespace client
