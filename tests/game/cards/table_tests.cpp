/*
 * Plays on the complete card table and checks what the player would notice: where cards are, how
 * they move, what covers them, which gestures play them and which sounds are heard. A typical test
 * changes the dealer, sends an update, runs the loop until the animations are over, and then
 * compares positions, zones or the log of moves. Warnings are collected in `errors`, which must be
 * empty when a test ends. Moves show on the table at once but stay undecided until the test sets
 * their result or sends a matching update.
 */
#include <SDL2/SDL_mixer.h>

#include "data/quarn_rules.h"
#include "engine/scene/recorder.h"
#include "engine/sound/player.h"
#include "game/cards/quarn_table_player_seat.h"
#include "game/cards/release_card_preview.h"
#include "game/cards/release_visibility_controller.h"
#include "game/table/invalid_numbers_test.h"
#include "game/table/player_bubble_component.h"
#include "quarn_table_test.h"
#include "services/player/player_profile_service.h"
#include "services/saves/player_storage_service.h"
#include "services/texts/localization_service.h"
#include "ui/framework/action_result_popup.h"

namespace client {

namespace {

/// Fails if the table ever differs from the server's.
class PlayTest : public QuarnTableTest {
 protected:
  explicit PlayTest(int seats = 4) : QuarnTableTest(seats) {}
  // Checking here covers each derived test without a line of its own. A test that provokes
  // warnings on purpose has to clear `errors` before it ends.
  ~PlayTest() override { EXPECT_EQ(errors, ""); }

  void SendAndWait(double seconds = 6) {
    Send();
    Run(seconds);
  }

  /// Like SendAndWait(), but fails if a card jumps.
  void SendAndExpectNoJumps(double seconds = 6) {
    constexpr float MaxStep = 110;  // per frame; the trump appears beside the deck immediately
    // Sent before the first positions are read, so what counts is the movement during the frames
    // that follow.
    Send();
    std::map<GameCard*, Point> positions;
    for (; seconds > 0; seconds -= 1 / 60.0) {
      for (GameCard* card : cards->Cards()) {
        positions[card] = cards->ToStage(card->WorldPose().position);
      }
      loop.Step(1 / 60.0);
      for (GameCard* card : cards->Cards()) {
        Point step = cards->ToStage(card->WorldPose().position) - positions[card];
        // An ASSERT leaves only this helper; the calling test carries on.
        ASSERT_LT(std::hypot(step.x, step.y), MaxStep) << card->DebugData() << " with " << seconds << " s to go";
      }
    }
  }

  /// Sends the same state again, so that the client compares its table with it.
  void ExpectSameTable() {
    SendAndWait(0.1);
    EXPECT_EQ(errors, "");
  }
};

TEST_F(PlayTest, CardsFollowTheServer) {
  // The table first sees a room without a game, so the next update is the start of one and must be
  // dealt out visibly.
  SendAndWait();
  int dealCount = 0;
  // Adds 1 for each log line that announces a dealing. The table must deal once, not again for the
  // repeated state.
  LogListener dealListener([&](LogLevel, std::string_view line) { dealCount += line == "Perform dealing"; });
  dealer.Start();
  SendAndExpectNoJumps();
  EXPECT_EQ(dealCount, 1);
  ExpectSameTable();
  // Each pair is a seat and, if the card beats an attack, its slot. Seat 2 opens slot 0 and seat 1
  // beats it; seats 3 and 0 open slots 1 and 2; seat 1 beats slot 1; seat 2 opens two more.
  for (auto [seat, slot] :
       std::vector<std::pair<int, std::optional<int>>>{{2, {}}, {1, 0}, {3, {}}, {0, {}}, {1, 1}, {2, {}}, {2, {}}}) {
    dealer.PlayCard(seat, 0, slot);
    SendAndExpectNoJumps(1);
    ExpectSameTable();
  }
  dealer.ClearTable();
  dealer.Draw(2, 1);
  dealer.Draw(3, 1);
  dealer.Draw(0, 1);
  SendAndExpectNoJumps();
  ExpectSameTable();
  // Without a slot, seat 0 attacks; with one, seat 1 beats that attack. This leaves three attacks,
  // of which the first is beaten, so seat 1 then takes four cards.
  for (std::optional<int> slot : {std::optional<int>(), {0}, {}, {}}) {
    dealer.PlayCard(slot ? 1 : 0, 0, slot);
    SendAndExpectNoJumps(1);
  }
  dealer.states[1] = QuarnDealer::State::Taker;
  SendAndExpectNoJumps(1);
  dealer.ClearTable(1);
  dealer.Draw(0, 1);
  SendAndExpectNoJumps();
  ExpectSameTable();
  dealer.isOver = true;
  // The end of the game must leave the cards where they belong, and none may still be moving.
  SendAndWait();
  ExpectSameTable();
  for (GameCard* card : cards->Cards()) {
    EXPECT_TRUE(card->IsSettled());
  }
}

/// In a tournament, players who are out have won the stage when the attack ends.
TEST_F(PlayTest, AnEarlyWinnerSeesTheOthersPlay) {
  dealer.Start(/*cards=*/1);
  // With one card each, this empties the player's hand. The defender then draws up to six cards so
  // that the game can go on.
  dealer.PlayCard(0, 0);
  dealer.Draw(1, 5);
  SendAndWait();
  dealer.states = {QuarnDealer::State::Finisher, QuarnDealer::State::Attacker, QuarnDealer::State::Defender, {}};
  dealer.ClearTable();
  // The update is built before seat 1 plays, so the first round shows a clear table and the second
  // an attack in which the player has no part.
  for (int updateCount = 2; updateCount > 0; --updateCount) {
    auto update = dealer.BuildUpdate();
    update->RoomType = data::RoomType::Tournament;
    update->GameResult.emplace();
    EXPECT_EQ(CountActivePlayers(*update), 3);
    RoomFixture::Send(update);
    Run(6);
    std::optional<GameCardsController::Mismatch> mismatch = cards->FindMismatch(update);
    // The text is evaluated only if the expectation fails, so an empty result is not dereferenced.
    EXPECT_FALSE(mismatch) << mismatch->text;
    dealer.PlayCard(1, 0);
  }
}

TEST_F(PlayTest, DiscardedCardsStayInPlaceAfterALostConnection) {
  auto beforeGame = dealer.BuildUpdate();
  // Without a game id, this update belongs to the time before the game.
  beforeGame->GameId.clear();
  RoomFixture::Send(beforeGame);
  dealer.Start();
  SendAndWait();
  dealer.PlayCard(0, 0);
  SendAndWait();
  dealer.ClearTable();
  SendAndWait();
  // Needs at least one card in the discard zone, since the result of the search is dereferenced
  // unchecked.
  auto findDiscardedCard = [this] {
    auto isDiscarded = [](const GameCard* card) { return card->CurrentZone()->ZoneType() == CardsZoneType::Release; };
    return (*std::ranges::find_if(cards->Cards(), isDiscarded))->WorldPose().position;
  };
  const Vector before = findDiscardedCard();
  // `BuildUpdate` adds one more, so the number rises by three instead of one.
  dealer.number += 2;  // the client has missed an update
  // Too short for a long flight: the card must be in its place almost at once.
  SendAndWait(0.1);
  EXPECT_NEAR(findDiscardedCard().x, before.x, 1);
}

/// On any screen, nothing covers the cards in play, and the last card of each player is visible.
TEST_F(PlayTest, AllCardsCanBeSeen) {
  using Corners = std::array<Point, 4>;
  // A card measures 200 x 284 around its centre. Projecting each corner separately takes its tilt
  // and scale into account.
  auto cornersOf = [this](const GameCard& card) {
    Pose pose = card.WorldPose();
    return Corners{cards->ToStage(pose({-100, -142, 0})), cards->ToStage(pose({100, -142, 0})),
                   cards->ToStage(pose({-100, 142, 0})), cards->ToStage(pose({100, 142, 0}))};
  };
  auto areaOf = [](const Node& node) {
    // The corner is transformed but the size is not, so this is right only for nodes that are
    // neither scaled nor turned on the stage.
    Point corner = node.ToStage()({node.Area().x, node.Area().y});
    return Rect{corner.x, corner.y, node.Size().x, node.Size().y};
  };
  dealer.Start();
  // The player defends and seat 3 attacks. Five attacks from a hand of six leave that seat one
  // card, the hardest one to keep visible.
  dealer.states = {QuarnDealer::State::Defender, {}, {}, QuarnDealer::State::Attacker};
  for (int attacks = 1; attacks <= 5; ++attacks) {
    dealer.PlayCard(3, 0);
    for (Point size : {Point{1080, 1920}, {1080, 2400}, {1440, 1920}}) {
      SCOPED_TRACE(std::to_string(attacks) + " attacks on a screen of " + std::to_string(size.x) + " x " +
                   std::to_string(size.y));
      stage->Resize(size);
      SendAndWait(3);
      float hintsTop = areaOf(*stage->Root().FindInTree("hints")).y;
      float trumpRight = std::ranges::max(cornersOf(*cards->Cards().front()), {}, &Point::x).x;
      for (const GameCard* card : cards->TableZone().Cards()) {
        for (Point corner : cornersOf(*card)) {
          // Smaller y is higher, so the table's cards must end above the hints, and also to the
          // right of the trump.
          EXPECT_LT(corner.y, hintsTop);
          EXPECT_GT(corner.x, trumpRight);
          stage->Root().ForEachInTree<QuarnTablePlayerSeat>([&](const QuarnTablePlayerSeat& seat) {
            EXPECT_FALSE(seat.GetNode().IsShown() && areaOf(seat.GetNode()).Contains(corner));
          });
        }
      }
      const PlayerCardsZone& last = *cards->GetPlayerCardsZone(4);
      Corners corners = cornersOf(*last.Cards().front());
      stage->Root().ForEachInTree<QuarnTablePlayerSeat>([&](const QuarnTablePlayerSeat& seat) {
        if (seat.PlayerId() == last.PlayerId()) {
          // A seat may cover part of the card. The check fails only if all four corners are under
          // it.
          EXPECT_FALSE(std::ranges::all_of(corners, [&](Point p) { return areaOf(seat.GetNode()).Contains(p); }));
        }
      });
    }
  }
}

class FullTableTest : public PlayTest {
 protected:
  // Six seats with six cards each use up the whole deck of 36.
  FullTableTest() : PlayTest(6) {}
};

TEST_F(FullTableTest, SpeechBubblesCoverNoCards) {
  using enum QuarnDealer::State;
  dealer.Start();
  // Each of the four passing players must show a bubble, which is the number expected below.
  dealer.states = {Defender, Attacker, Passer, Passer, Passer, Passer};
  for (int attacks = 1; attacks <= 6; ++attacks) {
    dealer.PlayCard(1, 0);
    for (Point size : {Point{1080, 1920}, {1080, 2400}, {1440, 1920}}) {
      SCOPED_TRACE(std::to_string(attacks) + " attacks on a screen of " + std::to_string(size.x) + " x " +
                   std::to_string(size.y));
      stage->Resize(size);
      SendAndWait(2);
      int bubbleCount = 0;
      stage->Root().ForEachInTree<PlayerBubbleComponent>([&](const PlayerBubbleComponent& bubble) {
        const Node& node = bubble.GetNode();
        ++bubbleCount;
        for (const GameCard* card : cards->TableZone().Cards()) {
          Pose pose = card->WorldPose();
          // Tests five points along the upper edge of the card. They are converted to the bubble's
          // own coordinates, so its position and scale on the stage do not matter.
          for (float x : {-100, -50, 0, 50, 100}) {
            EXPECT_FALSE(node.Area().Contains(node.ToStage().Inverse()(cards->ToStage(pose({x, -142, 0})))));
          }
        }
      });
      // Without this count, the test would also pass if there were no bubbles at all.
      EXPECT_EQ(bubbleCount, 4);
    }
  }
}

/// The player holds 7♣ Q♣ 9♥ K♦, and the opponent 6♠ 9♣ 10♦ J♥. Spades are trumps.
class HandTest : public PlayTest {
 protected:
  static constexpr Point TableCentre{540, 836};

  HandTest() : PlayTest(2) {
    const char* hands[2][4] = {{"7♣", "Q♣", "9♥", "K♦"}, {"6♠", "9♣", "10♦", "J♥"}};
    dealer.settings.Mode = data::QuarnGameMode::Transferring;
    // Hands hold ordinals, not cards. They can therefore be dealt first, and the deck rearranged
    // underneath them afterwards.
    dealer.Start(4);
    for (int seat : {0, 1}) {
      for (int i : {0, 1, 2, 3}) {
        // Swapping keeps each card in the deck exactly once. The opponent's 9♣, for example, goes
        // to position 1 * 4 + 1 = 5. Positions filled earlier stay as they are, because no card is
        // named twice.
        std::iter_swap(dealer.deck.begin() + seat * 4 + i, FindCard(hands[seat][i]));
      }
    }
    // The last card of the deck determines the trump suit.
    std::iter_swap(dealer.deck.end() - 1, FindCard("A♠"));
    // The room received its settings before the mode was changed, so they have to be set again.
    SetSettings();
    storage.Set(&data::PlayerSave::PlayerInputTapSettings, data::PlayerInputTapSettings::OneTap);
  }

  QuarnPlayerStorageService& storage = scope->Get<QuarnPlayerStorageService>();

  // The text must name a card of the deck. Otherwise this returns the end iterator, which must not
  // be swapped.
  std::vector<int>::iterator FindCard(std::string_view text) {
    return std::ranges::find_if(dealer.deck, [&](int code) { return ToText(data::AsCard(code)) == text; });
  }

  GameCard& Card(std::string_view text) {
    // Cards whose face the client does not know are skipped, so this finds the player's own cards
    // and those that are face up, but not the opponent's hand. The card must exist.
    return **std::ranges::find_if(cards->Cards(),
                                  [&](const GameCard* card) { return card->Card() && ToText(*card->Card()) == text; });
  }

  Point PositionOf(std::string_view text) { return cards->ToStage(Card(text).WorldPose().position); }
  Point PositionOfSlot(int i) { return cards->ToStage(cards->TableZone().GetSlots()[i]->WorldPose().position); }
  bool IsInHand(std::string_view text) { return Card(text).CurrentZone() == &cards->SelfPlayerZone(); }

  // Empties the log, so that each check sees only the moves made since the previous one.
  std::string TakeEventLog() { return std::exchange(actions->eventLog, ""); }
};

TEST_F(HandTest, FingersPlayCards) {
  SendAndWait();
  using enum data::PlayerInputTapSettings;
  // An empty `expectedLog` means that the gesture must not play a card.
  struct Case {
    const char* name;
    data::PlayerInputTapSettings setting;
    std::function<void()> play;
    const char* expectedLog;
  };
  PointerInput& fingers = stage->GetPointerInput();
  const Case cases[] = {
      {"a tap", OneTap, [&] { TapAt(PositionOf("7♣")); }, "attack 7♣; "},
      {"a tap while taps are turned off", None, [&] { TapAt(PositionOf("7♣")); }, ""},
      {"half a double tap", DoubleTap, [&] { TapAt(PositionOf("7♣")); }, ""},
      {"a double tap", DoubleTap, [&] { DoubleClickAt(PositionOf("7♣")); }, "attack 7♣; "},
      {"a tap that slips", OneTap,
       [&] {
         // A finger that slips by 50 still taps, while the swipe of 200 in the next case does not.
         fingers.Press(PositionOf("7♣"));
         fingers.Release(PositionOf("7♣") + Point{50, 0});
       },
       "attack 7♣; "},
      {"a quick swipe", OneTap,
       [&] {
         fingers.Press(PositionOf("7♣"));
         fingers.Release(PositionOf("7♣") + Point{200, 0});
       },
       ""},
      {"a quick swipe over one card", OneTap,
       [&] {
         // The finger goes from 50 left of the centre to 50 right of it. It may never leave the
         // card, but 100 is too far for a tap.
         Point finger = PositionOf("7♣") - Point{50, 0};
         fingers.Press(finger);
         fingers.Move(finger + Point{30, -20});  // a thumb moves in an arc
         fingers.Release(finger + Point{100, -30});
       },
       ""},
      {"a long press", OneTap,
       [&] {
         fingers.Press(PositionOf("7♣"));
         // Holding for 0.4 s without moving turns the tap into a look at the card.
         Run(0.4);
         fingers.Release(PositionOf("7♣"));
       },
       ""},
      {"to the table", None, [&] { Drag(PositionOf("K♦"), {{500, 1200}, TableCentre}); }, "attack K♦; "},
      {"out and back", None, [&] { Drag(PositionOf("K♦"), {TableCentre, PositionOf("K♦")}); }, ""},
      {"along the hand and out", None,
       [&] { Drag(PositionOf("7♣"), {PositionOf("Q♣"), PositionOf("K♦"), TableCentre}); }, "attack K♦; "},
      {"along a card and out diagonally", None,
       [&] {
         // The finger ends 100 to the right of the card's centre and 65 above it. Because it has
         // turned upwards, it must pull out 9♥ and not pick up the next card.
         Point finger = PositionOf("9♥") - Point{40, 0};
         Drag(finger, {finger + Point{70, 0}, finger + Point{140, -65}, TableCentre});
       },
       "attack 9♥; "},
      {"the same, pixel by pixel", None,
       [&] {
         Point finger = PositionOf("9♥") - Point{40, 0};
         fingers.Press(finger);
         // After 70 steps to the right, even steps go right and odd ones up: 65 each, so the
         // finger ends 135 to the right and 65 up. The result must not depend on how finely the
         // path is divided.
         for (int i = 0; i < 200; ++i) {
           fingers.Move(finger = finger + (i < 70 || i % 2 == 0 ? Point{1, 0} : Point{0, -1}));
         }
         fingers.Release(TableCentre);
       },
       "attack 9♥; "},
      {"a quick swipe that ends diagonally", OneTap,
       [&] {
         Point finger = PositionOf("9♥");
         // No frame passes between these events. The gesture ends outside the card but not over
         // the table, so it is neither a tap nor a drag that plays.
         fingers.Press(finger);
         fingers.Move(finger + Point{70, 0});
         fingers.Release(finger + Point{140, -60});
       },
       ""},
      {"along the hand", OneTap, [&] { Drag(PositionOf("7♣"), {PositionOf("Q♣"), PositionOf("K♦")}); }, ""},
      {"with a second finger", None,
       [&] {
         fingers.Press(PositionOf("7♣"));
         // The second finger touches the table while the first one holds a card. Releasing the
         // first over the table must then not play it.
         fingers.Press({540, 1000}, 1);
         fingers.Release(TableCentre);
         fingers.Release({540, 1000}, 1);
       },
       ""},
      {"a cancelled touch", None,
       [&] {
         fingers.Press(PositionOf("7♣"));
         fingers.Move(TableCentre);
         // The finger is over the table, where a release would have played the card.
         fingers.Cancel();
       },
       ""},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.name);
    storage.Set(&data::PlayerSave::PlayerInputTapSettings, test.setting);
    test.play();
    EXPECT_EQ(TakeEventLog(), test.expectedLog);
    // The card must lie on the table at once, before the server has answered.
    EXPECT_EQ(cards->TableZone().CardsCount(), *test.expectedLog ? 1 : 0);
    if (*test.expectedLog) {
      // Refusing the move sends the card back, so each case starts with the same four cards.
      actions->pendingResults.back().Set(false);
    }
    Run(0.5);
    EXPECT_EQ(cards->SelfPlayerZone().CardsCount(), 4);
    EXPECT_EQ(cards->TableZone().CardsCount(), 0);
  }
}

/// The card must not jump either.
TEST_F(HandTest, ACardNeverLagsBehindTheFinger) {
  SendAndWait();
  Point finger = PositionOf("Q♣");
  Point last = finger;
  stage->GetPointerInput().Press(finger);
  for (int frame = 0; frame < 60; ++frame) {
    // The finger moves about 12 per frame, mostly upwards. A step of the card may be larger while
    // it catches up, but a jump would exceed 40.
    finger = finger + Point{2, -12};
    stage->GetPointerInput().Move(finger);
    loop.Step(1 / 60.0);
    Point card = PositionOf("Q♣");
    Point step = card - last;
    EXPECT_LT(std::hypot(step.x, step.y), 40) << frame;
    // After 20 frames the card must have caught up and keep its centre about 70 from the finger,
    // so that the finger does not hide it.
    if (frame > 20) {
      EXPECT_NEAR(std::hypot(card.x - finger.x, card.y - finger.y), 70, 15) << frame;
    }
    last = card;
  }
  stage->GetPointerInput().Release(finger);
}

TEST_F(HandTest, ASlidingFingerPicksUpEachCardOnce) {
  SendAndWait();
  std::string heldCards;
  Point finger = PositionOf("7♣");
  stage->GetPointerInput().Press(finger);
  // Steps of 4 are much smaller than a card, so none can be skipped.
  for (float end = PositionOf("K♦").x; finger.x < end; finger.x += 4) {
    stage->GetPointerInput().Move(finger);
    loop.Step(1 / 60.0);
    std::string card = ToText(*input->CurrentCard()->Card()) + " ";
    // A name is added only when it differs from the last one. Flickering between two neighbours
    // would therefore show up as repeated names.
    heldCards += heldCards.ends_with(card) ? "" : card;
  }
  EXPECT_EQ(heldCards, "7♣ Q♣ 9♥ K♦ ");
}

TEST_F(HandTest, TheServerHasTheLastWord) {
  SendAndWait();
  TapAt(PositionOf("7♣"));
  EXPECT_FALSE(IsInHand("7♣"));
  Run(2);
  EXPECT_TRUE(IsInHand("7♣")) << "without a response, the card must return to the hand";
  // The first move is still unanswered, so two results are now pending.
  TapAt(PositionOf("7♣"));
  ASSERT_EQ(actions->pendingResults.size(), 2u);
  actions->pendingResults[0].Set(false);
  Run(0.1);
  EXPECT_FALSE(IsInHand("7♣")) << "the response was for the first move";
  // Success alone does not move the card in the server's state, so the dealer plays it too and the
  // next update confirms it.
  actions->pendingResults[1].Set(true);
  dealer.PlayCard(0, 0);
  SendAndWait(3);
  EXPECT_FALSE(IsInHand("7♣"));
  ExpectSameTable();

  TapAt(PositionOf("K♦"));  // cannot be played now
  EXPECT_EQ(TakeEventLog(), "attack 7♣; attack 7♣; ");
  // The opponent beats 7♣ in slot 0 with the second card, 9♣. That makes 9♥ playable.
  dealer.PlayCard(1, 1, 0);
  SendAndWait(1);
  TapAt(PositionOf("9♥"));  // too late
  // The server ends the attack without having received 9♥, so the card must come back to the hand.
  dealer.ClearTable();
  dealer.Draw(1, 2);
  SendAndWait();
  EXPECT_TRUE(IsInHand("9♥"));
  ExpectSameTable();
}

TEST_F(HandTest, FacesFollowTheLanguage) {
  auto captureCorners = [&] {
    SaveScreenshot("cards-language");
    Sprite picture = draw::Picture::Load("pictures/cards-language.png");
    // Cuts out 50 x 50 pixels around a point near the upper left corner of the card, where its
    // value is printed.
    auto cornerOf = [&](std::string_view card) {
      constexpr int Size = 50;
      Point position = cards->ToStage(Card(card).WorldPose()({-75, -110, 0})) - Point(Size / 2, Size / 2);
      Sprite corner = picture->Crop(static_cast<int>(position.x), static_cast<int>(position.y), Size, Size);
      return std::vector(corner->Pixels().begin(), corner->Pixels().end());
    };
    return std::array{cornerOf("7♣"), cornerOf("Q♣")};
  };
  auto& localization = scope->Get<LocalizationService>();
  localization.SetLanguage("en");
  SendAndWait();
  auto english = captureCorners();
  localization.SetLanguage("ru");
  Run(0.1);
  auto russian = captureCorners();
  // The seven looks the same in both languages, but the letter of the queen must change.
  EXPECT_TRUE(russian[0] == english[0]);
  EXPECT_FALSE(russian[1] == english[1]);

  // The table also works if the service selects card letters that this client doesn't have.
  localization.UpdateAndSave("key,en\nsystem.name.table_cards_lang_id,xx", "2");
  // The second room builds its table with a language for which there are no letters. A controller
  // that is not null shows that this worked.
  EXPECT_TRUE(QuarnRoom(*scope, 2, 36).cards);
  // Choosing an unknown language may log warnings, which would otherwise fail the test when it
  // ends.
  errors.clear();
}

TEST_F(HandTest, ADefenderChoosesWhichCardToBeat) {
  dealer.states = {QuarnDealer::State::Defender, QuarnDealer::State::Attacker};
  // The player's 7♣ becomes Q♠ and the opponent's 6♠ becomes 9♦. The opponent then attacks with 9♦
  // in slot 0 and 9♣ in slot 1, and the trump beats both, so the player has to choose.
  std::iter_swap(dealer.deck.begin(), FindCard("Q♠"));
  std::iter_swap(dealer.deck.begin() + 4, FindCard("9♦"));
  dealer.PlayCard(1, 0);
  dealer.PlayCard(1, 0);
  SendAndWait();
  // Both clicks together must only start the choice; the second must not end it again.
  DoubleClickAt(PositionOf("Q♠"));
  EXPECT_TRUE(input->IsSelectionModeActive());
  EXPECT_TRUE(Find("Where should it go?"));
  SaveScreenshot("cards-selection");
  // A tap beside the attacking cards gives up the choice and returns the card to the hand.
  TapAt({540, 1100});
  EXPECT_FALSE(input->IsSelectionModeActive());
  EXPECT_TRUE(IsInHand("Q♠"));
  TapAt(PositionOf("Q♠"));
  DoubleClickAt(PositionOf("Q♠"));
  // The first click ends the choice, and the second must not start a new one.
  EXPECT_FALSE(input->IsSelectionModeActive()) << "a double click must put the card back, too";
  TapAt(PositionOf("Q♠"));
  TapAt(PositionOfSlot(1));
  EXPECT_EQ(TakeEventLog(), "defend 9♣ Q♠; ");
  actions->pendingResults.back().Set(false);
  Run(1);
  // A drag names its target directly, so no choice is needed.
  Drag(PositionOf("Q♠"), {PositionOfSlot(0)});
  EXPECT_EQ(TakeEventLog(), "defend 9♦ Q♠; ");
}

TEST_F(HandTest, AnArrowPointsAtEachCardThatCanBeBeaten) {
  dealer.states = {QuarnDealer::State::Defender, QuarnDealer::State::Attacker};
  // The opponent gets 9♦, 9♣ and 9♥, three attacks of equal value that the trump K♠ can beat.
  for (auto [ordinal, card] : {std::pair{0, "K♠"}, {4, "9♦"}, {6, "9♥"}}) {
    std::iter_swap(dealer.deck.begin() + ordinal, FindCard(card));
  }
  dealer.PlayCard(1, 0);
  dealer.PlayCard(1, 0);
  SendAndWait();
  TapAt(PositionOf("K♠"));
  dealer.PlayCard(1, 0);  // while the player is choosing
  SendAndWait(2);
  auto hasArrow = [](const TableCardsZoneSlot* slot) {
    return slot->GetNode().FindInTree("arrow")->Get(Property::Opacity) > 0;
  };
  // The attack that arrived during the choice needs an arrow as well.
  EXPECT_EQ(std::ranges::count_if(cards->TableZone().GetSlots(), hasArrow), 3);
}

/// After the first click, another playable card may be under the finger.
TEST_F(HandTest, ADoubleClickPlaysOneCard) {
  // Gives the player three sevens, so that after an attack with one of them another can be thrown
  // in.
  std::iter_swap(dealer.deck.begin() + 1, FindCard("7♦"));
  std::iter_swap(dealer.deck.begin() + 3, FindCard("7♠"));
  // Eight cards lie closer together than four, so a neighbour slides under the finger when 7♠
  // leaves.
  dealer.Draw(0, 4);
  SendAndWait(3);
  Point position = PositionOf("7♠");
  DoubleClickAt(position);
  EXPECT_EQ(TakeEventLog(), "attack 7♠; ");
  actions->pendingResults.back().Set(false);
  Run(1);
  // This drag plays 7♠. The tap 0.3 s later hits 7♦ in the same place and must count as a move of
  // its own.
  stage->GetPointerInput().Press(position);
  stage->GetPointerInput().Release(TableCentre);
  Run(0.3);
  TapAt(position);
  EXPECT_EQ(TakeEventLog(), "attack 7♠; throw 7♦; ") << "the first touch was a drag, so this is not a double click";
}

/// Players often tap while they wait for their turn.
TEST_F(HandTest, AnEarlyTapDoesNotBlockTheNext) {
  // The player is not attacking yet, so the first tap plays nothing.
  dealer.states = {QuarnDealer::State::Passer, QuarnDealer::State::Defender};
  SendAndWait();
  Point position = PositionOf("7♣");
  stage->GetPointerInput().Press(position);
  stage->GetPointerInput().Release(position);
  dealer.states = {QuarnDealer::State::Attacker, QuarnDealer::State::Defender};
  // Only 0.2 s lie between the taps. The second must not be dropped as the other half of a double
  // click.
  SendAndWait(0.2);
  TapAt(position);
  EXPECT_EQ(TakeEventLog(), "attack 7♣; ");
}

/// A tap on any part of an attacking card selects it, however many cards attack.
TEST_F(HandTest, EachAttackCanBeChosenByATap) {
  dealer.states = {QuarnDealer::State::Defender, QuarnDealer::State::Attacker};
  dealer.settings.Mode = data::QuarnGameMode::ThrowIn;
  SetSettings();
  dealer.Draw(1, 1);
  // Ordinal 8 is the card just drawn, so the opponent holds five cards, and the trump K♠ beats
  // each of them.
  for (auto [ordinal, card] : {std::pair{0, "K♠"}, {4, "9♦"}, {8, "10♥"}}) {
    std::iter_swap(dealer.deck.begin() + ordinal, FindCard(card));
  }
  // The points are in the card's own coordinates, with the centre at zero, so they hit the same
  // spot at any scale or tilt.
  auto tapAttacks = [&](std::initializer_list<Vector> points) {
    for (const data::TableSlot& slot : dealer.table) {
      std::string attack = ToText(slot.DownCard());
      for (Vector point : points) {
        TapAt(PositionOf("K♠"));
        ASSERT_TRUE(input->IsSelectionModeActive());
        TapAt(cards->ToStage(Card(attack).WorldPose()(point)));
        ASSERT_EQ(TakeEventLog(), "defend " + attack + " K♠; ")
            << dealer.table.size() << " attacks, at " << point.x << " " << point.y;
        // Refusing the move brings K♠ back for the next point.
        actions->pendingResults.back().Set(false);
        Run(0.5);
      }
    }
  };
  // With one attack there would be nothing to choose. This one is played in advance so that the
  // loop starts with two and goes on to five.
  dealer.PlayCard(1, 0);
  while (!dealer.hands[1].empty()) {
    dealer.PlayCard(1, 0);
    SendAndWait(3);
    tapAttacks({{-80, -120, 0}, {80, -120, 0}, {}, {-80, 100, 0}, {80, 100, 0}});
  }
  stage->Resize({1440, 1920});  // the lower row overlaps the upper one here
  Run(1);
  tapAttacks({{-80, -120, 0}, {}, {-20, 130, 0}, {-40, 130, 0}});
}

/// After a reset, each card may have become a different one.
TEST_F(HandTest, AResetTableReleasesTheHeldCard) {
  for (bool isConnectionLost : {true, false}) {
    SendAndWait();
    stage->GetPointerInput().Press(PositionOf("7♣"));
    Run(0.3);
    if (isConnectionLost) {
      // The model forgets the room silently, so the next update arrives as if it were the first.
      model->ClearRoomStateWithoutNotification();
    } else {
      dealer.Draw(1, 1);  // the table cannot explain this change, so it resets
    }
    SendAndWait(0.5);
    // Returning after a lost connection is normal and must not log a warning, while an unexplained
    // change must.
    EXPECT_EQ(errors.empty(), isConnectionLost);
    errors.clear();
    // The finger is still down, but the card must no longer follow it.
    stage->GetPointerInput().Move(TableCentre);
    Run(0.3);
    EXPECT_TRUE(IsInHand("7♣"));
    stage->GetPointerInput().Release(TableCentre);
    EXPECT_EQ(TakeEventLog(), "");
    // A new touch must work as usual, which shows that the old one has been forgotten.
    Drag(PositionOf("7♣"), {TableCentre});
    EXPECT_EQ(TakeEventLog(), "attack 7♣; ");
    actions->pendingResults.back().Set(false);
    Run(0.5);
  }
}

/// The next attacker's hand doesn't change until the table is clear, and its cards stay together until the new ones
/// arrive.
TEST_F(HandTest, TheHandWaitsForTheEndOfTheAttack) {
  dealer.states = {QuarnDealer::State::Defender, QuarnDealer::State::Attacker};
  dealer.PlayCard(1, 1);
  SendAndWait();
  // Q♣ beats 9♣ and leaves 7♣, 9♥ and K♦ in the hand, the three cards whose positions are watched.
  dealer.PlayCard(0, 1, 0);
  SendAndWait(2);
  auto cardPositions = [this] { return std::array{PositionOf("7♣"), PositionOf("9♥"), PositionOf("K♦")}; };
  const auto before = cardPositions();
  dealer.ClearTable();
  dealer.Draw(0, 3);
  dealer.states = {QuarnDealer::State::Attacker, QuarnDealer::State::Defender};
  Send();
  auto hasNewCards = [this] {
    return std::ranges::any_of(cards->SelfPlayerZone().Cards(), &GameCard::HasFlightStarted);
  };
  int frames = 0;
  // Goes frame by frame until the first new card takes off, and gives up after 300 frames, or 5
  // seconds.
  for (loop.Step(1 / 60.0); !hasNewCards(); loop.Step(1 / 60.0)) {
    ASSERT_LT(++frames, 300);
    bool isClear = cards->TableZone().DisplayedCardCount() == 0;
    for (std::size_t i = 0; i < before.size(); ++i) {
      // While the table still shows cards, the hand must stay within 1 of its place. Once it is
      // clear, cards may be raised by up to 40 and shift a little sideways.
      ASSERT_NEAR(cardPositions()[i].x, before[i].x, isClear ? 12 : 1) << frames;
      ASSERT_NEAR(cardPositions()[i].y, before[i].y, isClear ? 40 : 1) << frames;
    }
  }
  // Proves that the hand did wait, and that the loop above had something to check.
  EXPECT_GT(frames, 100);
  EXPECT_LT(cardPositions()[1].y, before[1].y - 10) << "the card can be played now, so it must be raised";
}

TEST_F(HandTest, AHiddenButtonStopsShaking) {
  dealer.states = {QuarnDealer::State::Defender, QuarnDealer::State::Attacker};
  dealer.PlayCard(1, 1);
  auto update = dealer.BuildUpdate();
  update->Players[0].Timer = data::TimerDataResponse{0, 1};  // almost no time is left
  RoomFixture::Send(update);
  scene::Recorder recorder;
  // Runs two seconds and draws only when the stage asks for it, so the count tells in how many
  // frames something changed.
  auto countDrawnFrames = [&] {
    int count = 0;
    for (int frame = 0; frame < 120; ++frame) {
      loop.Step(1 / 60.0);
      if (stage->NeedsRedraw()) {
        stage->Draw(recorder);
        ++count;
      }
    }
    return count;
  };
  Run(3);
  EXPECT_GT(countDrawnFrames(), 30) << "the button must shake when time is running out";
  dealer.PlayCard(0, 1, 0);
  SendAndWait(3);
  // A button that went on shaking out of sight would keep requesting frames. Two are allowed for
  // whatever else is still finishing.
  EXPECT_LE(countDrawnFrames(), 2);
}

/// Each sound starts when its cards start to move. If it should be heard later, it begins with silence.
TEST_F(HandTest, CardSoundsLastAsLongAsTheirMoves) {
  using enum CardsZoneType;
  const CardsMovementPresets& presets = room->Get<QuarnPresetsService>().CardsMovementPresets;
  auto& player = scope->Get<sound::Player>();
  EXPECT_NEAR(player.GetClipSeconds("QuarnCardsDealing"), presets.DelayBeforeDealing + presets.MaxTotalDelayOfDealing,
              0.1);
  EXPECT_NEAR(player.GetClipSeconds("CardFromOpponentToTable"), presets.GetPreset(PlayerHand, Table).MoveDuration, 0.1);
  // One clip serves both ways of leaving the hand, so both moves must last about as long as the
  // clip.
  for (const char* tag : {"FromFan", "FromAboveFan"}) {
    EXPECT_NEAR(player.GetClipSeconds("CardFromHandToTable"), presets.GetPresetByTag(tag).MoveDuration, 0.1) << tag;
  }
}

TEST_F(HandTest, AButtonPlaysOnlyItsOwnSound) {
  using enum QuarnDealer::State;
  struct Case {
    const char* label;
    const char* sound;
    QuarnDealer::State player;
    QuarnDealer::State other;
  };
  // The table carries over from case to case: this attack is still there when the opponent takes,
  // and the last case beats it.
  dealer.PlayCard(1, 1);
  for (const Case& each : {Case{"Take", "QuarnActionButtonTakeCards", Defender, Attacker},
                           {"Pass", "QuarnActionButtonPass", Attacker, Taker},
                           {"Done", "QuarnActionButtonDone", Attacker, Defender}}) {
    dealer.states = {each.player, each.other};
    // "Done" is offered when the attack has been beaten, so the opponent has to cover slot 0
    // first.
    if (each.other == Defender) {
      dealer.PlayCard(1, 1, 0);
    }
    SendAndWait(3);
    // Stops the sounds of the cards, so that the button's sound is the only one playing and gets
    // channel 0.
    Mix_HaltChannel(-1);
    Tap(Find(each.label)->GetNode());
    ASSERT_EQ(Mix_Playing(-1), 1) << each.label;
    // Identifies the clip by its length. A sample takes 4 bytes and there are 44,100 in a second,
    // so 176,400 bytes last one second.
    EXPECT_EQ(Mix_GetChunk(0)->alen / 4 / 44100.0, scope->Get<sound::Player>().GetClipSeconds(each.sound))
        << each.label;
  }
}

TEST_F(HandTest, AHeldTrumpHasNoFrame) {
  // Puts the trump 7♠ into the player's hand in place of K♦.
  std::iter_swap(FindCard("K♦"), FindCard("7♠"));
  SendAndWait();
  const Node& frame = *Card("7♠").GetNode().FindInTree("trump");
  EXPECT_EQ(frame.Get(Property::Opacity), 1);
  stage->GetPointerInput().Press(PositionOf("7♠"));
  Run(0.5);
  EXPECT_EQ(frame.Get(Property::Opacity), 0);
  // Ends the touch without playing the card.
  stage->GetPointerInput().Cancel();
}

TEST_F(HandTest, AnAttackCanBeTransferred) {
  dealer.states = {QuarnDealer::State::Defender, QuarnDealer::State::Attacker};
  // The opponent attacks with 9♣, so the player's 9♥ has the value needed to pass the attack on.
  dealer.PlayCard(1, 1);
  dealer.Draw(1, 2);
  Send();
  // Short enough for the slot to be still locked, as the next line makes sure.
  Run(0.2);
  ASSERT_TRUE(cards->TableZone().IsTransferSlotLocked());
  Drag(PositionOf("9♥"), {PositionOfSlot(1)});
  EXPECT_EQ(TakeEventLog(), "") << "the slot for the transfer is still locked";
  Run(1);
  SaveScreenshot("cards-transfer");
  Drag(PositionOf("9♥"), {PositionOfSlot(1)});
  EXPECT_EQ(TakeEventLog(), "transfer 9♥; ");
  // The card has taken the slot, so it must not be offered any longer.
  EXPECT_FALSE(cards->TableZone().IsTransferSlotShown());
}

/// Another update arrives before the server's response.
TEST_F(HandTest, ARejectedTransferDoesNotJump) {
  dealer.states = {QuarnDealer::State::Defender, QuarnDealer::State::Attacker};
  dealer.PlayCard(1, 1);
  dealer.Draw(1, 2);
  SendAndWait(1.5);
  Drag(PositionOf("9♥"), {PositionOfSlot(1)});
  ASSERT_EQ(TakeEventLog(), "transfer 9♥; ");
  // This update does not know about the transfer yet and must not disturb the waiting card.
  SendAndWait(1);
  Point before = PositionOf("9♥");
  actions->pendingResults[0].Set(false);
  // A single frame shows whether the card starts back from where it was or jumps.
  loop.Step(1 / 60.0);
  EXPECT_NEAR(PositionOf("9♥").x, before.x, 50);
}

TEST_F(PlayTest, DiscardedCardsCanBeSeenForTickets) {
  auto& profile = scope->Get<PlayerProfileService>();
  auto setTickets = [&](int tickets) {
    profile.UpdatePlayerProfile([tickets](data::PlayerProfileData& player) {
      player.Id = 1;
      player.Wallet.Tickets = tickets;
    });
  };
  auto tap = [&](const char* id) {
    Tap(*stage->Root().FindInTree<ReleaseVisibilityController>()->GetNode().FindInTree(id));
  };
  // The dealer asks for 30 tickets, so 20 are too few.
  setTickets(20);
  dealer.Start();
  // Three seats discard two cards each, six in all. The card played after that stays on the table.
  for (int seat : {1, 2, 3}) {
    dealer.PlayCard(seat, 0);
    dealer.PlayCard(seat, 0);
  }
  dealer.ClearTable();
  dealer.PlayCard(1, 0);
  SendAndWait(2);
  tap("purchase");
  EXPECT_EQ(actions->eventLog, "");
  EXPECT_TRUE(ui->GetActiveOrEnqueuedPopup<ActionResultPopup>(PopupsQueueType::ActionResults))
      << "the player has too few tickets";

  // Exactly the price, which must be enough.
  setTickets(30);
  Run(1);
  tap("purchase");
  tap("purchase");
  EXPECT_EQ(actions->eventLog, "") << "the first tap must only show the hint, even if it is a double click";
  Run(0.5);
  auto& hint = *stage->Root().FindInTree<ReleaseVisibilityController>()->GetNode().FindInTree<FloatingHint>();
  EXPECT_TRUE(hint.IsShown());
  SaveScreenshot("cards-discarded-hint");
  tap("purchase");
  EXPECT_EQ(actions->eventLog, "purchase; ");
  actions->pendingResults.back().Set(true);
  Run(0.5);
  auto describeCards = [&] {
    // One character for each card: a dot if it is hidden, "o" if it is dimmed and "X" if it is
    // fully visible.
    std::string states;
    stage->Root().ForEachInTree<ReleaseCardPreview>([&](ReleaseCardPreview& card) {
      float opacity = card.GetNode().Get(Property::Opacity);
      states += !card.GetNode().IsShown() || opacity == 0 ? "." : opacity < 1 ? "o" : "X";
    });
    return states;
  };
  // The purchase has succeeded, but the faces come only with the next update. Until then, all 36
  // previews stay hidden.
  EXPECT_EQ(describeCards(), std::string(36, '.')) << "the cards have not arrived yet";
  auto handTop = [this] { return stage->Root().FindInTree("handCards")->ToStage()({}).y; };
  float before = handTop();
  dealer.isReleaseVisible = true;
  SendAndWait(1);
  EXPECT_EQ(handTop(), before) << "the hand must not move while the player may be touching it";
  EXPECT_EQ(std::ranges::count(describeCards(), 'X'), 6);
  SaveScreenshot("cards-discarded");
  // Switches to the cards that are not discarded: the player's six and the one on the table are
  // dimmed. The other 23 are the 12 in the deck and the 11 in the opponents' hands.
  Tap(*stage->Root().FindInTree("handCards"));
  EXPECT_EQ(std::ranges::count(describeCards(), 'o'), 7)
      << "the player's cards and the one on the table must be dimmed";
  EXPECT_EQ(std::ranges::count(describeCards(), 'X'), 36 - 6 - 7);
  room->Get<NullConnectionWatcher>().ConnectionLost.Raise();
  Run(1);
  // An empty text, unlike one made of dots, means that there are no previews on the stage at all.
  EXPECT_EQ(describeCards(), "");
  // Opening the view again must not require a second purchase.
  tap("open");
  Run(1);
  EXPECT_NE(describeCards(), "");
  dealer.isOver = true;
  SendAndWait(2);
  EXPECT_EQ(describeCards(), "") << "the cards must not cover the result";

  // Shown directly, so that a visible hint and a button that can be tapped are both present when
  // the game ends.
  hint.Show();
  dealer.isReleaseVisible = false;
  SendAndWait(1);
  dealer.room = data::LobbyRoomState::Checking;
  SendAndWait(0.2);
  tap("purchase");  // while the button is still sliding away
  Run(1);
  EXPECT_FALSE(hint.IsShown()) << "there is nothing to buy between two games";
}

class InvalidCardNumbersTest : public InvalidNumbersTest<QuarnRoom> {
 protected:
  InvalidCardNumbersTest() : InvalidNumbersTest(Game::Quarn, 4, 36) {}
};

TEST_F(InvalidCardNumbersTest, NoInvalidNumberBlocksTheTable) {
  // Stores copies of six updates that cover a short game: before it, the deal, an attack, its
  // defence, the discarded cards and the end. Later changes to the dealer do not affect them.
  Updates game{*dealer.BuildUpdate()};
  dealer.Start();
  game.push_back(*dealer.BuildUpdate());
  dealer.PlayCard(0, 0);
  game.push_back(*dealer.BuildUpdate());
  dealer.PlayCard(1, 0, 0);
  game.push_back(*dealer.BuildUpdate());
  // Added by hand, like the deadline below, because the dealer does not fill in these numbers and
  // they should be tried with invalid values too.
  game.back().Players[1].Timer = {.StartTime = 1, .EndTime = 20};
  dealer.isReleaseVisible = true;
  dealer.ClearTable();
  dealer.Draw(0, 1);
  game.push_back(*dealer.BuildUpdate());
  game.back().GameData->ReleaseVisibilityDeadlineTimestamp = 20;
  dealer.isOver = true;
  game.push_back(*dealer.BuildUpdate());
  PlayWithInvalidNumbers(game);
}

}  // namespace

}  // namespace client
