#include "app_test.h"
#include "lobby/lobby_screen.h"

namespace client {

namespace {

/// What is wrong with a template is told in the log, by its file and id. Each leaves a picture in the build folder.
TEST_F(AppTest, EveryTemplateIsWhole) {
  Start().WaitFor("·");
  Stage& stage = app->GetStage();
  std::shared_ptr<Scope> scope = stage.Find<LobbyScreen>()->Home();  // which has all that a view may ask for
  std::ranges::for_each(stage.Root().Children(), [](Node* node) { node->SetActive(false); });
  LogListener log([](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Error) {
      ADD_FAILURE() << line;
    }
  });
  const std::filesystem::path assets = "assets";
  for (const auto& file : std::filesystem::recursive_directory_iterator(assets)) {
    std::filesystem::path path = file.path().lexically_relative(assets).replace_extension();
    if (file.path().extension() != ".xml" || path == "theme") {
      continue;
    }
    SCOPED_TRACE(path);
    Node& made = MakeNode(*scope, path, stage.Root());
    visitor->Wait(0.5);
    std::filesystem::path picture = ("pictures" / path).concat(".png");
    std::filesystem::create_directories(picture.parent_path());
    visitor->SavePicture(picture);
    made.Destroy();
    visitor->Wait(0.1);
  }
}

}  // namespace

}  // namespace client
