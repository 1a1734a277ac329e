#include <gmock/gmock.h>

#include "service/small_talk.h"
#include "service_test.h"

namespace service {

namespace {

TEST(SmallTalk, IsInTheLanguageOfTheQuestion) {
  for (auto [question, words] : {std::pair("Hi there", "Hi|Hello|Hey"),
                                 {"Привет всем", "Привет|Здрав"},
                                 {"Як справи?", "Чудово|Добре"},
                                 {"Что нового?", "вопрос|Думаю|Кто"},
                                 {"你好", "🙂|👍|😄"}}) {
    EXPECT_THAT(AnswerTo(question, 0), testing::ContainsRegex(words));
  }
}

TEST(GlobalChat, LetsNobodyWaitUntilTheClockIsWhereItWas) {
  TemporaryFolder folder;
  Service service(folder / "service");
  AddSignIn(service);
  std::int64_t player = service.accounts.Create();
  service.database.Run("update players set won = 3 where id = ?", player);
  service.database.Run("insert into identities (provider, token, player) values ('telegram_oauth', '', ?)", player);
  auto say = [&] { service.globalChat.Say(player, data::GlobalChatMessageTextPayload{"Hi"}); };
  for (double shift : {3600, 0}) {
    service.situation.ClockShift = shift;
    EXPECT_NO_THROW(say());
    EXPECT_THROW(say(), Refusal);
  }
}

/// In new memory anything may stand.
TEST(Service, LooksAtNothingBeforeThatIsMade) {
  TemporaryFolder folder;
  alignas(Service) static std::array<std::byte, sizeof(Service)> memory;
  for (std::size_t i = 0; i < memory.size(); ++i) {
    memory[i] = static_cast<std::byte>(i * 7 + 1);
  }
  auto* service = new (memory.data()) Service(folder / "service");
  EXPECT_TRUE(service->smiles.empty());
  service->~Service();
}

}  // namespace

}  // namespace service
