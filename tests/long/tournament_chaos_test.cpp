// Plays one tournament series after another while the client and the service crash at random moments. Usage:
// tournament_chaos_test [SECONDS]

#include "app/random_move.h"
#include "chaos_test.h"
#include "competitions/tournaments/city_mode_container.h"
#include "competitions/tournaments/city_tile.h"
#include "competitions/tournaments/tournament_reward_wheel_popup.h"
#include "economy/ads/test_ad.h"
#include "game/screens/exit_series_dialog.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/methods/tournaments_server_methods.h"
#include "offers/offer_tile.h"

namespace client {

namespace {

// Checks that a tournament series pays exactly what it promised, however often the client or the
// service goes down on the way. Each round picks a city, notes the account, plays until the
// service no longer reports the series, and compares the account again. ContinuePlaying dispatches
// to ContinueSeries in the lobby and to Play at a table, where `_series` is refreshed from the
// room data. That last known state matters because the service drops its own record when the
// series is over. Paying chips and tickets happens once before the first account is read, so it
// doesn't enter the differences.
class TournamentChaosTest : public ChaosTest {
 protected:
  /// The player's data in the service.
  struct Account {
    std::int64_t chips = 0;
    data::City city;
  };

  /// Repeats the request until it succeeds. The screen may change in the meantime.
  template <class Methods>
  auto CallUntilSuccess(auto method) {
    while (true) {
      // `{}` passes a default request. Time is advanced frame by frame until the task is done, as
      // the client wouldn't get on with it otherwise.
      auto task = (app->GetScope().Get<Methods>().*method)({});
      while (!task.IsDone()) {
        AdvanceTime(Frame);
      }
      if (auto result = task.Result(); result.Success()) {
        return result.Item;
      }
    }
  }

  // Makes two requests in turn, so the chips and the city may come from slightly different
  // moments. The chosen city has to be in the list, as the iterator isn't compared with the end.
  Account GetAccount() {
    std::int64_t chips = CallUntilSuccess<AuthServerMethods>(&AuthServerMethods::GetCurrentPlayer).Chips;
    std::vector<data::City> cities =
        CallUntilSuccess<TournamentsServerMethods>(&TournamentsServerMethods::GetTournaments).Cities;
    return {chips, *std::ranges::find(cities, _city, &data::City::CityId)};
  }

  /// Without seasons, there are no rewards of the leagues, which would change the balance.
  void ConfigureGames() {
    ConfigureService(
        R"({"opponentDelay":0.05,"opponentWhims":0,"roomPause":0,"readyTime":60,"turnTime":60,"tableChanges":0,
            "seasonSeconds":0})");
  }

  template <class T>
  bool TapIn(const std::string& name) {
    // Covers three cases with one result: no such screen, a hidden screen, and a missing or hidden
    // node all give false without a tap.
    auto* view = Screen<T>();
    Node* node = view && view->GetNode().IsShown() ? view->GetNode().FindInTree(name) : nullptr;
    bool isShown = node && node->IsShown();
    if (isShown) {
      driver->Tap(*node);
    }
    return isShown;
  }

  /// Takes the next step towards winning the series, depending on the current screen.
  void ContinuePlaying() {
    for (const char* text : {"OK", "Play here", "Ready!", "Play as a guest", "Try again"}) {
      TapIfVisible(text);
    }
    // Skips offers, whose rewards would count as a gain of the series in the final balance.
    if (driver->IsVisible("Collect") && !driver->Find("Collect").FindAncestor<OfferTile>()) {
      driver->Tap(driver->Find("Collect"));
    }
    if (Screen<TestAd>()) {
      // The ad is mostly left to run: a tap on "close" comes only with a draw of 0, and the step
      // ends here either way, so nothing else is touched meanwhile.
      if (_random.Integer(0, 30) == 0) {  // may be too early for the reward
        TapIn<TestAd>("close");
      }
      return;
    }
    if (TapIn<TournamentRewardWheelPopup>("spin")) {
      return;
    }
    if (auto* table = Screen<BaseGameScreen>()) {
      Play(*table->GetScope());
    } else if (IsInLobby()) {
      ContinueSeries();
    }
  }

  void ContinueSeries() {
    CityTile* tile = nullptr;
    app->GetStage().Root().ForEachInTree<CityTile>(
        [&](CityTile& other) { tile = other.City().CityId == _city && other.GetNode().IsShown() ? &other : tile; });
    auto* panel = Screen<CityModeContainerWithBetSlider>();
    if (tile) {
      // Raises the tile's event directly instead of tapping its node, so the position of the
      // button doesn't matter.
      tile->OnContinueButtonDown.Raise(tile->City());
    } else if (panel && panel->GetNode().IsShown()) {
      driver->Tap(*panel->GetNode().FindInTree(panel->City().CityId == _city ? "continue" : "close"));
    } else {
      TapIfVisible("Tournaments");
    }
  }

  void Play(Scope& room) {
    if (const auto* stage = dynamic_cast<const data::TournamentRoomUpdateData<data::QuarnGame>*>(
            room.Get<PresentedRoomDataModel>().GeneralRoomUpdateData())) {
      // Copied at every step at the table, because after the last stage the service has no series
      // left to ask about.
      _series = {stage->Bet, stage->BetReward, stage->PointsReward};
    }
    const char* buttons[] = {"watchAd", "watchAd", "payTickets", "exit"};
    if (Screen<BaseGameOverScreen>()) {
      // Leaving takes two steps: "exit" is tapped in one, and a later one confirms the dialog.
      // While the dialog is shown, no other button is drawn.
      if (!TapIn<ExitSeriesDialog>("yes")) {
        TapIn<BaseGameOverScreen>(buttons[RandomIndex(std::size(buttons))]);
      }
      return;
    }
    int action = _random.Integer(0, 20);
    // The two rare actions have draws of their own: 0 to 3 end the opponent's game, exactly 4
    // leaves the player idle, and from 5 on a move is made.
    if (action < 4) {
      ControlTable(R"("opponent":"surrender")");
    } else if (action == 4) {
      ControlTable(R"("seconds":100)");  // as if the player were away
    } else {
      MakeRandomMove(room, _random);
    }
  }

  void ControlTable(const std::string& action) { TryControl("table", R"({"playerId":100001,)" + action + "}"); }

  std::vector<Event> MakeEvents() {
    return {
        {"the client crashes", [this] { Start(); }},
        {"the service crashes", [this] { RestartService(), ConfigureGames(); }},
        {"both crash", [this] { End(), RestartService(), ConfigureGames(), Start(); }},
        {"leaving the table", [this] { TapIfVisible("🚪"); }},
        {"all hub connections dropped", [this] { SendHubCommand("/", "drop"); }},
        {"a dropped game connection", [this] { SendHubCommand("/quarn/gameSocket", "drop"); }},
        {"a silent social connection", [this] { SendHubCommand("/social", "hush"); }},
        {"a slow service", [this] { InjectFault("/", R"("delay":1)"); }},
        {"a broken service", [this] { InjectFault("/", R"("status":502)"); }},
        {"lost responses", [this] { InjectFault("/", R"("isCut":true)"); }},
    };
  }

  /// Plays until the service has started and ended a series.
  void PlaySeries() {
    const std::vector<Event> events = MakeEvents();
    auto end = System::Get().Uptime() + std::chrono::minutes(5);
    bool hasBegun = false;
    while (true) {
      // Checked once per event, not at each step, so a round of steps that has begun is played out
      // before the limit applies.
      ASSERT_LT(System::Get().Uptime(), end) << "the series does not end";
      for (int step = _random.Integer(5, 60); step > 0; --step) {
        ContinuePlaying();
        AdvanceTime(_random.Number(0, 0.3));
        if (IsInLobby()) {
          std::optional<data::SeriesProgress> series = GetAccount().city.SeriesProgress;
          // Before a series starts, both conditions are false and play goes on. If one with a bet
          // of 100 was seen only at the table and is gone by now, `SelectedBet` is 100 and the
          // loop ends with `_series` untouched.
          if (!series && (hasBegun || _series.SelectedBet)) {
            return;
          }
          hasBegun = series.has_value();
          _series = series.value_or(data::SeriesProgress());
        }
      }
      const Event& event = events[RandomIndex(events.size())];
      std::cout << event.name << std::endl;
      event.trigger();
    }
  }

  std::string _city;
  data::SeriesProgress _series;  // last known state
};

TEST_F(TournamentChaosTest, EndsWithTheRightPrize) {
  ConfigureGames();
  Start().WaitFor("·");
  Control("pay", R"({"playerId":100001,"amount":1000000})");
  Control("pay", R"({"playerId":100001,"amount":10000,"currency":"Tickets"})");
  int wonCount = 0;
  for (int day = 0; IsTimeLeft(); ++day) {
    SCOPED_TRACE("day " + std::to_string(day));
    _city = service::AllCities()[RandomIndex(service::AllCities().size())].id;
    // Has to be cleared for each round, since a nonzero `SelectedBet` tells PlaySeries that a
    // series has been seen.
    _series = {};
    Account before = GetAccount();
    PlaySeries();
    ConfigureService(R"({"faults":[]})");
    ReturnToLobby();
    // Covers the time limit in PlaySeries, whose assertion returns only from that method. Without
    // a finished series, the comparison below would mean nothing.
    if (HasFailure()) {
      return;
    }
    Account after = GetAccount();
    // The gain in points tells a win from a loss. On a loss it is 0 and the next check passes
    // trivially, so the chips are what is really tested then.
    int points = after.city.CityProgress.CityPoints - before.city.CityProgress.CityPoints;
    EXPECT_EQ(points, points ? _series.PointsReward : 0);
    // For example, a bet of 200 with a reward of 900 must give 700 after a win and -200 after a
    // loss.
    EXPECT_EQ(after.chips - before.chips, (points ? _series.BetReward : 0) - _series.SelectedBet);
    wonCount += points > 0;
    std::cout << "series " << day << " in " << _city << ": " << (points ? "won" : "lost") << std::endl;
  }
  std::cout << wonCount << " series won" << std::endl;
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) { return client::ChaosTest::Run(count, arguments); }
