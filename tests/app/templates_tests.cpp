#include <gtest/gtest.h>

#include "app/visitor.h"
#include "engine/core/log.h"

using namespace client;

namespace {

/// What is wrong with a template is told in the log, by its file and id. Each leaves a picture in the build folder.
TEST(Templates, AreWhole) {
  LogListener log([](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Error) {
      ADD_FAILURE() << line;
    }
  });
  Application app(device::Screen::Offscreen(1080, 1920), {});
  Visitor visitor(app);
  Node& root = app.GetStage().Root();
  const std::filesystem::path assets = "assets";
  for (const auto& file : std::filesystem::recursive_directory_iterator(assets)) {
    std::filesystem::path path = file.path().lexically_relative(assets).replace_extension();
    if (file.path().extension() != ".xml" || path == "theme") {
      continue;
    }
    SCOPED_TRACE(path);
    Node& made = MakeNode(app.GetScope(), path, root);
    visitor.Wait(0.5);
    std::filesystem::path picture = ("pictures" / path).concat(".png");
    std::filesystem::create_directories(picture.parent_path());
    visitor.SavePicture(picture);
    made.Destroy();
    visitor.Wait(0.1);
  }
}

}  // namespace
