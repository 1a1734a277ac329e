#pragma once

#include "client.h"
#include "data/games.h"
#include "engine/core/scope.h"

namespace client {

class RoomStateService;

/// A snapshot of a room from the server. Shared, because queued steps may still need it after the next snapshot has
/// arrived.
template <class Game>
using RoomUpdate = std::shared_ptr<const data::RoomUpdateDataOf<Game>>;

/// The room that the player is in, according to the latest update. The table may still be showing an earlier update;
/// see PresentedRoomDataModel.
class RoomDataModel : public Service {
 public:
  Event<> Updated;

  /// Empty if the player has left the room or was removed from it.
  const std::optional<data::RoomConnectionData>& RoomConnectionData() const { return _connectionData; }
  std::string RoomId() const { return _connectionData ? _connectionData->RoomId : ""; }
  void UpdateRoomConnectionData(std::optional<data::RoomConnectionData> data);

  std::optional<std::int64_t> SelfPlayerId() const { return _selfPlayerId; }
  void SetSelfPlayerId(std::int64_t id);

  virtual const data::RoomSettings* RoomSettings() const = 0;      // null before the room is entered
  virtual int Seats() const = 0;                                   // 0 before the room is entered
  virtual const data::RoomUpdateData* RoomUpdateData() const = 0;  // null while there is no connection

  /// Clears the current update, so that the next one is not compared with it. Does not raise Updated.
  virtual void ClearRoomStateWithoutNotification() = 0;

  /// Clears everything except the settings. Does not update the RoomStateService, because the table stays open.
  virtual void ClearModel();

 protected:
  Inject<RoomStateService> _roomStateService;

 private:
  std::optional<data::RoomConnectionData> _connectionData;
  std::optional<std::int64_t> _selfPlayerId;
};

/// Adds the settings and updates of a specific game.
template <class Game>
class RoomDataModelOf : public RoomDataModel {
 public:
  const data::RoomSettings* RoomSettings() const override { return SpecificRoomSettings(); }
  int Seats() const override { return _settings ? _settings->SpecificGameSettings.Seats : 0; }
  const data::RoomUpdateData* RoomUpdateData() const override { return _update.get(); }
  const data::RoomSettingsOf<Game>* SpecificRoomSettings() const { return _settings ? &*_settings : nullptr; }
  const typename Game::Settings* GameSettings() const { return _settings ? &_settings->SpecificGameSettings : nullptr; }
  const RoomUpdate<Game>& SpecificRoomUpdateData() const { return _update; }

  /// The update before the current one. Null if the current one is the first, or if any updates were missed in between.
  const RoomUpdate<Game>& LastRoomUpdateData() const { return _previousUpdate; }

  void UpdateRoomSettings(data::RoomSettingsOf<Game> settings);

  /// Returns false and changes nothing if `update` is older than the current one. Also returns false if a handler of
  /// Updated has cleared the model.
  bool UpdateRoomData(RoomUpdate<Game> update);

  void ClearRoomStateWithoutNotification() override { _update = nullptr; }
  void ClearModel() override;

 private:
  std::optional<data::RoomSettingsOf<Game>> _settings;
  RoomUpdate<Game> _update;
  RoomUpdate<Game> _previousUpdate;
  int _nextSequentialNumber = 0;
};

/// The room as the table currently shows it, which may be behind the server. Determines which moves and buttons are
/// available, so that players only act on what they can see.
class PresentedRoomDataModel : public Service {
 public:
  Event<> Updated;

  virtual const data::RoomUpdateData* GeneralRoomUpdateData() const = 0;
  virtual void ClearRoomUpdateData() = 0;
};

template <class Game>
class PresentedRoomDataModelOf : public PresentedRoomDataModel {
 public:
  const RoomUpdate<Game>& RoomUpdateData() const { return _update; }  // null before the first update

  /// Called only by the game screen, when the table reaches this update.
  void SetRoomUpdateData(RoomUpdate<Game> update) {
    if (_update != update) {
      _update = std::move(update);
      Updated.Raise();
    }
  }

  const data::RoomUpdateData* GeneralRoomUpdateData() const override { return _update.get(); }
  void ClearRoomUpdateData() override { SetRoomUpdateData(nullptr); }

 private:
  RoomUpdate<Game> _update;
};

}  // namespace client
