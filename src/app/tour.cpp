#include "tour.h"

#include <fmt/format.h>

#include <ctime>

#include "competitions/leagues/league_widget.h"
#include "engine/draw/painter.h"
#include "engine/net/http.h"
#include "game/screens/raise_bet_dialog.h"
#include "offers_visitor.h"
#include "room/base_game_screen.h"
#include "services/player/player_profile_service.h"
#include "table_visitor.h"

namespace client {

namespace {

class Tour {
 public:
  Tour(const Options& options, std::string chapter)
      : _options(options),
        _chapter(std::move(chapter)),
        _app(device::Screen::Offscreen(1080, 1920), options),
        _visitor(_app) {}

  void SeeLobby();
  void SeeTables();

  /// From the tap on Play to the result and the next game.
  void PlayGame();

  /// The next game is won, and brings points. Back in the lobby the season comes to its end.
  void PlaySeason();

  /// Takes what there is on a day.
  void SpendDay(int day);

  /// Sets the clock of the service to the next noon, or to one that many days later. At midnight much begins anew, and
  /// the tour is to find the same whenever it is made.
  void GoToNoon(int days);

 private:
  void Save(std::string_view name) {
    _visitor.SavePicture(fmt::format("{}/{}-{:02}-{}.png", _options.tour, _chapter, ++_count, name));
  }

  /// Lets the opponents and the client lose no time.
  void Hurry(bool isHurrying);

  void GoBack() { _app.OnKey(device::Key::Back, false, false); }
  void MoveStake(float way);
  void Scroll(float way, double seconds);
  void SeeSeasonEnd(const std::string& player);
  std::string NamePlayer();  // how the control road is told who plays
  void LetOpponentGiveUp();

  /// Tells the local service what is to happen. Its README.md says what that can be.
  void Control(const std::string& what, const std::string& body) {
    auto answer = _app.GetScope().Get<net::HttpClient>().Send(
        {.url = _options.service + "/control/" + what, .method = "POST", .content = net::HttpContent{body}});
    while (!answer.IsDone()) {
      _visitor.Wait(0.01);
    }
  }

  const Options _options;
  const std::string _chapter;  // how the names of the pictures begin
  Application _app;
  Visitor _visitor;
  int _count = 0;
};

void Tour::MoveStake(float way) {
  _visitor.Press(_app.GetStage().Root().FindBelow<Slider>()->GetNode());
  _visitor.Drag({way, 0}, 0.5);
}

void Tour::Scroll(float way, double seconds) {
  _visitor.Press(_app.GetStage().Root());
  _visitor.Drag({0, way}, seconds);
  _visitor.Release();
  _visitor.Wait(1);
}

void Tour::SeeLobby() {
  _visitor.Wait(0.1);
  Save("start");
  _visitor.WaitFor("Player");
  _visitor.Wait(3);
  if (_visitor.Sees("first tables")) {
    Save("first-chips");
    _visitor.Tap(_visitor.Find("Collect"));
    _visitor.Wait(1);
  }
  Save("lobby");
  _visitor.Tap(_visitor.Find("⚙️"));
  Save("settings");
  GoBack();
  _visitor.WaitFor("·");  // the rules of a table
  _visitor.WaitForPictures();
  Save("tables");
}

void Tour::SeeTables() {
  bool isDomino = _options.game == "domino";
  for (const char* option : isDomino ? std::array{"points", "points"} : std::array{"players", "throw-in"}) {
    _visitor.Tap(_visitor.Find(option));
  }
  Save("other-rules");
  MoveStake(240);
  Save("stake");
  _visitor.Release();
  _visitor.Wait(1);
  _visitor.WaitForPictures();
  Save("tables-for-that-stake");
  Scroll(-700, 0.3);
  Save("end-of-the-list");
  Scroll(900, 0.1);
  GoBack();
  _visitor.Wait(0.5);
  Save("leaving");
  _visitor.Tap(_visitor.Find("No"));
  _visitor.WaitFor("Play");
  MoveStake(-900);
  _visitor.Release();
}

void Tour::PlaySeason() {
  _visitor.Tap(_visitor.Find("Ready!"));
  const std::string player = NamePlayer();
  while (!_visitor.Sees("Your place")) {
    LetOpponentGiveUp();
    _visitor.WaitForPictures();
  }
  _visitor.Wait(1);
  Save("place-in-the-league");
  _visitor.WaitFor("Ready!");
  _visitor.WaitFor("🚪");
  _visitor.Tap(_visitor.Find("🚪"));
  _visitor.WaitFor("·");
  _visitor.Wait(3);
  Save("league-in-the-lobby");
  SeeSeasonEnd(player);
}

std::string Tour::NamePlayer() {
  auto& profile = _app.GetStage().Root().FindBelow<BaseGameScreen>()->Home()->Get<PlayerProfileService>();
  return R"({"playerId":)" + std::to_string(profile.PlayerProfile().Id);
}

void Tour::LetOpponentGiveUp() {
  const char* game = _options.game == "domino" ? "Domino" : "Quarn";
  Control("table", fmt::format(R"({},"game":"{}","opponent":"surrender"}})", NamePlayer(), game));
}

void Tour::SeeSeasonEnd(const std::string& player) {
  _visitor.Tap(*_app.GetStage().Root().FindBelow<LeagueWidget>());
  _visitor.Wait(2);  // until it has found the player's place
  _visitor.WaitForPictures();
  Save("league");
  Control("league", player + R"(,"amount":600})");
  GoBack();
  _visitor.Wait(6);  // until the new place has been shown
  Control("situation", R"({"seasonSeconds":0})");
  _visitor.WaitFor("You rise!");
  Control("situation", R"({"seasonSeconds":600})");
  _visitor.Wait(1.5);
  Save("end-of-the-season");
  _visitor.Tap(_visitor.Find("Collect"));
  _visitor.Wait(0.5);
  Save("new-season");
}

void Tour::Hurry(bool isHurrying) {
  Control("situation",
          isHurrying ? R"({"opponentDelay":0.1,"roomPause":0.2})" : R"({"opponentDelay":1,"roomPause":1})");
  _visitor.shortestFrame = std::chrono::duration<double>(isHurrying ? 0 : 0.008);
}

void Tour::PlayGame() {
  constexpr int Actions[] = {4, 12, 24};  // after which a look is worth it
  _visitor.Tap(_visitor.Find("Play"));
  _visitor.WaitFor("Ready!");
  _visitor.WaitForPictures();
  Save("others-have-come");
  _visitor.Tap(_visitor.Find("Good luck!"));
  _visitor.Tap(_visitor.Find("Ready!"));
  _visitor.Wait(3);
  Save("dealing");
  TableVisitor table(_app, _visitor);
  for (int i = 0; !table.IsGameOver(); ++i) {
    if (_app.GetStage().Root().FindBelow<RaiseBetDialog>()) {
      GoBack();  // plays for what was agreed
    }
    table.Act();
    _visitor.Wait(0.5);
    if (std::ranges::find(Actions, i) != std::end(Actions)) {
      Save("game");
    }
    if (i == Actions[2]) {  // all that follows is more of the same
      Hurry(true);
      if (_options.game == "domino") {
        LetOpponentGiveUp();  // as a match has many rounds
      }
    }
  }
  Hurry(false);
  _visitor.Wait(1.5);
  Save("result");
  _visitor.WaitFor("Ready!");
  Save("next-game");
}

void Tour::SpendDay(int day) {
  if (day == 0) {
    Control("situation", R"({"doOffersComeUp":true,"offerPause":0,"isTutorialPaid":false})");
  }
  _visitor.WaitUntil([this] { return _visitor.Sees("⚙️"); });
  _visitor.Wait(0.1);  // as the loading screen takes the key for one more frame
  GoBack();            // opens a question, so that no offer comes up until the tables are there
  _visitor.WaitFor("·");
  _visitor.shortestFrame = {};  // before the hubs are connected the client would take them for lost
  GoBack();
  _visitor.Wait(0.4);  // a moment later the first one comes
  Save("lobby");
  OffersVisitor offers(_app, _visitor);
  offers.Take("dailyBonus", [this] { Save("daily-bonus"); });
  offers.Take("wheelOfFortune", [this] { Save("wheel"); });
  offers.Take(day % 2 == 0 ? "rewarded" : "ticketsAd", [this] { Save("ad"); });
}

void Tour::GoToNoon(int days) {
  constexpr std::int64_t Day = 24 * 60 * 60;
  static const std::int64_t Noon = Day - 1 - (std::time(nullptr) + Day / 2 - 1) % Day;  // in so many seconds
  Control("situation", fmt::format(R"({{"clockShift":{}}})", Noon + days * Day));
}

void SpendWeek(Options options) {
  constexpr int Days = 7;
  options.data += "/week";  // of a player who is new
  for (int day = 0; day < Days; ++day) {
    Tour tour(options, fmt::format("day-{}", day + 1));
    tour.SpendDay(day);
    tour.GoToNoon(day + 1);
  }
}

}  // namespace

void MakeTour(Options options) {
  std::filesystem::create_directories(options.tour);
  draw::Painter::ComparesParts = true;  // so that no picture shows what has been there before
  for (bool isFirst : {true, false}) {
    Tour tour(options, options.game);
    tour.SeeLobby();
    tour.SeeTables();
    tour.PlayGame();
    isFirst ? tour.PlaySeason() : tour.GoToNoon(0);
    options.game = options.game == "domino" ? "quarn" : "domino";
  }
  SpendWeek(options);
}

}  // namespace client
