#pragma once

#include "quarn_room.h"
#include "ui/ui_test.h"

namespace client {

/// A room with its table on the stage.
class TableTest : public UiTest, public QuarnRoom {
 protected:
  explicit TableTest(int seats) : QuarnRoom(ScopeWithTemplates(), seats, 36) { Run(0.1); }

  Scope& ScopeWithTemplates() {
    auto copy = [this](const std::filesystem::path& file, const std::string& name) {
      std::filesystem::copy(file, folder / "assets" / (name + ".xml"),
                            std::filesystem::copy_options::overwrite_existing);
    };
    for (const auto& file : std::filesystem::directory_iterator("source/src/game/cards")) {
      if (file.path().extension() == ".xml") {
        std::string name;
        for (char letter : "_" + file.path().stem().string()) {
          name += letter;
        }
        for (std::size_t at; (at = name.find('_')) != std::string::npos;) {
          name.erase(at, 1);
          name[at] = static_cast<char>(std::toupper(name[at]));
        }
        copy(file.path(), name == "GameTableQuarn" ? "GameTable_Quarn" : name);
      }
    }
    for (const char* name :
         {"Widgets/Button", "Widgets/Loader", "Widgets/Choice", "Profile/LargeAvatar", "Profile/Name"}) {
      copy("assets/" + std::string(name) + ".xml", std::filesystem::path(name).filename());
    }
    return *scope;
  }

  std::string errors;
  LogListener log{[this](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) {
      errors += std::string(line) + "\n";
    }
  }};
};

}  // namespace client
