#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>

namespace {

namespace fs = std::filesystem;

const fs::path Source = "source/src";

std::vector<std::string> ReadLines(const fs::path& path) {
  std::vector<std::string> lines;
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) {
    lines.push_back(line);
  }
  return lines;
}

/// The floor on which each folder of the table lies, from the top. Those of ui/ share one.
std::map<std::string, int> ReadFloors() {
  std::map<std::string, int> floors;
  int floor = 0;
  int uiFloor = 0;
  const std::regex row(R"(\| `([a-z/]+)` \|.*)");
  for (const std::string& line : ReadLines(Source / "README.md")) {
    if (std::smatch match; std::regex_match(line, match, row)) {
      ++floor;
      bool isUi = match.str(1).starts_with("ui/");
      floors[match.str(1)] = isUi && uiFloor ? uiFloor : floor;
      uiFloor = isUi && !uiFloor ? floor : uiFloor;
    }
  }
  return floors;
}

/// Where a file stands or, for one right in src/, nowhere.
std::string FolderOf(const std::string& file, const std::map<std::string, int>& floors) {
  std::string folder = fs::path(file).parent_path();
  while (!folder.empty() && !floors.contains(folder)) {
    folder = fs::path(folder).parent_path();
  }
  return folder;
}

TEST(House, FoldersIncludeOnlyFromAbove) {
  const std::map<std::string, int> floors = ReadFloors();
  ASSERT_GT(floors.size(), 5u);
  const std::regex include(R"rx(#include "([^"]+)".*)rx");
  int count = 0;
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    std::string file = fs::relative(entry.path(), Source);
    if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") {
      continue;
    }
    std::string folder = FolderOf(file, floors);
    EXPECT_TRUE(!folder.empty() || fs::path(file).parent_path().empty()) << file << " is in no folder of README.md";
    for (const std::string& line : ReadLines(entry.path())) {
      std::smatch match;
      if (!std::regex_match(line, match, include) || fs::exists(entry.path().parent_path() / match.str(1))) {
        continue;  // those beside the file
      }
      ++count;
      std::string other = FolderOf(match.str(1), floors);
      EXPECT_TRUE(fs::exists(Source / match.str(1))) << file << ": " << line;
      if (!other.empty() && !folder.empty()) {
        EXPECT_LE(floors.at(other), floors.at(folder)) << file << ": " << line;
      }
    }
  }
  EXPECT_GT(count, 20);
}

}  // namespace
