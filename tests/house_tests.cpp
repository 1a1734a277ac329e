/*
 * Reads the source tree as plain text and checks rules that a compiler does not enforce: which
 * folder may include or name what of another, and that templates, READMEs, text keys and result
 * words go with things that exist. The order of rows in the table of README.md becomes a number
 * for each folder, and both folder tests compare these numbers, 0 being the top. The tests share
 * no state but read the files anew, by paths relative to the working directory. Each demands a
 * least number of finds, so that a pattern which no longer matches fails instead of passing.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

namespace {

namespace fs = std::filesystem;

const fs::path Source = "source/src";

// A file that can't be opened gives no lines and no error. The least counts in the tests have to
// notice that, and ReadmesNameWhatIsThere may pass an empty path, which gives nothing.
std::vector<std::string> ReadLines(const fs::path& path) {
  std::vector<std::string> lines;
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) {
    lines.push_back(line);
  }
  return lines;
}

/// The floor on which each folder of the table lies, from the top.
std::map<std::string, int> ReadFloors() {
  std::map<std::string, int> floors;
  const std::regex row(R"(\| `([a-z/]+)` \|.*)");
  for (const std::string& line : ReadLines(Source / "README.md")) {
    if (std::smatch match; std::regex_match(line, match, row)) {
      // The size is taken before the insertion, so the rows get 0, 1, 2 and so on. A folder that
      // is named twice keeps its first number.
      floors.emplace(match.str(1), static_cast<int>(floors.size()));
    }
  }
  return floors;
}

/// Where a file stands or, for one right in src/, nowhere.
std::string FolderOf(const std::string& file, const std::map<std::string, int>& floors) {
  std::string folder = fs::path(file).parent_path();
  // Climbs until a folder has a row: if the table has net but not net/rest, net/rest/a.h ends at
  // net. The path must be relative, as the parent of / is / again and the loop would not end.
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
        // A lower number is higher in the table: from a folder with 2, an include from 1 or 2
        // passes and one from 4 fails. Files right in src/ have no number, and at() would throw
        // for them without the condition above.
        EXPECT_LE(floors.at(other), floors.at(folder)) << file << ": " << line;
      }
    }
  }
  EXPECT_GT(count, 20);
}

/// All C++ files in src/, by their path there.
std::map<std::string, std::vector<std::string>> ReadCode() {
  std::map<std::string, std::vector<std::string>> code;
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    if (entry.path().extension() == ".h" || entry.path().extension() == ".cpp") {
      code[fs::relative(entry.path(), Source)] = ReadLines(entry.path());
    }
  }
  return code;
}

/// Where a class is only declared, the compiler can't tell whether it is there at all.
TEST(House, FoldersNameNoClassesFromBelow) {
  const std::map<std::string, int> floors = ReadFloors();
  const std::map<std::string, std::vector<std::string>> code = ReadCode();
  std::map<std::string, int> uppermost;  // the floor of each class that is defined
  // A file right in src/ counts as 0, like the uppermost folder: its classes may be named
  // everywhere, but it may itself name only classes of floor 0.
  auto floorOf = [&floors](const std::string& file) {
    auto floor = floors.find(FolderOf(file, floors));
    return floor == floors.end() ? 0 : floor->second;
  };
  const std::regex definition(R"(\s*(?:enum )?(?:class|struct) (?:\w+::)?(\w+)(?: final)?(?: : .*| \{.*))");
  for (const auto& [file, lines] : code) {
    for (const std::string& line : lines) {
      if (std::smatch match; std::regex_match(line, match, definition)) {
        // Classes of the same name share one entry with the smallest floor: found on 5 and then on
        // 2, the name may be used from 2 downwards.
        int& floor = uppermost.try_emplace(match.str(1), floorOf(file)).first->second;
        floor = std::min(floor, floorOf(file));
      }
    }
  }
  const std::regex declaration(R"((?:^|[ <,])(?:class|struct) (\w+)[;*&].*)");
  int count = 0;
  for (const auto& [file, lines] : code) {
    for (const std::string& line : lines) {
      std::smatch match;
      if (file == "runtime/known_views.h" || !std::regex_search(line, match, declaration)) {
        continue;
      }
      ++count;
      auto floor = uppermost.find(match.str(1));
      // Excuses only a class that is defined nowhere in src/. One that is found has to pass the
      // check of floors in any case.
      bool isOfLibrary = file.starts_with("engine/") || match.str(1) == "RE2";
      EXPECT_TRUE(floor != uppermost.end() || isOfLibrary) << file << ": " << line << " There is no such class.";
      EXPECT_TRUE(floor == uppermost.end() || floor->second <= floorOf(file))
          << file << ": " << line << " Views may be named in runtime/known_views.h, all else needs an interface.";
    }
  }
  EXPECT_GT(count, 100);
}

/// Beside a template that begins with its own class there is the file of that class, or of what it is a part of.
TEST(House, TemplatesStandBesideTheirClasses) {
  const std::set<std::string> ofEngine = {"button", "slider"};
  int count = 0;
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    std::string name = entry.path().stem();
    // For lobby_tabs_panel this is <lobbytabspanel, which fits <LobbyTabsPanel as case is ignored.
    const std::regex own("<" + std::regex_replace(name, std::regex("_"), "") + "\\b.*", std::regex::icase);
    if (entry.path().extension() == ".xml" && !ofEngine.contains(name) &&
        std::regex_match(ReadLines(entry.path()).at(0), own)) {
      // Drops the last word until a header fits: shop_gift_component, shop_gift, shop, then
      // nothing. Without the test for npos, resize would throw at a name with no underscore left.
      while (!name.empty() && !fs::exists(entry.path().parent_path() / (name + ".h"))) {
        name.resize(name.find('_') == std::string::npos ? 0 : name.rfind('_'));
      }
      EXPECT_FALSE(name.empty()) << entry.path();
      ++count;
    }
  }
  EXPECT_GT(count, 100);
}

/// A path begins at the README or in src/, a name alone may be anywhere. What is said to be in a file is there.
TEST(House, ReadmesNameWhatIsThere) {
  const fs::path root = "source";
  std::vector<fs::path> readmes = {root / "README.md"};
  std::set<std::string> names;
  for (const char* folder : {"src", "service", "assets", "tests"}) {
    for (const auto& entry : fs::recursive_directory_iterator(root / folder)) {
      names.insert(entry.path().filename());
      if (entry.path().filename() == "README.md") {
        readmes.push_back(entry.path());
      }
    }
  }
  const std::regex named(R"rx((?:`(\w+)` in )?`([\w./-]+\.(?:xml|h|cpp|json|csv|txt|html))`)rx");
  int count = 0;
  for (const fs::path& readme : readmes) {
    for (const std::string& line : ReadLines(readme)) {
      for (std::sregex_iterator found(line.begin(), line.end(), named); found != std::sregex_iterator(); ++found) {
        std::string path = found->str(2);
        fs::path file;
        for (const fs::path& folder : {readme.parent_path(), Source, root}) {
          file = file.empty() && fs::exists(folder / path) ? folder / path : file;
        }
        EXPECT_TRUE(!file.empty() || names.contains(path)) << readme << ": there is no " << path;
        // A path with no word before it passes by its length of 0. With one, the file must have
        // been found in a folder above: a mere name leaves file empty, and then there are no lines
        // to search.
        EXPECT_TRUE(
            std::ranges::any_of(ReadLines(file),
                                [&](const std::string& text) { return text.find(found->str(1)) != text.npos; }) ||
            !found->length(1))
            << readme << ": " << path << " has no " << found->str(1);
        ++count;
      }
    }
  }
  EXPECT_GT(count, 100);
}

/// In the code there are also beginnings of keys, of which a number or a name makes a whole one.
TEST(House, TextsAreThereForAllThatAreAskedFor) {
  std::set<std::string> terms;
  std::set<std::string> firstWords;
  const std::regex term(R"(([a-z]+)(\.[a-z0-9_-]+)+,.*)");
  for (const std::string& line : ReadLines("assets/terms/terms.csv")) {
    if (std::smatch match; std::regex_match(line, match, term)) {
      std::string key = line.substr(0, line.find(','));
      EXPECT_TRUE(terms.insert(key).second) << key << " is there twice";
      firstWords.insert(match.str(1));
    }
  }
  ASSERT_GT(terms.size(), 100u);
  const std::regex inTemplate(R"rx(\bkey="([^"]+)")rx");
  const std::regex inCode(R"rx("(([a-z]+)(\.[a-z0-9_-]+)+)")rx");
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    bool isTemplate = entry.path().extension() == ".xml";
    bool isCode = entry.path().extension() == ".cpp" || entry.path().extension() == ".h";
    for (const std::string& line : isTemplate || isCode ? ReadLines(entry.path()) : std::vector<std::string>()) {
      // Comments and includes are cut off, since a name such as "album.h" has the form of a key.
      // If neither is there, both finds are npos and the whole line stays.
      std::string words = isTemplate ? line : line.substr(0, std::min(line.find("//"), line.find("#include")));
      std::sregex_iterator found(words.begin(), words.end(), isTemplate ? inTemplate : inCode);
      for (; found != std::sregex_iterator(); ++found) {
        // In a sorted set the first term that is not less than the text is also the first that
        // could begin with it, so one look is enough: shop.hat finds shop.hats.
        auto known = terms.lower_bound(found->str(1));
        bool isThere =
            known != terms.end() && (isTemplate ? *known == found->str(1) : known->starts_with(found->str(1)));
        // In code a dotted text is taken for a key only if some term has the same first word; in a
        // template each key must be there as a whole.
        EXPECT_TRUE(isThere || (isCode && !firstWords.contains(found->str(2))))
            << entry.path() << ": " << found->str(1);
      }
    }
  }
}

/// Or else a success is told as a failure.
TEST(House, ResultsThatAreShownHaveWords) {
  std::map<std::string, std::string> keys;
  const std::regex key(R"rx(const char\* (\w+) = "(\w+)";)rx");
  for (const std::string& line : ReadLines(Source / "util/result_keys.h")) {
    if (std::smatch match; std::regex_search(line, match, key)) {
      keys["ResultKeys::" + match.str(1)] = '"' + match.str(2) + '"';
    }
  }
  std::string presets;
  for (const std::string& line : ReadLines("assets/presets/ResultsPresets.json")) {
    presets += line;
  }
  const std::regex shown(R"rx(EnqueueResultPopup.*\.Key = (ResultKeys::\w+|"\w+"))rx");
  int count = 0;
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    for (const std::string& line : entry.path().extension() == ".cpp" ? ReadLines(entry) : std::vector<std::string>()) {
      if (std::smatch match; std::regex_search(line, match, shown)) {
        std::string word = match.str(1);
        // A constant is turned into its quoted word, a literal has its quotes already. A constant
        // that result_keys.h lacks stays as its name, so it isn't found and the test fails.
        EXPECT_NE(presets.find("\"errorKey\": " + (keys.contains(word) ? keys[word] : word)), presets.npos)
            << entry.path() << ": " << word;
        ++count;
      }
    }
  }
  EXPECT_GT(count, 20);
}

}  // namespace
