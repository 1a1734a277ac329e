#include "app_test.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "players/badge/player_name_component.h"
#include "runtime/igame_room_scope.h"
#include "services/texts/localization_service.h"

namespace client {

namespace {

/// Draws templates and fails if an error is logged. Saves a screenshot of each one in the build folder.
class TemplatesTest : public AppTest {
 protected:
  TemplatesTest() { maxLogLevel = LogLevel::Warning; }

  void StartInRoom() {
    std::filesystem::remove_all(folder / "client");
    Start().WaitFor("·");
    Scope& home = *app->GetStage().Find<LobbyScreen>()->GetScope();
    WaitForResync(home.Get<SocialSocketActions>());  // views that were never opened cannot handle a resync
    auto& rooms = home.Get<IGameRoomScope>();
    room = rooms.Begin(data::RoomType::Lobby).shared_from_this();  // provides everything that a view may need
    std::ranges::for_each(app->GetStage().Root().Children(), [](Node* node) { node->SetActive(false); });
  }

  ~TemplatesTest() override { room.reset(); }

  void Draw(const std::string& name, const std::filesystem::path& pictureFolder,
            const std::function<void(Node&)>& check = {}) {
    SCOPED_TRACE(name);
    WeakRef<Node> view(&MakeNode(*room, name, app->GetStage().Root()));
    driver->Wait(0.5);
    if (check && view) {
      check(*view);
    }
    std::filesystem::create_directories(pictureFolder);
    driver->SaveScreenshot(pictureFolder / (name + ".png"));
    if (view) {  // some close on their own, such as popups of missing offers
      view->Destroy();
    }
    driver->Wait(0.1);
  }

  /// Leaves out the templates of the other game, and 3D objects, which are drawn only as part of their scene.
  std::vector<std::string> AllTemplates() const {
    const char* otherGame = game == "quarn" ? "Domino" : "Quarn";
    std::vector<std::string> names;
    for (const auto& [name, path] : room->Get<Templates>().Paths()) {
      bool isInSpace = path.string().find("/game/cards/") != std::string::npos ||
                       path.string().find("/game/domino/") != std::string::npos || name == "WheelSlot";
      if (name != "Theme" && !isInSpace && name.find(otherGame) == std::string::npos) {
        names.push_back(name);
      }
    }
    return names;
  }

  static bool IsTopLevelView(const std::string& name) {
    return name.ends_with("Screen") || name.ends_with("Dialog") || name.ends_with("Popup");
  }

  /// Opens every screen, dialog and popup, and checks that no text is cut off.
  void ExpectTextsFit(int screenWidth, int screenHeight, const char* language) {
    width = screenWidth;
    height = screenHeight;
    StartInRoom();
    room->Get<LocalizationService>().SetLanguage(language);
    std::string pictureFolder = "pictures/" + std::to_string(width) + 'x' + std::to_string(height);
    for (const std::string& name : AllTemplates()) {
      if (IsTopLevelView(name)) {
        Draw(name, pictureFolder, [](Node& view) {
          view.ForEachInTree<Text>([](Text& text) {
            bool isOurs = !dynamic_cast<PlayerNameComponent*>(&text);  // players can have any name
            EXPECT_FALSE(isOurs && text.GetNode().IsShown() && text.IsTruncated())
                << "This text is cut off: " << text.GetText();
          });
        });
      }
    }
  }

  std::shared_ptr<Scope> room;
};

/// Split into parts that run in parallel.
class AllTemplatesTest : public TemplatesTest, public testing::WithParamInterface<std::size_t> {
 public:
  static constexpr std::size_t PartCount = 4;

 protected:
  void DrawPart(const std::vector<std::string>& names) {
    for (std::size_t i = GetParam(); i < names.size(); i += PartCount) {
      Draw(names[i], "pictures/templates");
    }
  }
};

TEST_P(AllTemplatesTest, LoadWithoutErrors) {
  StartInRoom();
  DrawPart(AllTemplates());
  room.reset();
  game = "domino";
  StartInRoom();
  std::vector<std::string> names = AllTemplates();
  std::erase_if(names, [](const std::string& name) { return name.find("Domino") == std::string::npos; });
  DrawPart(names);
}

INSTANTIATE_TEST_SUITE_P(Part, AllTemplatesTest, testing::Range<std::size_t>(0, AllTemplatesTest::PartCount));

TEST_F(TemplatesTest, FitASmallPhone) { ExpectTextsFit(720, 1280, "ru"); }

TEST_F(TemplatesTest, FitALongPhone) { ExpectTextsFit(1080, 2400, "en"); }

TEST_F(TemplatesTest, FitATablet) { ExpectTextsFit(1536, 2048, "uk"); }

}  // namespace

}  // namespace client
