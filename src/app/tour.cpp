#include "tour.h"

#include <fmt/format.h>

#include "competitions/leagues/league_widget.h"
#include "engine/net/http.h"
#include "game/room/base_game_screen.h"
#include "services/player/player_profile_service.h"
#include "visitor.h"

namespace client {

namespace {

using Save = std::function<void(std::string_view name)>;

/// Tells the local service what is to happen. Its README.md says what that can be.
void Control(Application& app, const Options& options, const std::string& what, const std::string& body) {
  Start(app.GetScope().Get<net::HttpClient>().Send(
      {.url = options.service + "/control/" + what, .method = "POST", .content = net::HttpContent{body}}));
}

/// The game is won, and brings points. Back in the lobby the season comes to its end.
void PlaySeason(Application& app, const Options& options, Visitor& visitor, const Save& save) {
  auto& profile = app.GetStage().Root().FindBelow<BaseGameScreen>()->Home()->Get<PlayerProfileService>();
  const std::string player = R"({"playerId":)" + std::to_string(profile.PlayerProfile().Id);
  while (!visitor.Sees("Your place")) {
    Control(app, options, "table", player + R"(,"opponent":"surrender"})");
    visitor.WaitForPictures();
  }
  visitor.Wait(1);
  save("place-in-the-league");
  visitor.WaitFor("Ready!");
  visitor.WaitFor("🚪");
  visitor.Tap(visitor.Find("🚪"));
  visitor.WaitFor("·");
  visitor.Wait(3);
  save("league-in-the-lobby");
  visitor.Tap(*app.GetStage().Root().FindBelow<LeagueWidget>());
  visitor.WaitFor("Rise to the next league");
  visitor.WaitForPictures();
  save("league");
  Control(app, options, "league", player + R"(,"amount":600})");
  Control(app, options, "situation", R"({"seasonSeconds":2})");
  app.OnKey(device::Key::Back, false, false);
  visitor.WaitFor("You rise!");
  Control(app, options, "situation", R"({"seasonSeconds":600})");
  visitor.Wait(1.5);
  save("end-of-the-season");
  visitor.Tap(visitor.Find("Collect"));
  visitor.Wait(0.5);
  save("new-season");
}

}  // namespace

void MakeTour(const Options& options) {
  std::filesystem::create_directories(options.tour);
  Application app(device::Screen::Offscreen(1080, 1920), options);
  Visitor visitor(app);
  auto save = [&, count = 0](std::string_view name) mutable {
    visitor.SavePicture(fmt::format("{}/{:02}-{}.png", options.tour, ++count, name));
  };
  visitor.Wait(0.1);
  save("start");
  visitor.WaitFor("Player");
  visitor.WaitFor("Collect");
  save("first-chips");
  visitor.Tap(visitor.Find("Collect"));
  visitor.Wait(1);
  save("lobby");
  visitor.Tap(visitor.Find("⚙️"));
  save("settings");
  app.OnKey(device::Key::Back, false, false);
  visitor.WaitFor("·");  // the rules of a table
  visitor.WaitForPictures();
  save("tables");
  for (const char* option : {"players", "throw-in"}) {
    visitor.Tap(visitor.Find(option));
  }
  save("other-rules");
  visitor.Press(app.GetStage().Root().FindBelow<Slider>()->GetNode());
  visitor.Drag({240, 0}, 0.5);
  save("stake");
  visitor.Release();
  visitor.Wait(1);
  visitor.WaitForPictures();
  save("tables-for-that-stake");
  visitor.Press(app.GetStage().Root());
  visitor.Drag({0, -700}, 0.3);
  visitor.Release();
  visitor.Wait(1);
  save("end-of-the-list");
  visitor.Press(app.GetStage().Root());
  visitor.Drag({0, 900}, 0.1);
  visitor.Release();
  visitor.Wait(1);
  app.OnKey(device::Key::Back, false, false);
  visitor.Wait(0.5);
  save("leaving");
  visitor.Tap(visitor.Find("No"));
  visitor.WaitFor("Play");
  visitor.Press(app.GetStage().Root().FindBelow<Slider>()->GetNode());
  visitor.Drag({-900, 0}, 0.5);
  visitor.Release();
  visitor.Tap(visitor.Find("Play"));
  visitor.WaitFor("Ready");
  visitor.WaitForPictures();
  save("others-have-come");
  visitor.Tap(visitor.Find("Ready"));
  visitor.WaitForPictures();
  save("dealing");
  for (int i = 0; i < 5; ++i) {
    visitor.WaitForPictures();
  }
  save("game");
  PlaySeason(app, options, visitor, save);
}

}  // namespace client
