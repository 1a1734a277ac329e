#include <gmock/gmock.h>

#include "service/small_talk.h"
#include "service_test.h"

namespace service {

namespace {

TEST(SmallTalk, IsInTheLanguageOfTheQuestion) {
  core::Random random(1);
  for (auto [question, words] : {std::pair("Hi there", "Hi|Hello|Hey"),
                                 {"Привет всем", "Привет|Здрав"},
                                 {"Як справи?", "Чудово|Добре"},
                                 {"Что нового?", "вопрос|Думаю|Кто"},
                                 {"你好", "🙂|👍|😄"}}) {
    EXPECT_THAT(AnswerTo(question, random), testing::ContainsRegex(words));
  }
}

}  // namespace

}  // namespace service
