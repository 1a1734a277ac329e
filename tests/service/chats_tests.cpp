/*
 * Tests bot replies, private chats and the global chat without a network. The language test calls
 * PickReply alone, while the others build a Service on a temporary folder and use its members
 * directly. Time passes through Tick or ClockShift, so no test has to wait for a bot.
 */
#include <gmock/gmock.h>

#include "service/bot_replies.h"
#include "service_test.h"

namespace service {

namespace {

TEST(BotReplies, UseTheLanguageOfTheMessage) {
  // "Добрий день!" and "Доброго дня" use only letters that Russian and Ukrainian share, yet they
  // need replies in different languages, so looking for special letters is not enough. The Chinese
  // message is answered with an emoji.
  for (auto [message, pattern] : {std::pair("Hi there", "Hi|Hello|Hey"),
                                  {"Привет всем", "Привет|Здрав"},
                                  {"Як справи?", "Чудово|Добре"},
                                  {"Добрий день!", "Привіт|Вітаю"},
                                  {"Доброго дня", "Привет|Здрав"},
                                  {"Что нового?", "вопрос|Думаю|Кто"},
                                  {"你好", "🙂|👍|😄"}}) {
    EXPECT_THAT(PickReply(message, 0), testing::ContainsRegex(pattern));
  }
}

/// The service ends with the last client, often before a bot has replied.
TEST(Chats, ContainAReplyAfterARestart) {
  TemporaryFolder folder;
  std::optional<Service> service{std::in_place, folder / "service"};
  std::int64_t player = service->accounts.Create();
  service->chats.Deliver(player, 42, data::ChatMessageType::Text, data::TextPayload{"See you tomorrow!"});
  // The first service is destroyed before the second one opens the folder, so the reply must
  // follow from what was stored. Tick is not called.
  service.emplace(folder / "service");
  EXPECT_EQ(service->chats.CountUnread(player), 1);
}

TEST(GlobalChat, KeepsItsCooldownShortWhenTheClockIsSetBack) {
  TemporaryFolder folder;
  Service service(folder / "service");
  AddSignInRoutes(service);
  std::int64_t player = service.accounts.Create();
  service.database.Run("update players set won = 3 where id = ?", player);
  service.database.Run("insert into identities (provider, token, player) values ('telegram_oauth', '', ?)", player);
  auto send = [&] { service.globalChat.Send(player, data::GlobalChatMessageTextPayload{"Hi"}); };
  // In the second round the clock is an hour behind the last message. A cooldown that just
  // compared times would block the first message for more than an hour, but it must pass, and only
  // the second one is refused.
  for (double shift : {3600, 0}) {
    service.settings.ClockShift = shift;
    EXPECT_NO_THROW(send());
    EXPECT_THROW(send(), ApiError);
  }
}

TEST(Chats, BotsThatReplyAreOnline) {
  TemporaryFolder folder;
  Service service(folder / "service");
  AddSocialRoutes(service);
  std::int64_t player = service.accounts.Create();
  std::int64_t bot = 1;
  // Looks for a bot that is offline now, so that the last check shows the effect of its reply.
  while (service.accounts.IsOnline(bot)) {
    ++bot;
  }
  service.chats.Deliver(player, bot, data::ChatMessageType::Text, data::TextPayload{"Hi"});
  service.chats.Tick(10);
  EXPECT_EQ(service.chats.CountUnread(player), 1);
  EXPECT_TRUE(service.accounts.IsOnline(bot));
}

TEST(Chats, FormerFriendsDoNotReply) {
  TemporaryFolder folder;
  Service service(folder / "service");
  std::int64_t player = service.accounts.Create();
  service.friendships.Request(player, 42);
  service.friendships.Accept(42, player);
  service.chats.Deliver(player, 42, data::ChatMessageType::Text, data::TextPayload{"Bye"});
  service.friendships.Unfriend(player, 42);
  service.chats.Tick(10);
  // Only the player's own message may be there, although Tick has given the bot time to reply.
  EXPECT_EQ(service.chats.Get(player, 42, 9, std::numeric_limits<std::int64_t>::max()).Messages.size(), 1u);
}

/// Creates the service in memory filled with garbage.
TEST(Service, ReadsNoUninitializedMembers) {
  TemporaryFolder folder;
  alignas(Service) static std::array<std::byte, sizeof(Service)> memory;
  for (std::size_t i = 0; i < memory.size(); ++i) {
    // The bytes run 1, 8, 15 and so on. Static memory would otherwise be zero and hide a member
    // that the constructor forgets to set.
    memory[i] = static_cast<std::byte>(i * 7 + 1);
  }
  auto* service = new (memory.data()) Service(folder / "service");
  EXPECT_TRUE(service->freeReactions.empty());
  // An object made by placement new needs an explicit destructor call, here while its folder still
  // exists.
  service->~Service();
}

}  // namespace

}  // namespace service
