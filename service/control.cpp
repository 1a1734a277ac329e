#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

struct Ban {
  std::int64_t PlayerId = 0;
  std::int64_t Until = 0;  // Unix time in seconds
  std::string ReasonKey;

  JSON(PlayerId, Until, ReasonKey)
};

struct Payment {
  std::int64_t PlayerId = 0;
  data::Currency Currency = data::Currency::Chips;
  std::int64_t Amount = 0;
  std::string Reason = data::ResourcesUpdateReason::ChangeFromDashboard;

  JSON(PlayerId, Currency, Amount, Reason)
};

struct NewMail {
  std::int64_t PlayerId = 0;
  data::MailType Type = data::MailType::CustomMessage;
  json::Raw Payload;
  std::vector<data::ResourceData> Rewards;

  JSON(PlayerId, Type, Payload, Rewards)
};

struct LeaguePoints {
  std::int64_t PlayerId = 0;
  std::int64_t Amount = 0;
  std::optional<int> Multiplier;

  JSON(PlayerId, Amount, Multiplier)
};

struct WinCount {
  std::int64_t PlayerId = 0;
  int Won = 0;  // the new total

  JSON(PlayerId, Won)
};

struct VipTime {
  std::int64_t PlayerId = 0;
  std::int64_t Seconds = 0;  // added to the remaining time; may be negative

  JSON(PlayerId, Seconds)
};

/// A request to call a method on the clients of one player or of all players, or to disconnect them.
struct HubAction {
  std::string Hub;             // prefix of its path
  std::int64_t PlayerId = 0;   // 0 for all
  std::string Method;          // a client method, "drop", "close", or "hush" to mute the connection
  json::Raw Arguments{"[0]"};  // a JSON array
  std::string Text;            // if not empty, sent unchanged instead of a call

  JSON(Hub, PlayerId, Method, Arguments, Text)
};

/// A request to remove a player from their table, to advance the table's clock, or to make a bot act.
struct TableAction {
  std::int64_t PlayerId = 0;
  std::string Game = data::QuarnGame::Name;
  std::optional<data::KickReason> Kick;  // removes the player
  double Seconds = 0;                    // advances the table's clock
  std::string BotAction;                 // makes a bot do one of: raise, accept, decline, smile, surrender, exit

  JSON(PlayerId, Game, Kick, Seconds, Named("opponent", BotAction))
};

/// Calls `act` for one bot after another until a call succeeds. Throws the last error if all of them fail.
void ActAsAnyBot(const Room& room, const std::function<void(std::int64_t bot)>& act) {
  ApiError lastError(client::ResultKeys::PlayerDoesNotExist);
  for (const RoomPlayer& roomPlayer : std::vector(room.Players())) {  // a copy, because the bot may leave
    if (!roomPlayer.isBot) {
      continue;
    }
    try {
      act(roomPlayer.Id());
      return;
    } catch (const ApiError& error) {
      lastError = error;
    }
  }
  throw lastError;
}

/// Makes one of the bots at the table perform an action, such as "raise".
void PerformAsBot(const Service& service, Room& room, const std::string& action) {
  const std::map<std::string, std::function<void(std::int64_t bot)>> actions = {
      {"raise", [&](std::int64_t bot) { room.InitiateRaise(bot); }},
      {"accept", [&](std::int64_t bot) { room.AcceptRaise(bot); }},
      {"decline", [&](std::int64_t bot) { room.DeclineRaise(bot); }},
      {"smile", [&](std::int64_t bot) { room.SendSmile(bot, service.freeReactions.at(0)); }},
      {"surrender", [&](std::int64_t bot) { room.Surrender(bot); }},
      {"exit", [&](std::int64_t bot) { room.Exit(bot); }}};
  ActAsAnyBot(room, actions.at(action));
}

void Perform(Service& service, const TableAction& action) {
  const Hub& hub = action.Game == data::DominoGame::Name ? service.domino.tableHub : service.quarn.tableHub;
  Room* room = service.rooms.FindByPlayer(action.PlayerId, hub);
  if (!room) {
    throw ApiError(client::ResultKeys::PlayerNotInTheRoom);
  }
  if (!action.BotAction.empty()) {
    PerformAsBot(service, *room, action.BotAction);
  }
  if (action.Seconds > 0) {
    room->Tick(action.Seconds);
  }
  if (action.Kick) {
    room->Kick(action.PlayerId, *action.Kick);
  }
}

void Perform(Hub& hub, const HubAction& action) {
  auto isAffected = [&](const Client& client) {
    return action.PlayerId == 0 || action.PlayerId == client.owner.Player;
  };
  for (Client* client : hub.Find(isAffected)) {
    if (!action.Text.empty()) {
      client->peer->SendText(action.Text);
    } else if (action.Method == "drop") {
      client->peer->Drop();
    } else if (action.Method == "close") {
      client->peer->Close();
    } else if (action.Method == "hush") {
      client->peer->Mute();
    } else {
      client->peer->SendText(Serialize(net::HubMessage{
          .Type = net::HubMessageType::Invocation, .Target = action.Method, .Arguments = action.Arguments}));
    }
  }
}

/// Applies the settings in the request, and keeps all others. Notifies all clients if maintenance begins or ends.
void ChangeSettings(Service& service, const Call& call) {
  ServiceSettings newSettings = service.settings;
  std::string error = json::ReadText(call.Content().bytes, ApiFormat, json::TypeOf<ServiceSettings>, &newSettings);
  if (!error.empty()) {
    throw ApiError({.status = 400, .body = error});
  }
  bool hasMaintenanceChanged = newSettings.Maintenance.has_value() != service.settings.Maintenance.has_value();
  service.settings = std::move(newSettings);
  if (hasMaintenanceChanged) {
    const auto& maintenance = service.settings.Maintenance;
    service.social.Call(Hub::Everybody, "TechnicalWorksUpdated",
                        data::TechnicalWorksStatusData{maintenance.has_value(), maintenance});
  }
}

}  // namespace

void AddControlRoutes(Service& service) {
  Api& api = service.api;
  service.settings.HasOfferPopups = false;  // popups would cover the screens that tests look at

  api.AddAtRoot("GET /control/situation", PublicRoute, [&](const Call&) { return service.settings; });
  api.AddAtRoot("POST /control/situation", PublicRoute, [&](const Call& call) { ChangeSettings(service, call); });
  api.AddAtRoot("GET /control/changes", PublicRoute, [&](const Call&) { return service.api.GetPlayerActionPaths(); });
  api.AddAtRoot("POST /control/ban", PublicRoute, [&](const Call&, const Ban& ban) {
    service.database.Run("update players set banned_until = ?, ban_reason = ? where id = ?", ban.Until, ban.ReasonKey,
                         ban.PlayerId);
    service.social.Call(ban.PlayerId, "Social_ForceRefreshToken");  // makes the client notice the ban immediately
  });
  api.AddAtRoot("POST /control/pay", PublicRoute, [&](const Call&, const Payment& payment) {
    service.accounts.AdjustBalance(payment.PlayerId, payment.Currency, payment.Amount, payment.Reason);
  });
  api.AddAtRoot("POST /control/mail", PublicRoute, [&](const Call&, const NewMail& mail) {
    service.mailbox.Send(mail.PlayerId, mail.Type, mail.Payload, mail.Rewards);
  });
  api.AddAtRoot("POST /control/league", PublicRoute, [&](const Call&, const LeaguePoints& points) {
    service.leagues.AddPoints(points.PlayerId, points.Amount, points.Multiplier);
  });
  api.AddAtRoot("POST /control/globalChat", PublicRoute,
                [&](const Call&, const Moderation& action) { service.globalChat.Moderate(action); });
  api.AddAtRoot("POST /control/games", PublicRoute, [&](const Call&, const WinCount& wins) {
    service.database.Run("update players set won = ? where id = ?", wins.Won, wins.PlayerId);
  });
  api.AddAtRoot("POST /control/vip", PublicRoute,
                [&](const Call&, const VipTime& time) { service.vips.Extend(time.PlayerId, time.Seconds); });
  api.AddAtRoot("POST /control/grandTournament", PublicRoute, [&](const Call&, const LeaguePoints& points) {
    service.grandTournament.AddPoints(points.PlayerId, points.Amount);
  });
  api.AddAtRoot("POST /control/table", PublicRoute,
                [&](const Call&, const TableAction& action) { Perform(service, action); });
  api.AddAtRoot("POST /control/hub", PublicRoute, [&](const Call&, const HubAction& action) {
    for (Hub* hub : service.hubs) {
      if (hub->path.starts_with(action.Hub)) {
        Perform(*hub, action);
      }
    }
  });
}

}  // namespace service
