#include "app_test.h"
#include "lobby/lobby_screen.h"
#include "runtime/igame_room_scope.h"
#include "services/localization_service.h"

namespace client {

namespace {

/// What is wrong with a template is told in the log, by its file and id. Each leaves a picture in the build folder.
class TemplatesTest : public AppTest {
 protected:
  void Begin() {
    std::filesystem::remove_all(folder / "client");
    Start().WaitFor("·");
    auto& rooms = app->GetStage().Find<LobbyScreen>()->Home()->Get<IGameRoomScope>();
    room = rooms.Begin(data::RoomType::Lobby).shared_from_this();  // which has all that a view may ask for
    std::ranges::for_each(app->GetStage().Root().Children(), [](Node* node) { node->SetActive(false); });
  }

  ~TemplatesTest() override { room.reset(); }

  void Draw(const std::filesystem::path& path, const std::filesystem::path& pictures,
            const std::function<void(Node&)>& check = {}) {
    SCOPED_TRACE(path);
    Node& made = MakeNode(*room, path, app->GetStage().Root());
    visitor->Wait(0.5);
    if (check) {
      check(made);
    }
    std::filesystem::path picture = (pictures / path).concat(".png");
    std::filesystem::create_directories(picture.parent_path());
    visitor->SavePicture(picture);
    made.Destroy();
    visitor->Wait(0.1);
  }

  /// Without those that belong to the other game.
  std::vector<std::filesystem::path> FindIn(const std::filesystem::path& folder) const {
    const char* otherGame = game == "quarn" ? "Domino" : "Quarn";
    std::vector<std::filesystem::path> paths;
    for (const auto& file : std::filesystem::recursive_directory_iterator("assets" / folder)) {
      std::filesystem::path path = file.path().lexically_relative("assets").replace_extension();
      if (file.path().extension() == ".xml" && path != "theme" && path.string().find(otherGame) == std::string::npos) {
        paths.push_back(path);
      }
    }
    return paths;
  }

  std::shared_ptr<Scope> room;

 private:
  LogListener _log{[](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Error) {
      ADD_FAILURE() << line;
    }
  }};
};

TEST_F(TemplatesTest, AreWhole) {
  Begin();
  for (const std::filesystem::path& path : FindIn("")) {
    Draw(path, "pictures");
  }
  room.reset();
  game = "domino";
  Begin();
  for (const std::filesystem::path& path : FindIn("")) {
    if (path.string().find("Domino") != std::string::npos) {
      Draw(path, "pictures");
    }
  }
}

TEST_F(TemplatesTest, FitEveryScreenAndLanguage) {
  struct Case {
    int width;
    int height;
    const char* language;
  };
  for (const Case& each : {Case{720, 1280, "ru"}, {1080, 2400, "en"}, {1536, 2048, "ru"}}) {
    width = each.width;
    height = each.height;
    Begin();
    room->Get<LocalizationService>().SetLanguage(each.language);
    std::string pictures = "pictures/" + std::to_string(width) + 'x' + std::to_string(height);
    SCOPED_TRACE(pictures);
    for (const char* folder : {"Screens", "Popups"}) {
      for (const std::filesystem::path& path : FindIn(folder)) {
        Draw(path, pictures, [](Node& view) {
          view.ForEachBelow<Text>([](Text& text) {
            EXPECT_FALSE(text.GetNode().IsShown() && text.IsCut()) << "There is no room for " << text.GetText();
          });
        });
      }
    }
    room.reset();
  }
}

}  // namespace

}  // namespace client
