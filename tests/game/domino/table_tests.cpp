/*
 * Plays domino through the real table on a stage, against a simulated server. Tests change the
 * state of the dealer and send it, and the client's zones of tiles follow. In the other direction,
 * taps and drags become requests in the event log, which wait for a test to accept or reject them.
 * The client shows moves and draws before the answer arrives, so many tests compare a text
 * description of the table before and after it. Time passes only when a test runs the loop, and a
 * logged warning fails the test unless the test removes it.
 */
#include <SDL2/SDL_mixer.h>

#include "domino_room.h"
#include "game/table/invalid_numbers_test.h"
#include "services/saves/player_storage_service.h"
#include "services/texts/localization_service.h"
#include "ui/framework/stage_size.h"
#include "ui/view_test.h"

namespace client {

namespace {

/// A room with its table on the stage.
class DominoTableTest : public ViewTest, public DominoRoom {
 protected:
  using State = DominoDealer::State;

  explicit DominoTableTest(int seats = 2) : ViewTest(Game::Domino), DominoRoom(*scope, seats) { Run(0.1); }
  // A warning or an error logged during the test makes it fail here. A test that expects one has
  // to empty the string first.
  ~DominoTableTest() override { EXPECT_EQ(errors, ""); }

  void SendAndWait(double seconds = 1.2) {
    Send();
    Run(seconds);
  }

  /// Starts a game. The player gets the first of these hands and may lead with any tile.
  void Begin(std::initializer_list<const char*> hands, data::DominoGameMode mode = data::DominoGameMode::Classic) {
    // The settings go out before the game starts, so the table knows the mode when the tiles are
    // dealt.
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

  // Seat 0 is the player under test. The other seats get the waiting state, so any different state
  // for them must be set after this call.
  void SetTurn(State state) {
    std::ranges::fill(dealer.states, State::Cuckold);
    dealer.states[0] = state;
  }

  // The index is the position on the table of the tile that this one is joined to, counted in the
  // order of play. The first tile of a line has none.
  struct Move {
    int seat;
    const char* tile;
    std::optional<int> index;
  };

  /// Makes the server play these tiles one after the other. After that, it is the player's turn.
  void PlayTiles(std::initializer_list<Move> moves) {
    for (const Move& move : moves) {
      dealer.PlayTile(move.seat, move.tile, move.index);
      SetTurn(State::Attacker);
      SendAndWait();
    }
  }

  /// Returns the player's tiles, the line, and the number of the opponent's tiles.
  std::string DescribeTable() const {
    std::string text;
    for (const Tile* tile : tiles->SelfPlayerZone().Tiles()) {
      text += tile->Values().ToText() + " ";
    }
    text += "/ ";
    for (const Tile* tile : tiles->TableZone().Tiles()) {
      text += tile->Values().ToText() + " ";
    }
    return text + "/ " + std::to_string(tiles->OpponentZones()[1]->GetTileCount());
  }

  // Answers the newest request only. Older ones stay in the list, which lets a test answer them
  // late.
  void CompleteMove(bool isAccepted) {
    actions->pendingResults.back().Set(isAccepted);
    Run(0.6);
  }

  Tile& OwnTile(std::string_view values) {
    return *tiles->SelfPlayerZone().TryGetTile(DominoDealer::Tiles(values).front());
  }
  // Tiles are bodies in the world, while fingers use stage coordinates. The position is valid only
  // for the moment of the call, because tiles move as the loop runs.
  Point PositionOf(const Body& body) const { return tiles->ToStage(body.WorldPose().position); }
  Point PositionOf(std::string_view values) { return PositionOf(OwnTile(values)); }

  // With a single channel, the next sound has to use channel 0, whose chunk is null until then.
  // Polling once a frame returns within a frame of the sound's start, so the caller can check what
  // happens at that moment.
  void WaitForSound() {
    Mix_AllocateChannels(0);  // clears the list of played sounds
    Mix_AllocateChannels(1);
    for (double secondsLeft = 5; secondsLeft > 0 && !Mix_GetChunk(0); secondsLeft -= 1 / 60.0) {
      loop.Step(1 / 60.0);
    }
    EXPECT_TRUE(Mix_GetChunk(0));
  }

  // Must be declared before the listener that writes to it, so that it is created first and
  // destroyed last.
  std::string errors;
  LogListener log{[this](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) {
      errors += std::string(line) + "\n";
    }
  }};
};

TEST_F(DominoTableTest, TilesFollowTheServer) {
  Begin({"66 35 20 11 45 62 03", "55 36 40 12 44 61 00"});
  EXPECT_EQ(DescribeTable(), "6|6 6|2 4|5 3|5 0|3 2|0 1|1 / / 7");
  // 3|6 joins 6|6 at index 0, 3|5 joins 3|6 at index 1, and 6|1 goes to the other side of 6|6.
  // Each side has played two of its seven tiles.
  PlayTiles({{0, "66", {}}, {1, "36", 0}, {0, "35", 1}, {1, "61", 0}});
  EXPECT_EQ(DescribeTable(), "6|2 4|5 0|3 2|0 1|1 / 6|6 3|6 3|5 6|1 / 5");

  // Missed moves appear immediately.
  dealer.PlayTile(0, "11", 3);
  dealer.PlayTile(1, "12", 4);
  // A gap in the numbers of the updates makes the client rebuild the table instead of animating
  // each move, so 0.1 seconds are enough.
  dealer.number += 3;
  SendAndWait(0.1);
  EXPECT_EQ(DescribeTable(), "6|2 4|5 0|3 2|0 / 6|6 3|6 3|5 6|1 1|1 1|2 / 4");

  // At the end of a round, the remaining tiles are revealed before the next round is dealt.
  dealer.table.State = data::DominoRoomGameplayState::RoundFinished;
  dealer.table.Teams[1].State = data::DominoRoomTeamGameplayState::RoundWinners;
  // The opponent still holds 5|5, 4|0, 4|4 and 0|0, which are 10 + 4 + 8 + 0 = 22 pips.
  dealer.table.Teams[1].Score = 22;
  Send();
  for (double secondsLeft = 10; secondsLeft > 0 && !Find("10"); secondsLeft -= 0.1) {  // the pips of 5|5
    Run(0.1);
  }
  EXPECT_TRUE(Find("10"));
  EXPECT_EQ(DescribeTable(), "6|2 4|5 0|3 2|0 / / 4");
  Run(5);
  EXPECT_EQ(DescribeTable(), "/ / 0");
  dealer.table = {
      .RoundNumber = 2, .Boneyard = std::vector<data::DominoBoneyardSlotSchema>(14), .Teams = dealer.table.Teams};
  dealer.hands = {DominoDealer::Tiles("12 34"), DominoDealer::Tiles("55 66 00")};
  SendAndWait(2);
  EXPECT_EQ(DescribeTable(), "3|4 1|2 / / 3");
}

TEST_F(DominoTableTest, ADealtTilePlaysItsSoundWhenItLands) {
  Begin({"66 35", "55 36"});
  dealer.table.RoundNumber = 2;
  // Only 6|6 is dealt to the player, so no other tile of this hand can make the sound.
  dealer.hands[0].resize(1);
  Send();
  WaitForSound();
  // Two frames or so are allowed between the sound and the end of the flight.
  Run(0.03);
  EXPECT_FALSE(OwnTile("66").IsFlying());
}

/// It is the player's turn. The line ends with 6 and 3, and the player holds 6|3 6|2 3|5 4|0 1|1.
class DominoTurnTest : public DominoTableTest {
 protected:
  DominoTurnTest() {
    Begin({"66 63 62 35 11 40", "61 13 22"});
    // The line is 6|6, 6|1, 1|3 at the indices 0, 1 and 2, so a 6 goes to index 0 and a 3 to index
    // 2. 6|3 has both places, 6|2 and 3|5 have one, and 4|0 and 1|1 have none.
    PlayTiles({{0, "66", {}}, {1, "61", 0}, {1, "13", 1}});
  }

  // The finger stays down, so the caller has to release or cancel it.
  void HoldOverTheTable(std::string_view tile) {
    stage->GetPointerInput().Press(PositionOf(tile));
    stage->GetPointerInput().Move(tablePoint);
    Run(0.5);
  }

  const std::string initialTable = "6|3 6|2 3|5 4|0 1|1 / 6|6 6|1 1|3 / 1";
  const Point tablePoint{540, 700};
};

TEST_F(DominoTurnTest, TapsAndDragsPlayTiles) {
  // Looks the hint up on each call, because hints exist only while a tile with a place is picked
  // up.
  auto hintPosition = [this](int index) { return PositionOf(*input->MoveHints().at(static_cast<std::size_t>(index))); };
  PointerInput& fingers = stage->GetPointerInput();
  auto hold = [&](std::string_view tile, double seconds) {
    // The position is read before the press, since the tile may move while it is held.
    const Point position = PositionOf(tile);
    fingers.Press(position);
    Run(seconds);
    fingers.Release(position);
    Run(0.6);
  };
  struct Case {
    const char* name;
    std::function<void()> play;
    const char* expectedLog;
  };
  const Case cases[] = {{"a tap with one place", [&] { TapAt(PositionOf("62")); }, "attack 6|2 0; "},
                        {"a slow tap", [&] { hold("62", 0.25); }, "attack 6|2 0; "},
                        {"a long press", [&] { hold("62", 0.35); }, ""},
                        {"a tap with two places",
                         [&] {
                           // 6|3 has two places, so the first tap only picks it up and a second
                           // one chooses. Hint 1 stands for the end at index 2.
                           TapAt(PositionOf("63"));
                           TapAt(hintPosition(1));
                         },
                         "attack 6|3 2; "},
                        {"a double click, then a place",
                         [&] {
                           DoubleClickAt(PositionOf("63"));
                           TapAt(hintPosition(1));
                         },
                         "attack 6|3 2; "},
                        {"a tap beside a place",
                         [&] {
                           TapAt(PositionOf("63"));
                           const TileMoveHint& moveHint = *input->MoveHints().at(1);
                           // The point lies 70 units beyond the edge of the hint, measured along
                           // the hint's own axis, so the test works for a turned hint too.
                           TapAt(tiles->ToStage(moveHint.WorldPose()({0, moveHint.GetNode().Size().y / 2 + 70, 0})));
                         },
                         "attack 6|3 2; "},
                        {"a tap, then one outside all places",
                         [&] {
                           TapAt(PositionOf("63"));
                           TapAt(tablePoint);
                         },
                         ""},
                        {"a tap, then a double click on another tile",
                         [&] {
                           TapAt(PositionOf("63"));
                           DoubleClickAt(PositionOf("35"));
                         },
                         ""},
                        {"quickly to one of two places",
                         [&] {
                           fingers.Press(PositionOf("63"));
                           // No frame passes between press and release. The hint is looked up
                           // after the press, which creates it.
                           fingers.Release(hintPosition(1) + Point{0, 190});  // a long line reaches down to there
                           Run(0.6);
                         },
                         "attack 6|3 2; "},
                        {"to the table", [&] { Drag(PositionOf("35"), {{540, 1000}, tablePoint}); }, "attack 3|5 2; "},
                        {"out and back", [&] { Drag(PositionOf("35"), {tablePoint, PositionOf("35")}); }, ""},
                        {"a tile without a place",
                         [&] {
                           TapAt(PositionOf("11"));
                           Drag(PositionOf("11"), {tablePoint});
                         },
                         ""},
                        {"with a second finger",
                         [&] {
                           fingers.Press(PositionOf("35"));
                           fingers.Press({200, 600}, 1);
                           fingers.Move(tablePoint);
                           fingers.Release(tablePoint);
                           fingers.Release({200, 600}, 1);
                           Run(0.6);
                         },
                         ""},
                        {"a cancelled touch",
                         [&] {
                           fingers.Press(PositionOf("35"));
                           fingers.Move(tablePoint);
                           fingers.Cancel();
                           Run(0.6);
                         },
                         ""}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    actions->eventLog.clear();
    each.play();
    EXPECT_EQ(actions->eventLog, each.expectedLog);
    // Only a logged move has a request to answer. Rejecting it brings the tile back, so each case
    // starts from the same table.
    if (!actions->eventLog.empty()) {
      EXPECT_NE(DescribeTable(), initialTable);
      CompleteMove(false);
    }
    EXPECT_EQ(DescribeTable(), initialTable);
  }
}

TEST_F(DominoTurnTest, ADoubleClickOpensTheScores) {
  const Node& board = *stage->Root().FindInTree<ScoreTable>()->GetNode().FindInTree("lines");
  DoubleClickAt(board.ToStage()(board.Area().Centre()));
  // The lines are at 0 when the score table is open and at a negative y when it is closed.
  EXPECT_EQ(board.Get(Property::Y), 0);
}

TEST_F(DominoTurnTest, MoveHintsFollowAWindowResize) {
  auto hintPosition = [this] { return PositionOf(*input->MoveHints().at(1)); };
  TapAt(PositionOf("63"));
  stage->Resize({1440, 1500});
  Run(1);
  // This is the place of the old hint after the resize. Picking the tile up again creates a new
  // hint for the new size, and both must agree.
  const Point positionBefore = hintPosition();
  TapAt(PositionOf("35"));  // puts the first tile back
  TapAt(PositionOf("63"));
  EXPECT_NEAR(positionBefore.x, hintPosition().x, 2);
  EXPECT_NEAR(positionBefore.y, hintPosition().y, 2);
}

TEST_F(DominoTurnTest, DraggingATileOutDiagonallyDoesNotScrollTheHand) {
  const Point before = PositionOf("40");
  const Point from = PositionOf("62");
  stage->GetPointerInput().Press(from);
  // The first step goes more sideways than up, as a scroll would. If the hand took it for one, 4|0
  // would move along.
  stage->GetPointerInput().Move(from + Point{90, -60});
  stage->GetPointerInput().Move(tablePoint);
  Run(0.8);
  EXPECT_NEAR(PositionOf("40").x, before.x, 2);
  stage->GetPointerInput().Cancel();
}

TEST_F(DominoTurnTest, ATileHeldOverTheTableIsPlayedOnTheNextTurn) {
  SetTurn(State::Cuckold);
  SendAndWait();
  HoldOverTheTable("35");
  SaveScreenshot("domino-held");
  // Stage y grows downwards. A point 60 units towards the second end of the tile must therefore be
  // at least 20 above its centre.
  EXPECT_LT(tiles->ToStage(OwnTile("35").WorldPose()({0, 60, 0})).y, PositionOf("35").y - 20)
      << "the 5 must be at the top, as in the hand";
  Mix_AllocateChannels(0);  // clears the list of played sounds
  Mix_AllocateChannels(1);
  // The turn starts while the tile is already over the table, and the finger does not move again.
  // The place must be found from the update alone.
  SetTurn(State::Attacker);
  SendAndWait();
  EXPECT_FALSE(Mix_GetChunk(0)) << "the finger has not moved, so there must be no sound";
  stage->GetPointerInput().Release(tablePoint);
  // No time passes after the release, so the request has to be sent at once.
  EXPECT_EQ(actions->eventLog, "attack 3|5 2; ");
}

TEST_F(DominoTurnTest, AHeldTileReturnsToTheHandWhenHandsAreRevealed) {
  // In the second pass, the tile has just been released and is still on its way back when the
  // round ends. 1|1 has no place on this line, so the release does not play it.
  for (bool isHeld : {true, false}) {
    HoldOverTheTable("11");
    if (!isHeld) {
      stage->GetPointerInput().Release(tablePoint);
    }
    tiles->OnPostRoundEnded(dealer.BuildUpdate());
    Run(1);  // while the line leaves the table
    // The same height as a tile that never left shows that 1|1 is back in its row.
    EXPECT_NEAR(PositionOf("11").y, PositionOf("62").y, 2) << isHeld;
    stage->GetPointerInput().Cancel();
    tiles->OnTableCreatedOrReset(dealer.BuildUpdate());
  }
}

TEST_F(DominoTurnTest, AHeldTileLeavesTheTableWithAllOthers) {
  HoldOverTheTable("35");
  WeakRef<Tile> tile = &OwnTile("35");
  Point last;
  // The weak reference becomes empty when the tile is destroyed, which ends the loop. The last
  // position seen must be beyond the right edge, so the tile did not vanish in view.
  for (tiles->OnGameOver({}); tile; Run(1 / 60.0)) {
    last = PositionOf(*tile);
  }
  EXPECT_GT(last.x, 1080);
}

TEST_F(DominoTurnTest, AMoveIgnoresLateResponsesToEarlierMoves) {
  // Two requests end up in the list: the front one for 6|2, which the client has given up waiting
  // for, and the back one for 3|5. Rejecting the front one must not take 3|5 from the table.
  TapAt(PositionOf("62"));
  Run(2);  // the server does not respond
  EXPECT_EQ(DescribeTable(), initialTable);
  TapAt(PositionOf("35"));
  const std::string expectedTable = "6|3 6|2 4|0 1|1 / 6|6 6|1 1|3 3|5 / 1";
  EXPECT_EQ(DescribeTable(), expectedTable);
  actions->pendingResults.front().Set(false);  // a late response
  Run(0.1);
  EXPECT_EQ(DescribeTable(), expectedTable);
  SendAndWait(0.1);  // an update without a move, such as a smile
  EXPECT_EQ(DescribeTable(), expectedTable);
  EXPECT_TRUE(tiles->TableZone().MovePending());
  // Only an update that contains the move itself settles it.
  dealer.PlayTile(0, "35", 2);
  SetTurn(State::Cuckold);
  SendAndWait(3);
  EXPECT_EQ(DescribeTable(), expectedTable);
  EXPECT_FALSE(tiles->TableZone().MovePending());
}

TEST_F(DominoTurnTest, AMoveIsUndoneIfTheServerPlayedAnother) {
  TapAt(PositionOf("62"));
  dealer.PlayTile(0, "35", 2);  // the server has played for the player, whose time was up
  SetTurn(State::Cuckold);
  SendAndWait();
  // 6|2 is back in the hand, and 3|5 has left it without having been tapped.
  EXPECT_EQ(DescribeTable(), "6|3 6|2 4|0 1|1 / 6|6 6|1 1|3 3|5 / 1");
}

/// The player has to draw, and will get 3|4 and then 1|1.
class DominoBoneyardTest : public DominoTableTest {
 protected:
  DominoBoneyardTest() {
    Begin({"66 20", "61 13 22"});
    PlayTiles({{0, "66", {}}, {1, "61", 0}});
    // The line ends with 6 and 1, so neither 2|0 nor 3|4 can be played. 1|1 can, which is why
    // drawing stops after two tiles.
    dealer.table.BoneyardFate = DominoDealer::Tiles("34 11");
    SetTurn(State::BoneyardDrawer);
    SendAndWait();
    for (Tile* tile : tiles->BoneyardZone().Tiles()) {
      // The places are kept from the start, so tests can tap a slot again after its tile has gone.
      tilePositions.push_back(PositionOf(*tile));
    }
  }

  /// Makes the server give a tile to the player.
  void GiveTile(int slot, const char* tile) {
    dealer.table.Boneyard[slot].IsEmpty = true;
    dealer.hands[0].push_back(DominoDealer::Tiles(tile).front());
    // The list holds the tiles still to come, so its first entry goes with each tile given,
    // whichever tile that is. Once it is empty, the player may play, and the call for the last
    // tile therefore also changes the turn.
    if (!dealer.table.BoneyardFate.empty()) {
      dealer.table.BoneyardFate.erase(dealer.table.BoneyardFate.begin());
    }
    SetTurn(dealer.table.BoneyardFate.empty() ? State::Attacker : State::BoneyardDrawer);
    SendAndWait(0.3);
  }

  std::vector<Point> tilePositions;
};

TEST_F(DominoBoneyardTest, DrawnTilesAppearBeforeTheServerConfirms) {
  TapAt(tilePositions[5]);
  TapAt(tilePositions[5]);  // this slot is empty now
  EXPECT_EQ(DescribeTable(), "3|4 2|0 / 6|6 6|1 / 2");
  TapAt(tilePositions[2]);
  TapAt(tilePositions[3]);  // the player gets no more tiles
  // The client knows both coming tiles and shows 1|1 although the first request is still open.
  // With the list used up, a third tap has no effect.
  EXPECT_EQ(DescribeTable(), "3|4 2|0 1|1 / 6|6 6|1 / 2");
  EXPECT_EQ(actions->eventLog, "draw 5; ");  // requests are sent one after the other
  CompleteMove(false);
  // A rejected draw is requested again, and the tile stays in the hand.
  EXPECT_EQ(actions->eventLog, "draw 5; draw 5; ");
  CompleteMove(true);
  dealer.number += 2;  // resets the table, which must not matter
  GiveTile(5, "34");
  EXPECT_EQ(DescribeTable(), "3|4 2|0 1|1 / 6|6 6|1 / 2");
  // The draw from slot 2 was held back while the first one was open, and has been sent by now.
  EXPECT_EQ(actions->eventLog, "draw 5; draw 5; draw 2; ");
  CompleteMove(true);
  GiveTile(2, "11");
  EXPECT_EQ(DescribeTable(), "3|4 2|0 1|1 / 6|6 6|1 / 2");
  EXPECT_FALSE(tiles->BoneyardSpeculativeDrawMode());
  EXPECT_FALSE(tiles->BoneyardZone().Shown());
}

TEST_F(DominoBoneyardTest, ADrawnTilePlaysItsSoundWhenItReachesTheHand) {
  stage->GetPointerInput().Press(tilePositions[5]);
  stage->GetPointerInput().Release(tilePositions[5]);
  // This frame passes before the list of sounds is cleared, so a sound that starts in it is not
  // counted.
  loop.Step(1 / 60.0);
  WaitForSound();
  Run(0.03);
  EXPECT_FALSE(OwnTile("34").IsFlying());
}

TEST_F(DominoBoneyardTest, TheServersTileOverridesThePrediction) {
  TapAt(tilePositions[5]);
  GiveTile(7, "55");
  // The predicted 3|4 is replaced, so the hand has one new tile and not two.
  EXPECT_EQ(DescribeTable(), "5|5 2|0 / 6|6 6|1 / 2");
  // The exchange also empties the string, since the warning would otherwise fail the test in the
  // destructor.
  EXPECT_EQ(std::exchange(errors, ""),
            "Speculative boneyard pick mismatch! Expected tile 3|4 at index 5, got tile 5|5 at index 7\n");
}

TEST_F(DominoBoneyardTest, ATileDrawnByTheServerIsNotDrawnAgain) {
  GiveTile(7, "34");  // the server has drawn for the player, whose time was up
  TapAt(tilePositions[5]);
  // The tap shows 1|1, the next tile to come. A second 3|4 would mean that the client had not
  // counted the one from the server.
  EXPECT_EQ(DescribeTable(), "3|4 2|0 1|1 / 6|6 6|1 / 2");
}

TEST_F(DominoBoneyardTest, ClosesAfterAMissedLastDraw) {
  ASSERT_TRUE(tiles->BoneyardZone().Shown());
  dealer.number += 3;  // after a reconnect, the player still has to draw
  SendAndWait();
  EXPECT_TRUE(tiles->BoneyardZone().Shown());
  dealer.number += 3;
  GiveTile(5, "34");
  // The second tile uses up the list, and this call passes the turn on to playing.
  GiveTile(6, "11");
  EXPECT_FALSE(tiles->BoneyardZone().Shown());

  dealer.table.BoneyardFate = DominoDealer::Tiles("34 11");
  SetTurn(State::BoneyardDrawer);
  SendAndWait();
  EXPECT_TRUE(tiles->BoneyardZone().Shown());
  // Here the turn changes while tiles are still listed, and the updates in between are missed. The
  // boneyard has to close because of the turn alone.
  SetTurn(State::Attacker);
  dealer.number += 3;
  SendAndWait();
  EXPECT_FALSE(tiles->BoneyardZone().Shown());

  SetTurn(State::BoneyardDrawer);
  SendAndWait();
  // The third way to close is a new round that starts while the player is still drawing.
  dealer.table.Table.clear();
  ++dealer.table.RoundNumber;
  SetTurn(State::Leader);
  SendAndWait();
  EXPECT_FALSE(tiles->BoneyardZone().Shown());
}

/// Not even an open score table covers the tiles.
TEST_F(DominoTableTest, EachTileOfTheBoneyardCanBeTappedOnAnyScreen) {
  Begin({"66 20", "61 13 22"});
  PlayTiles({{0, "66", {}}, {1, "61", 0}});
  dealer.table.Boneyard.assign(18, {});
  for (Point screen : {Point{9, 20}, Point{9, 16}, Point{2, 3}, Point{3, 4}}) {
    SCOPED_TRACE(screen.x / screen.y);
    stage->Resize(StageSize(screen));
    SetTurn(State::Cuckold);
    // The gap in the numbers resets the table, so each screen starts without tiles drawn on the
    // one before.
    dealer.number += 2;
    SendAndWait();
    TapAt(stage->Root().FindInTree("scoreTable")->ToStage()({300, 50}));  // opens it
    SetTurn(State::BoneyardDrawer);
    SendAndWait();
    for (std::size_t i = 0; i < tiles->BoneyardZone().Tiles().size(); ++i) {
      const Tile& tile = *tiles->BoneyardZone().Tiles()[i];
      // Opposite corners, 5 units inside the edge, show that nothing covers the tile and that no
      // neighbour takes the tap.
      const Point corner{tile.GetNode().Size().x / 2 - 5, tile.GetNode().Size().y / 2 - 5};
      for (float side : {-1.0f, 1.0f}) {
        actions->eventLog.clear();
        TapAt(tiles->ToStage(tile.WorldPose()({side * corner.x, side * corner.y, 0})));
        // The request must name the slot that was tapped, which is the tile's index in the zone.
        EXPECT_EQ(actions->eventLog, "draw " + std::to_string(i) + "; ");
        CompleteMove(false);
      }
    }
  }
}

TEST_F(DominoTableTest, NoTileCoversTheOpenScoreTable) {
  Begin({"66 65 55 54 44 43 33 32 22 21 11 10 00 60", "61 13 22"});
  // Thirteen tiles make a line long enough to reach the score table. The player plays them all and
  // keeps only 6|0.
  PlayTiles({{0, "66", {}},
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
  const Node& board = *stage->Root().FindInTree("scoreTable");
  // A node with a higher index is drawn later and lies in front. The panel with the scores and the
  // tiles change places when the table is opened or closed.
  auto isInFront = [&] { return stage->Root().FindInTree("sidePanel")->Index() > tiles->GetNode().Index(); };
  EXPECT_FALSE(isInFront()) << "the tiles must be drawn above the score table";
  TapAt(board.ToStage()({200, 50}));
  EXPECT_TRUE(isInFront());
  const Point coveredPoint = PositionOf(*tiles->TableZone().Tiles().back()) - Point{0, 20};
  // Makes sure that the last tile really lies under the open score table, as the next tap would
  // prove nothing otherwise.
  ASSERT_TRUE(board.Area().Contains(board.ToStage().Inverse()(coveredPoint)));
  TapAt(coveredPoint);
  EXPECT_FALSE(isInFront());
  TapAt(board.ToStage()({200, 50}));
  // Touching a tile of the hand closes the score table too, before the finger is lifted.
  stage->GetPointerInput().Press(PositionOf("60"));
  EXPECT_FALSE(isInFront());
  stage->GetPointerInput().Cancel();
}

TEST_F(DominoTableTest, ATapOnTheHiddenScoreTableDoesNotOpenIt) {
  Begin({"66 35", "55 36"});
  Node& board = *stage->Root().FindInTree("scoreTable");
  // The next round starts once by a normal update and once by a reset, as these take different
  // ways through the client.
  for (int missedUpdates : {0, 1}) {  // if updates are missing, the table is reset
    dealer.table.State = data::DominoRoomGameplayState::RoundFinished;
    SendAndWait(12);
    TapAt(board.ToStage()({300, 50}));
    dealer.table = {
        .RoundNumber = dealer.table.RoundNumber + 1, .Boneyard = dealer.table.Boneyard, .Teams = dealer.table.Teams};
    dealer.number += missedUpdates;
    SendAndWait(3);
    // A negative y means that the tap during the results was not remembered and the table is still
    // closed.
    EXPECT_LT(board.FindInTree("lines")->Get(Property::Y), 0) << missedUpdates;
  }
}

/// The first playable tile is off screen.
TEST_F(DominoTableTest, ThePointerShowsAVisibleTile) {
  Begin({"66 65 64 63 62 61 60 55 54 53 52 51 50 44", "00"});
  Run(2);
  const Node& pointer = *stage->Root().FindInTree("pointer");
  // The pointer must be between 40 and 1040, although the hand of 14 tiles is wider than the
  // screen.
  EXPECT_NEAR(pointer.ToStage()(pointer.Area().Centre()).x, 540, 500);
  for (data::DominoTileSchema& tile : dealer.hands[0]) {
    // Now only 6|6 may lead, so the hand has to scroll to it and the pointer has to follow.
    tile.CanBeLeadTile = tile.Sum() == 12;
  }
  dealer.number += 2;
  SendAndWait();
  EXPECT_TRUE(tiles->SelfPlayerZone().IsFullyVisible(OwnTile("66")));
  EXPECT_NEAR(pointer.ToStage()(pointer.Area().Centre()).x, PositionOf("66").x, 20);
}

TEST_F(DominoTableTest, ScrollsToAPlayableTileWhenTheTurnStarts) {
  scope->Get<DominoPlayerStorageService>().Set(&data::PlayerSave::MadeFirstTurn, true);  // hides the tutorial pointer
  Begin({"10 66 65 64 63 62 55 54 53 52 33 20", "04 60 11"});
  SelfPlayerTilesZone& hand = tiles->SelfPlayerZone();
  auto play = [this](int seat, const char* tile, std::optional<int> index) {
    dealer.PlayTile(seat, tile, index);
    SetTurn(seat == 0 ? State::Cuckold : State::Attacker);
    Send();
    // Roughly 40 frames of 10 to 49 milliseconds add up to about 1.2 seconds.
    for (double frame = 0.01; frame < 0.05; frame += 0.001) {  // frames of different lengths
      loop.Step(frame);
    }
  };
  play(0, "10", {});
  // The line ends with 1 and 4, so 6|4 and 5|4 can be played.
  play(1, "04", 0);
  EXPECT_EQ(hand.ScrollOffset(), 0) << "6|4 can be played and is already visible";
  play(0, "64", 1);
  EXPECT_FALSE(hand.IsFullyVisible(OwnTile("20")));
  // The line now ends with 1 and 0. 2|0 is the only tile of the hand that fits, and it is the last
  // one.
  play(1, "60", 2);
  EXPECT_TRUE(hand.IsFullyVisible(OwnTile("20")));
  hand.ScrollTo(0);
  SendAndWait();
  EXPECT_EQ(hand.ScrollOffset(), 0) << "the player is looking at other tiles, so an update must not scroll";
  // At distance 0 the finger rests on the hand and may be about to scroll. At 900 it has pulled a
  // tile out, so the hand is free to move.
  for (float distance : {0, 900}) {
    const Point position = PositionOf("55");
    stage->GetPointerInput().Press(position);
    stage->GetPointerInput().Move(position - Point{0, distance});
    // Passing the turn away and back makes a new start of the turn, the moment at which the hand
    // scrolls.
    for (State state : {State::Cuckold, State::Attacker}) {
      SetTurn(state);
      SendAndWait();
    }
    EXPECT_EQ(hand.IsFullyVisible(OwnTile("20")), distance > 0)
        << "the hand must scroll after a pass, unless the finger may be scrolling it";
    stage->GetPointerInput().Cancel();
    EXPECT_TRUE(hand.IsFullyVisible(OwnTile("20")));
    hand.ScrollTo(0);
    Run(0.5);
  }
}

TEST_F(DominoTableTest, DoesNotScrollBackWhileThePlayerBrowses) {
  scope->Get<DominoPlayerStorageService>().Set(&data::PlayerSave::MadeFirstTurn, true);
  Begin({"10 66 65 64 63 62 55 54 53 52 33 20", "04 60 11"});
  PlayTiles({{0, "10", {}}});
  SelfPlayerTilesZone& hand = tiles->SelfPlayerZone();
  for (bool isHeldBefore : {false, true}) {
    SCOPED_TRACE(isHeldBefore);
    SetTurn(State::Cuckold);
    SendAndWait();
    // Brings the end of the hand into view with 2|0, the only playable tile, so that the drag
    // below can move it out again.
    hand.ScrollTo(-1000);
    hand.EndScrolling();
    Run(1);
    const Point position = PositionOf("55");
    if (isHeldBefore) {
      stage->GetPointerInput().Press(position);
    }
    SetTurn(State::Attacker);
    // Set after SetTurn, which would overwrite it.
    dealer.states[1] = State::Passer;  // the pass is shown for a while
    SendAndWait(0.4);
    EXPECT_TRUE(hand.IsFullyVisible(OwnTile("20")));
    if (!isHeldBefore) {
      stage->GetPointerInput().Press(position);
    }
    // The finger pulls the hand 400 to the right, and 2|0 leaves the screen. The hand must respect
    // this even when the pass has been shown and the turn goes on.
    stage->GetPointerInput().Move(position + Point{400, 0});
    stage->GetPointerInput().Release(position + Point{400, 0});
    Run(3);
    EXPECT_FALSE(hand.IsFullyVisible(OwnTile("20")));
  }
}

/// Only 6|5 and 1|0 can be played. They are at opposite ends of the hand.
TEST_F(DominoTableTest, ScrollsToAPlayableTileAfterARejectedMove) {
  scope->Get<DominoPlayerStorageService>().Set(&data::PlayerSave::MadeFirstTurn, true);
  Begin({"60 65 55 54 53 52 51 44 43 42 41 33 32 10", "00"});
  PlayTiles({{0, "60", {}}});
  SelfPlayerTilesZone& hand = tiles->SelfPlayerZone();
  auto scroll = [&](float offset) {
    hand.ScrollTo(offset);
    hand.EndScrolling();
    Run(1);
  };
  // The offsets 1000 and -1000 lead to opposite ends of the hand: 6|5 is pressed after the first,
  // and 1|0 is tapped after the second.
  scroll(1000);
  const Point position = PositionOf("65");
  stage->GetPointerInput().Press(position);
  // The answer follows without a frame in between, so the tile is rejected while still on its way
  // to the table.
  stage->GetPointerInput().Release(position);
  CompleteMove(false);
  EXPECT_TRUE(hand.IsFullyVisible(OwnTile("65")))
      << "the hand must scroll to the rejected tile, even while it is moving";

  scroll(-1000);
  TapAt(PositionOf("10"));
  Run(1);
  // Moves the hand away from the gap that 1|0 has left, before the rejection brings the tile back.
  scroll(1000);
  CompleteMove(false);
  EXPECT_TRUE(hand.IsFullyVisible(OwnTile("65")) || hand.IsFullyVisible(OwnTile("10")))
      << "the returned tile shifts the others, so the hand must scroll again";
}

TEST_F(DominoTableTest, ScrollsToAPlayableTileAfterAReset) {
  scope->Get<DominoPlayerStorageService>().Set(&data::PlayerSave::MadeFirstTurn, true);
  Begin({"66 63 55 54 52 51 50 44 42 41 40 22 21 20", "61 13 00"});
  // The line ends with 6 and 3, and 6|3 is the only tile of the hand that fits.
  PlayTiles({{0, "66", {}}, {1, "61", 0}, {1, "13", 1}});
  TapAt(PositionOf("63"));  // shows where the tile can go
  dealer.number += 3;       // simulates missed updates
  SendAndWait();
  EXPECT_TRUE(tiles->SelfPlayerZone().IsFullyVisible(OwnTile("63")));
}

TEST_F(DominoTableTest, AScrolledHandIsFullyVisibleOnceItFits) {
  Begin({"66 65 64 63 62 61 60 55 54 53", "00"});
  SelfPlayerTilesZone& hand = tiles->SelfPlayerZone();
  // The offset is made in the narrow window, where the hand is too wide. It must not remain when
  // the wider window has room for all ten tiles.
  hand.ScrollTo(500);
  hand.EndScrolling();
  stage->Resize({1440, 1920});
  Run(0.1);
  EXPECT_TRUE(std::ranges::all_of(hand.Tiles(), [&](const Tile* tile) { return hand.IsFullyVisible(*tile); }));
}

TEST_F(DominoTableTest, TheLongestHandStaysOnTheScreen) {
  // 21 tiles are the 7 of a normal hand and the 14 of the boneyard.
  Begin({"66 65 64 63 62 61 60 55 54 53 52 51 50 44 43 42 41 40 33 32 31", "00"});
  tiles->SelfPlayerZone().ScrollTo(5000);
  tiles->SelfPlayerZone().EndScrolling();
  Run(1);
  // The last tile must stay in reach even after a scroll far beyond the limit.
  EXPECT_LT(PositionOf("31").x, 1000);
}

class FourPlayerDominoTest : public DominoTableTest {
 protected:
  FourPlayerDominoTest() : DominoTableTest(4) {}

  /// Ends a round in a window of this width, and expects all hands to be visible after the window shrinks to a phone's
  /// width.
  void ExpectAllHandsVisible(float width) {
    stage->Resize({width, 1920});
    const char* longHand = "66 65 64 63 62 61 60 55 54 53 52 51 50 44 43 42 41 40";
    // Each opponent gets 18 tiles, far more than in a real game, to fill the revealed hands.
    Begin({"11 12", longHand, longHand, longHand});
    dealer.table.State = data::DominoRoomGameplayState::RoundFinished;
    SendAndWait(4.5);
    // The hands are already revealed in the first window, so they have to be arranged again for
    // this one.
    stage->Resize({1080, 1920});
    Run(0.6);
    const float top = stage->Root().FindInTree("scoreTable")->ToStage()({}).y;
    for (const PlayerTilesZone* zone : tiles->OpponentZones()) {
      ASSERT_TRUE(zone->RevealMode());
      const bool isAtTop = zone == tiles->OpponentZones()[1];
      for (const Tile* tile : zone->Tiles()) {
        // The point is near the end of the tile, so checking it covers more than the centre would.
        const Point end = tiles->ToStage(tile->WorldPose()({0, 132, 0}));
        EXPECT_LT(end.y, isAtTop ? top : tiles->SelfPlayerZone().TopCentre().y);
        // The hand at the top must keep between 190 and 890, the others between 0 and 1080.
        EXPECT_NEAR(end.x, 540, isAtTop ? 350 : 540);
        EXPECT_TRUE(tile->GetNode().FindInTree<TileSum>()) << "the tile must show its sum";
      }
    }
  }
};

TEST_F(FourPlayerDominoTest, AllHandsAreVisibleAtTheEndOfARound) { ExpectAllHandsVisible(1080); }

TEST_F(FourPlayerDominoTest, AllHandsStayVisibleInANarrowerWindow) {
  ExpectAllHandsVisible(1440);
  SaveScreenshot("domino-narrower");
}

class InvalidDominoNumbersTest : public InvalidNumbersTest<DominoRoom> {
 protected:
  InvalidDominoNumbersTest() : InvalidNumbersTest(Game::Domino, 4) {}
};

TEST_F(InvalidDominoNumbersTest, NoInvalidNumberBlocksTheTable) {
  // Collects four states: before the game, after the deal, during a draw with tiles on the table,
  // and at the end of the round. Between them, they contain the numbers of a whole round, which
  // the base class then plays with invalid values.
  Updates round{*dealer.BuildUpdate()};
  dealer.room = data::LobbyRoomState::Gameplay;
  std::ranges::transform(std::vector{"63 55", "11 12", "13 14", "22 23"}, dealer.hands.begin(), DominoDealer::Tiles);
  dealer.table.Boneyard.assign(14, {});
  dealer.table.BoneyardFate = DominoDealer::Tiles("44 45");
  dealer.states[0] = DominoDealer::State::Leader;
  round.push_back(*dealer.BuildUpdate());
  dealer.PlayTile(0, "63");
  dealer.PlayTile(2, "13", 0);
  dealer.states[0] = DominoDealer::State::BoneyardDrawer;
  round.push_back(*dealer.BuildUpdate());
  // The timer is set in the collected update only and does not reach the dealer's later ones.
  round.back().Players[0].Timer = {.StartTime = 1, .EndTime = 20};
  dealer.table.State = data::DominoRoomGameplayState::RoundFinished;
  round.push_back(*dealer.BuildUpdate());
  PlayWithInvalidNumbers(round);
}

/// The points for the first tile are shown longest. Only after that does the client handle the response to the player's
/// move.
TEST_F(DominoTableTest, AQuickMoveStaysOnTheTableWhilePointsAreShown) {
  dealer.settings.TargetScore = 100;
  Begin({"35 20", "55 36"}, data::DominoGameMode::AllFives);
  dealer.PlayTile(1, "55");
  dealer.table.Teams[1].Score = 10;
  SetTurn(State::Attacker);
  SendAndWait(0.8);  // until the tile is on the table
  bool isTakenBack = false;
  // A tile that is taken back and put down again would look right at the end, so the event is
  // recorded.
  tiles->TableZone().TileRolledBack.Add(tiles, [&](Tile&) { isTakenBack = true; });
  TapAt(PositionOf("35"));
  EXPECT_EQ(actions->eventLog, "attack 3|5 0; ");
  dealer.PlayTile(0, "35", 0);
  SetTurn(State::Cuckold);
  SendAndWait(3);
  EXPECT_FALSE(isTakenBack);
}

/// A hint shows the points that the ends of the line will score with this tile.
TEST_F(DominoTableTest, HintsShowThePointsInAllFives) {
  struct Case {
    const char* tile;
    const char* line;
    std::vector<int> scores;  // for each possible place
  };
  // The sum of the open ends scores only if it can be divided by 5. 3|5 at 3|3 gives 6 + 5 = 11
  // and so 0, as the double counts with both halves. 5|3 at 3|3 with 4 and 6 on its other arms
  // gives 5 + 4 + 6 = 15. 1|6 has two places: 6 + 6 = 12 and 1 + 1 = 2, both 0.
  const Case cases[] = {{"64", "", {10}},         {"33", "", {0}},           {"35", "33", {0}},
                        {"53", "33 34 36", {15}},  // the third branch adds to the ends
                        {"36", "53 54", {10}},    {"55", "05", {10}},        {"32", "35", {0}},
                        {"20", "55 52 51", {0}},  {"16", "44 41 46", {0, 0}}};
  Begin({"12", "12"}, data::DominoGameMode::AllFives);
  for (const Case& each : cases) {
    SCOPED_TRACE(std::string(each.tile) + " to " + each.line);
    dealer.table.Table.clear();
    for (const data::DominoTileSchema& tile : DominoDealer::Tiles(each.line)) {
      std::size_t index = dealer.table.Table.size();
      // All tiles after the first are joined to the first one, so a line of three has two arms.
      dealer.table.Table.push_back({.ConnectedToIndex = index ? std::optional(0) : std::nullopt, .Tile = tile});
    }
    dealer.hands[0] = DominoDealer::Tiles(each.tile);
    dealer.hands[0][0].CanBeLeadTile = true;
    // The gap in the numbers makes the client take over the new line at once.
    dealer.number += 2;
    SetTurn(dealer.table.Table.empty() ? State::Leader : State::Attacker);
    SendAndWait(0.2);
    for (std::size_t i = 0; i < each.scores.size(); ++i) {
      stage->GetPointerInput().Press(PositionOf(each.tile));
      Run(0.3);
      ASSERT_EQ(input->MoveHints().size(), each.scores.size());
      TileMoveHint& hint = *input->MoveHints()[i];
      Text* score = hint.GetNode().FindInTree<Text>();
      // A hidden label stands for no points.
      EXPECT_EQ(score->GetNode().IsShown() ? score->GetText() : "0", std::to_string(each.scores[i]));
      Point position = PositionOf(hint) + Point{0, 110};  // the finger is below the tile
      stage->GetPointerInput().Move(position);
      stage->GetPointerInput().Release(position);
      Run(0.1);
      // Counts the ends again with the tile in place, so the hint is checked against the real line
      // as well as the expected number.
      int sum = TableTilesZone::CountFreeEndsSum(tiles->TableZone().GetFreeEnds());
      EXPECT_EQ(sum % 5 ? 0 : sum, each.scores[i]);
      // The rejection returns the tile, which is then tried at the next place.
      CompleteMove(false);
    }
  }
}

TEST_F(DominoTableTest, AnnouncementsFitOnTheScreen) {
  auto& announcer = *stage->Root().FindInTree<DominoTextEventAnnouncer>();
  const Node& text = announcer.GetNode().FindInTree<Text>()->GetNode();
  for (const char* language : {"en", "ru", "uk"}) {
    scope->Get<LocalizationService>().SetLanguage(language);
    announcer.Show("ui.game_table.text.round_over");
    do {
      Run(0.1);
      // The text is measured only while almost opaque, not while it fades in or out.
      if (text.Get(Property::Opacity) > 0.9f) {
        EXPECT_GE(text.ToStage()({}).x, 0) << language;
      }
    } while (announcer.IsShowing());
  }
}

}  // namespace

}  // namespace client
