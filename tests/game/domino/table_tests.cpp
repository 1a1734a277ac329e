#include <SDL2/SDL_mixer.h>

#include "domino_room.h"
#include "game/table/odd_numbers.h"
#include "services/saves/player_storage_service.h"
#include "ui/framework/stage_size.h"
#include "ui/ui_test.h"

namespace client {

namespace {

/// A room with its table on the stage.
class DominoTableTest : public UiTest, public DominoRoom {
 protected:
  using State = DominoDealer::State;

  explicit DominoTableTest(int seats = 2) : UiTest(Game::Domino), DominoRoom(*scope, seats) { Run(0.1); }
  ~DominoTableTest() override { EXPECT_EQ(errors, ""); }

  void SendAndWait(double seconds = 1.2) {
    Send();
    Run(seconds);
  }

  /// The player has the first of these hands, and begins with any tile.
  void Begin(std::initializer_list<const char*> hands, data::DominoGameMode mode = data::DominoGameMode::Classic) {
    dealer.settings.Mode = mode;
    SetSettings();
    SendAndWait(0.2);
    dealer.room = data::LobbyRoomState::Gameplay;
    std::ranges::transform(hands, dealer.hands.begin(), DominoDealer::Tiles);
    for (data::DominoTileSchema& tile : dealer.hands[0]) {
      tile.CanBeLeadTile = true;
    }
    dealer.table.Boneyard.assign(14, {});
    SetTurn(State::Leader);
    SendAndWait(2);
  }

  void SetTurn(State state) {
    std::ranges::fill(dealer.states, State::Cuckold);
    dealer.states[0] = state;
  }

  struct Move {
    int seat;
    const char* tile;
    std::optional<int> index;
  };

  /// The server lays these tiles, one after the other. Then it is the player's turn.
  void LayAll(std::initializer_list<Move> moves) {
    for (const Move& move : moves) {
      dealer.Lay(move.seat, move.tile, move.index);
      SetTurn(State::Attacker);
      SendAndWait();
    }
  }

  /// The player's tiles, the line, and how many tiles the other one has.
  std::string Table() const {
    std::string text;
    for (const Tile* tile : tiles->SelfPlayerZone().Tiles()) {
      text += tile->Values().ToText() + " ";
    }
    text += "/ ";
    for (const Tile* tile : tiles->TableZone().Tiles()) {
      text += tile->Values().ToText() + " ";
    }
    return text + "/ " + std::to_string(tiles->OpponentsZones()[1]->GetTileCount());
  }

  void Answer(bool isAccepted) {
    actions->answers.back().Set(isAccepted);
    Run(0.6);
  }

  Tile& OwnTile(std::string_view values) {
    return *tiles->SelfPlayerZone().TryGetTile(DominoDealer::Tiles(values).front());
  }
  Point PlaceOf(const Body& body) const { return tiles->Show(body.ToSpace().position); }
  Point PlaceOf(std::string_view values) { return PlaceOf(OwnTile(values)); }

  void WaitForSound() {
    Mix_AllocateChannels(0);  // which forgets what has been played
    Mix_AllocateChannels(1);
    for (double longest = 5; longest > 0 && !Mix_GetChunk(0); longest -= 1 / 60.0) {
      loop.Step(1 / 60.0);
    }
    EXPECT_TRUE(Mix_GetChunk(0));
  }

  std::string errors;
  LogListener log{[this](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) {
      errors += std::string(line) + "\n";
    }
  }};
};

TEST_F(DominoTableTest, TilesFollowTheServer) {
  Begin({"66 35 20 11 45 62 03", "55 36 40 12 44 61 00"});
  EXPECT_EQ(Table(), "6|6 6|2 4|5 3|5 0|3 2|0 1|1 / / 7");
  LayAll({{0, "66", {}}, {1, "36", 0}, {0, "35", 1}, {1, "61", 0}});
  EXPECT_EQ(Table(), "6|2 4|5 0|3 2|0 1|1 / 6|6 3|6 3|5 6|1 / 5");

  // What was missed is there at once.
  dealer.Lay(0, "11", 3);
  dealer.Lay(1, "12", 4);
  dealer.number += 3;
  SendAndWait(0.1);
  EXPECT_EQ(Table(), "6|2 4|5 0|3 2|0 / 6|6 3|6 3|5 6|1 1|1 1|2 / 4");

  // At the end of a round all see what is left, before the next one is dealt.
  dealer.table.State = data::DominoRoomGameplayState::RoundFinished;
  dealer.table.Teams[1].State = data::DominoRoomTeamGameplayState::RoundWinners;
  dealer.table.Teams[1].Score = 22;
  Send();
  for (double longest = 10; longest > 0 && !Find("10"); longest -= 0.1) {  // the pips of 5|5
    Run(0.1);
  }
  EXPECT_TRUE(Find("10"));
  EXPECT_EQ(Table(), "6|2 4|5 0|3 2|0 / / 4");
  Run(5);
  EXPECT_EQ(Table(), "/ / 0");
  dealer.table = {
      .RoundNumber = 2, .Boneyard = std::vector<data::DominoBoneyardSlotSchema>(14), .Teams = dealer.table.Teams};
  dealer.hands = {DominoDealer::Tiles("12 34"), DominoDealer::Tiles("55 66 00")};
  SendAndWait(2);
  EXPECT_EQ(Table(), "3|4 1|2 / / 3");
}

TEST_F(DominoTableTest, ADealtTileIsHeardWhenItLies) {
  Begin({"66 35", "55 36"});
  dealer.table.RoundNumber = 2;
  dealer.hands[0].resize(1);
  Send();
  WaitForSound();
  Run(0.03);
  EXPECT_FALSE(OwnTile("66").IsFlying());
}

/// 6 and 3 are the ends of the line, and the player's turn has come. He holds 6|3 6|2 3|5 4|0 1|1.
class DominoTurnTest : public DominoTableTest {
 protected:
  DominoTurnTest() {
    Begin({"66 63 62 35 11 40", "61 13 22"});
    LayAll({{0, "66", {}}, {1, "61", 0}, {1, "13", 1}});
  }

  void HoldOverTheTable(std::string_view tile) {
    stage->GetPointers().Press(PlaceOf(tile));
    stage->GetPointers().Move(outside);
    Run(0.5);
  }

  const std::string before = "6|3 6|2 3|5 4|0 1|1 / 6|6 6|1 1|3 / 1";
  const Point outside{540, 700};
};

TEST_F(DominoTurnTest, FingersPlayTiles) {
  auto hint = [this](int index) { return PlaceOf(*input->MoveHints().at(static_cast<std::size_t>(index))); };
  Pointers& fingers = stage->GetPointers();
  auto hold = [&](std::string_view tile, double seconds) {
    const Point place = PlaceOf(tile);
    fingers.Press(place);
    Run(seconds);
    fingers.Release(place);
    Run(0.6);
  };
  struct Case {
    const char* what;
    std::function<void()> play;
    const char* story;
  };
  const Case cases[] = {{"a tap with one place", [&] { TapAt(PlaceOf("62")); }, "attack 6|2 0; "},
                        {"a calm tap", [&] { hold("62", 0.25); }, "attack 6|2 0; "},
                        {"a long press", [&] { hold("62", 0.35); }, ""},
                        {"a tap with two places",
                         [&] {
                           TapAt(PlaceOf("63"));
                           TapAt(hint(1));
                         },
                         "attack 6|3 2; "},
                        {"a double click, and a place",
                         [&] {
                           DoubleClickAt(PlaceOf("63"));
                           TapAt(hint(1));
                         },
                         "attack 6|3 2; "},
                        {"a tap beside a place",
                         [&] {
                           TapAt(PlaceOf("63"));
                           const TileMoveHint& place = *input->MoveHints().at(1);
                           TapAt(tiles->Show(place.ToSpace()({0, place.GetNode().Size().y / 2 + 70, 0})));
                         },
                         "attack 6|3 2; "},
                        {"a place, and none",
                         [&] {
                           TapAt(PlaceOf("63"));
                           TapAt(outside);
                         },
                         ""},
                        {"a place, and another tile",
                         [&] {
                           TapAt(PlaceOf("63"));
                           DoubleClickAt(PlaceOf("35"));
                         },
                         ""},
                        {"to the table", [&] { Drag(PlaceOf("35"), {{540, 1000}, outside}); }, "attack 3|5 2; "},
                        {"out and back", [&] { Drag(PlaceOf("35"), {outside, PlaceOf("35")}); }, ""},
                        {"a tile without a place",
                         [&] {
                           TapAt(PlaceOf("11"));
                           Drag(PlaceOf("11"), {outside});
                         },
                         ""},
                        {"with a second finger",
                         [&] {
                           fingers.Press(PlaceOf("35"));
                           fingers.Press({200, 600}, 1);
                           fingers.Move(outside);
                           fingers.Release(outside);
                           fingers.Release({200, 600}, 1);
                           Run(0.6);
                         },
                         ""},
                        {"a finger that is lost",
                         [&] {
                           fingers.Press(PlaceOf("35"));
                           fingers.Move(outside);
                           fingers.Cancel();
                           Run(0.6);
                         },
                         ""}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.what);
    actions->story.clear();
    each.play();
    EXPECT_EQ(actions->story, each.story);
    if (!actions->story.empty()) {
      EXPECT_NE(Table(), before);
      Answer(false);
    }
    EXPECT_EQ(Table(), before);
  }
}

TEST_F(DominoTurnTest, ADoubleClickOpensTheScores) {
  const Node& board = *stage->Root().FindBelow<ScoreTable>()->GetNode().FindBelow("lines");
  DoubleClickAt(board.ToStage()(board.Area().Centre()));
  EXPECT_EQ(board.Get(Property::Y), 0);
}

TEST_F(DominoTurnTest, ThePlacesForATileFollowTheWindow) {
  auto place = [this] { return PlaceOf(*input->MoveHints().at(1)); };
  TapAt(PlaceOf("63"));
  stage->Resize({1440, 1500});
  Run(1);
  const Point then = place();
  TapAt(PlaceOf("35"));  // which puts the first one back
  TapAt(PlaceOf("63"));
  EXPECT_NEAR(then.x, place().x, 2);
  EXPECT_NEAR(then.y, place().y, 2);
}

TEST_F(DominoTurnTest, TheRowStaysWhereItIsWhenATileIsDrawnOutAslant) {
  const Point before = PlaceOf("40");
  const Point from = PlaceOf("62");
  stage->GetPointers().Press(from);
  stage->GetPointers().Move(from + Point{90, -60});
  stage->GetPointers().Move(outside);
  Run(0.8);
  EXPECT_NEAR(PlaceOf("40").x, before.x, 2);
  stage->GetPointers().Cancel();
}

TEST_F(DominoTurnTest, ATileThatWaitsOverTheTableIsLaidThere) {
  SetTurn(State::Cuckold);
  SendAndWait();
  HoldOverTheTable("35");
  Photograph("domino-held");
  EXPECT_LT(tiles->Show(OwnTile("35").ToSpace()({0, 60, 0})).y, PlaceOf("35").y - 20) << "the 5 is up, as in the hand";
  Mix_AllocateChannels(0);  // which forgets what has been played
  Mix_AllocateChannels(1);
  SetTurn(State::Attacker);
  SendAndWait();
  EXPECT_FALSE(Mix_GetChunk(0)) << "as no finger has moved it there";
  stage->GetPointers().Release(outside);
  EXPECT_EQ(actions->story, "attack 3|5 2; ");
}

TEST_F(DominoTurnTest, ATileOverTheTableIsBackInTheRowWhenHandsAreShown) {
  for (bool isHeld : {true, false}) {
    HoldOverTheTable("11");
    if (!isHeld) {
      stage->GetPointers().Release(outside);
    }
    tiles->OnPostRoundEnded(dealer.Tell());
    Run(1);  // while the line leaves the table
    EXPECT_NEAR(PlaceOf("11").y, PlaceOf("62").y, 2) << isHeld;
    stage->GetPointers().Cancel();
    tiles->OnTableCreatedOrReset(dealer.Tell());
  }
}

TEST_F(DominoTurnTest, AHeldTileLeavesTheTableWithAllOthers) {
  HoldOverTheTable("35");
  Ref<Tile> tile = &OwnTile("35");
  Point last;
  for (tiles->OnGameOver({}); tile; Run(1 / 60.0)) {
    last = PlaceOf(*tile);
  }
  EXPECT_GT(last.x, 1080);
}

TEST_F(DominoTurnTest, AMoveWaitsForItsOwnAnswer) {
  TapAt(PlaceOf("62"));
  Run(2);  // the server is silent
  EXPECT_EQ(Table(), before);
  TapAt(PlaceOf("35"));
  const std::string after = "6|3 6|2 4|0 1|1 / 6|6 6|1 1|3 3|5 / 1";
  EXPECT_EQ(Table(), after);
  actions->answers.front().Set(false);  // it comes too late
  Run(0.1);
  EXPECT_EQ(Table(), after);
  SendAndWait(0.1);  // somebody smiles
  EXPECT_EQ(Table(), after);
  EXPECT_TRUE(tiles->TableZone().MovePending());
  dealer.Lay(0, "35", 2);
  SetTurn(State::Cuckold);
  SendAndWait(3);
  EXPECT_EQ(Table(), after);
  EXPECT_FALSE(tiles->TableZone().MovePending());
}

TEST_F(DominoTurnTest, AMoveThatTheServerHasElsewhereIsTakenBack) {
  TapAt(PlaceOf("62"));
  dealer.Lay(0, "35", 2);  // the player's time was over
  SetTurn(State::Cuckold);
  SendAndWait();
  EXPECT_EQ(Table(), "6|3 6|2 4|0 1|1 / 6|6 6|1 1|3 3|5 / 1");
}

/// The player has to draw, and will get 3|4 and then 1|1.
class DominoBoneyardTest : public DominoTableTest {
 protected:
  DominoBoneyardTest() {
    Begin({"66 20", "61 13 22"});
    LayAll({{0, "66", {}}, {1, "61", 0}});
    dealer.table.BoneyardFate = DominoDealer::Tiles("34 11");
    SetTurn(State::BoneyardDrawer);
    SendAndWait();
    for (Tile* tile : tiles->BoneyardZone().Tiles()) {
      places.push_back(PlaceOf(*tile));
    }
  }

  /// The server gives a tile to the player.
  void Give(int slot, const char* tile) {
    dealer.table.Boneyard[slot].IsEmpty = true;
    dealer.hands[0].push_back(DominoDealer::Tiles(tile).front());
    if (!dealer.table.BoneyardFate.empty()) {
      dealer.table.BoneyardFate.erase(dealer.table.BoneyardFate.begin());
    }
    SetTurn(dealer.table.BoneyardFate.empty() ? State::Attacker : State::BoneyardDrawer);
    SendAndWait(0.3);
  }

  std::vector<Point> places;
};

TEST_F(DominoBoneyardTest, DrawnTilesAreThereBeforeTheServerKnows) {
  TapAt(places[5]);
  TapAt(places[5]);  // it is empty now
  EXPECT_EQ(Table(), "3|4 2|0 / 6|6 6|1 / 2");
  TapAt(places[2]);
  TapAt(places[3]);  // there is nothing more for him
  EXPECT_EQ(Table(), "3|4 2|0 1|1 / 6|6 6|1 / 2");
  EXPECT_EQ(actions->story, "draw 5; ");  // one after the other
  Answer(false);
  EXPECT_EQ(actions->story, "draw 5; draw 5; ");
  Answer(true);
  dealer.number += 2;  // even if the whole table is made anew
  Give(5, "34");
  EXPECT_EQ(Table(), "3|4 2|0 1|1 / 6|6 6|1 / 2");
  EXPECT_EQ(actions->story, "draw 5; draw 5; draw 2; ");
  Answer(true);
  Give(2, "11");
  EXPECT_EQ(Table(), "3|4 2|0 1|1 / 6|6 6|1 / 2");
  EXPECT_FALSE(tiles->BoneyardSpeculativeDrawMode());
  EXPECT_FALSE(tiles->BoneyardZone().Shown());
}

TEST_F(DominoBoneyardTest, ADrawnTileIsHeardWhenItIsInTheHand) {
  stage->GetPointers().Press(places[5]);
  stage->GetPointers().Release(places[5]);
  loop.Step(1 / 60.0);
  WaitForSound();
  Run(0.03);
  EXPECT_FALSE(OwnTile("34").IsFlying());
}

TEST_F(DominoBoneyardTest, WhatTheServerGivesCounts) {
  TapAt(places[5]);
  Give(7, "55");
  EXPECT_EQ(Table(), "5|5 2|0 / 6|6 6|1 / 2");
  EXPECT_EQ(std::exchange(errors, ""),
            "Speculative boneyard pick mismatch! Expected tile 3|4 at index 5, got tile 5|5 at index 7\n");
}

TEST_F(DominoBoneyardTest, WhatWasDrawnForThePlayerDoesNotComeAgain) {
  Give(7, "34");  // his time was over
  TapAt(places[5]);
  EXPECT_EQ(Table(), "3|4 2|0 1|1 / 6|6 6|1 / 2");
}

TEST_F(DominoBoneyardTest, ClosesWhenTheLastDrawWasNotTold) {
  ASSERT_TRUE(tiles->BoneyardZone().Shown());
  dealer.number += 3;  // the line was lost, and he still has to draw
  SendAndWait();
  EXPECT_TRUE(tiles->BoneyardZone().Shown());
  dealer.number += 3;
  Give(5, "34");
  Give(6, "11");
  EXPECT_FALSE(tiles->BoneyardZone().Shown());

  dealer.table.BoneyardFate = DominoDealer::Tiles("34 11");
  SetTurn(State::BoneyardDrawer);
  SendAndWait();
  EXPECT_TRUE(tiles->BoneyardZone().Shown());
  SetTurn(State::Attacker);
  dealer.number += 3;
  SendAndWait();
  EXPECT_FALSE(tiles->BoneyardZone().Shown());

  SetTurn(State::BoneyardDrawer);
  SendAndWait();
  dealer.table.Table.clear();
  ++dealer.table.RoundNumber;
  SetTurn(State::Leader);
  SendAndWait();
  EXPECT_FALSE(tiles->BoneyardZone().Shown());
}

/// Whatever else lies on the table.
TEST_F(DominoTableTest, EachTileOfTheBoneyardCanBeTappedOnAnyScreen) {
  Begin({"66 20", "61 13 22"});
  LayAll({{0, "66", {}}, {1, "61", 0}});
  dealer.table.Boneyard.assign(18, {});
  for (Point screen : {Point{9, 20}, Point{9, 16}, Point{2, 3}, Point{3, 4}}) {
    SCOPED_TRACE(screen.x / screen.y);
    stage->Resize(StageSize(screen));
    SetTurn(State::Cuckold);
    dealer.number += 2;
    SendAndWait();
    TapAt(stage->Root().FindBelow("scoreTable")->ToStage()({300, 50}));  // which opens it
    SetTurn(State::BoneyardDrawer);
    SendAndWait();
    for (std::size_t i = 0; i < tiles->BoneyardZone().Tiles().size(); ++i) {
      const Tile& tile = *tiles->BoneyardZone().Tiles()[i];
      const Point end{tile.GetNode().Size().x / 2 - 5, tile.GetNode().Size().y / 2 - 5};
      for (float side : {-1.0f, 1.0f}) {
        actions->story.clear();
        TapAt(tiles->Show(tile.ToSpace()({side * end.x, side * end.y, 0})));
        EXPECT_EQ(actions->story, "draw " + std::to_string(i) + "; ");
        Answer(false);
      }
    }
  }
}

TEST_F(DominoTableTest, TheOpenScoreBoardIsCoveredByNoTile) {
  Begin({"66 65 55 54 44 43 33 32 22 21 11 10 00 60", "61 13 22"});
  LayAll({{0, "66", {}},
          {0, "65", 0},
          {0, "55", 1},
          {0, "54", 2},
          {0, "44", 3},
          {0, "43", 4},
          {0, "33", 5},
          {0, "32", 6},
          {0, "22", 7},
          {0, "21", 8},
          {0, "11", 9},
          {0, "10", 10},
          {0, "00", 11}});
  const Node& board = *stage->Root().FindBelow("scoreTable");
  auto isInFront = [&] { return stage->Root().FindBelow("sidePanel")->Index() > tiles->GetNode().Index(); };
  EXPECT_FALSE(isInFront()) << "a tile in hand goes over it";
  TapAt(board.ToStage()({200, 50}));
  EXPECT_TRUE(isInFront());
  const Point covered = PlaceOf(*tiles->TableZone().Tiles().back()) - Point{0, 20};
  ASSERT_TRUE(board.Area().Contains(board.ToStage().Inverse()(covered)));
  TapAt(covered);
  EXPECT_FALSE(isInFront());
  TapAt(board.ToStage()({200, 50}));
  stage->GetPointers().Press(PlaceOf("60"));
  EXPECT_FALSE(isInFront());
  stage->GetPointers().Cancel();
}

/// The first of them is beyond the edge.
TEST_F(DominoTableTest, ThePointerShowsATileThatIsSeen) {
  Begin({"66 65 64 63 62 61 60 55 54 53 52 51 50 44", "00"});
  Run(2);
  const Node& pointer = *stage->Root().FindBelow("pointer");
  EXPECT_NEAR(pointer.ToStage()(pointer.Area().Centre()).x, 540, 500);
  for (data::DominoTileSchema& tile : dealer.hands[0]) {
    tile.CanBeLeadTile = tile.Sum() == 12;
  }
  dealer.number += 2;
  SendAndWait();
  EXPECT_TRUE(tiles->SelfPlayerZone().IsSeen(OwnTile("66")));
  EXPECT_NEAR(pointer.ToStage()(pointer.Area().Centre()).x, PlaceOf("66").x, 20);
}

TEST_F(DominoTableTest, WhoseTurnComesSeesATileThatHeCanPlay) {
  scope->Get<DominoPlayerStorageService>().Set(&data::PlayerSave::MadeFirstTurn, true);  // no pointer leads there
  Begin({"10 66 65 64 63 62 55 54 53 52 33 20", "04 60 11"});
  SelfPlayerTilesZone& hand = tiles->SelfPlayerZone();
  auto lay = [this](int seat, const char* tile, std::optional<int> index) {
    dealer.Lay(seat, tile, index);
    SetTurn(seat == 0 ? State::Cuckold : State::Attacker);
    Send();
    for (double frame = 0.01; frame < 0.05; frame += 0.001) {  // not all are of one length
      loop.Step(frame);
    }
  };
  lay(0, "10", {});
  lay(1, "04", 0);
  EXPECT_EQ(hand.ScrollOffset(), 0) << "as 6|4 fits, where only 2|0 did before";
  lay(0, "64", 1);
  EXPECT_FALSE(hand.IsSeen(OwnTile("20")));
  lay(1, "60", 2);
  EXPECT_TRUE(hand.IsSeen(OwnTile("20")));
  hand.ScrollTo(0);
  SendAndWait();
  EXPECT_EQ(hand.ScrollOffset(), 0) << "as the player looks at the others, whatever else the server tells";
  for (float way : {0, 900}) {
    const Point place = PlaceOf("55");
    stage->GetPointers().Press(place);
    stage->GetPointers().Move(place - Point{0, way});
    for (State state : {State::Cuckold, State::Attacker}) {
      SetTurn(state);
      SendAndWait();
    }
    EXPECT_EQ(hand.IsSeen(OwnTile("20")), way > 0) << "after a pass, unless the finger may move the row";
    stage->GetPointers().Cancel();
    EXPECT_TRUE(hand.IsSeen(OwnTile("20")));
    hand.ScrollTo(0);
    Run(0.5);
  }
}

TEST_F(DominoTableTest, WhoLooksAtOtherTilesInHisTurnIsNotLedBack) {
  scope->Get<DominoPlayerStorageService>().Set(&data::PlayerSave::MadeFirstTurn, true);
  Begin({"10 66 65 64 63 62 55 54 53 52 33 20", "04 60 11"});
  LayAll({{0, "10", {}}});
  SelfPlayerTilesZone& hand = tiles->SelfPlayerZone();
  for (bool isHeldBefore : {false, true}) {
    SCOPED_TRACE(isHeldBefore);
    SetTurn(State::Cuckold);
    SendAndWait();
    hand.ScrollTo(-1000);
    hand.EndScrolling();
    Run(1);
    const Point place = PlaceOf("55");
    if (isHeldBefore) {
      stage->GetPointers().Press(place);
    }
    SetTurn(State::Attacker);
    dealer.states[1] = State::Passer;  // which is shown for a while
    SendAndWait(0.4);
    EXPECT_TRUE(hand.IsSeen(OwnTile("20")));
    if (!isHeldBefore) {
      stage->GetPointers().Press(place);
    }
    stage->GetPointers().Move(place + Point{400, 0});
    stage->GetPointers().Release(place + Point{400, 0});
    Run(3);
    EXPECT_FALSE(hand.IsSeen(OwnTile("20")));
  }
}

/// Only 6|5 and 1|0 fit, which are at its ends.
TEST_F(DominoTableTest, WhoGetsARefusedTileBackSeesOneThatFits) {
  scope->Get<DominoPlayerStorageService>().Set(&data::PlayerSave::MadeFirstTurn, true);
  Begin({"60 65 55 54 53 52 51 44 43 42 41 33 32 10", "00"});
  LayAll({{0, "60", {}}});
  SelfPlayerTilesZone& hand = tiles->SelfPlayerZone();
  auto scroll = [&](float offset) {
    hand.ScrollTo(offset);
    hand.EndScrolling();
    Run(1);
  };
  scroll(1000);
  const Point place = PlaceOf("65");
  stage->GetPointers().Press(place);
  stage->GetPointers().Release(place);
  Answer(false);
  EXPECT_TRUE(hand.IsSeen(OwnTile("65"))) << "though it was still on its way";

  scroll(-1000);
  TapAt(PlaceOf("10"));
  Run(1);
  scroll(1000);
  Answer(false);
  EXPECT_TRUE(hand.IsSeen(OwnTile("65")) || hand.IsSeen(OwnTile("10"))) << "as it needs room in the row";
}

TEST_F(DominoTableTest, ATableThatIsMadeAnewShowsATileThatFits) {
  scope->Get<DominoPlayerStorageService>().Set(&data::PlayerSave::MadeFirstTurn, true);
  Begin({"66 63 55 54 52 51 50 44 42 41 40 22 21 20", "61 13 00"});
  LayAll({{0, "66", {}}, {1, "61", 0}, {1, "13", 1}});
  TapAt(PlaceOf("63"));  // which asks where to put it
  dealer.number += 3;    // as after updates that were missed
  SendAndWait();
  EXPECT_TRUE(tiles->SelfPlayerZone().IsSeen(OwnTile("63")));
}

TEST_F(DominoTableTest, AScrolledRowIsSeenWholeWhereThereIsRoomForIt) {
  Begin({"66 65 64 63 62 61 60 55 54 53", "00"});
  SelfPlayerTilesZone& hand = tiles->SelfPlayerZone();
  hand.ScrollTo(500);
  hand.EndScrolling();
  stage->Resize({1440, 1920});
  Run(0.1);
  EXPECT_TRUE(std::ranges::all_of(hand.Tiles(), [&](const Tile* tile) { return hand.IsSeen(*tile); }));
}

TEST_F(DominoTableTest, TheLongestRowStaysAtTheTable) {
  Begin({"66 65 64 63 62 61 60 55 54 53 52 51 50 44 43 42 41 40 33 32 31", "00"});
  tiles->SelfPlayerZone().ScrollTo(5000);
  tiles->SelfPlayerZone().EndScrolling();
  Run(1);
  EXPECT_LT(PlaceOf("31").x, 1000);
}

class DominoOfFourTest : public DominoTableTest {
 protected:
  DominoOfFourTest() : DominoTableTest(4) {}

  /// A round ends in a window of this width, which then gets that of a phone.
  void SeeAllHands(float width) {
    stage->Resize({width, 1920});
    const char* many = "66 65 64 63 62 61 60 55 54 53 52 51 50 44 43 42 41 40";
    Begin({"11 12", many, many, many});
    dealer.table.State = data::DominoRoomGameplayState::RoundFinished;
    SendAndWait(4.5);
    stage->Resize({1080, 1920});
    Run(0.6);
    const float top = stage->Root().FindBelow("scoreTable")->ToStage()({}).y;
    for (const PlayerTilesZone* zone : tiles->OpponentsZones()) {
      ASSERT_TRUE(zone->RevealMode());
      const bool isAtTop = zone == tiles->OpponentsZones()[1];
      for (const Tile* tile : zone->Tiles()) {
        const Point end = tiles->Show(tile->ToSpace()({0, 132, 0}));
        EXPECT_LT(end.y, isAtTop ? top : tiles->SelfPlayerZone().Top().y);
        EXPECT_NEAR(end.x, 540, isAtTop ? 350 : 540);
        EXPECT_TRUE(tile->GetNode().FindBelow<TileSum>()) << "it goes along";
      }
    }
  }
};

TEST_F(DominoOfFourTest, AllHandsAreSeenAtTheEndOfARound) { SeeAllHands(1080); }

TEST_F(DominoOfFourTest, AllHandsAreSeenWhenTheWindowBecomesNarrower) {
  SeeAllHands(1440);
  Photograph("domino-narrower");
}

class OddDominoTest : public OddNumbersTest<DominoRoom> {
 protected:
  OddDominoTest() : OddNumbersTest(Game::Domino, 4) {}
};

TEST_F(OddDominoTest, NoNumberHoldsTheTable) {
  Updates round{*dealer.Tell()};
  dealer.room = data::LobbyRoomState::Gameplay;
  std::ranges::transform(std::vector{"63 55", "11 12", "13 14", "22 23"}, dealer.hands.begin(), DominoDealer::Tiles);
  dealer.table.Boneyard.assign(14, {});
  dealer.table.BoneyardFate = DominoDealer::Tiles("44 45");
  dealer.states[0] = DominoDealer::State::Leader;
  round.push_back(*dealer.Tell());
  dealer.Lay(0, "63");
  dealer.Lay(2, "13", 0);
  dealer.states[0] = DominoDealer::State::BoneyardDrawer;
  round.push_back(*dealer.Tell());
  round.back().Players[0].Timer = {.StartTime = 1, .EndTime = 20};
  dealer.table.State = data::DominoRoomGameplayState::RoundFinished;
  round.push_back(*dealer.Tell());
  PlayWithEach(round);
}

/// They are seen the longest after the first tile. The server's answer to the move waits for that.
TEST_F(DominoTableTest, AQuickMoveStaysOnTheTableWhilePointsAreShown) {
  dealer.settings.TargetScore = 100;
  Begin({"35 20", "55 36"}, data::DominoGameMode::AllFives);
  dealer.Lay(1, "55");
  dealer.table.Teams[1].Score = 10;
  SetTurn(State::Attacker);
  SendAndWait(0.8);  // until it lies there
  bool isTakenBack = false;
  tiles->TableZone().TileTakenBack.Add(tiles, [&](Tile&) { isTakenBack = true; });
  TapAt(PlaceOf("35"));
  EXPECT_EQ(actions->story, "attack 3|5 0; ");
  dealer.Lay(0, "35", 0);
  SetTurn(State::Cuckold);
  SendAndWait(3);
  EXPECT_FALSE(isTakenBack);
}

/// A hint promises as much as the ends of the line bring once the tile lies there.
TEST_F(DominoTableTest, HintsTellThePointsOfAllFives) {
  struct Case {
    const char* tile;
    const char* line;
    std::vector<int> scores;  // of its places
  };
  const Case cases[] = {{"64", "", {10}},         {"33", "", {0}},           {"35", "33", {0}},
                        {"53", "33 34 36", {15}},  // the third arm adds to the ends
                        {"36", "53 54", {10}},    {"55", "05", {10}},        {"32", "35", {0}},
                        {"20", "55 52 51", {0}},  {"16", "44 41 46", {0, 0}}};
  Begin({"12", "12"}, data::DominoGameMode::AllFives);
  for (const Case& each : cases) {
    SCOPED_TRACE(std::string(each.tile) + " to " + each.line);
    dealer.table.Table.clear();
    for (const data::DominoTileSchema& tile : DominoDealer::Tiles(each.line)) {
      std::size_t index = dealer.table.Table.size();
      dealer.table.Table.push_back({.ConnectedToIndex = index ? std::optional(0) : std::nullopt, .Tile = tile});
    }
    dealer.hands[0] = DominoDealer::Tiles(each.tile);
    dealer.hands[0][0].CanBeLeadTile = true;
    dealer.number += 2;
    SetTurn(dealer.table.Table.empty() ? State::Leader : State::Attacker);
    SendAndWait(0.2);
    for (std::size_t i = 0; i < each.scores.size(); ++i) {
      stage->GetPointers().Press(PlaceOf(each.tile));
      Run(0.3);
      ASSERT_EQ(input->MoveHints().size(), each.scores.size());
      TileMoveHint& hint = *input->MoveHints()[i];
      Text* score = hint.GetNode().FindBelow<Text>();
      EXPECT_EQ(score->GetNode().IsShown() ? score->GetText() : "0", std::to_string(each.scores[i]));
      Point place = PlaceOf(hint) + Point{0, 110};  // the finger is below the tile
      stage->GetPointers().Move(place);
      stage->GetPointers().Release(place);
      Run(0.1);
      int sum = TableTilesZone::CountFreeEndsSum(tiles->TableZone().GetFreeEnds());
      EXPECT_EQ(sum % 5 ? 0 : sum, each.scores[i]);
      Answer(false);
    }
  }
}

}  // namespace

}  // namespace client
