/*
 * Stores each message as a row, with its payload and rewards as JSON text. Store inserts the row,
 * Get reads it and Claim deletes it, so a message counts as unclaimed exactly as long as its row
 * exists. AddMailRoutes connects the mailbox to the HTTP routes and to the social hub, which
 * notifies the player.
 */
#include "mailbox.h"

#include "service.h"
#include "util/result_keys.h"

namespace service {

Mailbox::Mailbox(Database& database, Accounts& accounts) : _database(database), _accounts(accounts) {
  // With autoincrement, SQLite never reuses an id, so a repeated claim can't hit a newer message,
  // and ordering by id is ordering by age.
  _database.Run(R"(
    create table if not exists mails (
      id integer primary key autoincrement,
      player integer not null references players on delete cascade,
      type integer not null,
      payload text not null,
      rewards text not null,
      reason text not null))");
}

void Mailbox::Store(std::int64_t player, data::MailType type, const std::string& payload,
                    const std::vector<data::ResourceData>& rewards, const std::string& reason) {
  _database.Run("insert into mails (player, type, payload, rewards, reason) values (?, ?, ?, ?, ?)", player,
                static_cast<int>(type), payload, json::ToText(rewards, json::Plain), reason);
  // Reads the id right after the insert, before another one can replace it.
  data::Mail mail{static_cast<int>(_database.LastId()), type, payload};
  // Captures copies, because the callback can run after Store has returned.
  _database.AfterCommit([this, player, mail] {
    if (OnSent) {
      OnSent(player, mail);
    }
  });
}

data::MailsResponse Mailbox::Get(std::int64_t player) {
  auto rows =
      _database.Get<int, int, std::string>("select id, type, payload from mails where player = ? order by id", player);
  data::MailsResponse response;
  for (auto& [id, type, payload] : rows) {
    response.Mails.push_back({id, static_cast<data::MailType>(type), std::move(payload)});
  }
  return response;
}

void Mailbox::Claim(std::int64_t player, std::int64_t mail) {
  _database.Transaction([&] {
    // Deletes and reads the row in one statement, so a second claim finds nothing. Another
    // player's message gives the same error as a missing one.
    auto found = _database.Get<std::string, std::string>(
        "delete from mails where id = ? and player = ? returning rewards, reason", mail, player);
    if (found.empty()) {
      throw ApiError(client::ResultKeys::MailDoesNotExist);
    }
    const auto& [rewards, reason] = found.front();
    auto resources = json::FromText<std::vector<data::ResourceData>>(rewards, json::Plain);
    // Without rewards, the loop does nothing and the message is just deleted. Payment and deletion
    // share the transaction.
    for (const data::ResourceData& reward : *resources) {
      _accounts.AdjustBalance(player, reward.Currency, reward.Amount, reason);
    }
  });
}

void AddMailRoutes(Service& service) {
  service.mailbox.OnSent = [&service](std::int64_t player, const data::Mail& mail) {
    service.social.Call(player, "Social_NewMail", mail);
  };
  service.api.Add("GET /social/mails", [&](const Call& call) { return service.mailbox.Get(call.player); });
  service.api.Add("GET /social/processMail/{}", {.isPlayerAction = true}, [&](const Call& call) {
    service.mailbox.Claim(call.player, Call::ParseNumber(call.pathParameters[0]));
  });
}

}  // namespace service
