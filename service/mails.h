#pragma once

#include "accounts.h"
#include "data/mails.h"

namespace service {

/// Letters to the players. Each comes again until its player has answered it, and pays its rewards with the answer.
class Mails {
 public:
  Mails(Database& database, Accounts& accounts);

  /// Tells players who are there of a new one.
  std::function<void(std::int64_t player, const data::Mail& mail)> Sent;

  template <class Payload>
  void Send(std::int64_t player, data::MailType type, const Payload& payload,
            const std::vector<data::ResourceData>& rewards = {},
            const std::string& reason = data::ResourcesUpdateReason::CustomMessage) {
    Keep(player, type, json::ToText(payload, json::Plain), rewards, reason);
  }

  /// Those that are not answered, the oldest first.
  data::MailsResponse Get(std::int64_t player);

  /// Refuses what has been answered before.
  void Finish(std::int64_t player, std::int64_t mail);

 private:
  void Keep(std::int64_t player, data::MailType type, const std::string& payload,
            const std::vector<data::ResourceData>& rewards, const std::string& reason);

  Database& _database;
  Accounts& _accounts;
};

}  // namespace service
