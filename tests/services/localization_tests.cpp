/*
 * Checks how tables of translations are parsed, how languages are matched, and which text the
 * client shows after restarts, downloads and damage. The service chooses between the built-in
 * table and a downloaded one that it has saved, and between the player's language, the system's
 * and English. Open replaces the whole scope, so what a later service still knows must have come
 * from the files in the temporary folder. References from an earlier Open are invalid after the
 * next.
 */
#include <gtest/gtest.h>

#include "engine/core/file.h"
#include "engine/device/folders.h"
#include "engine/device/preferences.h"
#include "runtime/app_runtime_config.h"
#include "runtime/crash_loop_detector.h"
#include "services/texts/localization_service.h"
#include "temporary_folder.h"

namespace client {

namespace {

TEST(TermTable, ParsesAnyValidTable) {
  // Quoted cells may hold commas, line breaks and doubled quotes, while a quote inside a plain
  // cell is kept. The key column need not come first, and the number passed to Find counts
  // languages, not columns: 0 is en and 1 is ru. A row that is too short gets empty translations.
  TermTable table = TermTable::Parse("English, Terms ,русский\r\n\"a, \"\"b\"\"\nc\",Key.One,б\r\nx\"y,two\r\n");
  EXPECT_EQ(table.languages, (std::vector<std::string>{"en", "ru"}));
  EXPECT_EQ(*table.Find("key.ONE", 0), "a, \"b\"\nc");
  EXPECT_EQ(*table.Find("two", 0), "x\"y");
  EXPECT_EQ(*table.Find("two", 1), "");
  EXPECT_EQ(table.Find("three", 0), nullptr);
  // Besides empty text and web pages, this covers a missing key column, an unknown language, no
  // language, an empty line and a header without rows.
  for (const char* csv :
       {"", "<html>\n<body>", "en,ru\na,b", "key,Klingonisch\na,b", "key,en\n\na,b", "key\na", "key,en\n"}) {
    EXPECT_THROW(TermTable::Parse(csv), std::invalid_argument) << csv;
  }
}

TEST(Languages, AreFoundByAnyOfTheirNames) {
  for (const char* name : {"uk", "UKR", " Ukrainian", "українська"}) {
    EXPECT_EQ(FindLanguage(name), "uk") << name;
  }
  EXPECT_EQ(FindLanguage("x"), std::nullopt);
  EXPECT_EQ(FindLanguage("Elvish"), std::nullopt);
  const std::string available[] = {"en", "ru"};
  EXPECT_EQ(FindClosestLanguage("uk", available), "ru");
  EXPECT_EQ(FindClosestLanguage("ja", available), std::nullopt);
  EXPECT_EQ(DecimalPointOf("en") + DecimalPointOf("ru"), ".,");
}

class LocalizationTest : public testing::Test {
 protected:
  /// Creates the service again, as if the client had restarted.
  LocalizationService& Open() {
    // The old services must be gone before new ones read the same files; assignment alone would
    // build the new scope first.
    scope.reset();
    scope = Scope::Create("test", [this](Scope& test) {
      test.Existing(folders);
      test.Singleton<device::Preferences>(folders.data);
      test.Existing(config);
      if (crashLoopDetector) {
        test.Existing(*crashLoopDetector);
      }
      test.Singleton<LocalizationService>(folder / "terms.csv");
    });
    return scope->Get<LocalizationService>();
  }

  TemporaryFolder folder;
  device::Folders folders = device::Folders::CreateIn(folder);
  AppRuntimeConfig config{"assets/profiles", "LocalBuildProfile", Game::Quarn};
  std::optional<CrashLoopDetector> crashLoopDetector;
  Loop loop;
  Scope::Holder scope;
};

TEST_F(LocalizationTest, KeepsLanguageAndNewerTranslations) {
  setenv("LANGUAGE", "ru", 1);
  setenv("LC_ALL", "ru_RU.UTF-8", 1);
  WriteFile(folder / "terms.csv", "key,en,ru,uk\nyes,Yes,Да,Так\ndays_one,day,день,день\ndays_few,days,дня,дні\n");
  auto& first = Open();
  EXPECT_EQ(first.GetTranslation("yes"), "Да");
  EXPECT_EQ(first.GetTranslation("no"), "");
  EXPECT_EQ(first.GetTranslationWithFallbackKey("no", "never"), "no");
  // Russian takes few for 22 but many for 11, so the last digit alone does not decide.
  EXPECT_EQ(first.ChoosePluralKey(22, "one", "few", "many", "other"), "few");
  EXPECT_EQ(first.ChoosePluralKey(11, "one", "few", "many", "other"), "many");
  int updates = 0;
  first.Updated.Add(&first, [&] { ++updates; });
  first.SetLanguage("Klingon");
  EXPECT_EQ(updates, 0);
  first.SetLanguage("Ukrainian");
  EXPECT_EQ(updates, 1);
  EXPECT_TRUE(first.UpdateAndSave("key,en,uk\nyes,Yep,Еге ж\n", "7"));
  for (const char* page : {"", "<html>404</html>", "key,en\n,x"}) {
    EXPECT_FALSE(first.UpdateAndSave(page, "8"));
  }
  // One for the language and one for the accepted table; the unknown language and the rejected
  // pages notify nobody.
  EXPECT_EQ(updates, 2);

  auto& second = Open();
  EXPECT_EQ(second.GetTranslation("yes"), "Еге ж");
  EXPECT_EQ(second.Version(), "7");
  const std::string none[] = {"Elvish"};
  second.UpdateAvailableLanguages(none);
  EXPECT_EQ(second.GetTranslation("yes"), "Еге ж");
  const std::string some[] = {"en"};
  second.UpdateAvailableLanguages(some);
  EXPECT_EQ(second.GetTranslation("yes"), "Yep");

  // A changed built-in table displaces the downloaded one, although that was saved as version 7.
  WriteFile(folder / "terms.csv", "key,en,uk\nyes,New,Нове\n");  // the client itself has been updated
  EXPECT_EQ(Open().GetTranslation("yes"), "Нове");
  EXPECT_TRUE(Open().UpdateAndSave("key,ja,en\nyes,はい,Yes\n", "9"));
  Open().SetLanguage("Japanese");
  EXPECT_EQ(Open().GetTranslation("yes"), "はい");  // only the newer table has this language
  setenv("LANGUAGE", "ka", 1);
  setenv("LC_ALL", "ka_GE.UTF-8", 1);
  scope->Get<device::Preferences>().Set("app.localization.selected_language", std::string());
  EXPECT_EQ(Open().GetTranslation("yes"), "Yes");
}

/// An earlier version cached a table without any language, and then crashed at each start.
TEST_F(LocalizationTest, ABrokenCachedTableIsIgnored) {
  WriteFile(folder / "terms.csv", "key,en\nyes,Yes\n");
  EXPECT_TRUE(Open().UpdateAndSave("key,en\nyes,Yep\n", "7"));
  EXPECT_EQ(Open().GetTranslation("yes"), "Yep");
  WriteFile(folders.data / "app.localization.asset.txt", "key\nyes\n");
  EXPECT_EQ(Open().GetTranslation("yes"), "Yes");

  EXPECT_TRUE(Open().UpdateAndSave("key,en\nyes,Yep\n", "7"));
  // The saved table is valid this time, but with two starts on record the detector makes the
  // service ignore it. The table is discarded and not just skipped: the built-in text remains
  // after the detector is removed.
  WriteFile(folder / "starts", "2");
  crashLoopDetector.emplace(folder / "starts");
  EXPECT_EQ(Open().GetTranslation("yes"), "Yes");
  crashLoopDetector.reset();
  EXPECT_EQ(Open().GetTranslation("yes"), "Yes");
}

TEST_F(LocalizationTest, BuiltInTranslationsAreComplete) {
  TermTable terms = TermTable::Parse(*ReadFile("assets/terms/terms.csv"));
  for (const auto& [key, translations] : terms.terms) {
    for (const std::string& translation : translations) {
      EXPECT_FALSE(translation.empty()) << key;
      // The first language sets the rule: if its text has the placeholder, the others need it too,
      // and if not, they must not have it.
      EXPECT_EQ(translation.find("{0}") == std::string::npos, translations[0].find("{0}") == std::string::npos) << key;
    }
  }
}

}  // namespace

}  // namespace client
