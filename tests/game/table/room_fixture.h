/*
 * Sets up a game room without a server, for tests of the table. RoomFixture creates a child scope
 * with the room's services and keeps pointers to its model and update processor. An update passed
 * to Send goes to the model first, then through the processor to Screen, which hands it to the
 * presented model. MakeUpdate creates matching updates, in which the player with ID 1 has the
 * first seat.
 */
#pragma once

#include "engine/core/scope.h"
#include "game/table/in_game_notifications_scheduler.h"
#include "net/hubs/iconnection_watcher.h"
#include "players/badge/decor_displayer.h"
#include "players/badge/register_badge.h"
#include "room/delayable_action_queue.h"
#include "room/game_room_update_processor.h"
#include "room/last_game_data_keeper.h"
#include "room/room_state_service.h"
#include "services/pictures/iavatars_loader.h"
#include "services/pictures/icollections_loader.h"

namespace client {

/// Creates an update in which the players have no game data yet.
template <class Game>
std::shared_ptr<data::LobbyRoomUpdateData<Game>> MakeUpdate(data::LobbyRoomState state, int number,
                                                            std::size_t players) {
  // There are six names, and the seat is the index, so `players` must not exceed 6.
  static constexpr const char* Names[] = {"Fox", "Panda", "Tiger", "Unicorn", "Frog", "Whale"};
  auto update = std::make_shared<data::LobbyRoomUpdateData<Game>>();
  update->Id = "room";
  update->GameId = "game";
  update->RoomState = state;
  update->SequentialNumber = number;
  update->Bet = 100;
  for (std::size_t seat = 0; seat < players; ++seat) {
    auto& player = update->Players.emplace_back();
    // IDs start at 1 while seats start at 0: the first seat belongs to player 1, whom RoomFixture
    // makes the client's own player.
    player.Id = static_cast<std::int64_t>(seat) + 1;
    player.Name = Names[seat];
    player.SeatIndex = static_cast<int>(seat);
    player.IsConnected = true;
  }
  return update;
}

/// A room with everything that a table needs, except a server. The player has the first seat.
template <class Game>
class RoomFixture {
 public:
  using Update = data::LobbyRoomUpdateData<Game>;

  /// `scope` must provide everything that views need. `addServices` registers the services of the specific game.
  RoomFixture(Scope& scope, const std::function<void(Scope&)>& addServices) {
    RegisterBadgeViews(scope);
    // The fixture keeps only pointers to the room and its services, so it depends on `scope`
    // staying alive.
    room = &scope.CreateChild("room", [&](Scope& inner) {
      inner.Singleton<Pictures>()
          .template As<IAvatarsLoader>()
          .template As<ICollectionsLoader>()
          .template As<IDecorCatalogue>();
      inner.Singleton<LastGameDataKeeper>();
      inner.Singleton<RoomStateService>();
      inner.Singleton<ProcessingGameActionsQueue>();
      inner.Singleton<RoomDataModelOf<Game>>().template As<RoomDataModel>();
      inner.Singleton<PresentedRoomDataModelOf<Game>>().template As<PresentedRoomDataModel>();
      inner.Singleton<InGameNotificationsScheduler>();
      inner.Singleton<Screen>();
      inner.Singleton<NullConnectionWatcher>().template As<IConnectionWatcher>();
      // Runs in the same scope as the registrations above, so the services of the game belong to
      // the room too.
      addServices(inner);
    });
    model = &room->Get<RoomDataModelOf<Game>>();
    model->SetSelfPlayerId(1);
    processor = &room->Get<GameRoomUpdateProcessor<Game>>();
    // Must happen before the first Send, otherwise the presented model would miss that update.
    processor->SpecificRoomStateActionsHandlers.Add(&room->Get<Screen>());
  }

  /// Sets the rules of the next game.
  void SetSettings(const typename Game::Settings& gameSettings) {
    data::RoomSettingsOf<Game> settings;
    // Only the rules of the specific game are filled in. The general room settings keep their
    // defaults.
    settings.SpecificGameSettings = gameSettings;
    model->UpdateRoomSettings(settings);
  }

  /// Passes an update to the client, as if the server had sent it.
  void Send(std::shared_ptr<const Update> update) {
    // An update that the model turns down goes no further. The next line reads the data back from
    // the model, because `update` has been moved from.
    if (model->UpdateRoomData(std::move(update))) {
      processor->FindRoomUpdateStateDifference(model->SpecificRoomUpdateData(), model->LastRoomUpdateData());
    }
  }

  struct NullConnectionWatcher : Service, IConnectionWatcher {};

  Scope* room = nullptr;
  RoomDataModelOf<Game>* model = nullptr;
  GameRoomUpdateProcessor<Game>* processor = nullptr;

 private:
  /// Handles updates like the game screen.
  struct Screen : Service, IRoomStateActionsHandler<Game> {
    Inject<PresentedRoomDataModelOf<Game>> presented;
    void OnNewRoomUpdateData(const RoomUpdate<Game>& update) override { presented->SetRoomUpdateData(update); }
  };

  /// Fakes the picture loaders, and loads nothing.
  class Pictures : public Service, public IAvatarsLoader, public ICollectionsLoader, public IDecorCatalogue {
   public:
    // Completes without waiting and returns an empty handle, so views under test have to cope
    // without a picture.
    Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string, AvatarSize, CancellationToken) override {
      co_return nullptr;
    }
    Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string, CancellationToken) override { co_return nullptr; }
    Task<CacheEntryHandle<draw::Picture>> LoadCollectionImage(std::string, CancellationToken) override {
      co_return nullptr;
    }
    Task<CacheEntryHandle<std::string>> LoadCollectionAnimationData(std::string, CancellationToken) override {
      co_return nullptr;
    }
    std::string FindImageUrl(const std::string&) const override { return ""; }
  };
};

}  // namespace client
