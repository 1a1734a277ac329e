// Plays one series of tournaments after the other, while client and service crash at any moment: series_days [SECONDS]

#include "app/any_move.h"
#include "competitions/tournaments/city_mode_container.h"
#include "competitions/tournaments/city_tile.h"
#include "competitions/tournaments/tournament_reward_wheel_popup.h"
#include "days.h"
#include "economy/ads/test_ad.h"
#include "game/screens/exit_series_dialog.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/methods/tournaments_server_methods.h"
#include "offers/offer_tile.h"

namespace client {

namespace {

// Plays a tournament series in a random city to its end under random crashes and faults, then
// compares the player's balance and city points with the rewards seen on the way. PlaySeries
// alternates steps of GoOn with events, and asks the service for the state of the series whenever
// the client is home. `_city` chooses the series and `_series` holds its last known bet and
// rewards; both must be set before PlaySeries starts. The accounts taken before and after it give
// the gain that the test checks.
class SeriesDays : public Days {
 protected:
  /// What the service knows of the player.
  struct Account {
    std::int64_t chips = 0;
    data::City city;
  };

  /// Asks until there is an answer, whatever is on the screen by then.
  template <class Methods>
  auto Ask(auto ask) {
    while (true) {
      // The methods object is fetched anew for each try. A failed answer, as under an injected 502
      // status, leads to another try at once, without a limit.
      auto answer = (app->GetScope().Get<Methods>().*ask)({});
      while (!answer.IsDone()) {
        Pass(Frame);
      }
      if (auto result = answer.Result(); result.Success()) {
        return result.Item;
      }
    }
  }

  Account GetAccount() {
    std::int64_t chips = Ask<AuthServerMethods>(&AuthServerMethods::GetCurrentPlayer).Chips;
    std::vector<data::City> cities = Ask<TournamentsServerMethods>(&TournamentsServerMethods::GetTournaments).Cities;
    // The result of the search is dereferenced directly, so `_city` must be the id of a city that
    // the service returns.
    return {chips, *std::ranges::find(cities, _city, &data::City::CityId)};
  }

  // Must be called again after each RestartService, as the events below do, for the games to keep
  // these settings.
  void Begin() {
    Change(R"({"opponentDelay":0.05,"opponentWhims":0,"roomPause":0,"readyTime":60,"turnTime":60,"tableChanges":0})");
  }

  template <class T>
  bool TapIn(const std::string& part) {
    auto* view = Screen<T>();
    // Ends up null if the screen is absent or hidden or has no such part; then nothing is tapped
    // and the result is false, which lets callers try something else.
    Node* node = view && view->GetNode().IsShown() ? view->GetNode().FindBelow(part) : nullptr;
    bool isShown = node && node->IsShown();
    if (isShown) {
      visitor->Tap(*node);
    }
    return isShown;
  }

  /// Does what a player would who wants to win this series, whatever he sees.
  void GoOn() {
    for (const char* words : {"OK", "Play here", "Ready!", "Play as a guest", "Try again"}) {
      TapIfSeen(words);
    }
    // Collect buttons of offers are left alone, since chips gained outside the series would upset
    // the exact balance checked at the end.
    if (visitor->Sees("Collect") && !visitor->Find("Collect").FindAbove<OfferTile>()) {
      visitor->Tap(visitor->Find("Collect"));
    }
    if (Screen<TestAd>()) {
      if (_random.Integer(0, 30) == 0) {  // which may be too early
        TapIn<TestAd>("close");
      }
      return;
    }
    if (TapIn<TournamentRewardWheelPopup>("spin")) {
      return;
    }
    if (auto* table = Screen<BaseGameScreen>()) {
      Play(*table->Home());
    } else if (IsHome()) {
      ContinueSeries();
    }
  }

  void ContinueSeries() {
    CityTile* tile = nullptr;
    // Keeps the last visible tile of the chosen city; a tile that doesn't match leaves the earlier
    // find in place.
    app->GetStage().Root().ForEachBelow<CityTile>(
        [&](CityTile& other) { tile = other.City().CityId == _city && other.GetNode().IsShown() ? &other : tile; });
    auto* panel = Screen<CityModeContainerWithBetSlider>();
    if (tile) {
      tile->OnContinueButtonDown.Raise(tile->City());
    } else if (panel && panel->GetNode().IsShown()) {
      // A panel of another city is closed, so that a later step can look for the right tile.
      visitor->Tap(*panel->GetNode().FindBelow(panel->City().CityId == _city ? "continue" : "close"));
    } else {
      TapIfSeen("Tournaments");
    }
  }

  void Play(Scope& room) {
    // The cast gives null for an update of another kind, and `_series` then keeps what was known
    // before.
    if (const auto* stage = dynamic_cast<const data::TournamentRoomUpdateData<data::QuarnGame>*>(
            room.Get<PresentedRoomDataModel>().GeneralRoomUpdateData())) {
      _series = {stage->Bet, stage->BetReward, stage->PointsReward};
    }
    // "watchAd" is listed twice to get half of the draws; the other two get a quarter each.
    const char* ways[] = {"watchAd", "watchAd", "payTickets", "exit"};
    if (Screen<BaseGameOverScreen>()) {
      if (!TapIn<ExitSeriesDialog>("yes")) {
        TapIn<BaseGameOverScreen>(ways[Any(std::size(ways))]);
      }
      return;
    }
    // Draws of 0 to 3 make the opponent give up, which moves the series forward; 4 lets time run
    // out, and the rest are moves.
    int what = _random.Integer(0, 20);
    if (what < 4) {
      Table(R"("opponent":"surrender")");
    } else if (what == 4) {
      Table(R"("seconds":100)");  // in which the player does nothing
    } else {
      MakeAnyMove(room, _random);
    }
  }

  void Table(const std::string& action) { TryControl("table", R"({"playerId":100001,)" + action + "}"); }

  std::vector<Event> MakeEvents() {
    // The commas run the calls from left to right: in "both crash" the client ends before the
    // service restarts and starts only once the settings are back.
    return {
        {"the client crashes", [this] { Start(); }},
        {"the service crashes", [this] { RestartService(), Begin(); }},
        {"both crash", [this] { End(), RestartService(), Begin(), Start(); }},
        {"the way out", [this] { TapIfSeen("🚪"); }},
        {"a lost net", [this] { Hub("/", "drop"); }},
        {"a lost line", [this] { Hub("/quarn/gameSocket", "drop"); }},
        {"no news of prizes", [this] { Hub("/social", "hush"); }},
        {"a slow service", [this] { Fail("/", R"("delay":1)"); }},
        {"a broken service", [this] { Fail("/", R"("status":502)"); }},
        {"lost answers", [this] { Fail("/", R"("isCut":true)"); }},
    };
  }

  /// Ends when the service knows nothing of a series any more that it has known.
  void PlaySeries() {
    const std::vector<Event> events = MakeEvents();
    auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5);
    bool hasBegun = false;
    while (true) {
      // On failure this leaves only PlaySeries, so the caller has to check HasFailure itself.
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "the series does not end";
      for (int step = _random.Integer(5, 60); step > 0; --step) {
        GoOn();
        Pass(_random.Number(0, 0.3));
        if (IsHome()) {
          std::optional<data::SeriesProgress> series = GetAccount().city.SeriesProgress;
          // The second condition covers a series that began and ended between two visits home:
          // `hasBegun` is still false, but the table has already set a bet. Returning before the
          // assignments below keeps the last rewards for the final check.
          if (!series && (hasBegun || _series.SelectedBet)) {
            return;
          }
          hasBegun = series.has_value();
          _series = series.value_or(data::SeriesProgress());
        }
      }
      const Event& event = events[Any(events.size())];
      std::cout << event.name << std::endl;
      event.happen();
    }
  }

  std::string _city;
  data::SeriesProgress _series;  // as it was known last
};

TEST_F(SeriesDays, EndWithTheRightPrize) {
  Begin();
  Start().WaitFor("·");
  Control("pay", R"({"playerId":100001,"amount":1000000})");
  Control("pay", R"({"playerId":100001,"amount":10000,"currency":"Tickets"})");
  int won = 0;
  for (int day = 0; IsTimeLeft(); ++day) {
    SCOPED_TRACE("day " + std::to_string(day));
    _city = service::AllCities()[Any(service::AllCities().size())].id;
    // A bet left from the previous day would make PlaySeries return on the first visit home,
    // before a new series has begun.
    _series = {};
    Account before = GetAccount();
    PlaySeries();
    Change(R"({"faults":[]})");
    GoHome();
    if (HasFailure()) {
      return;
    }
    Account after = GetAccount();
    int points = after.city.CityProgress.CityPoints - before.city.CityProgress.CityPoints;
    EXPECT_EQ(points, points ? _series.PointsReward : 0);
    // The bet is paid in either case. With a bet of 1000 and a reward of 5000, a win must change
    // the balance by 4000 and a loss by -1000.
    EXPECT_EQ(after.chips - before.chips, (points ? _series.BetReward : 0) - _series.SelectedBet);
    EXPECT_EQ(_failures, "");
    won += points > 0;
    std::cout << "series " << day << " in " << _city << ": " << (points ? "won" : "lost") << std::endl;
  }
  std::cout << won << " series won" << std::endl;
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) { return client::Days::Run(count, arguments); }
