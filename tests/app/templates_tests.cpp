#include "app_test.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "players/badge/player_name_component.h"
#include "runtime/igame_room_scope.h"
#include "services/texts/localization_service.h"

namespace client {

namespace {

/// What is wrong with a template is told in the log, by its file and id. Each leaves a picture in the build folder.
class TemplatesTest : public AppTest {
 protected:
  void Begin() {
    std::filesystem::remove_all(folder / "client");
    Start().WaitFor("·");
    Scope& home = *app->GetStage().Find<LobbyScreen>()->Home();
    WaitForNews(home.Get<SocialSocketActions>());  // as views that nobody has opened can't take any
    auto& rooms = home.Get<IGameRoomScope>();
    room = rooms.Begin(data::RoomType::Lobby).shared_from_this();  // which has all that a view may ask for
    std::ranges::for_each(app->GetStage().Root().Children(), [](Node* node) { node->SetActive(false); });
  }

  ~TemplatesTest() override { room.reset(); }

  void Draw(const std::string& name, const std::filesystem::path& pictures,
            const std::function<void(Node&)>& check = {}) {
    SCOPED_TRACE(name);
    Ref<Node> made(&MakeNode(*room, name, app->GetStage().Root()));
    visitor->Wait(0.5);
    if (check && made) {
      check(*made);
    }
    std::filesystem::create_directories(pictures);
    visitor->SavePicture(pictures / (name + ".png"));
    if (made) {  // some go by themselves, as the popup of an offer that is not there
      made->Destroy();
    }
    visitor->Wait(0.1);
  }

  /// Without those of the other game, and what lies in space, which is drawn with that.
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

  /// Whether it fills the screen, or shows over others.
  static bool IsOpenedAlone(const std::string& name) {
    return name.ends_with("Screen") || name.ends_with("Dialog") || name.ends_with("Popup");
  }

  /// Opens every screen.
  void FitTexts(int screenWidth, int screenHeight, const char* language) {
    width = screenWidth;
    height = screenHeight;
    Begin();
    room->Get<LocalizationService>().SetLanguage(language);
    std::string pictures = "pictures/" + std::to_string(width) + 'x' + std::to_string(height);
    for (const std::string& name : AllTemplates()) {
      if (IsOpenedAlone(name)) {
        Draw(name, pictures, [](Node& view) {
          view.ForEachBelow<Text>([](Text& text) {
            bool isOurs = !dynamic_cast<PlayerNameComponent*>(&text);  // players are called whatever they like
            EXPECT_FALSE(isOurs && text.GetNode().IsShown() && text.IsCut())
                << "There is no room for " << text.GetText();
          });
        });
      }
    }
  }

  std::shared_ptr<Scope> room;

 private:
  LogListener _log{[](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Error) {
      ADD_FAILURE() << line;
    }
  }};
};

/// In parts, as there are many.
class AllTemplatesTest : public TemplatesTest, public testing::WithParamInterface<std::size_t> {
 public:
  static constexpr std::size_t Parts = 4;

 protected:
  void DrawPart(const std::vector<std::string>& names) {
    for (std::size_t i = GetParam(); i < names.size(); i += Parts) {
      Draw(names[i], "pictures/templates");
    }
  }
};

TEST_P(AllTemplatesTest, AreWhole) {
  Begin();
  DrawPart(AllTemplates());
  room.reset();
  game = "domino";
  Begin();
  std::vector<std::string> names = AllTemplates();
  std::erase_if(names, [](const std::string& name) { return name.find("Domino") == std::string::npos; });
  DrawPart(names);
}

INSTANTIATE_TEST_SUITE_P(Part, AllTemplatesTest, testing::Range<std::size_t>(0, AllTemplatesTest::Parts));

TEST_F(TemplatesTest, FitASmallPhone) { FitTexts(720, 1280, "ru"); }

TEST_F(TemplatesTest, FitALongPhone) { FitTexts(1080, 2400, "en"); }

TEST_F(TemplatesTest, FitATablet) { FitTexts(1536, 2048, "uk"); }

}  // namespace

}  // namespace client
