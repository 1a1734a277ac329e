#include "tour.h"

#include <fmt/format.h>

#include <ctime>

#include "competitions/leagues/league_widget.h"
#include "engine/draw/painter.h"
#include "engine/net/http.h"
#include "game/screens/raise_bet_dialog.h"
#include "offer_driver.h"
#include "room/base_game_screen.h"
#include "services/player/player_profile_service.h"
#include "table_driver.h"

namespace client {

namespace {

constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;

/// Returns the time until the next noon in UTC.
std::int64_t GetSecondsToNoon() {
  std::int64_t secondsSinceMidnight = std::time(nullptr) % SecondsPerDay;
  return (SecondsPerDay + SecondsPerDay / 2 - secondsSinceMidnight) % SecondsPerDay;
}

class Tour {
 public:
  Tour(const Options& options, std::string filePrefix)
      : _options(options),
        _filePrefix(std::move(filePrefix)),
        _app(device::Screen::CreateOffscreen(1080, 1920), options),
        _driver(_app) {}

  void CaptureLobby();
  void CaptureTables();

  void CaptureGame() {
    CaptureLobby();
    CaptureTables();
    PlayGame();
  }

  /// Plays a game, from the tap on Play until the next game can start.
  void PlayGame();

  /// Wins the next game to get league points, then returns to the lobby and ends the season.
  void PlaySeason();

  /// Claims the day's offers, and saves a screenshot of each.
  void CaptureOffers(int day);

  /// Sets the service's clock to noon. 0 stands for the next noon, 1 for noon on the day after, and so on. Many things
  /// reset at midnight, so this makes the tour independent of the time of day.
  void SetClockToNoon(int day);

 private:
  void SaveScreenshot(std::string_view name) {
    _driver.SaveScreenshot(
        fmt::format("{}/{}-{:02}-{}.png", _options.tourFolder, _filePrefix, ++_screenshotCount, name));
  }

  /// Speeds up the bots and the client.
  void SetFastMode(bool isFast);

  void WaitForTables() { _driver.WaitFor("·"); }  // part of a table's rules
  void PlayTurns();
  void GoBack() { _app.OnKey(device::Key::Back, /*isDown=*/false, /*isShifted=*/false); }
  void PauseOffers() { GoBack(); }   // opens the exit prompt in the lobby; no offers appear while it is open
  void ResumeOffers() { GoBack(); }  // closes the exit prompt
  void DragBetSlider(float offset);  // without releasing it
  void Scroll(float offset, double seconds);
  void CaptureSeasonEnd(std::int64_t playerId);
  std::int64_t GetPlayerId();  // only at a table
  void MakeBotSurrender();

  /// Changes the state of the local service. See service/README.md for the endpoints.
  void SendControlRequest(const std::string& endpoint, const std::string& body) {
    auto response = _app.GetScope().Get<net::HttpClient>().Send(
        {.url = _options.service + "/control/" + endpoint, .method = "POST", .content = net::HttpContent{body}});
    while (!response.IsDone()) {
      _driver.Wait(0.01);
    }
  }

  const Options _options;
  const std::string _filePrefix;
  Application _app;
  UiDriver _driver;
  int _screenshotCount = 0;
};

void Tour::DragBetSlider(float offset) {
  _driver.Press(_app.GetStage().Root().FindInTree<Slider>()->GetNode());
  _driver.Drag({offset, 0}, 0.5);
}

void Tour::Scroll(float offset, double seconds) {
  _driver.Press(_app.GetStage().Root());
  _driver.Drag({0, offset}, seconds);
  _driver.Release();
  _driver.Wait(1);
}

void Tour::CaptureLobby() {
  _driver.Wait(0.1);
  SaveScreenshot("start");
  _driver.WaitFor("Player");  // part of a new player's name
  _driver.Wait(3);            // by then, new players see a popup with their first chips
  if (_driver.IsVisible("first games")) {
    SaveScreenshot("first-chips");
    _driver.Tap(_driver.Find("Collect"));
    _driver.Wait(1);
  }
  SaveScreenshot("lobby");
  _driver.Tap(_driver.Find("⚙️"));
  SaveScreenshot("settings");
  GoBack();
  WaitForTables();
  _driver.WaitForPictures();
  SaveScreenshot("tables");
}

void Tour::CaptureTables() {
  bool isDomino = _options.game == "domino";
  auto changeRule = [this](std::string_view label) { _driver.Tap(_driver.Find(label)); };
  if (isDomino) {
    changeRule("points");
    changeRule("points");  // the longest match, so that it doesn't end before the last screenshot
  } else {
    changeRule("players");
    changeRule("throw-in");
  }
  SaveScreenshot("other-rules");
  DragBetSlider(240);
  SaveScreenshot("bet");
  _driver.Release();
  _driver.Wait(1);
  _driver.WaitForPictures();
  SaveScreenshot("tables-for-this-bet");
  Scroll(-700, 0.3);
  SaveScreenshot("end-of-list");
  Scroll(900, 0.1);
  GoBack();
  _driver.Wait(0.5);
  SaveScreenshot("leaving");
  _driver.Tap(_driver.Find("No"));
  _driver.WaitFor("Play");
  DragBetSlider(-900);  // to the lowest bet, for the game that follows
  _driver.Release();
}

void Tour::PlaySeason() {
  _driver.Tap(_driver.Find("Ready!"));
  const std::int64_t playerId = GetPlayerId();
  while (!_driver.IsVisible("Your league rank")) {
    MakeBotSurrender();         // has no effect until the game has started, and then affects one bot at a time
    _driver.WaitForPictures();  // a second of real time, in which the service can act
  }
  _driver.Wait(1);
  SaveScreenshot("league-rank");
  _driver.WaitFor("Ready!");
  _driver.WaitFor("🚪");
  _driver.Tap(_driver.Find("🚪"));
  WaitForTables();
  _driver.Wait(3);
  SaveScreenshot("league-in-lobby");
  CaptureSeasonEnd(playerId);
}

std::int64_t Tour::GetPlayerId() {
  auto& screen = *_app.GetStage().Root().FindInTree<BaseGameScreen>();
  return screen.GetScope()->Get<PlayerProfileService>().PlayerProfile().Id;
}

void Tour::MakeBotSurrender() {
  const char* game = _options.game == "domino" ? "Domino" : "Quarn";
  SendControlRequest("table",
                     fmt::format(R"({{"playerId":{},"game":"{}","opponent":"surrender"}})", GetPlayerId(), game));
}

void Tour::CaptureSeasonEnd(std::int64_t playerId) {
  _driver.Tap(*_app.GetStage().Root().FindInTree<LeagueWidget>());
  _driver.Wait(2);  // until the list has scrolled to the player
  _driver.WaitForPictures();
  SaveScreenshot("league");
  SendControlRequest("league", fmt::format(R"({{"playerId":{},"amount":600}})", playerId));
  GoBack();
  _driver.Wait(6);  // until the new rank has been shown
  // A length of 0 ends the season. The next one begins only when it gets a length.
  SendControlRequest("situation", R"({"seasonSeconds":0})");
  _driver.WaitFor("Promoted!");
  SendControlRequest("situation", R"({"seasonSeconds":600})");
  _driver.Wait(1.5);
  SaveScreenshot("end-of-season");
  _driver.Tap(_driver.Find("Collect"));
  _driver.Wait(0.5);
  SaveScreenshot("new-season");
}

void Tour::SetFastMode(bool isFast) {
  if (isFast) {
    SendControlRequest("situation", R"({"opponentDelay":0.1,"roomPause":0.2})");
    _driver.RemoveFrameRateLimit();
  } else {
    SendControlRequest("situation", R"({"opponentDelay":1,"roomPause":1})");
    _driver.minFrameTime = UiDriver::DefaultMinFrameTime;
  }
}

void Tour::PlayGame() {
  _driver.Tap(_driver.Find("Play"));
  _driver.WaitFor("Ready!");
  _driver.WaitForPictures();
  SaveScreenshot("waiting-players");
  _driver.Tap(_driver.Find("Good luck!"));
  _driver.Tap(_driver.Find("Ready!"));
  _driver.Wait(3);
  SaveScreenshot("dealing");
  PlayTurns();
  _driver.Wait(1.5);
  SaveScreenshot("result");
  _driver.WaitFor("Ready!");
  SaveScreenshot("next-game");
}

void Tour::PlayTurns() {
  constexpr int LastScreenshotTurn = 24;
  constexpr int ScreenshotTurns[] = {4, 12, LastScreenshotTurn};
  TableDriver table(_app, _driver);
  for (int turn = 0; !table.IsGameOver(); ++turn) {
    if (_app.GetStage().Root().FindInTree<RaiseBetDialog>()) {
      GoBack();  // declines the raised bet
    }
    table.PlayTurn();
    _driver.Wait(0.5);
    if (std::ranges::find(ScreenshotTurns, turn) != std::end(ScreenshotTurns)) {
      SaveScreenshot("game");
    }
    if (turn == LastScreenshotTurn) {  // the rest of the game looks much the same
      SetFastMode(true);
      if (_options.game == "domino") {
        MakeBotSurrender();  // ends the match, which has many rounds
      }
    }
  }
  SetFastMode(false);
}

void Tour::CaptureOffers(int day) {
  if (day == 0) {
    SendControlRequest("situation", R"({"doOffersComeUp":true,"offerPause":0,"isTutorialPaid":false})");
  }
  _driver.WaitUntil([this] { return _driver.IsVisible("⚙️"); });
  _driver.Wait(0.1);  // for one more frame, the preloader handles the back key, which PauseOffers presses
  PauseOffers();      // or they would cover the lobby in its screenshot
  WaitForTables();
  _driver.RemoveFrameRateLimit();  // not earlier, or the client would report lost connections while the hubs connect
  ResumeOffers();
  _driver.Wait(0.4);  // until the exit prompt has closed; the first offer opens shortly after
  SaveScreenshot("lobby");
  OfferDriver offers(_app, _driver);
  offers.Claim("dailyBonus", [this] { SaveScreenshot("daily-bonus"); });
  offers.Claim("wheelOfFortune", [this] { SaveScreenshot("wheel"); });
  const char* adOffer = day % 2 == 0 ? "rewarded" : "ticketsAd";  // both are there every day, but one is enough
  offers.Claim(adOffer, [this] { SaveScreenshot("ad"); });
}

void Tour::SetClockToNoon(int day) {
  static const std::int64_t SecondsToNoon =
      GetSecondsToNoon();  // computed once, so that days are exactly 24 hours apart
  SendControlRequest("situation", fmt::format(R"({{"clockShift":{}}})", SecondsToNoon + day * SecondsPerDay));
}

void CaptureGameAndSeason(const Options& options) {
  Tour tour(options, options.game);
  tour.CaptureGame();
  tour.PlaySeason();
}

void CaptureGameAndPrepareOffers(const Options& options) {
  Tour tour(options, options.game);
  tour.CaptureGame();
  tour.SetClockToNoon(0);  // when the week of offers begins
}

void CaptureWeekOfOffers(Options options) {
  constexpr int Days = 7;
  options.data += "/week";  // a separate folder, for a new player
  for (int day = 0; day < Days; ++day) {
    Tour tour(options, fmt::format("day-{}", day + 1));
    tour.CaptureOffers(day);
    tour.SetClockToNoon(day + 1);
  }
}

}  // namespace

void RunTour(const Options& options) {
  std::filesystem::create_directories(options.tourFolder);
  draw::Painter::ShouldVerifyPartialFrames = true;  // detects leftovers of earlier frames in the screenshots
  CaptureGameAndSeason(options);
  Options otherGame = options;
  otherGame.game = options.game == "domino" ? "quarn" : "domino";
  CaptureGameAndPrepareOffers(otherGame);
  CaptureWeekOfOffers(options);
}

}  // namespace client
