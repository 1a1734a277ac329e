#pragma once

#include "api.h"
#include "chats.h"
#include "configs.h"
#include "friendships.h"
#include "gifts.h"
#include "global_chat.h"
#include "identity.h"
#include "leagues/leagues.h"
#include "live_tables.h"
#include "mails.h"
#include "rooms/invites.h"
#include "rooms/pots.h"
#include "rooms/rooms.h"
#include "tournaments/grand_tournament.h"
#include "tournaments/tournaments.h"
#include "vips.h"

namespace service {

/// The parts that all others work with. Each file of the service adds its own to the routes.
struct Service {
  explicit Service(const std::filesystem::path& folder, Situation begin = {})
      : folder(folder), situation(std::move(begin)), database(folder / "accounts.db") {}

  const std::filesystem::path folder;
  std::string url;  // where it is reached
  const Configs configs;
  Situation situation;
  Database database;
  Accounts accounts{database};
  Pots pots{database, accounts};
  Mails mails{database, accounts};
  Vips vips{database, situation, configs.photos};
  Sessions sessions{database, situation};
  Api api{situation, sessions};
  Hub social{"/socialSocket", api, sessions, false};
  Leagues leagues{{database, accounts, mails, social, situation}};
  Lobby<data::QuarnGame> quarn{api, sessions};
  Lobby<data::DominoGame> domino{api, sessions};
  std::vector<std::function<void(double seconds)>> ticks;  // run about ten times a second
  std::vector<std::string> smiles;                         // that everybody can send

  /// Whether a player has something of the collections.
  std::function<bool(std::int64_t player, const std::string& item)> owns = [](auto...) { return true; };

  /// The packs of the shop that offers bring the player now.
  std::function<std::vector<std::string>(const Call& call)> packsOnOffer = [](auto&) {
    return std::vector<std::string>();
  };

  /// Lets somebody who is made up open a table and invite a player there. Gives the table, if it has come to that.
  std::function<Room*(std::int64_t from, std::int64_t to)> inviteToTable = [](auto...) { return nullptr; };

  std::map<std::string, std::string> drawings;  // of what is collected and given, by the files that clients load
  decltype(net::Routes::pages) pages;           // for browsers

  // These look for all of the above as soon as they are made.
  Friendships friendships{*this};
  Gifts gifts{*this};
  Invites invites{*this};
  Rooms rooms{*this};
  Chats chats{*this};
  GlobalChat globalChat{*this};
  Tournaments tournaments{*this};
  GrandTournament grandTournament{*this};
  const std::vector<Hub*> hubs{&social, &quarn.hub, &domino.hub, &quarn.tableHub, &domino.tableHub};
};

void AddSignIn(Service& service);
void AddConfigs(Service& service);
void AddProfiles(Service& service);
void AddPhotos(Service& service);
void AddPages(Service& service);
void AddCollections(Service& service);
void AddShop(Service& service);
void AddSocial(Service& service);
void AddFriendships(Service& service);
void AddGifts(Service& service);
void AddAcquaintances(Service& service, bool hasControl);
void AddMails(Service& service);
void AddLeagues(Service& service);
void AddTournaments(Service& service);
void AddChats(Service& service);
void AddGlobalChat(Service& service);
void AddCrowd(Service& service);
void AddRooms(Service& service);
void AddInvites(Service& service);
void AddOffers(Service& service);
void AddControl(Service& service);

/// The identity in this folder, which is made at the first time: certificate.pem and key.pem.
net::Identity KeepIdentity(const std::filesystem::path& folder);

/// All that the service answers. It keeps the accounts in this folder. With a control road others can tell it to
/// misbehave.
net::Routes MakeRoutes(const std::filesystem::path& folder, bool hasControl, Situation situation = {});

}  // namespace service
