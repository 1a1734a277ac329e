#include <SDL2/SDL_mixer.h>

#include "engine/scene/recorder.h"
#include "engine/sound/player.h"
#include "game/cards/quarn_table_player_seat.h"
#include "game/cards/release_card_preview.h"
#include "game/cards/release_visibility_controller.h"
#include "game/table/odd_numbers.h"
#include "game/table/player_bubble_component.h"
#include "services/player/player_profile_service.h"
#include "services/saves/player_storage_service.h"
#include "services/texts/localization_service.h"
#include "table_test.h"
#include "ui/framework/action_result_popup.h"

namespace client {

namespace {

/// All cards lie where the server has them.
class PlayTest : public TableTest {
 protected:
  explicit PlayTest(int seats = 4) : TableTest(seats) {}
  ~PlayTest() override { EXPECT_EQ(errors, ""); }

  void SendAndWait(double seconds = 6) {
    Send();
    Run(seconds);
  }

  /// The same, while no card may jump.
  void SendAndWatch(double seconds = 6) {
    constexpr float Farthest = 110;  // in a frame: the trump is laid beside the stock at once
    Send();
    std::map<GameCard*, Point> places;
    for (; seconds > 0; seconds -= 1 / 60.0) {
      for (GameCard* card : cards->Cards()) {
        places[card] = cards->Show(card->ToSpace().position);
      }
      loop.Step(1 / 60.0);
      for (GameCard* card : cards->Cards()) {
        Point step = cards->Show(card->ToSpace().position) - places[card];
        ASSERT_LT(std::hypot(step.x, step.y), Farthest) << card->DebugData() << " with " << seconds << " s to go";
      }
    }
  }

  /// Sends the same again, so that all is held against it.
  void ExpectSameTable() {
    SendAndWait(0.1);
    EXPECT_EQ(errors, "");
  }
};

TEST_F(PlayTest, CardsFollowTheServer) {
  SendAndWait();
  dealer.Start();
  SendAndWatch();
  ExpectSameTable();
  for (auto [seat, slot] :
       std::vector<std::pair<int, std::optional<int>>>{{2, {}}, {1, 0}, {3, {}}, {0, {}}, {1, 1}, {2, {}}, {2, {}}}) {
    dealer.Lay(seat, 0, slot);
    SendAndWatch(1);
    ExpectSameTable();
  }
  dealer.Sweep();
  dealer.Draw(2, 1);
  dealer.Draw(3, 1);
  dealer.Draw(0, 1);
  SendAndWatch();
  ExpectSameTable();
  for (std::optional<int> slot : {std::optional<int>(), {0}, {}, {}}) {
    dealer.Lay(slot ? 1 : 0, 0, slot);
    SendAndWatch(1);
  }
  dealer.states[1] = Dealer::State::Taker;
  SendAndWatch(1);
  dealer.Sweep(1);
  dealer.Draw(0, 1);
  SendAndWatch();
  ExpectSameTable();
  dealer.isOver = true;
  SendAndWait();
  ExpectSameTable();
  for (GameCard* card : cards->Cards()) {
    EXPECT_TRUE(card->IsSettled());
  }
}

/// On no screen does anything lie over the cards in play, and one sees each player's last card.
TEST_F(PlayTest, AllCardsCanBeSeen) {
  using Corners = std::array<Point, 4>;
  auto cornersOf = [this](const GameCard& card) {
    Pose pose = card.ToSpace();
    return Corners{cards->Show(pose({-100, -142, 0})), cards->Show(pose({100, -142, 0})),
                   cards->Show(pose({-100, 142, 0})), cards->Show(pose({100, 142, 0}))};
  };
  auto areaOf = [](const Node& node) {
    Point corner = node.ToStage()({node.Area().x, node.Area().y});
    return Rect{corner.x, corner.y, node.Size().x, node.Size().y};
  };
  dealer.Start();
  dealer.states = {Dealer::State::Defender, {}, {}, Dealer::State::Attacker};
  for (int attacks = 1; attacks <= 5; ++attacks) {
    dealer.Lay(3, 0);
    for (Point size : {Point{1080, 1920}, {1080, 2400}, {1440, 1920}}) {
      SCOPED_TRACE(std::to_string(attacks) + " attacks on a screen of " + std::to_string(size.x) + " x " +
                   std::to_string(size.y));
      stage->Resize(size);
      SendAndWait(3);
      float hints = areaOf(*stage->Root().FindBelow("hints")).y;
      float trump = std::ranges::max(cornersOf(*cards->Cards().front()), {}, &Point::x).x;
      for (const GameCard* card : cards->TableZone().Cards()) {
        for (Point corner : cornersOf(*card)) {
          EXPECT_LT(corner.y, hints);
          EXPECT_GT(corner.x, trump);
          stage->Root().ForEachBelow<QuarnTablePlayerSeat>([&](const QuarnTablePlayerSeat& seat) {
            EXPECT_FALSE(seat.GetNode().IsShown() && areaOf(seat.GetNode()).Contains(corner));
          });
        }
      }
      const PlayerCardsZone& last = *cards->GetPlayerCardsZone(4);
      Corners corners = cornersOf(*last.Cards().front());
      stage->Root().ForEachBelow<QuarnTablePlayerSeat>([&](const QuarnTablePlayerSeat& seat) {
        if (seat.PlayerId() == last.PlayerId()) {
          EXPECT_FALSE(std::ranges::all_of(corners, [&](Point p) { return areaOf(seat.GetNode()).Contains(p); }));
        }
      });
    }
  }
}

class FullTableTest : public PlayTest {
 protected:
  FullTableTest() : PlayTest(6) {}
};

/// What the others say lies over no card.
TEST_F(FullTableTest, WordsCoverNoCards) {
  using enum Dealer::State;
  dealer.Start();
  dealer.states = {Defender, Attacker, Passer, Passer, Passer, Passer};
  for (int attacks = 1; attacks <= 6; ++attacks) {
    dealer.Lay(1, 0);
    for (Point size : {Point{1080, 1920}, {1080, 2400}, {1440, 1920}}) {
      SCOPED_TRACE(std::to_string(attacks) + " attacks on a screen of " + std::to_string(size.x) + " x " +
                   std::to_string(size.y));
      stage->Resize(size);
      SendAndWait(2);
      int words = 0;
      stage->Root().ForEachBelow<PlayerBubbleComponent>([&](const PlayerBubbleComponent& bubble) {
        const Node& node = bubble.GetNode();
        ++words;
        for (const GameCard* card : cards->TableZone().Cards()) {
          Pose pose = card->ToSpace();
          for (float x : {-100, -50, 0, 50, 100}) {
            EXPECT_FALSE(node.Area().Contains(node.ToStage().Inverse()(cards->Show(pose({x, -142, 0})))));
          }
        }
      });
      EXPECT_EQ(words, 4);
    }
  }
}

/// The player holds 7♣ Q♣ 9♥ K♦, the other one 6♠ 9♣ 10♦ J♥. Spades are trumps.
class HandTest : public PlayTest {
 protected:
  static constexpr Point Middle{540, 836};  // of the table

  HandTest() : PlayTest(2) {
    const char* hands[2][4] = {{"7♣", "Q♣", "9♥", "K♦"}, {"6♠", "9♣", "10♦", "J♥"}};
    dealer.settings.Mode = data::QuarnGameMode::Transferring;
    dealer.Start(4);
    for (int seat : {0, 1}) {
      for (int i : {0, 1, 2, 3}) {
        std::iter_swap(dealer.deck.begin() + seat * 4 + i, FindCard(hands[seat][i]));
      }
    }
    std::iter_swap(dealer.deck.end() - 1, FindCard("A♠"));
    SetSettings();
    storage.Set(&data::PlayerSave::PlayerInputTapSettings, data::PlayerInputTapSettings::OneTap);
  }

  QuarnPlayerStorageService& storage = scope->Get<QuarnPlayerStorageService>();

  std::vector<int>::iterator FindCard(std::string_view text) {
    return std::ranges::find_if(dealer.deck, [&](int code) { return ToText(data::AsCard(code)) == text; });
  }

  GameCard& Card(std::string_view text) {
    return **std::ranges::find_if(cards->Cards(),
                                  [&](const GameCard* card) { return card->Card() && ToText(*card->Card()) == text; });
  }

  Point PlaceOf(std::string_view text) { return cards->Show(Card(text).ToSpace().position); }
  Point PlaceOfSlot(int i) { return cards->Show(cards->TableZone().GetSlots()[i]->ToSpace().position); }
  bool IsInHand(std::string_view text) { return Card(text).CurrentZone() == &cards->SelfPlayerZone(); }

  std::string TakeStory() { return std::exchange(actions->story, ""); }
};

TEST_F(HandTest, FingersPlayCards) {
  SendAndWait();
  using enum data::PlayerInputTapSettings;
  struct Case {
    const char* what;
    data::PlayerInputTapSettings setting;
    std::function<void()> play;
    const char* story;
  };
  Pointers& fingers = stage->GetPointers();
  const Case cases[] = {
      {"a tap", OneTap, [&] { TapAt(PlaceOf("7♣")); }, "attack 7♣; "},
      {"a tap that does not count", None, [&] { TapAt(PlaceOf("7♣")); }, ""},
      {"half a double tap", DoubleTap, [&] { TapAt(PlaceOf("7♣")); }, ""},
      {"a double tap", DoubleTap, [&] { DoubleClickAt(PlaceOf("7♣")); }, "attack 7♣; "},
      {"a tap that slips", OneTap,
       [&] {
         fingers.Press(PlaceOf("7♣"));
         fingers.Release(PlaceOf("7♣") + Point{50, 0});
       },
       "attack 7♣; "},
      {"a quick swipe", OneTap,
       [&] {
         fingers.Press(PlaceOf("7♣"));
         fingers.Release(PlaceOf("7♣") + Point{200, 0});
       },
       ""},
      {"a quick swipe over one card", OneTap,
       [&] {
         Point finger = PlaceOf("7♣") - Point{50, 0};
         fingers.Press(finger);
         fingers.Move(finger + Point{30, -20});  // a thumb goes in an arc
         fingers.Release(finger + Point{100, -30});
       },
       ""},
      {"a long press", OneTap,
       [&] {
         fingers.Press(PlaceOf("7♣"));
         Run(0.4);
         fingers.Release(PlaceOf("7♣"));
       },
       ""},
      {"to the table", None, [&] { Drag(PlaceOf("K♦"), {{500, 1200}, Middle}); }, "attack K♦; "},
      {"out and back", None, [&] { Drag(PlaceOf("K♦"), {Middle, PlaceOf("K♦")}); }, ""},
      {"along the hand and out", None, [&] { Drag(PlaceOf("7♣"), {PlaceOf("Q♣"), PlaceOf("K♦"), Middle}); },
       "attack K♦; "},
      {"along a card and out aslant", None,
       [&] {
         Point finger = PlaceOf("9♥") - Point{40, 0};
         Drag(finger, {finger + Point{70, 0}, finger + Point{140, -65}, Middle});
       },
       "attack 9♥; "},
      {"the same pixel by pixel", None,
       [&] {
         Point finger = PlaceOf("9♥") - Point{40, 0};
         fingers.Press(finger);
         for (int i = 0; i < 200; ++i) {
           fingers.Move(finger = finger + (i < 70 || i % 2 == 0 ? Point{1, 0} : Point{0, -1}));
         }
         fingers.Release(Middle);
       },
       "attack 9♥; "},
      {"a quick swipe that ends aslant", OneTap,
       [&] {
         Point finger = PlaceOf("9♥");
         fingers.Press(finger);
         fingers.Move(finger + Point{70, 0});
         fingers.Release(finger + Point{140, -60});
       },
       ""},
      {"along the hand", OneTap, [&] { Drag(PlaceOf("7♣"), {PlaceOf("Q♣"), PlaceOf("K♦")}); }, ""},
      {"with a second finger", None,
       [&] {
         fingers.Press(PlaceOf("7♣"));
         fingers.Press({540, 1000}, 1);
         fingers.Release(Middle);
         fingers.Release({540, 1000}, 1);
       },
       ""},
      {"a lost finger", None,
       [&] {
         fingers.Press(PlaceOf("7♣"));
         fingers.Move(Middle);
         fingers.Cancel();
       },
       ""},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.what);
    storage.Set(&data::PlayerSave::PlayerInputTapSettings, test.setting);
    test.play();
    EXPECT_EQ(TakeStory(), test.story);
    EXPECT_EQ(cards->TableZone().CardsCount(), *test.story ? 1 : 0);
    if (*test.story) {
      actions->answers.back().Set(false);
    }
    Run(0.5);
    EXPECT_EQ(cards->SelfPlayerZone().CardsCount(), 4);
    EXPECT_EQ(cards->TableZone().CardsCount(), 0);
  }
}

/// The finger has the card without delay, and nothing jumps on its way.
TEST_F(HandTest, ACardNeverLagsBehindTheFinger) {
  SendAndWait();
  Point finger = PlaceOf("Q♣");
  Point last = finger;
  stage->GetPointers().Press(finger);
  for (int frame = 0; frame < 60; ++frame) {
    finger = finger + Point{2, -12};
    stage->GetPointers().Move(finger);
    loop.Step(1 / 60.0);
    Point card = PlaceOf("Q♣");
    Point step = card - last;
    EXPECT_LT(std::hypot(step.x, step.y), 40) << frame;
    if (frame > 20) {
      EXPECT_NEAR(std::hypot(card.x - finger.x, card.y - finger.y), 70, 15) << frame;
    }
    last = card;
  }
  stage->GetPointers().Release(finger);
}

TEST_F(HandTest, AFingerThatSlidesAlongHoldsEachCardOnce) {
  SendAndWait();
  std::string held;
  Point finger = PlaceOf("7♣");
  stage->GetPointers().Press(finger);
  for (float end = PlaceOf("K♦").x; finger.x > end; finger.x -= 4) {
    stage->GetPointers().Move(finger);
    loop.Step(1 / 60.0);
    std::string card = ToText(*input->CurrentCard()->Card()) + " ";
    held += held.ends_with(card) ? "" : card;
  }
  EXPECT_EQ(held, "7♣ Q♣ 9♥ K♦ ");
}

TEST_F(HandTest, TheServerHasTheLastWord) {
  SendAndWait();
  TapAt(PlaceOf("7♣"));
  EXPECT_FALSE(IsInHand("7♣"));
  Run(2);
  EXPECT_TRUE(IsInHand("7♣")) << "no answer";
  TapAt(PlaceOf("7♣"));
  ASSERT_EQ(actions->answers.size(), 2u);
  actions->answers[0].Set(false);
  Run(0.1);
  EXPECT_FALSE(IsInHand("7♣")) << "the answer was for the first move";
  actions->answers[1].Set(true);
  dealer.Lay(0, 0);
  SendAndWait(3);
  EXPECT_FALSE(IsInHand("7♣"));
  ExpectSameTable();

  TapAt(PlaceOf("K♦"));  // has no place there
  EXPECT_EQ(TakeStory(), "attack 7♣; attack 7♣; ");
  dealer.Lay(1, 1, 0);
  SendAndWait(1);
  TapAt(PlaceOf("9♥"));  // too late
  dealer.Sweep();
  dealer.Draw(1, 2);
  SendAndWait();
  EXPECT_TRUE(IsInHand("9♥"));
  ExpectSameTable();
}

TEST_F(HandTest, FacesFollowTheLanguage) {
  auto photographCorners = [&] {
    Photograph("cards-language");
    Sprite picture = draw::Picture::Load("pictures/cards-language.png");
    auto cornerOf = [&](std::string_view card) {
      constexpr int Size = 50;
      Point place = cards->Show(Card(card).ToSpace()({-75, -110, 0})) - Point(Size / 2, Size / 2);
      Sprite corner = picture->Part(static_cast<int>(place.x), static_cast<int>(place.y), Size, Size);
      return std::vector(corner->Pixels().begin(), corner->Pixels().end());
    };
    return std::array{cornerOf("7♣"), cornerOf("Q♣")};
  };
  auto& localization = scope->Get<LocalizationService>();
  localization.SetLanguage("en");
  SendAndWait();
  auto english = photographCorners();
  localization.SetLanguage("ru");
  Run(0.1);
  auto russian = photographCorners();
  EXPECT_TRUE(russian[0] == english[0]);
  EXPECT_FALSE(russian[1] == english[1]);

  // There is a table also if the service names letters that this client lacks.
  localization.UpdateAndSave("key,en\nsystem.name.table_cards_lang_id,xx", "2");
  EXPECT_TRUE(QuarnRoom(*scope, 2, 36).cards);
  errors.clear();
}

TEST_F(HandTest, WhoDefendsChoosesThePlace) {
  dealer.states = {Dealer::State::Defender, Dealer::State::Attacker};
  std::iter_swap(dealer.deck.begin(), FindCard("Q♠"));
  std::iter_swap(dealer.deck.begin() + 4, FindCard("9♦"));
  dealer.Lay(1, 0);
  dealer.Lay(1, 0);
  SendAndWait();
  DoubleClickAt(PlaceOf("Q♠"));
  EXPECT_TRUE(input->IsSelectionModeActive());
  EXPECT_TRUE(Find("Where to put it?"));
  Photograph("cards-selection");
  TapAt({540, 1100});
  EXPECT_FALSE(input->IsSelectionModeActive());
  EXPECT_TRUE(IsInHand("Q♠"));
  TapAt(PlaceOf("Q♠"));
  DoubleClickAt(PlaceOf("Q♠"));
  EXPECT_FALSE(input->IsSelectionModeActive()) << "a double click puts it back, too";
  TapAt(PlaceOf("Q♠"));
  TapAt(PlaceOfSlot(1));
  EXPECT_EQ(TakeStory(), "defend 9♣ Q♠; ");
  actions->answers.back().Set(false);
  Run(1);
  Drag(PlaceOf("Q♠"), {PlaceOfSlot(0)});
  EXPECT_EQ(TakeStory(), "defend 9♦ Q♠; ");
}

/// Though another one that fits lies under the finger then.
TEST_F(HandTest, ADoubleClickPlaysOneCard) {
  std::iter_swap(dealer.deck.begin() + 1, FindCard("7♦"));
  std::iter_swap(dealer.deck.begin() + 3, FindCard("7♠"));
  dealer.Draw(0, 4);
  SendAndWait(3);
  Point place = PlaceOf("7♠");
  DoubleClickAt(place);
  EXPECT_EQ(TakeStory(), "attack 7♠; ");
  actions->answers.back().Set(false);
  Run(1);
  stage->GetPointers().Press(place);
  stage->GetPointers().Release(Middle);
  Run(0.3);
  TapAt(place);
  EXPECT_EQ(TakeStory(), "attack 7♠; throw 7♦; ") << "the first was no click";
}

/// Who waits for his turn taps again and again.
TEST_F(HandTest, ATapThatIsTooEarlyCostsNoOther) {
  dealer.states = {Dealer::State::Passer, Dealer::State::Defender};
  SendAndWait();
  Point place = PlaceOf("7♣");
  stage->GetPointers().Press(place);
  stage->GetPointers().Release(place);
  dealer.states = {Dealer::State::Attacker, Dealer::State::Defender};
  SendAndWait(0.2);
  TapAt(place);
  EXPECT_EQ(TakeStory(), "attack 7♣; ");
}

/// However many cards attack, a tap on any part of one means it.
TEST_F(HandTest, EachAttackCanBeChosenByATap) {
  dealer.states = {Dealer::State::Defender, Dealer::State::Attacker};
  dealer.settings.Mode = data::QuarnGameMode::ThrowIn;
  SetSettings();
  dealer.Draw(1, 1);
  for (auto [ordinal, card] : {std::pair{0, "K♠"}, {4, "9♦"}, {8, "10♥"}}) {
    std::iter_swap(dealer.deck.begin() + ordinal, FindCard(card));
  }
  auto tapAttacks = [&](std::initializer_list<Vector> parts) {
    for (const data::TableSlot& slot : dealer.table) {
      std::string attack = ToText(slot.DownCard());
      for (Vector part : parts) {
        TapAt(PlaceOf("K♠"));
        ASSERT_TRUE(input->IsSelectionModeActive());
        TapAt(cards->Show(Card(attack).ToSpace()(part)));
        ASSERT_EQ(TakeStory(), "defend " + attack + " K♠; ")
            << dealer.table.size() << " attacks, at " << part.x << " " << part.y;
        actions->answers.back().Set(false);
        Run(0.5);
      }
    }
  };
  dealer.Lay(1, 0);
  while (!dealer.hands[1].empty()) {
    dealer.Lay(1, 0);
    SendAndWait(3);
    tapAttacks({{-80, -120, 0}, {80, -120, 0}, {}, {-80, 100, 0}, {80, 100, 0}});
  }
  stage->Resize({1440, 1920});  // where the lower row lies over the other
  Run(1);
  tapAttacks({{-80, -120, 0}, {}, {-20, 130, 0}, {-40, 130, 0}});
}

/// After that each card may be another one than before.
TEST_F(HandTest, ATableThatIsDealtAnewLetsTheHeldCardGo) {
  for (bool hasLostTheLine : {true, false}) {
    SendAndWait();
    stage->GetPointers().Press(PlaceOf("7♣"));
    Run(0.3);
    if (hasLostTheLine) {
      model->ClearRoomStateWithoutNotification();
    } else {
      dealer.Draw(1, 1);  // which the table can't explain
    }
    SendAndWait(0.5);
    EXPECT_EQ(errors.empty(), hasLostTheLine);
    errors.clear();
    stage->GetPointers().Move(Middle);
    Run(0.3);
    EXPECT_TRUE(IsInHand("7♣"));
    stage->GetPointers().Release(Middle);
    EXPECT_EQ(TakeStory(), "");
    Drag(PlaceOf("7♣"), {Middle});
    EXPECT_EQ(TakeStory(), "attack 7♣; ");
    actions->answers.back().Set(false);
    Run(0.5);
  }
}

/// Who attacks next sees his hand as it is until the table is clear, and in one piece until his new cards come.
TEST_F(HandTest, TheHandWaitsForTheEndOfTheBout) {
  dealer.states = {Dealer::State::Defender, Dealer::State::Attacker};
  dealer.Lay(1, 1);
  SendAndWait();
  dealer.Lay(0, 1, 0);
  SendAndWait(2);
  auto places = [this] { return std::array{PlaceOf("7♣"), PlaceOf("9♥"), PlaceOf("K♦")}; };
  const auto before = places();
  dealer.Sweep();
  dealer.Draw(0, 3);
  dealer.states = {Dealer::State::Attacker, Dealer::State::Defender};
  Send();
  auto hasNewCards = [this] { return std::ranges::any_of(cards->SelfPlayerZone().Cards(), &GameCard::HasStarted); };
  int frames = 0;
  for (loop.Step(1 / 60.0); !hasNewCards(); loop.Step(1 / 60.0)) {
    ASSERT_LT(++frames, 300);
    bool isClear = cards->TableZone().ApparentCardCount() == 0;
    for (std::size_t i = 0; i < before.size(); ++i) {
      ASSERT_NEAR(places()[i].x, before[i].x, isClear ? 12 : 1) << frames;
      ASSERT_NEAR(places()[i].y, before[i].y, isClear ? 40 : 1) << frames;
    }
  }
  EXPECT_GT(frames, 100);
  EXPECT_LT(places()[1].y, before[1].y - 10) << "it can be played now";
}

TEST_F(HandTest, AButtonThatHasGoneIsStill) {
  dealer.states = {Dealer::State::Defender, Dealer::State::Attacker};
  dealer.Lay(1, 1);
  auto update = dealer.Tell();
  update->Players[0].Timer = data::TimerDataResponse{0, 1};  // it is high time
  TableRoom::Send(update);
  scene::Recorder recorder;
  auto countPictures = [&] {
    int count = 0;
    for (int frame = 0; frame < 120; ++frame) {
      loop.Step(1 / 60.0);
      if (stage->NeedsDrawing()) {
        stage->Draw(recorder);
        ++count;
      }
    }
    return count;
  };
  Run(3);
  EXPECT_GT(countPictures(), 30) << "it shakes";
  dealer.Lay(0, 1, 0);
  SendAndWait(3);
  EXPECT_LE(countPictures(), 2);
}

/// A sound is played when its cards are sent on their way, and begins with the silence until one should hear them.
TEST_F(HandTest, CardsAreHeardUntilTheyAreDealtOrLie) {
  using enum CardsZoneType;
  const CardsMovementPresets& presets = room->Get<QuarnPresetsService>().CardsMovementPresets;
  auto& player = scope->Get<sound::Player>();
  EXPECT_NEAR(player.LengthOf("QuarnCardsDealing"), presets.DelayBeforeDealing + presets.MaxTotalDelayOfDealing, 0.1);
  EXPECT_NEAR(player.LengthOf("CardFromOpponentToTable"), presets.GetPreset(PlayerHand, Table).MoveDuration, 0.1);
  for (const char* tag : {"FromFan", "FromAboveFan"}) {
    EXPECT_NEAR(player.LengthOf("CardFromHandToTable"), presets.GetPresetByTag(tag).MoveDuration, 0.1) << tag;
  }
}

TEST_F(HandTest, AButtonIsHeardByItsOwnSoundAlone) {
  using enum Dealer::State;
  struct Case {
    const char* words;
    const char* sound;
    Dealer::State player;
    Dealer::State other;
  };
  dealer.Lay(1, 1);
  for (const Case& each : {Case{"Take", "QuarnActionButtonTakeCards", Defender, Attacker},
                           {"Pass", "QuarnActionButtonPass", Attacker, Taker},
                           {"Done", "QuarnActionButtonDone", Attacker, Defender}}) {
    dealer.states = {each.player, each.other};
    if (each.other == Defender) {
      dealer.Lay(1, 1, 0);
    }
    SendAndWait(3);
    Mix_HaltChannel(-1);
    Tap(Find(each.words)->GetNode());
    ASSERT_EQ(Mix_Playing(-1), 1) << each.words;
    EXPECT_EQ(Mix_GetChunk(0)->alen / 4 / 44100.0, scope->Get<sound::Player>().LengthOf(each.sound)) << each.words;
  }
}

TEST_F(HandTest, ATrumpThatIsHeldHasNoFrame) {
  std::iter_swap(FindCard("K♦"), FindCard("7♠"));
  SendAndWait();
  const Node& frame = *Card("7♠").GetNode().FindBelow("trump");
  EXPECT_EQ(frame.Get(Property::Opacity), 1);
  stage->GetPointers().Press(PlaceOf("7♠"));
  Run(0.5);
  EXPECT_EQ(frame.Get(Property::Opacity), 0);
  stage->GetPointers().Cancel();
}

TEST_F(HandTest, AnAttackCanBeHandedOn) {
  dealer.states = {Dealer::State::Defender, Dealer::State::Attacker};
  dealer.Lay(1, 1);
  dealer.Draw(1, 2);
  Send();
  Run(0.2);
  ASSERT_TRUE(cards->TableZone().IsTransferSlotLocked());
  Drag(PlaceOf("9♥"), {PlaceOfSlot(1)});
  EXPECT_EQ(TakeStory(), "") << "it is too new";
  Run(1);
  Photograph("cards-transfer");
  Drag(PlaceOf("9♥"), {PlaceOfSlot(1)});
  EXPECT_EQ(TakeStory(), "transfer 9♥; ");
  EXPECT_FALSE(cards->TableZone().IsTransferSlotShown());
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
    Tap(*stage->Root().FindBelow<ReleaseVisibilityController>()->GetNode().FindBelow(id));
  };
  setTickets(20);
  dealer.Start();
  for (int seat : {1, 2, 3}) {
    dealer.Lay(seat, 0);
    dealer.Lay(seat, 0);
  }
  dealer.Sweep();
  dealer.Lay(1, 0);
  SendAndWait(2);
  tap("purchase");
  EXPECT_EQ(actions->story, "");
  EXPECT_TRUE(ui->GetActiveOrEnqueuedPopup<ActionResultPopup>(PopupsQueueType::ActionResults)) << "it is too dear";

  setTickets(30);
  Run(1);
  tap("purchase");
  EXPECT_EQ(actions->story, "") << "the first time, it says what it sells";
  Run(0.5);
  auto& hint = *stage->Root().FindBelow<ReleaseVisibilityController>()->GetNode().FindBelow<FloatingHint>();
  EXPECT_TRUE(hint.IsShown());
  Photograph("cards-discarded-hint");
  tap("purchase");
  EXPECT_EQ(actions->story, "purchase; ");
  actions->answers.back().Set(true);
  Run(0.5);
  auto cardsOf = [&] {
    std::string shown;
    stage->Root().ForEachBelow<ReleaseCardPreview>([&](ReleaseCardPreview& card) {
      float opacity = card.GetNode().Get(Property::Opacity);
      shown += !card.GetNode().IsShown() || opacity == 0 ? "." : opacity < 1 ? "o" : "X";
    });
    return shown;
  };
  EXPECT_EQ(cardsOf(), std::string(36, '.')) << "they have not come yet";
  auto place = [this] { return stage->Root().FindBelow("handCards")->ToStage()({}).y; };
  float before = place();
  dealer.isReleaseVisible = true;
  SendAndWait(1);
  EXPECT_EQ(place(), before) << "it leaps away from a finger";
  EXPECT_EQ(std::ranges::count(cardsOf(), 'X'), 6);
  Photograph("cards-discarded");
  Tap(*stage->Root().FindBelow("handCards"));
  EXPECT_EQ(std::ranges::count(cardsOf(), 'o'), 7) << "the own ones and that on the table";
  EXPECT_EQ(std::ranges::count(cardsOf(), 'X'), 36 - 6 - 7);
  room->Get<Watcher>().ConnectionLost.Raise();
  Run(1);
  EXPECT_EQ(cardsOf(), "");
  tap("open");
  Run(1);
  EXPECT_NE(cardsOf(), "");
  dealer.isOver = true;
  SendAndWait(2);
  EXPECT_EQ(cardsOf(), "") << "as the result is to be seen";

  hint.Show();
  dealer.isReleaseVisible = false;
  SendAndWait(1);
  dealer.room = data::LobbyRoomState::Checking;
  SendAndWait(0.2);
  tap("purchase");  // while it still slides away
  Run(1);
  EXPECT_FALSE(hint.IsShown()) << "there is nothing to buy between two games";
}

class OddCardsTest : public OddNumbersTest<QuarnRoom> {
 protected:
  OddCardsTest() : OddNumbersTest(Game::Quarn, 4, 36) {}
};

TEST_F(OddCardsTest, NoNumberHoldsTheTable) {
  Updates game{*dealer.Tell()};
  dealer.Start();
  game.push_back(*dealer.Tell());
  dealer.Lay(0, 0);
  game.push_back(*dealer.Tell());
  dealer.Lay(1, 0, 0);
  game.push_back(*dealer.Tell());
  game.back().Players[1].Timer = {.StartTime = 1, .EndTime = 20};
  dealer.isReleaseVisible = true;
  dealer.Sweep();
  dealer.Draw(0, 1);
  game.push_back(*dealer.Tell());
  game.back().GameData->ReleaseVisibilityDeadlineTimestamp = 20;
  dealer.isOver = true;
  game.push_back(*dealer.Tell());
  PlayWithEach(game);
}

}  // namespace

}  // namespace client
