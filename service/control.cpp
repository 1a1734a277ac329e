
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

struct Ban {
  std::int64_t PlayerId = 0;
  std::int64_t Until = 0;  // in seconds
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

struct Letter {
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

struct Experience {
  std::int64_t PlayerId = 0;
  int Won = 0;  // games in all

  JSON(PlayerId, Won)
};

struct VipTime {
  std::int64_t PlayerId = 0;
  std::int64_t Seconds = 0;  // more, or less

  JSON(PlayerId, Seconds)
};

/// What a hub does to the clients of a player, or to all.
struct HubAction {
  std::string Hub;             // how its path begins
  std::int64_t PlayerId = 0;   // 0 for all
  std::string Method;          // is called with the arguments, or one of: drop, close, hush
  json::Raw Arguments{"[0]"};  // a list
  std::string Text;            // is said as it stands

  JSON(Hub, PlayerId, Method, Arguments, Text)
};

/// What happens at the table of a player.
struct TableAction {
  std::int64_t PlayerId = 0;
  std::string Game = data::QuarnGame::Name;
  std::optional<data::KickReason> Kick;  // sends the player away
  double Seconds = 0;                    // pass at once
  std::string Opponent;                  // does one of: raise, accept, decline, smile, surrender, exit

  JSON(PlayerId, Game, Kick, Seconds, Opponent)
};

/// Does something for the first of those who are made up that may do it.
void ActAsFirst(const Room& room, const std::function<void(std::int64_t player)>& act) {
  Refusal refusal(client::ResultKeys::PlayerDoesNotExist);
  for (const Sitter& sitter : std::vector(room.Sitters())) {
    try {
      if (sitter.isMadeUp) {
        act(sitter.Id());
        return;
      }
    } catch (const Refusal& other) {
      refusal = other;
    }
  }
  throw refusal;
}

void Act(Service& service, const TableAction& action) {
  const Hub& hub = action.Game == data::DominoGame::Name ? service.domino.tableHub : service.quarn.tableHub;
  Room* room = service.rooms.FindOf(action.PlayerId, hub);
  if (!room) {
    throw Refusal(client::ResultKeys::PlayerNotInTheRoom);
  }
  if (!action.Opponent.empty()) {
    const std::map<std::string, std::function<void(std::int64_t player)>> acts = {
        {"raise", [&](std::int64_t player) { room->InitiateRaise(player); }},
        {"accept", [&](std::int64_t player) { room->AcceptRaise(player); }},
        {"decline", [&](std::int64_t player) { room->DeclineRaise(player); }},
        {"smile", [&](std::int64_t player) { room->SendSmile(player, service.smiles.at(0)); }},
        {"surrender", [&](std::int64_t player) { room->Surrender(player); }},
        {"exit", [&](std::int64_t player) { room->Exit(player); }}};
    ActAsFirst(*room, acts.at(action.Opponent));
  }
  if (action.Seconds > 0) {
    room->Pass(action.Seconds);
  }
  if (action.Kick) {
    room->Kick(action.PlayerId, *action.Kick);
  }
}

void Act(Hub& hub, const HubAction& action) {
  for (Client* client :
       hub.Find([&](const Client& client) { return !action.PlayerId || client.owner.Player == action.PlayerId; })) {
    if (!action.Text.empty()) {
      client->peer->Say(action.Text);
    } else if (action.Method == "drop") {
      client->peer->Drop();
    } else if (action.Method == "close") {
      client->peer->Close();
    } else if (action.Method == "hush") {
      client->peer->Hush();
    } else {
      client->peer->Say(TextOf(net::HubMessage{
          .Type = net::HubMessageType::Invocation, .Target = action.Method, .Arguments = action.Arguments}));
    }
  }
}

}  // namespace

void AddControl(Service& service) {
  Api& api = service.api;
  service.situation.DoOffersComeUp = false;  // or they would lie over all that a test looks at

  api.AddBeside("GET /control/situation", ForAnybody, [&](const Call&) { return service.situation; });
  api.AddBeside("POST /control/situation", ForAnybody, [&](const Call& call) {
    Situation changed = service.situation;  // what is not named stays as it is
    std::string error = json::ReadText(call.Content().bytes, json::HubPayloads, json::TypeOf<Situation>, &changed);
    if (!error.empty()) {
      throw Refusal({.status = 400, .body = error});
    }
    bool areWorksChanged = changed.Works.has_value() != service.situation.Works.has_value();
    service.situation = std::move(changed);
    if (areWorksChanged) {
      const auto& works = service.situation.Works;
      service.social.Call(Hub::Everybody, "TechnicalWorksUpdated",
                          data::TechnicalWorksStatusData{works.has_value(), works});
    }
  });
  api.AddBeside("GET /control/changes", ForAnybody, [&](const Call&) { return service.api.Changes(); });
  api.AddBeside("POST /control/ban", ForAnybody, [&](const Call&, const Ban& ban) {
    service.database.Run("update players set banned_until = ?, ban_reason = ? where id = ?", ban.Until, ban.ReasonKey,
                         ban.PlayerId);
    service.social.Call(ban.PlayerId, "Social_ForceRefreshToken");  // so that the client hears of it at once
  });
  api.AddBeside("POST /control/pay", ForAnybody, [&](const Call&, const Payment& payment) {
    service.accounts.Pay(payment.PlayerId, payment.Currency, payment.Amount, payment.Reason);
  });
  api.AddBeside("POST /control/mail", ForAnybody, [&](const Call&, const Letter& letter) {
    service.mails.Send(letter.PlayerId, letter.Type, letter.Payload, letter.Rewards);
  });
  api.AddBeside("POST /control/league", ForAnybody, [&](const Call&, const LeaguePoints& points) {
    service.leagues.Score(points.PlayerId, points.Amount, points.Multiplier);
  });
  api.AddBeside("POST /control/globalChat", ForAnybody,
                [&](const Call&, const Moderation& order) { service.globalChat.Moderate(order); });
  api.AddBeside("POST /control/games", ForAnybody, [&](const Call&, const Experience& experience) {
    service.database.Run("update players set won = ? where id = ?", experience.Won, experience.PlayerId);
  });
  api.AddBeside("POST /control/vip", ForAnybody,
                [&](const Call&, const VipTime& time) { service.vips.Extend(time.PlayerId, time.Seconds); });
  api.AddBeside("POST /control/grandTournament", ForAnybody, [&](const Call&, const LeaguePoints& points) {
    service.grandTournament.Score(points.PlayerId, points.Amount);
  });
  api.AddBeside("POST /control/table", ForAnybody,
                [&](const Call&, const TableAction& action) { Act(service, action); });
  api.AddBeside("POST /control/hub", ForAnybody, [&](const Call&, const HubAction& action) {
    for (Hub* hub : service.hubs) {
      if (hub->path.starts_with(action.Hub)) {
        Act(*hub, action);
      }
    }
  });
}

}  // namespace service
