#pragma once

#include "accounts.h"
#include "data/mails.h"

namespace service {

/// Sends messages with rewards to players. Each message is stored until the player claims it.
class Mailbox {
 public:
  Mailbox(Database& database, Accounts& accounts);

  /// Called when a new message has been committed.
  std::function<void(std::int64_t player, const data::Mail& mail)> OnSent;

  template <class Payload>
  void Send(std::int64_t player, data::MailType type, const Payload& payload,
            const std::vector<data::ResourceData>& rewards = {},
            const std::string& reason = data::ResourcesUpdateReason::CustomMessage) {
    Store(player, type, json::ToText(payload, json::Plain), rewards, reason);
  }

  /// Returns the unclaimed messages, oldest first.
  data::MailsResponse Get(std::int64_t player);

  /// Pays out the rewards of a message and deletes it. Throws ApiError if it was already claimed.
  void Claim(std::int64_t player, std::int64_t mail);

 private:
  void Store(std::int64_t player, data::MailType type, const std::string& payload,
             const std::vector<data::ResourceData>& rewards, const std::string& reason);

  Database& _database;
  Accounts& _accounts;
};

}  // namespace service
