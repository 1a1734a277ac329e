/*
 * Reads the project's own code, templates, tables and READMEs as text and checks conventions that
 * the compiler cannot. Tests gather lines with ReadLines, pick names out of them with regular
 * expressions, and compare these with a list, with the folder table or with the files on disk. The
 * expressions see one line at a time, so a construct split over two lines goes unnoticed. Many
 * tests also require a minimum number of matches, because a pattern that no longer matches
 * anything would otherwise pass. Paths are relative, so the tests must start in the directory that
 * holds `source` and `assets`.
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
const fs::path ProtocolList = "source/tests/protocol.txt";

// A file that cannot be opened gives no lines rather than an error. ReadmesReferToExistingFiles
// relies on this when it passes an empty path.
std::vector<std::string> ReadLines(const fs::path& path) {
  std::vector<std::string> lines;
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) {
    lines.push_back(line);
  }
  return lines;
}

/// Returns the row of each folder in the table of src/README.md, starting at 0.
std::map<std::string, int> ReadFolderLayers() {
  std::map<std::string, int> layers;
  const std::regex row(R"(\| `([a-z/]+)` \|.*)");
  for (const std::string& line : ReadLines(Source / "README.md")) {
    if (std::smatch match; std::regex_match(line, match, row)) {
      // The size before the insertion is the row number, so the first folder gets 0 and lower rows
      // get higher numbers.
      layers.emplace(match.str(1), static_cast<int>(layers.size()));
    }
  }
  return layers;
}

/// Returns the folder of the table that contains a file, or an empty string for files directly in src/.
std::string FolderOf(const std::string& file, const std::map<std::string, int>& layers) {
  std::string folder = fs::path(file).parent_path();
  // Climbs until a listed folder is found: `social/chats/chat_rows.h` gives `social/chats` if the
  // table has it, otherwise `social`. The parent of a single folder name is empty, which ends the
  // loop.
  while (!folder.empty() && !layers.contains(folder)) {
    folder = fs::path(folder).parent_path();
  }
  return folder;
}

TEST(SourceTree, FoldersIncludeOnlyFromAbove) {
  const std::map<std::string, int> layers = ReadFolderLayers();
  // Stops here if the table was not read, since every folder would then be reported as unlisted.
  ASSERT_GT(layers.size(), 5u);
  const std::regex include(R"rx(#include "([^"]+)".*)rx");
  int count = 0;
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    std::string file = fs::relative(entry.path(), Source);
    if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") {
      continue;
    }
    std::string folder = FolderOf(file, layers);
    EXPECT_TRUE(!folder.empty() || fs::path(file).parent_path().empty())
        << file << " is in a folder that src/README.md does not list";
    for (const std::string& line : ReadLines(entry.path())) {
      std::smatch match;
      if (!std::regex_match(line, match, include) || fs::exists(entry.path().parent_path() / match.str(1))) {
        continue;  // included from the same folder
      }
      ++count;
      std::string includedFolder = FolderOf(match.str(1), layers);
      EXPECT_TRUE(fs::exists(Source / match.str(1))) << file << ": " << line;
      // Files directly in src/ have no row, so they may include anything and be included by
      // anyone.
      if (!includedFolder.empty() && !folder.empty()) {
        // Equal rows are allowed, because subfolders without a row of their own share that of
        // their parent. A file in row 3 may include from rows 0 to 3.
        EXPECT_LE(layers.at(includedFolder), layers.at(folder)) << file << ": " << line;
      }
    }
  }
  EXPECT_GT(count, 20);
}

/// Returns the lines of all C++ files in src/, by their path relative to src/.
std::map<std::string, std::vector<std::string>> ReadCode() {
  std::map<std::string, std::vector<std::string>> code;
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    if (entry.path().extension() == ".h" || entry.path().extension() == ".cpp") {
      code[fs::relative(entry.path(), Source)] = ReadLines(entry.path());
    }
  }
  return code;
}

/// Looks for forward declarations as well, because they compile even if the class no longer exists.
TEST(SourceTree, FoldersDeclareNoClassesFromBelow) {
  const std::map<std::string, int> layers = ReadFolderLayers();
  const std::map<std::string, std::vector<std::string>> code = ReadCode();
  std::map<std::string, int> classLayers;
  auto layerOf = [&layers](const std::string& file) {
    auto layer = layers.find(FolderOf(file, layers));
    // Files without a listed folder count as the top row: everybody may declare their classes, but
    // they may declare only classes of row 0 themselves.
    return layer == layers.end() ? 0 : layer->second;
  };
  // Needs a base class or an opening brace on the same line, which keeps forward declarations out.
  // An outer class or namespace before the name is dropped.
  const std::regex definition(R"(\s*(?:enum )?(?:class|struct) (?:\w+::)?(\w+)(?: final)?(?: : .*| \{.*))");
  for (const auto& [file, lines] : code) {
    for (const std::string& line : lines) {
      if (std::smatch match; std::regex_match(line, match, definition)) {
        int& layer = classLayers.try_emplace(match.str(1), layerOf(file)).first->second;
        // Names are kept without their namespace, so several classes may share one. The topmost
        // row wins, which avoids false alarms for the others.
        layer = std::min(layer, layerOf(file));
      }
    }
  }
  // Also finds a class first named in a parameter or member, such as `class Name*`, because that
  // declares it too.
  const std::regex declaration(R"((?:^|[ <,])(?:class|struct) (\w+)[;*&].*)");
  int count = 0;
  for (const auto& [file, lines] : code) {
    for (const std::string& line : lines) {
      std::smatch match;
      if (file == "runtime/known_views.h" || !std::regex_search(line, match, declaration)) {
        continue;
      }
      ++count;
      auto layer = classLayers.find(match.str(1));
      // Classes of libraries are not defined in src/, so these cases are excused from existing
      // there. The check of the rows still applies if a class of that name is found.
      bool isOfLibrary = file.starts_with("engine/") || match.str(1) == "RE2";
      EXPECT_TRUE(layer != classLayers.end() || isOfLibrary) << file << ": " << line << " This class does not exist.";
      EXPECT_TRUE(layer == classLayers.end() || layer->second <= layerOf(file))
          << file << ": " << line
          << " This class is from a folder below. Views may be declared in runtime/known_views.h, all others need an "
             "interface.";
    }
  }
  EXPECT_GT(count, 100);
}

/// If a name changes in both the client and this service, they still understand each other, but other servers don't.
/// Names on the same line of the list belong together, so the client must use them in the same paragraph of its code.
TEST(SourceTree, TheProtocolKeepsItsNames) {
  std::vector<std::string> paragraphs;
  for (const auto& [file, lines] : ReadCode()) {
    // Starts a new paragraph for each file, so that names from two files never count as being
    // together.
    paragraphs.emplace_back();
    for (const std::string& line : lines) {
      line.empty() ? paragraphs.emplace_back() : paragraphs.back() += line;
    }
  }
  for (const std::string& line : ReadLines(ProtocolList)) {
    std::vector<std::string> names;
    std::istringstream words(line);
    for (std::string word; words >> word;) {
      // With the quotes only whole strings match: "Play" is not found in "PlayWith".
      names.push_back('"' + word + '"');
    }
    bool isUsed = std::ranges::any_of(paragraphs, [&names](const std::string& paragraph) {
      // An empty line in the list has no names and therefore passes.
      return std::ranges::all_of(names,
                                 [&](const std::string& name) { return paragraph.find(name) != paragraph.npos; });
    });
    EXPECT_TRUE(isUsed) << "Other servers expect these names, but no paragraph of src/ contains them: " << line;
  }
}

TEST(SourceTree, TheProtocolListsEveryCall) {
  std::ifstream list(ProtocolList);
  const std::set<std::string> names(std::istream_iterator<std::string>(list), {});
  // Matches either a string that starts with a slash and a small letter, or the first argument of
  // one of these calls. Only one of the two groups is filled, so joining them below gives the
  // name.
  const std::regex call(R"rx("(/[a-z][^"]*)"|\b(?:Call|Forward\w*|HubInvoke|On|Send|With\w*)\("(\w+)")rx");
  int count = 0;
  for (const auto& [file, lines] : ReadCode()) {
    if (!file.starts_with("net/") && !file.starts_with("room/")) {
      continue;
    }
    for (const std::string& line : lines) {
      std::string code = line.substr(0, line.find("//"));
      for (std::sregex_iterator found(code.begin(), code.end(), call); found != std::sregex_iterator(); ++found) {
        std::string name = found->str(1) + found->str(2);
        // In sorted order, words that begin with `name` come directly at this position, so looking
        // at one word is enough. The code may thus hold only the beginning of a listed name.
        auto listed = names.lower_bound(name);
        EXPECT_TRUE(listed != names.end() && listed->starts_with(name))
            << file << ": add " << name << " to tests/protocol.txt, so that nobody renames it";
        ++count;
      }
    }
  }
  EXPECT_GT(count, 100);
}

/// If the root of a template is its own class, the header of that class must be beside it. The header may have a
/// shorter name: `score_table_player.xml` belongs to `score_table.h`.
TEST(SourceTree, TemplatesAreBesideTheirClasses) {
  const std::set<std::string> engineTemplates = {"button", "slider"};
  int count = 0;
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    std::string name = entry.path().stem();
    // The name without underscores is compared regardless of case, so `score_table_player` matches
    // a root `<ScoreTablePlayer`. Templates with another root are skipped.
    const std::regex ownClass("<" + std::regex_replace(name, std::regex("_"), "") + "\\b.*", std::regex::icase);
    // The extension is tested first, because at(0) throws for anything that yields no lines, such
    // as a folder.
    if (entry.path().extension() == ".xml" && !engineTemplates.contains(name) &&
        std::regex_match(ReadLines(entry.path()).at(0), ownClass)) {
      while (!name.empty() && !fs::exists(entry.path().parent_path() / (name + ".h"))) {
        // Drops the last word: `score_table_player` becomes `score_table`, then `score`, then
        // empty, which means that no header was found.
        name.resize(name.find('_') == std::string::npos ? 0 : name.rfind('_'));
      }
      EXPECT_FALSE(name.empty()) << entry.path();
      ++count;
    }
  }
  EXPECT_GT(count, 100);
}

/// Paths are relative to the README, to src/ or to the project; a file name alone may be anywhere. If a README says
/// that a name is "in" a file, the file must contain it.
TEST(SourceTree, ReadmesReferToExistingFiles) {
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
          // The first folder that has the file wins, so a path is looked up beside the README
          // before src/ and the project.
          file = file.empty() && fs::exists(folder / path) ? folder / path : file;
        }
        EXPECT_TRUE(!file.empty() || names.contains(path)) << readme << ": file not found: " << path;
        // Without an "in" phrase the first group is empty and this passes. With one, the file must
        // have been found by its path: a file known only by its name has no lines here, so the
        // check fails.
        EXPECT_TRUE(
            std::ranges::any_of(ReadLines(file),
                                [&](const std::string& text) { return text.find(found->str(1)) != text.npos; }) ||
            !found->length(1))
            << readme << ": " << path << " does not contain " << found->str(1);
        ++count;
      }
    }
  }
  EXPECT_GT(count, 100);
}

/// Code may also contain the beginning of a key, to which it appends a number or a name.
TEST(SourceTree, EveryRequestedTextExists) {
  std::set<std::string> terms;
  // Tell keys from other strings with dots in the code: "save.json" is ignored as long as no key
  // starts with "save".
  std::set<std::string> firstWords;
  const std::regex term(R"(([a-z]+)(\.[a-z0-9_-]+)+,.*)");
  for (const std::string& line : ReadLines("assets/terms/terms.csv")) {
    if (std::smatch match; std::regex_match(line, match, term)) {
      std::string key = line.substr(0, line.find(','));
      EXPECT_TRUE(terms.insert(key).second) << key << " is defined twice";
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
      // Cuts off comments and includes, since an included file name can look like a key. If
      // neither occurs, both searches give npos and the whole line remains.
      std::string text = isTemplate ? line : line.substr(0, std::min(line.find("//"), line.find("#include")));
      std::sregex_iterator found(text.begin(), text.end(), isTemplate ? inTemplate : inCode);
      for (; found != std::sregex_iterator(); ++found) {
        // The first key that is not smaller is either the text itself or, if there is one, a key
        // that begins with it. Templates need the exact key; for code "ui.friends.separator" is
        // enough if "ui.friends.separator.friends" exists.
        auto candidate = terms.lower_bound(found->str(1));
        bool exists = candidate != terms.end() &&
                      (isTemplate ? *candidate == found->str(1) : candidate->starts_with(found->str(1)));
        EXPECT_TRUE(exists || (isCode && !firstWords.contains(found->str(2)))) << entry.path() << ": " << found->str(1);
      }
    }
  }
}

/// Results without a preset are shown as errors, even if they are successes.
TEST(SourceTree, EveryShownResultHasAText) {
  std::map<std::string, std::string> keys;
  const std::regex key(R"rx(const char\* (\w+) = "(\w+)";)rx");
  for (const std::string& line : ReadLines(Source / "util/result_keys.h")) {
    if (std::smatch match; std::regex_search(line, match, key)) {
      // Maps the constant as it is written in code to its value in quotes, so that constants and
      // plain strings can be looked up in the same way.
      keys["ResultKeys::" + match.str(1)] = '"' + match.str(2) + '"';
    }
  }
  std::string presets;
  for (const std::string& line : ReadLines("assets/presets/ResultsPresets.json")) {
    // Joined into one string, but the search below still expects exactly one space after the
    // colon.
    presets += line;
  }
  const std::regex shown(R"rx(EnqueueResultPopup.*\.Key = (ResultKeys::\w+|"\w+"))rx");
  int count = 0;
  for (const auto& entry : fs::recursive_directory_iterator(Source)) {
    for (const std::string& line : entry.path().extension() == ".cpp" ? ReadLines(entry) : std::vector<std::string>()) {
      if (std::smatch match; std::regex_search(line, match, shown)) {
        std::string word = match.str(1);
        // A constant that is missing from the map is searched for under its own name, which fails
        // and so reports it.
        EXPECT_NE(presets.find("\"errorKey\": " + (keys.contains(word) ? keys[word] : word)), presets.npos)
            << entry.path() << ": " << word;
        ++count;
      }
    }
  }
  EXPECT_GT(count, 20);
}

}  // namespace
