/*
 * Picks canned chat lines for bots by searching text with regular expressions. PickReply detects
 * the language of the incoming message, takes the first rule of that language whose pattern occurs
 * in it, and lets the caller's index choose among the rule's replies. PickRemark applies the same
 * detection to the bot's name and draws a random remark to go with it. Both rely on Matches, which
 * keeps compiled patterns between calls.
 */
#include "bot_replies.h"

#include <re2/re2.h>

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

namespace service {

namespace {

// PickReply looks at rules of the detected language alone and dereferences the result unchecked,
// so a new value here needs its own catch-all rule.
enum class Language { English, Russian, Ukrainian, Other };

/// The possible replies of a bot to messages that match a pattern.
struct ReplyRule {
  Language language;
  const char* pattern;
  // Must not be empty, because PickReply takes the index modulo its size.
  std::vector<const char*> replies;
};

// The first matching rule applies, so each language ends with a rule that matches everything.
const std::vector<ReplyRule> ReplyRules = {
    {Language::English, R"(how are you|how.s it)", {"Fine! Shall we play?", "All good, my stack is growing 😄"}},
    {Language::English, R"(\b(hi|hello|hey|good (morning|evening))\b)", {"Hi! 👋", "Hello!", "Hey, shall we play?"}},
    {Language::English, R"(\b(thanks?|thx)\b)", {"You're welcome!", "Any time 😊"}},
    {Language::English, R"(\b(bye|see you|good night)\b)", {"Bye!", "See you at the table!"}},
    {Language::English, R"(\b(play|game|table|round)\b)", {"Sure, let's play!", "One more round? Gladly!"}},
    {Language::English, R"(\?)", {"Good question! 🤔", "I think so.", "Who knows…"}},
    {Language::English, "", {"Ok!", "Nice 😄", "That's how it goes!", "I see."}},
    {Language::Russian, R"(как (дела|ты|жизнь))", {"Отлично! Сыграем?", "Хорошо, фишек всё больше 😄"}},
    {Language::Russian, R"(привет|здравствуй|добр(ый|о)|хай)", {"Привет! 👋", "Здравствуй!", "Привет! Сыграем?"}},
    {Language::Russian, R"(спасибо|благодар)", {"Пожалуйста!", "Не за что 😊"}},
    {Language::Russian, R"(пока|до (завтра|встречи)|спокойной)", {"Пока!", "До встречи за столом!"}},
    {Language::Russian, R"(игра|сыгра|парти|стол)", {"Давай сыграем!", "Ещё партию? С удовольствием!"}},
    {Language::Russian, R"(\?)", {"Хороший вопрос! 🤔", "Думаю, да.", "Кто знает…"}},
    {Language::Russian, "", {"Ок!", "Здорово 😄", "Бывает!", "Понятно."}},
    {Language::Ukrainian, R"(як (справи|ти|життя))", {"Чудово! Зіграємо?", "Добре, фішок дедалі більше 😄"}},
    {Language::Ukrainian, R"(привіт|вітаю|добр(ий|ого))", {"Привіт! 👋", "Вітаю!", "Привіт! Зіграємо?"}},
    {Language::Ukrainian, R"(дякую|спасибі)", {"Будь ласка!", "Нема за що 😊"}},
    {Language::Ukrainian, R"(бувай|до (завтра|зустрічі)|добраніч)", {"Бувай!", "До зустрічі за столом!"}},
    {Language::Ukrainian, R"(гра|парті|стіл|стол)", {"Зіграймо!", "Ще партію? Залюбки!"}},
    {Language::Ukrainian, R"(\?)", {"Гарне запитання! 🤔", "Гадаю, так.", "Хтозна…"}},
    {Language::Ukrainian, "", {"Ок!", "Чудово 😄", "Буває!", "Зрозуміло."}},
    {Language::Other, "", {"🙂", "👍", "😄"}},
};

// Needs both English and other remarks, or PickRemark would have no candidates for some bot names.
const std::vector<const char*> Remarks = {
    "Who wants to play?",
    "What a game that was!",
    "Good luck everyone 🍀",
    "Just won three in a row!",
    "Anyone up for a 500 game?",
    "Not one trump in ten minutes 😅",
    "Hi all!",
    "One more game, then bed",
    "Anyone for dominoes?",
    "The last card beat them all 😎",
    "Всем привет!",
    "Кто на партию вчетвером?",
    "Ну и карта пошла 😅",
    "Всем удачи за столами!",
    "Сегодня мой день 😎",
    "Ещё одну партию, и спать",
    "Вот это была игра!",
    "Привіт усім!",
    "Хто грає в доміно?",
    "Гарного вечора всім 🍀",
};

// Finds the pattern anywhere in the text and ignores case, so "сыгра" also matches "Сыграем". RE2
// applies \b to ASCII word characters, so it suits the English rules but would not find the edges
// of Cyrillic words.
bool Matches(const std::string& text, const std::string& pattern) {
  static std::map<std::string, std::unique_ptr<RE2>> cache;
  // A new pattern gets a null entry here, which is filled below, so each pattern is compiled once.
  std::unique_ptr<RE2>& expression = cache[pattern];
  if (!expression) {
    expression = std::make_unique<RE2>("(?i)" + pattern);
  }
  return RE2::PartialMatch(text, *expression);
}

// Goes from the narrowest test to the broadest. Ukrainian text would also pass the Cyrillic test,
// so it has to be recognized first. "ok, привет" counts as Russian although it has Latin letters,
// and "123" or a lone emoji gives Other.
Language LanguageOf(const std::string& text) {
  // Letters that Russian lacks, and common Ukrainian words that contain none of them.
  if (Matches(text, R"([іїєґ]|дякую|як справ|бувай|хто |добрий|доброго (ранку|вечора))")) {
    return Language::Ukrainian;
  }
  if (Matches(text, R"(\p{Cyrillic})")) {
    return Language::Russian;
  }
  return Matches(text, R"(\p{Latin})") ? Language::English : Language::Other;
}

}  // namespace

std::string PickReply(const std::string& text, std::size_t replyIndex) {
  Language language = LanguageOf(text);
  auto applies = [&](const ReplyRule& rule) { return rule.language == language && Matches(text, rule.pattern); };
  // Rule order matters: "Hello, how are you?" fits the first English rule as well as the greeting
  // and question rules, and the first one wins. With replyIndex 5 and its two replies, 5 % 2 = 1
  // selects the second.
  const ReplyRule& rule = *std::ranges::find_if(ReplyRules, applies);  // the last rule of each language always applies
  return rule.replies[replyIndex % rule.replies.size()];
}

std::string PickRemark(const std::string& botName, core::Random& random) {
  bool isEnglishName = LanguageOf(botName) == Language::English;
  std::vector<const char*> candidates;
  for (const char* remark : Remarks) {
    bool isEnglishRemark = LanguageOf(remark) == Language::English;
    // Russian and Ukrainian remarks form one group, so a bot with a Cyrillic name may post in
    // either language. A name without letters falls into that group too.
    if (isEnglishRemark == isEnglishName) {
      candidates.push_back(remark);
    }
  }
  return candidates[static_cast<std::size_t>(random.Integer(0, static_cast<int>(candidates.size())))];
}

}  // namespace service
