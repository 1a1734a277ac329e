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
#include "mailbox.h"
#include "rooms/invites.h"
#include "rooms/pots.h"
#include "rooms/rooms.h"
#include "tournaments/grand_tournament.h"
#include "tournaments/tournaments.h"
#include "vips.h"

namespace service {

/// The shared state of the service. Each Add function below registers the routes of one feature.
struct Service {
  explicit Service(const std::filesystem::path& folder, ServiceSettings initialSettings = {})
      : folder(folder), settings(std::move(initialSettings)), database(folder / "accounts.db") {}

  /// Finishes what needs no human any more, because the service often ends with the last client.
  ~Service();

  const std::filesystem::path folder;
  std::string url;  // such as https://localhost:45123
  const Configs configs;
  ServiceSettings settings;
  Database database;
  Accounts accounts{database};
  Pots pots{database, accounts};
  Mailbox mailbox{database, accounts};
  Vips vips{database, settings, configs.photos};
  Sessions sessions{database, settings};
  Api api{settings, sessions};
  Hub social{"/socialSocket", api, sessions, /*hasOneClientPerPlayer=*/false};
  Leagues leagues{{database, accounts, mailbox, social, settings}};
  Lobby<data::QuarnGame> quarn{api, sessions};
  Lobby<data::DominoGame> domino{api, sessions};
  std::vector<std::function<void(double seconds)>> tickHandlers;  // called about ten times per second
  std::vector<std::string> freeReactions;                         // smiles available to all players

  /// Returns true if the player owns this collection item, or can use it as a VIP.
  std::function<bool(std::int64_t player, const std::string& item)> canUseItem = [](auto...) { return true; };

  /// Returns the ids of the shop items in the player's current offers.
  std::function<std::vector<std::string>(const Call& call)> getOfferPackIds = [](auto&) {
    return std::vector<std::string>();
  };

  /// Makes a bot open a table and invite a player to it. Returns null if the player can't join a table now.
  std::function<Room*(std::int64_t bot, std::int64_t player)> inviteToTable = [](auto...) { return nullptr; };

  std::map<std::string, std::string> assetsByUrlName;  // the pictures behind the URLs /collections/NAME.webp
  decltype(net::Routes::pages) pages;                  // HTML pages for the browser and their pictures, by path

  // Declared last, because their constructors use the members above.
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

void AddSignInRoutes(Service& service);
void AddConfigRoutes(Service& service);
void AddProfileRoutes(Service& service);
void AddPhotoRoutes(Service& service);
void AddPages(Service& service);
void AddCollectionRoutes(Service& service);
void AddShopRoutes(Service& service);
void AddSocialRoutes(Service& service);
void AddFriendshipRoutes(Service& service);
void AddGiftRoutes(Service& service);
void AddSocialBots(Service& service, bool hasControlRoutes);
void AddMailRoutes(Service& service);
void AddLeagueRoutes(Service& service);
void AddTournamentRoutes(Service& service);
void AddChatRoutes(Service& service);
void AddGlobalChatMethods(Service& service);
void AddTableLists(Service& service);
void AddRoomRoutes(Service& service);
void AddInviteRoutes(Service& service);
void AddOfferRoutes(Service& service);
void AddControlRoutes(Service& service);

/// Loads certificate.pem and key.pem from this folder. Creates them if they don't exist.
net::Identity LoadOrCreateIdentity(const std::filesystem::path& folder);

/// Creates the service and returns its routes. It stores its data in `folder`. With the /control routes, tests can
/// inject faults and change players. `onSafeToExit` is called several times per second while no human is playing.
net::Routes MakeRoutes(const std::filesystem::path& folder, bool hasControlRoutes, ServiceSettings settings = {},
                       std::function<void()> onSafeToExit = {});

}  // namespace service
